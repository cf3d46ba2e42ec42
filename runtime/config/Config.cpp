/*
 * Keeps settings as texts in one map, filled from XML files and asked by section and key. Load
 * stores through Set, so a file loaded later replaces the values of the same name.
 */
#include "runtime/config/Config.h"

#include "base/Find.h"
#include "base/fileio/FileIO.h"
#include "base/xml/Parser.h"

namespace Kesk::Config {

// Set and Find both build their key here, so upper and lower case don't matter: "option" and
// "masterVolume" become "option/mastervolume".
static std::wstring NameOf(std::wstring_view section, std::wstring_view key) {
    return StringUtil::ToLower(std::wstring(section) + L'/' + std::wstring(key));
}

void Store::Load(const std::wstring& path) {
    Xml::Parser document(FileIO::ReadWholeFile(path), path);
    for (const Xml::Element& root : document.GetRoot())
        for (const Xml::Element& section : root) {
            std::wstring name = section.GetName();
            for (const auto& [key, value] : section.GetAttributes())
                if (key != L"version" && key != L"type") Set(name, key, value);
            for (const Xml::Element& entry : section)
                if (entry.Find(L"value")) Set(name, entry.GetName(), entry.Get(L"value"));
        }
}

const std::wstring* Store::Find(std::wstring_view section, std::wstring_view key) const {
    return Kesk::Find(values, NameOf(section, key));
}

void Store::Set(std::wstring_view section, std::wstring_view key, std::wstring value) {
    values[NameOf(section, key)] = std::move(value);
}

Store& ConfigInstance() {
    static Store store;
    return store;
}

}
