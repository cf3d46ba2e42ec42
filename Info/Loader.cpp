/*
 * Turns one sequence of calls into reading XML files, reading binary caches or writing them,
 * depending on the mode. In a cache the values stand one after another, so the calls after Begin
 * have to come in the same order for reading as for writing. Cache and Index share a reader that
 * is opened when first needed, and the position where the next one begins. Write fills a buffer
 * that End saves. Errors in XML files pass through Try, which collects them or throws them on.
 */
#include "Info/Loader.h"

#include "base/fileio/DamagedFile.h"
#include "base/serializer/RecordFile.h"
#include "base/serializer/XmlStream.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Database {

void Loader::Begin(const wchar_t* cacheName) {
    // Saves the previous cache under the old cacheName, so it has to run before the name changes.
    // Only the pointer to the new name is kept: the string must live until the End that saves the
    // cache.
    End();
    this->cacheName = cacheName;
    if (mode == Write) writer.emplace(cacheName);
    if (mode == Cache || mode == Index) cache = std::make_shared<CacheFile>(cacheName);
}

void Loader::End() {
    if (writer) FileIO::SaveUserFile(folder + L'/' + cacheName, StringUtil::AsText(writer->Bytes()));
    writer.reset();
    reader.reset();
    position = 0;
}

void Loader::File(const wchar_t* file, const std::function<void(Stream&)>& fields) {
    if (mode == Xml) return ReadXml(file, fields);
    if (mode == Write) return fields(*writer);
    // Later calls go on with this reader where the last one stopped. Its range is left open
    // because further values may follow.
    if (!reader) reader = cache->OpenReader({position, UINT32_MAX});
    fields(*reader);
}

void Loader::Element(const wchar_t* file, const std::function<void(Stream&)>& fields, const wchar_t* index) {
    if (mode == Index) {
        auto place = Resource::ResourceInstance().OpenReader(index)->Read<FilePosData>(L"IndexedManager");
        // The next File call begins behind this value: a place from 120 to 200 makes it start at
        // 200. The old reader has to go, or File would go on from where that one stopped.
        position = place.EndPos;
        reader.reset();
        return fields(*cache->OpenReader(place));
    }
    if (mode != Write) return File(file, fields);
    FilePosData place{uint32_t(writer->GetPosition())};
    fields(*writer);
    place.EndPos = uint32_t(writer->GetPosition());
    Serializer::SaveRecords(folder + L'/' + index, [&](Stream& f) { f.Write(L"IndexedManager", place); });
}

// Leaves the names untouched in the modes Xml and Cache.
void Loader::NameTable(const wchar_t* file, Serializer::Key key, std::map<uint32_t, std::wstring>& names) {
    if (mode == Write) Serializer::SaveRecords(folder + L'/' + file, [&](Stream& f) { f(key, names); });
    if (mode == Index) (*Resource::ResourceInstance().OpenReader(file))(key, names);
}

std::vector<std::wstring> Loader::Names(const wchar_t* list, Serializer::Key key) {
    std::vector<std::wstring> names;
    if (mode == Xml) ReadXml(list, [&](Stream& f) { f(key, names); });
    return names;
}

std::vector<std::wstring> Loader::Paths(const wchar_t* list, const wchar_t* element, const wchar_t* nameInLog) {
    std::vector<std::wstring> paths;
    if (mode != Xml) return paths;
    Try(list, [&] {
        std::string text = Resource::ResourceInstance().Read(list);
        try {
            Xml::Parser document(text, list);
            auto lists = document.FindElements(element);
            // A list without the element gives no paths and no error; of several such elements the
            // first one counts.
            if (lists.empty()) return;
            for (const Xml::Element& entry : *lists.front()) paths.push_back(entry.Get(L"path"));
        } catch (const Xml::XmlException& error) {
            Log(Level::Trace, L"[%s] XML Parsing Error.[%s]", nameInLog, error.GetErrorString());
            // Without a collector a broken list costs a log line, and the paths found so far are
            // returned.
            if (problems) throw;
        }
    });
    return paths;
}

void Loader::ReadXml(const std::wstring& file, const std::function<void(Stream&)>& fields) {
    Try(file, [&] {
        auto stream = Resource::ResourceInstance().OpenReader(file);
        // The remarks belong to the XML reader, so any other kind of stream is read without them.
        if (auto* xml = dynamic_cast<Serializer::XmlStreamReader*>(stream.get())) xml->remarks = problems;
        fields(*stream);
    });
}

void Loader::Try(const std::wstring& file, const std::function<void()>& step) {
    try {
        step();
    } catch (const Exception& error) {
        // With a collector the error ends here, and the caller goes on with its next step.
        if (problems) return problems->push_back(Format(L"%s: %s", file, error.What()));
        // A missing file keeps its exception type, so callers can tell it from a damaged one.
        if (dynamic_cast<const FileIO::FileNotFoundException*>(&error)) throw;
        // Keeps the file name from standing twice in the message.
        bool isNamed = std::wstring_view(error.What()).find(file) != std::wstring_view::npos;
        if (isNamed) throw FileIO::DamagedFileException(error.What());
        throw Fail<FileIO::DamagedFileException>(L"%s: %s", file, error.What());
    }
}

void Loader::ReportDuplicate(uint32_t hash, const wchar_t* what, const Info::Name& name) {
    if (Setting(L"Database", L"checkDuplicatedHash", false))
        Log(Level::Warning, L"Found Duplicated Hash : [%d]\t%s : [%s]", hash, what, name.text);
}

std::map<uint32_t, FilePosData> Loader::ReadIndex(const wchar_t* file) {
    auto places =
        Resource::ResourceInstance().OpenReader(file)->Read<std::map<uint32_t, FilePosData>>(L"IndexedManager");
    position += sizeof(uint32_t); // an empty table is just its size
    // The map is sorted by hash, not by place, so the furthest end has to be searched for. From
    // position 100 an empty table leads to 104, and places ending at 230 and 150 lead to 230.
    for (const auto& [hash, place] : places) position = std::max(position, place.EndPos);
    reader.reset();
    return places;
}

void Loader::WriteIndex(const wchar_t* file, const std::map<uint32_t, FilePosData>& places) {
    Serializer::SaveRecords(folder + L'/' + file, [&](Stream& f) { f.Write(L"IndexedManager", places); });
}

}
