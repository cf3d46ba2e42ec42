#pragma once

#include "Info/Name.h"
#include "Info/Table.h"
#include "base/serializer/BinaryStream.h"

#include <functional>
#include <optional>

namespace Kesk::Vorxen::Database {

// Brings the tables of the game database and their files together, one call for each container of a manager, in the
// order of the manager's binary cache. It reads the XML files or the caches, reads only the indexes of the caches
// where there are some, or writes the caches into a folder.
class Loader {
public:
    enum Mode { Xml, Cache, Index, Write };

    explicit Loader(Mode mode, std::wstring folder = {}) : mode(mode), folder(std::move(folder)) {}

    const Mode mode;

    // What follows stands in this binary cache.
    void Begin(const wchar_t* cache);

    // After the last cache.
    void End();

    // Something with an XML file of its own.
    void File(const wchar_t* file, const std::function<void(Stream&)>& fields);
    template <class T> void File(const wchar_t* file, Serializer::Key key, T& value) {
        File(file, [&](Stream& f) { f(key, value); });
    }

    // The same for a value behind a table, with an index of its own.
    template <class T> void Element(const wchar_t* file, Serializer::Key key, T& value, const wchar_t* index) {
        Element(
            file, [&](Stream& f) { f(key, value); }, index);
    }

    // Records from many XML files. The first record of a key stays.
    template <class K, class R>
    void Records(const std::vector<std::wstring>& files, Serializer::Key key, std::map<K, R>& records) {
        if (mode != Xml) return File(nullptr, key, records);
        for (const std::wstring& file : files)
            ReadXml(file, [&](Stream& f) {
                for (auto& [name, record] : f.Read<std::map<K, R>>(key))
                    if (auto [place, isNew] = records.try_emplace(name, std::move(record)); isNew)
                        sources[&place->second] = file;
                    else ReportDuplicate(file, name, record);
            });
    }

    // The same for a table, whose records can be read one by one where the cache has an index.
    template <class K, class R> void Records(const std::vector<std::wstring>& files, Serializer::Key key,
        Table<K, R>& table, const wchar_t* index = nullptr) {
        if (mode == Xml) {
            std::map<K, R> records;
            Records(files, key, records);
            table = Table<K, R>(std::move(records));
        } else if (mode == Cache || !index) File(nullptr, key, table);
        else if (mode == Index) table = Table<K, R>(cache, ReadIndex(index));
        else WriteRecords(table, index);
    }

    // The files that a list names: a record, or plain XML with a "path" in every element. None unless reading XML.
    std::vector<std::wstring> Names(const wchar_t* list, Serializer::Key key);
    std::vector<std::wstring> Paths(const wchar_t* list, const wchar_t* element, const wchar_t* nameInLog);

    // The names that the hashes of an index stand for, in a file beside it.
    void NameTable(const wchar_t* file, Serializer::Key key, std::map<uint32_t, std::wstring>& names);

    void ReadXml(const std::wstring& file, const std::function<void(Stream&)>& fields);

    // Runs a step of loading. Its error names the file, and goes to the problems if somebody collects them.
    void Try(const std::wstring& file, const std::function<void()>& step);

    // Tells checks, and the log if the settings want it, of a record whose key another one has.
    template <class K, class R> void ReportDuplicate(const std::wstring& file, const K& key, const R& record) {
        if (problems) problems->push_back(Format(L"%s: a second record has the key %s", file, Describe(key)));
        if constexpr (!std::is_same_v<K, uint32_t>) return;
        else if constexpr (requires { record.Id; }) ReportDuplicate(key, L"Id", record.Id);
        else if constexpr (requires { record.name; }) ReportDuplicate(key, L"Name", record.name);
        else if constexpr (requires { record.Name; }) ReportDuplicate(key, L"Name", record.Name);
    }

    std::map<const void*, std::wstring> sources; // the XML file of each record
    std::vector<std::wstring>* problems = nullptr;

private:
    template <class K, class R> void WriteRecords(const Table<K, R>& table, const wchar_t* index) {
        std::map<uint32_t, FilePosData> places;
        writer->Write(L"size", uint32_t(table.size()));
        for (const auto& [key, record] : table) {
            writer->Write(L"key", key);
            FilePosData& place = places[NameHash(key).value];
            place.StartPos = uint32_t(writer->GetPosition());
            writer->Write(L"value", record);
            place.EndPos = uint32_t(writer->GetPosition());
        }
        WriteIndex(index, places);
    }

    template <class K> static std::wstring Describe(const K& key) {
        if constexpr (std::is_integral_v<K>) return std::to_wstring(key);
        else if constexpr (std::is_same_v<K, std::wstring>) return key;
        else return L"of one in another file";
    }

    void Element(const wchar_t* file, const std::function<void(Stream&)>& fields, const wchar_t* index);
    static void ReportDuplicate(uint32_t hash, const wchar_t* what, const Info::Name& name);
    std::map<uint32_t, FilePosData> ReadIndex(const wchar_t* file);
    void WriteIndex(const wchar_t* file, const std::map<uint32_t, FilePosData>& places);

    std::wstring folder;
    const wchar_t* cacheName = nullptr;

    std::shared_ptr<CacheFile> cache;
    uint32_t position = 0;          // in the cache, where the reader begins
    std::unique_ptr<Stream> reader; // made when something is to be read
    std::optional<Serializer::BinaryStreamWriter> writer;
};

}
