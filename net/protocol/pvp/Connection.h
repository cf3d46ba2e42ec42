#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Pvp::ToServer {

struct Auth {
    static constexpr auto TypeName = L"Auth";
    std::wstring SecuKey;

    void Fields(Stream& f) { f(L"SecuKey", SecuKey); }
};

struct Alive {
    static constexpr auto TypeName = L"Alive";
    void Fields(Stream&) {}
};

struct PvpMissionCleared {
    static constexpr auto TypeName = L"PvpMissionCleared";
    void Fields(Stream&) {}
};

struct StageDisconnected {
    static constexpr auto TypeName = L"StageDisconnected";
    void Fields(Stream&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::FromServer {

struct Auth {
    static constexpr auto TypeName = L"Auth";
    uint32_t Result = 0;
    TeamMember UserInfo;

    void Fields(Stream& f) {
        f(L"Result", Result);
        f(L"UserInfo", UserInfo);
    }
};

using ToServer::Alive;

struct Error {
    static constexpr auto TypeName = L"Error";
    uint32_t Message = 0;
    std::wstring Parameter;

    void Fields(Stream& f) {
        f(L"Message", Message);
        f(L"Parameter", Parameter);
    }
};

using ToServer::PvpMissionCleared;

}
