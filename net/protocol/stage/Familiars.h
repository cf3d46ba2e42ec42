/*
 * Requests that change a familiar's formation or give it an order, and the server's message that
 * ties a tamed familiar to its owner. The requests carry the Familiar:: prefix in their TypeName,
 * while Tame has none.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer::Familiar {

struct ChangeFormation {
    static constexpr auto TypeName = L"Familiar::ChangeFormation";
    uint32_t FormationTo = 0;

    void Fields(auto& f) { f(L"FormationTo", FormationTo); }
};

struct Command {
    /* Orders run from 0 to 4, so a Sign left at its default equals Attack. */
    enum Order : uint32_t { Attack, Come, Guard, Praise, Vanish };

    static constexpr auto TypeName = L"Familiar::Command";
    uint16_t TargetIndex = 0;
    uint32_t Sign = 0;

    void Fields(auto& f) {
        f(L"TargetIndex", TargetIndex);
        f(L"Sign", Sign);
    }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct Tame {
    static constexpr auto TypeName = L"Tame";
    uint32_t OwnerSerial = 0, TamedSerial = 0, FamiliarType = 0;
    std::wstring TamedName;

    void Fields(auto& f) {
        f(L"OwnerSerial", OwnerSerial);
        f(L"TamedSerial", TamedSerial);
        f(L"FamiliarType", FamiliarType);
        f(L"TamedName", TamedName);
    }
};

}
