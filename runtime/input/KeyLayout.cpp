#include "runtime/input/KeyLayout.h"

#include "base/fileio/DamagedFile.h"
#include "base/xml/Parser.h"
#include "runtime/resource/Resource.h"

#include <algorithm>

namespace Kesk::Input {

static std::vector<KeyBinding> Parse(std::string_view text, const std::wstring& file) {
    std::vector<KeyBinding> bindings;
    Xml::Parser document(text, file);
    for (const Xml::Element* line : document.FindElements(L"KeyInput"))
        bindings.push_back({line->Get(L"Code"), line->Get(L"Ext"), line->Get(L"Phase"), line->Get(L"Group"),
            line->Get(L"CommandLine")});
    if (bindings.empty()) throw Fail<FileIO::DamagedFileException>(L"%s names no key", file);
    return bindings;
}

std::vector<KeyBinding> ReadKeyLayout(const std::wstring& file) {
    const Resource::Library& files = Resource::ResourceInstance();
    std::vector<KeyBinding> layout = files.Load(file, [&](std::string_view text) { return Parse(text, file); });
    std::vector<KeyBinding> unknown;
    for (const KeyBinding& shipped : Parse(files.ReadOldest(file), file)) {
        bool isKnown = false;
        for (KeyBinding& own : layout)
            if (own.CommandLine == shipped.CommandLine) {
                own.Group = shipped.Group;
                isKnown = true;
            }
        if (!isKnown) unknown.push_back(shipped);
    }
    for (const KeyBinding& command : unknown)
        std::erase_if(layout, [&](auto& own) { return own.Code == command.Code; });
    layout.insert(layout.end(), unknown.begin(), unknown.end());
    return layout;
}

}
