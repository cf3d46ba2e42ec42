#pragma once

#include "gui/pvp/IPvPGUI.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

bool IsLocalName(const std::wstring& characterName);

// The room that the player is in: who is in which team, and whether they can start.
struct Room {
    struct Member {
        TeamMember user;
        uint32_t team = Spectator;
        bool ready = false;
    };

    // The player is in it then. Members who were ready stay so.
    void Initialize(const PvpRoomInfo& newInfo, const IPvPGUI::Teams& teams, const std::vector<TeamMember>& spectators);
    void AddUser(const TeamMember& user, uint32_t team);
    void RemoveUser(const std::wstring& name);
    void InitPlayerTeam(const std::wstring& name, uint32_t team);
    void InitOwner(const std::wstring& name);

    Member* Find(const std::wstring& name);
    const Member* Find(const std::wstring& name) const { return const_cast<Room*>(this)->Find(name); }
    std::vector<Member> GetTeam(uint32_t team) const;

    // A spectator, until the server has named the player.
    Member GetLocal() const;
    bool IsOwner() const { return IsLocalName(info.Owner); }
    bool IsPlaying() const { return info.RoomStatus == PvpRoomInfo::Playing; }
    bool IsBattleGround() const;

    bool AreTeamsBalanced() const;
    bool AreAllReady() const;
    std::optional<uint32_t> FindFreeTeam() const;

    // Whether all players may play there.
    bool IsThisMapAvailableForChange(StageLocation map) const;

    // Draws one of those that also fit the room's mode and size.
    std::optional<StageLocation> GetAvailableRandomMap() const;

    PvpRoomInfo info;
    std::vector<Member> members; // as they came into their teams
    bool joined = false;         // else the player is in none
};

}
