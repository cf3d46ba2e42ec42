#include "Info/Loader.h"

#include "base/serializer/RecordFile.h"
#include "base/xml/Parser.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Database {

void Loader::Begin(const wchar_t* cacheName) {
    End();
    this->cacheName = cacheName;
    if (mode == Write) writer.emplace();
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
    if (!reader) reader = cache->OpenReader({position, UINT32_MAX});
    fields(*reader);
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
            Xml::Parser document(text);
            auto lists = document.FindElements(element);
            if (lists.empty()) return;
            for (const Xml::Element& entry : *lists.front()) paths.push_back(entry.Get(L"path"));
        } catch (const Xml::XmlException& error) {
            Log(Level::Trace, L"[%s] XML Parsing Error.[%s]", nameInLog, error.GetErrorString());
            if (problems) throw;
        }
    });
    return paths;
}

void Loader::ReadXml(const std::wstring& file, const std::function<void(Stream&)>& fields) {
    Try(file, [&] { fields(*Resource::ResourceInstance().OpenReader(file)); });
}

void Loader::Try(const std::wstring& file, const std::function<void()>& step) {
    try {
        step();
    } catch (const Exception& error) {
        if (!problems) throw;
        problems->push_back(Format(L"%s: %s", file, error.What()));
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
    for (const auto& [hash, place] : places) position = std::max(position, place.EndPos);
    reader.reset();
    return places;
}

void Loader::WriteIndex(const wchar_t* file, const std::map<uint32_t, FilePosData>& places) {
    Serializer::SaveRecords(folder + L'/' + file, [&](Stream& f) { f.Write(L"IndexedManager", places); });
}

}
