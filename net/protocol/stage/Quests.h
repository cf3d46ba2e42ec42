/*
 * Describes the quest messages that pass between client and server, as plain records with default
 * values. Each record gives its name in TypeName and hands its members by reference, with their
 * field names, to a visitor f, so one Fields can serve for reading as well as writing. Some names
 * occur in both directions, with the same content for Drop but different content for ActivityItem,
 * so a name identifies a record only together with its direction.
 */
#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer::Quest {

struct Accept {
    static constexpr auto TypeName = L"Quest::Accept";
    uint32_t QuestHash = 0, SelectRewardIndex = 0;

    void Fields(auto& f) {
        f(L"QuestHash", QuestHash);
        f(L"SelectRewardIndex", SelectRewardIndex);
    }
};

struct Complete {
    static constexpr auto TypeName = L"Quest::Complete";
    uint32_t QuestHash = 0, SelectRewardIndex = 0;

    void Fields(auto& f) {
        f(L"QuestHash", QuestHash);
        f(L"SelectRewardIndex", SelectRewardIndex);
    }
};

struct Drop {
    static constexpr auto TypeName = L"Quest::Drop";
    uint32_t QuestHash = 0;

    void Fields(auto& f) { f(L"QuestHash", QuestHash); }
};

struct ActivityItem {
    static constexpr auto TypeName = L"Quest::ActivityItem";
    uint32_t QuestHash = 0;

    void Fields(auto& f) { f(L"QuestHash", QuestHash); }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer::Quest {

struct WorkingList {
    static constexpr auto TypeName = L"Quest::WorkingList";
    /* The type needs its Vorxen:: because plain Quest means the enclosing namespace here. */
    std::vector<Vorxen::Quest> Quests;

    void Fields(auto& f) { f(L"Quests", Quests); }
};

struct CompletedList {
    static constexpr auto TypeName = L"Quest::CompletedList";
    /* A key occurs once, and the map goes through its keys in rising order. */
    std::map<uint32_t, uint32_t> Quests;

    void Fields(auto& f) { f(L"Quests", Quests); }
};

struct Offer {
    static constexpr auto TypeName = L"Quest::Offer";
    uint32_t QuestHash = 0;

    void Fields(auto& f) { f(L"QuestHash", QuestHash); }
};

struct Error {
    /* Result carries these as plain numbers, so they must keep their values: 2 is left out, which
       makes ItemMissing 4 and BagsFull 14. */
    enum Refusal : uint32_t {
        NoRefusal,
        UnknownQuest,
        WrongStatus = 3,
        ItemMissing,
        LicenseMissing,
        MoneyMissing,
        WrongLocation,
        PrecedingQuestMissing,
        AlreadyCompleted,
        AlreadyWorking,
        CompletedTooOften,
        ListFull,
        NoRewardChosen,
        BagsFull,
    };

    static constexpr auto TypeName = L"Quest::Error";
    uint32_t QuestHash = 0, Result = 0;

    void Fields(auto& f) {
        f(L"QuestHash", QuestHash);
        f(L"Result", Result);
    }
};

struct ChangeState {
    static constexpr auto TypeName = L"Quest::ChangeState";
    uint32_t QuestHash = 0;
    uint8_t NewState = 0;

    void Fields(auto& f) {
        f(L"QuestHash", QuestHash);
        f(L"NewState", NewState);
    }
};

using ToServer::Quest::Drop;

struct Update {
    static constexpr auto TypeName = L"Quest::Update";
    Vorxen::Quest Quest;

    void Fields(auto& f) { f(L"Quest", Quest); }
};

/* Unlike the record of the same name to the server it carries no hash, so its arrival is all it
   tells. */
struct ActivityItem {
    static constexpr auto TypeName = L"Quest::ActivityItem";
    void Fields(auto&) {}
};

struct ShowDetailWindow {
    static constexpr auto TypeName = L"Quest::ShowDetailWindow";
    uint32_t QuestHash = 0, Result = 0;

    void Fields(auto& f) {
        f(L"QuestHash", QuestHash);
        f(L"Result", Result);
    }
};

}
