#pragma once

#include "net/protocol/PvpRecords.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Lobby::ToServer {

struct QuickJoinStage {
    static constexpr auto TypeName = L"QuickJoinStage";
    StageLocation Stage;

    void Fields(auto& f) { f(L"Stage", Stage); }
};

struct CreateStage {
    static constexpr auto TypeName = L"CreateStage";
    StageLocation Stage;
    std::wstring Password;

    void Fields(auto& f) {
        f(L"Stage", Stage);
        f(L"Password", Password);
    }
};

struct JoinStage {
    static constexpr auto TypeName = L"JoinStage";
    std::wstring Password;

    void Fields(auto& f) { f(L"Password", Password); }
};

struct ListSquareStatus {
    static constexpr auto TypeName = L"ListSquareStatus";
    void Fields(auto&) {}
};

struct JoinSquare {
    static constexpr auto TypeName = L"JoinSquare";
    std::wstring SquareName;

    void Fields(auto& f) { f(L"SquareName", SquareName); }
};

struct ListPvpChannels {
    static constexpr auto TypeName = L"ListPvpChannels";
    void Fields(auto&) {}
};

struct JoinPvpChannel {
    static constexpr auto TypeName = L"JoinPvpChannel";
    std::wstring ChannelName;

    void Fields(auto& f) { f(L"ChannelName", ChannelName); }
};

}

namespace Kesk::Vorxen::Net::Protocol::Lobby::FromServer {

struct Join {
    enum Refusal { Playing = 1, NameTaken, WrongName, NoStage, Locked, Full, NoneFree, NoServer, NoResponse = 255 };

    static constexpr auto TypeName = L"Join";
    int32_t Result = 0;
    std::string ServerIp;
    uint16_t Port = 0;
    std::string KeyCode;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"ServerIp", ServerIp);
        f(L"Port", Port);
        f(L"KeyCode", KeyCode);
    }
};

struct ListSquareStatus {
    static constexpr auto TypeName = L"ListSquareStatus";
    int32_t Result = 0;
    std::vector<SquareInfo> SuqareList;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"SuqareList", SuqareList);
    }
};

struct ListPvpChannels {
    static constexpr auto TypeName = L"ListPvpChannels";
    uint32_t Result = 0;
    std::vector<PvpChannelInfo> Channels;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"Channels", Channels);
    }
};

struct JoinPvpChannel {
    enum Refusal : uint32_t { AlreadyConnected = 1, WrongName, NoResponse = 255 };

    static constexpr auto TypeName = L"JoinPvpChannel";
    uint32_t Result = 0;
    std::string ServerIp;
    uint16_t Port = 0;
    std::wstring KeyCode;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"ServerIp", ServerIp);
        f(L"Port", Port);
        f(L"KeyCode", KeyCode);
    }
};

}
