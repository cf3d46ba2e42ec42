#pragma once

#include "base/DateTime.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct Stage {
    static constexpr auto TypeName = L"Stage";
    std::wstring secukey;
    uint32_t Version = 0;

    void Fields(auto& f) {
        f(L"secukey", secukey);
        f(L"Version", Version);
    }
};

struct Alive {
    static constexpr auto TypeName = L"Alive";
    uint32_t EncryptKey = 0;

    void Fields(auto& f) { f(L"EncryptKey", EncryptKey); }
};

struct LoadEnd {
    static constexpr auto TypeName = L"LoadEnd";
    float progress = -1;

    void Fields(auto& f) { f.Optional(L"progress", progress); }
};

struct ListQuickSlot {
    static constexpr auto TypeName = L"ListQuickSlot";
    void Fields(auto&) {}
};

struct Join {
    static constexpr auto TypeName = L"Join";
    void Fields(auto&) {}
};

struct Terminate {
    static constexpr auto TypeName = L"Terminate";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct Way {
    static constexpr auto TypeName = L"Way";
    uint32_t EncryptKey = 0;

    void Fields(auto& f) { f(L"EncryptKey", EncryptKey); }
};

struct Stage {
    static constexpr auto TypeName = L"Stage";
    std::wstring charactername;
    StageLocation targetStage;

    void Fields(auto& f) {
        f(L"charactername", charactername);
        f(L"targetStage", targetStage);
    }
};

struct LoadEnd {
    static constexpr auto TypeName = L"LoadEnd";
    std::wstring charName;
    float progress = 0;

    void Fields(auto& f) {
        f(L"charName", charName);
        f(L"progress", progress);
    }
};

struct Error {
    static constexpr auto TypeName = L"Error";
    int32_t errorcode = 0;
    std::wstring errorstring;

    void Fields(auto& f) {
        f(L"errorcode", errorcode);
        f(L"errorstring", errorstring);
    }
};

struct Terminate {
    static constexpr auto TypeName = L"Terminate";
    uint32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

struct StageMove {
    static constexpr auto TypeName = L"StageMove";
    std::string serverAddress;
    int32_t portNumber = 0;
    std::string keyCode;

    void Fields(auto& f) {
        f(L"serverAddress", serverAddress);
        f(L"portNumber", portNumber);
        f(L"keyCode", keyCode);
    }
};

struct Pause {
    static constexpr auto TypeName = L"Pause";
    bool Paused = false;

    void Fields(auto& f) { f(L"Paused", Paused); }
};

struct CharacterInfo {
    static constexpr auto TypeName = L"CharacterInfo";
    uint32_t classtype = 0;
    uint16_t level = 0;
    uint32_t xp = 0;
    uint16_t pvpLevel = 0;
    uint32_t pvpXp = 0, money = 0;
    uint16_t life = 0, skillpoint = 0;
    bool IsSpectator = false;

    void Fields(auto& f) {
        f(L"classtype", classtype);
        f(L"level", level);
        f(L"xp", xp);
        f(L"pvpLevel", pvpLevel);
        f(L"pvpXp", pvpXp);
        f(L"money", money);
        f(L"life", life);
        f(L"skillpoint", skillpoint);
        f(L"IsSpectator", IsSpectator);
    }
};

struct CharacterSlot {
    static constexpr auto TypeName = L"CharacterSlot";
    uint32_t NumberOfSlots = 0;

    void Fields(auto& f) { f(L"NumberOfSlots", NumberOfSlots); }
};

struct AcquireLicense {
    static constexpr auto TypeName = L"AcquireLicense";
    uint32_t serial = 0;
    StageLocation stageLicense;

    void Fields(auto& f) {
        f(L"serial", serial);
        f(L"stageLicense", stageLicense);
    }
};

struct AcquireCharacterLicense {
    static constexpr auto TypeName = L"AcquireCharacterLicense";
    uint32_t CharacterClass = 0;

    void Fields(auto& f) { f(L"CharacterClass", CharacterClass); }
};

struct AskContinueStage {
    static constexpr auto TypeName = L"AskContinueStage";
    void Fields(auto&) {}
};

struct PvpMissionCleared {
    static constexpr auto TypeName = L"PvpMissionCleared";
    void Fields(auto&) {}
};

namespace Dailyitem {

struct ConnectedWeek {
    static constexpr auto TypeName = L"Dailyitem::ConnectedWeek";
    uint32_t Week = 0;
    DateTime::Date ConnectedDate;

    void Fields(auto& f) {
        f(L"Week", Week);
        f(L"ConnectedDate", ConnectedDate);
    }
};

}

}
