#pragma once

#include <string>
#include <vector>

namespace Kesk::Input {

// A line of a key layout: what a key does.
struct KeyBinding {
    std::wstring Code, Ext, Phase, Group, CommandLine;
};

// The player's own layout, which the options tool writes, says only which keys the commands have. Their groups, and the
// commands that it doesn't know yet, are those that the game came with.
std::vector<KeyBinding> ReadKeyLayout(const std::wstring& file);

}
