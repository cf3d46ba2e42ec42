#pragma once

#include "tests/hostile/Dice.h"

#include <string>
#include <vector>

namespace Kesk::Tests {

// Makes well-formed messages of a server out of true values, wrong ones and absurd ones.
class Forger {
public:
    enum Server { Lobby, Pvp, Stage };

    struct Message {
        std::wstring name;
        std::vector<std::byte> frame;
    };

    Forger();

    Message Forge(Server server);
    std::wstring ForgeText(const std::wstring& field = {});

    Dice dice;
    std::vector<uint32_t> serials{1};                                      // of what is there
    std::vector<std::wstring> names{L"Tova", L"Bram", L"Nils", L"Nobody"}; // likewise

private:
    friend struct Filler;

    int64_t ForgeNumber(const std::wstring& field);
    float ForgeFloat(float usual);

    std::vector<std::pair<std::wstring, std::vector<uint32_t>>> hashes; // of the data, by a part of a field's name
};

}
