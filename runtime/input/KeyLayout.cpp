/*
 * Reads a layout and, where it takes the place of a shipped one, completes it from that. Commands
 * are matched by their command line, and the shipped file decides their groups.
 */
#include "runtime/input/KeyLayout.h"

#include "base/xml/Parser.h"
#include "runtime/resource/Resource.h"

#include <algorithm>

namespace Kesk::Input {

std::vector<KeyBinding> ReadKeyLayout(const std::wstring& file) {
    auto parse = [&](std::string_view bytes) {
        std::vector<KeyBinding> bindings;
        Xml::Parser document(bytes, file);
        for (const Xml::Element* line : document.FindElements(L"KeyInput"))
            bindings.push_back({line->Get(L"Code"), line->Get(L"Ext"), line->Get(L"Phase"), line->Get(L"Group"),
                line->Get(L"CommandLine")});
        if (bindings.empty()) throw Fail<FileIO::DamagedFileException>(L"%s names no key", file);
        return bindings;
    };
    std::vector<KeyBinding> layout = Resource::ResourceInstance().Load(file, parse), unknown;
    std::wstring shipped = Resource::ResourceInstance().FindReplaced(file);
    if (shipped.empty()) return layout;
    for (const KeyBinding& standard : parse(FileIO::ReadWholeFile(shipped))) {
        bool isKnown = false;
        // The loop doesn't stop at the first match, because a command may have several keys, which
        // all need the group.
        for (KeyBinding& own : layout)
            if (own.CommandLine == standard.CommandLine) {
                own.Group = standard.Group;
                isKnown = true;
            }
        if (!isKnown) unknown.push_back(standard);
    }
    // A new command takes its standard key from the player's line, which stays in the list with an
    // empty code and so binds nothing.
    for (const KeyBinding& command : unknown)
        for (KeyBinding& own : layout)
            if (own.Code == command.Code) own.Code.clear();
    layout.insert(layout.end(), unknown.begin(), unknown.end());
    return layout;
}

}
