#pragma once

#include "tools/options/values/FontData.h"

#include <vector>

namespace Kesk::Options {

// A command of a key layout with all its keys and joypad buttons.
struct KeyInput {
    std::wstring CommandLine, Ext, Phase, Group;
    std::vector<std::wstring> Code;

    bool operator==(const KeyInput&) const = default;
};

// A row of the key page.
struct KeyInfo {
    static constexpr auto TypeName = L"KeyInfo";
    enum Target { Client = 1, Square = 2 };
    int32_t IconNumber = 0;
    std::wstring Description, CommandLine;
    int32_t WriteTarget = 0;

    void Fields(auto& f) {
        f(L"IconNumber", IconNumber);
        f(L"Description", Description);
        f(L"CommandLine", CommandLine);
        f(L"WriteTarget", WriteTarget);
        if (f.reading) Description = Locale::LocalizeText(Description);
    }
};

struct KeyOptionsConfig {
    static constexpr auto TypeName = L"KeyOptionsConfig";
    std::wstring ClientFilename, SquareFilename, DefaultFilename, IconFilename;
    FontData DefaultFont, BoldFont;

    void Fields(auto& f) {
        f(L"ClientFilename", ClientFilename);
        f(L"SquareFilename", SquareFilename);
        f(L"DefaultFilename", DefaultFilename);
        f(L"IconFilename", IconFilename);
        f(L"DefaultFont", DefaultFont);
        f(L"BoldFont", BoldFont);
    }
};

struct KeySettings {
    explicit KeySettings(const std::wstring& keyOptionsFile);

    // The commands that the default layout knows get its keys.
    void ApplyDefaults();

    KeyOptionsConfig config;
    std::vector<KeyInfo> infos;
    std::vector<KeyInput> client, square;
};

// Read through the resources, written into the working directory, where the game looks first.
std::vector<KeyInput> ReadKeyInputs(const std::wstring& file);
void WriteKeyInputs(const std::wstring& file, const std::vector<KeyInput>& inputs);

// "U released" goes with the row "U pressed".
bool MatchesCommand(const std::wstring& command, const KeyInput& input);

}
