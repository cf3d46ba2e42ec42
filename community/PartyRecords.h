#pragma once

#include "base/Names.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Community {

constexpr int MaxRoomUsers = 8;
constexpr size_t MaxNameLength = 16; // of a player

// A party room: one IRC channel.
struct CommunityRoomInfo {
    std::wstring channel, title;
    int category = 0;
    int userCount = 0, maxUsers = MaxRoomUsers;
    std::wstring key; // the password, known to members only
    bool locked = false;
    int lowLevel = 0, highLevel = 0;

    bool HasLevelLimit() const { return lowLevel && highLevel; }
};

// A member of a party room.
struct PlayerInfo {
    enum State { NotReady = 0, Ready = 2, Master = 4 };

    std::wstring name;
    int classType = 1;
    uint16_t level = 0, pvpLevel = 0, lives = 0;
    bool pcRoom = false;
    State state = NotReady;
    std::vector<StageLocation> licenses = {{StringUtil::Hash(L"NormalScenario"), 0}};
};

using PartyPlayerRegistry = std::map<std::wstring, PlayerInfo, StringUtil::NameOrder>;

// What one screen tells the same screen of another player, inside a private message.
struct ControlChatInfo {
    std::wstring command;
    std::vector<std::wstring> parameters;

    std::wstring ToString() const;
    static bool IsControlChat(const std::wstring& text);
    static ControlChatInfo Parse(const std::wstring& text);
};

}
