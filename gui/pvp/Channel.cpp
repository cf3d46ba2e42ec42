/*
 * Tracks which users are in a channel and in which of its rooms, as one flat list searched by
 * character name. Adding or listing a user first removes the old entry, so a user who moves isn't
 * listed twice.
 */
#include "gui/pvp/Channel.h"

#include "base/Find.h"

#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Users missing from the new list stay in the channel but leave the room. If room 3 held A and B
// and the list names B and C, A goes to room 0, and B and C are in 3.
void Channel::SetUsers(uint32_t room, const std::vector<TeamMember>& listed) {
    constexpr uint32_t Elsewhere = 0;
    std::set<std::wstring_view> names;
    for (const TeamMember& user : listed) names.insert(user.CharacterName);
    std::erase_if(users, [&](const User& user) { return names.contains(user.info.CharacterName); });
    for (User& user : users)
        if (user.room == room) user.room = Elsewhere;
    for (const TeamMember& user : listed) users.push_back({user, room});
}

void Channel::AddUser(const TeamMember& user, uint32_t room) {
    RemoveUser(user.CharacterName);
    users.push_back({user, room});
}

bool Channel::MoveUser(const std::wstring& name, uint32_t room) {
    const TeamMember* known = FindUser(name);
    // The copy is needed because AddUser erases the entry that known points to.
    if (known) AddUser(TeamMember(*known), room);
    return known;
}

bool Channel::RemoveUser(const std::wstring& name) {
    return std::erase_if(users, [&](const User& user) { return user.info.CharacterName == name; });
}

const TeamMember* Channel::FindUser(const std::wstring& name) const {
    auto found = std::ranges::find_if(users, [&](const User& user) { return user.info.CharacterName == name; });
    return found == users.end() ? nullptr : &found->info;
}

std::vector<TeamMember> Channel::GetUsers(uint32_t room) const {
    std::vector<TeamMember> found;
    for (const User& user : users)
        if (user.room == room) found.push_back(user.info);
    return found;
}

std::vector<TeamMember> Channel::GetGuildMates(const std::wstring& name) const {
    const GarnoGuildInfo* own = Find(guildPlayers, name);
    std::vector<TeamMember> mates;
    // The result is empty if the player has no guild entry. Guild members who aren't in the
    // channel are skipped, and the player is included if present.
    for (const auto& [mate, guild] : guildPlayers)
        if (const TeamMember* user = FindUser(mate); own && user && guild.GuildOid == own->GuildOid)
            mates.push_back(*user);
    return mates;
}

}
