#pragma once

#include "net/protocol/Constants.h"

#include <string_view>

namespace Kesk::Vorxen::Practice {

// A character that the server plays, so that a player alone has company. It can be in all places at once.
struct Resident {
    static constexpr float Delay = 0.5f; // of its answers, in seconds

    const wchar_t* name;
    Constants::ClassType classType;
    uint16_t level;
    bool agrees; // to whatever it is asked for
};

inline constexpr Resident Residents[] = {
    {L"Tova", Constants::Vire, 12, true}, {L"Bram", Constants::Dore, 10, true}, {L"Nils", Constants::Dod, 7, false}};
inline constexpr const Resident &Tova = Residents[0], &Bram = Residents[1], &Nils = Residents[2];

// Null for any other name.
constexpr const Resident* FindResident(std::wstring_view name) {
    for (const Resident& resident : Residents)
        if (resident.name == name) return &resident;
    return nullptr;
}

}
