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

    // Records from many XML files. The first record of a key stays. Without an index they are read as a whole.
    template <class K, class R> void Records(const std::vector<std::wstring>& files, Serializer::Key key,
        Table<K, R>& table, const wchar_t* index = nullptr) {
        if (mode == Cache || (mode != Xml && !index)) return File(nullptr, key, table);
        if (mode == Index) table = Table<K, R>(cache, ReadIndex(index));
        if (mode == Write) WriteRecords(table, index);
        if (mode != Xml) return;
        for (const std::wstring& file : files)
            ReadXml(file, [&](Stream& f) {
                for (auto& [name, record] : f.Read<std::map<K, R>>(key))
                    if (!table.Find(name)) sources[&table.Put(name, std::move(record))] = file;
                    else if constexpr (requires { record.Id; }) ReportDuplicate(name, L"Id", record.Id);
                    else if constexpr (requires { record.name; }) ReportDuplicate(name, L"Name", record.name);
                    else if constexpr (requires { record.Name; }) ReportDuplicate(name, L"Name", record.Name);
            });
    }

    // The files that a list names: a record, or plain XML with a "path" in every element. None unless reading XML.
    std::vector<std::wstring> Names(const wchar_t* list, Serializer::Key key);
    std::vector<std::wstring> Paths(const wchar_t* list, const wchar_t* element, const wchar_t* nameInLog);

    void ReadXml(const std::wstring& file, const std::function<void(Stream&)>& fields);

    // Runs a step of loading. Its error goes to the problems, if somebody collects them.
    void Try(const std::wstring& file, const std::function<void()>& step);

    static void ReportDuplicate(uint32_t hash, const wchar_t* what, const Info::Name& name);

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
