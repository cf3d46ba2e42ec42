#pragma once

#include "net/protocol/GuildRecords.h"
#include "net/protocol/PlayerRecords.h"

#include <map>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Who is in the player's PvP channel, as far as the server has named them.
class Channel {
public:
    // Who is in this room, or in the channel itself (NoRoom). Others who were there before have gone elsewhere.
    void SetUsers(uint32_t room, const std::vector<TeamMember>& listed);
    void AddUser(const TeamMember& user, uint32_t room);

    // False when nobody bears that name.
    bool MoveUser(const std::wstring& name, uint32_t room);
    bool RemoveUser(const std::wstring& name);

    const TeamMember* FindUser(const std::wstring& name) const;
    std::vector<TeamMember> GetUsers(uint32_t room) const;
    std::vector<TeamMember> GetGuildMates(const std::wstring& name) const; // and this player

    std::map<std::wstring, GarnoGuildInfo> guildPlayers;

private:
    struct User {
        TeamMember info;
        uint32_t room;
    };
    std::vector<User> users; // as they came there
};

}
