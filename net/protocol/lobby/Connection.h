#pragma once

#include "base/DateTime.h"

namespace Kesk::Vorxen::Net::Protocol::Lobby::ToServer {

struct Alive {
    static constexpr auto TypeName = L"Alive";
    uint32_t Index = 0, Value1 = 0, Value2 = 0, Value3 = 0;

    void Fields(auto& f) {
        f(L"Index", Index);
        f(L"Value1", Value1);
        f(L"Value2", Value2);
        f(L"Value3", Value3);
    }
};

struct Head {
    static constexpr auto TypeName = L"Head";
    uint16_t ProtocolVersion = 0;
    std::vector<std::string> Checksums;

    void Fields(auto& f) {
        f(L"ProtocolVersion", ProtocolVersion);
        f(L"Checksums", Checksums);
    }
};

struct Auth {
    static constexpr auto TypeName = L"Auth";
    std::wstring AccountId;
    std::string EncryptedPassword;
    bool IsGarnoLogin = false;

    void Fields(auto& f) {
        f(L"AccountId", AccountId);
        f(L"EncryptedPassword", EncryptedPassword);
        f(L"IsGarnoLogin", IsGarnoLogin);
    }
};

struct Terminate {
    static constexpr auto TypeName = L"Terminate";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Lobby::FromServer {

struct Error {
    enum Kind : int32_t { InvalidCafe = 1, NoCafeAddress, CafeTimeNotice, CafeTimeWarning, Full = 6 };

    static constexpr auto TypeName = L"Error";
    int32_t Message = 0;
    std::wstring Parameter;

    void Fields(auto& f) {
        f(L"Message", Message);
        f(L"Parameter", Parameter);
    }
};

struct Head {
    static constexpr auto TypeName = L"Head";
    int32_t Result = 0;
    DateTime ServerTime;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"ServerTime", ServerTime);
    }
};

struct Auth {
    enum Refusal : int32_t { NoAccount = 1, WrongPassword, Deleted, Blocked, InLobby, InStage };

    static constexpr auto TypeName = L"Auth";
    int32_t Result = 0;
    std::wstring AccountId;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"AccountId", AccountId);
    }
};

struct Terminate {
    static constexpr auto TypeName = L"Terminate";
    int32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

using ToServer::Alive;

}
