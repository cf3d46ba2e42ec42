/*
 * Holds settings as a flat map from dotted keys to text and converts it from and to nested XML.
 * Read builds a map of its own that Load and LoadOwn merge into values, so a document that can't
 * be read changes nothing, and a later file overrides the same keys of an earlier one. Reading,
 * lookup and deletion all pass keys through Spell, so with Lowered they match in any case.
 */
#include "tools/options/values/XmlHandler.h"

#include "base/Find.h"
#include "base/fileio/UserFile.h"
#include "base/xml/Escape.h"
#include "runtime/resource/Resource.h"
#include "tools/options/values/Messages.h"
#include "tools/options/values/XmlAsyncReader.h"

namespace Kesk::Options {

using Serializer::XmlAsyncReader;

std::wstring Escape(const std::wstring& text) { return StringUtil::FromUtf8(Xml::Escape(StringUtil::ToUtf8(text))); }

void SaveUtf16(const std::wstring& file, const std::wstring& text) {
    // The byte order mark comes first, then each unit with its low byte in front: "A" becomes 41
    // 00.
    std::string bytes = "\xFF\xFE";
    for (wchar_t unit : text) bytes += {char(unit), char(unit >> 8)};
    FileIO::SaveUserFile(file, bytes);
}

std::wstring XmlHandler::Spell(const std::wstring& key) const {
    return keys == Lowered ? StringUtil::ToLower(key) : key;
}

XmlHandler::Values XmlHandler::Read(std::string_view document, const std::wstring& file) const {
    Values read;
    try {
        Serializer::ReadXmlAsync(document, [&](const XmlAsyncReader::Element& element) {
            // An element graphics below the root, with a child width whose value is 800, gives
            // "graphics.width" = "800".
            for (const auto& [name, entry] : element.entries) read[Spell(element.path + L'.' + name)] = entry.value;
            return XmlAsyncReader::GoOn;
        });
    } catch (const Exception& error) { throw Fail(L"%s [%s]", error.What(), file); }
    return read;
}

void XmlHandler::Load(const std::wstring& file) {
    auto read = [&](std::string_view document) { return Read(document, file); };
    for (auto& [key, value] : Resource::ResourceInstance().Load(file, read)) values[key] = value;
}

void XmlHandler::LoadOwn(const std::wstring& file) {
    auto read = [&](std::string_view document) { return Read(document, file); };
    for (auto& [key, value] : FileIO::LoadUserFile(file, read)) values[key] = value;
}

bool XmlHandler::Save(const std::wstring& file, const std::wstring& root) const {
    if (!ConfirmWritable(file)) return false;
    Log(Level::Info, L" Writing File(%s). ", file);
    const std::wstring rootName = root.empty() ? L"kesk" : root;
    std::wstring text = L'<' + rootName + L">\r\n";
    std::vector<std::wstring> open;
    // Indents by the groups open at the time of the call. An opening tag is written before its
    // push and a closing one after its pop, so the two line up.
    auto write = [&](const std::wstring& tag) { text += std::wstring(open.size() + 2, L'\t') + L'<' + tag + L">\r\n"; };
    auto closeBehind = [&](size_t kept) {
        while (open.size() > kept) {
            std::wstring group = std::move(open.back());
            open.pop_back();
            write(L'/' + group);
        }
    };
    for (const auto& [key, value] : values) {
        std::vector<std::wstring> groups = StringUtil::Split(key, L'.');
        std::wstring name = std::move(groups.back());
        groups.pop_back();
        // Keeps the groups shared with the previous key. With a and b open and the key a.c.x, b is
        // closed, a stays and c is opened. Keys of one group have to follow each other, or the
        // group would be written twice.
        closeBehind(size_t(std::ranges::mismatch(open, groups).in1 - open.begin()));
        while (open.size() < groups.size()) {
            write(groups[open.size()]);
            open.push_back(groups[open.size()]);
        }
        write(name + L" value=\"" + Escape(value) + L"\" /");
    }
    closeBehind(0);
    SaveUtf16(file, text + L"</" + rootName + L">\r\n");
    return true;
}

const std::wstring& XmlHandler::GetValue(const std::wstring& key) const {
    const std::wstring* value = Find(values, Spell(key));
    if (!value) throw Fail(L"Not Exist Parameter: %s", key);
    return *value;
}

void XmlHandler::DeleteParameter(const std::wstring& key) {
    // Throws for a missing key, so a caller that isn't sure asks Exists first, as GameOptionConfig
    // does.
    if (!values.erase(Spell(key))) throw Fail(L"Not Exist KeyName ( %s ). ", key);
}

}
