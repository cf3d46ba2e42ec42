#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Pvp::ToServer {

struct Auth {
    static constexpr auto TypeName = L"Auth";
    std::wstring SecuKey;

    void Fields(auto& f) { f(L"SecuKey", SecuKey); }
};

struct Alive {
    static constexpr auto TypeName = L"Alive";
    void Fields(auto&) {}
};

struct PvpMissionCleared {
    static constexpr auto TypeName = L"PvpMissionCleared";
    void Fields(auto&) {}
};

struct StageDisconnected {
    static constexpr auto TypeName = L"StageDisconnected";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::FromServer {

struct Auth {
    enum Refusal : uint32_t { NotRegistered = 1, AlreadyConnected };

    static constexpr auto TypeName = L"Auth";
    uint32_t Result = 0;
    TeamMember UserInfo;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"UserInfo", UserInfo);
    }
};

using ToServer::Alive;

struct Error {
    static constexpr auto TypeName = L"Error";
    uint32_t Message = 0;
    std::wstring Parameter;

    void Fields(auto& f) {
        f(L"Message", Message);
        f(L"Parameter", Parameter);
    }
};

using ToServer::PvpMissionCleared;

}
