/*
 * Keeps the local copy of a PvP room's members and answers whether a match or a map is possible.
 * AddUser is the one way into the list: Initialize and InitPlayerTeam go through it and then set
 * the ready flag on the last member. The checks on balance, readiness and maps read the same list
 * and mostly leave spectators out.
 */
#include "gui/pvp/Room.h"

#include "base/Log.h"
#include "base/Random.h"
#include "gui/core/GUIManager.h"
#include "gui/pvp/PvpStageTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

bool IsLocalName(const std::wstring& characterName) {
    return characterName == GUIManager::Instance().GetSession().hero.name;
}

void Room::Initialize(
    const PvpRoomInfo& newInfo, const IPvPGUI::Teams& teams, const std::vector<TeamMember>& spectators) {
    // The old room moves into before and this one starts again empty, so that ready flags can be
    // looked up by name while the list is rebuilt.
    Room before = std::exchange(*this, {newInfo, {}, true});
    for (uint32_t team = 0; team < teams.size(); ++team)
        for (const TeamMember& user : teams[team]) {
            AddUser(user, team);
            if (const Member* known = before.Find(user.CharacterName)) members.back().ready = known->ready;
        }
    for (const TeamMember& user : spectators) AddUser(user, Spectator);
}

void Room::AddUser(const TeamMember& user, uint32_t team) {
    // Removing first keeps a name unique. The user goes to the end and isn't ready, so callers
    // that want to keep the flag set it on members.back().
    RemoveUser(user.CharacterName);
    members.push_back({user, team});
}

void Room::RemoveUser(const std::wstring& name) {
    std::erase_if(members, [&](const Member& member) { return member.user.CharacterName == name; });
}

void Room::InitPlayerTeam(const std::wstring& name, uint32_t team) {
    if (!Find(name)) return Log(Level::Data, L"PvpRoom::SetPlayerTeam() - NotExistUser: %s ", name);
    // A copy is needed: AddUser erases the old entry, and a reference into it would dangle.
    Member moved = *Find(name);
    AddUser(moved.user, team);
    members.back().ready = moved.ready;
}

void Room::InitOwner(const std::wstring& name) {
    info.Owner = name;
    // The owner needs no ready flag, as AreAllReady passes over him.
    if (Member* owner = Find(name)) owner->ready = false;
    else Log(Level::Data, L"PvPRoom - NotExistUser To Change Owner : %s", name);
}

Room::Member* Room::Find(const std::wstring& name) {
    auto found = std::ranges::find_if(members, [&](const Member& member) { return member.user.CharacterName == name; });
    // The pointer leads into the vector, so adding or removing a user makes it invalid.
    return found == members.end() ? nullptr : &*found;
}

std::vector<Room::Member> Room::GetTeam(uint32_t team) const {
    std::vector<Member> found;
    std::ranges::copy_if(members, back_inserter(found), [&](const Member& member) { return member.team == team; });
    return found;
}

Room::Member Room::GetLocal() const {
    const Member* local = Find(GUIManager::Instance().GetSession().hero.name);
    return local ? *local : Member();
}

bool Room::IsBattleGround() const { return info.GameType & BattleGround; }

bool Room::AreTeamsBalanced() const {
    size_t blue = GetTeam(BlueTeam).size(), red = GetTeam(RedTeam).size();
    // Random teams need just an even total: 3 blue and 1 red pass. Fixed teams of 3 and 1 fail, as
    // do two empty ones.
    if (info.IsRandomTeam) return (blue + red) % 2 == 0;
    return blue && blue == red && blue <= info.MaxNumberOfMembersPerTeam;
}

bool Room::AreAllReady() const {
    return std::ranges::all_of(members, [&](const Member& member) {
        return member.ready || member.team == Spectator || member.user.CharacterName == info.Owner;
    });
}

std::optional<uint32_t> Room::FindFreeTeam() const {
    for (uint32_t team : {BlueTeam, RedTeam})
        if (GetTeam(team).size() < info.MaxNumberOfMembersPerTeam) return team;
    return {};
}

bool Room::IsThisMapAvailableForChange(StageLocation map) const {
    return std::ranges::all_of(members, [&](const Member& member) {
        const auto& licenses = member.user.Licenses;
        if (member.team == Spectator || HasStageLicense(licenses, map)) return true;
        // The text tells a missing level from a group that the member lacks altogether. The search
        // ends at the first such member, so a call logs one line at most.
        Log(Level::Info, std::ranges::count(licenses, map.StageGroupHash, &StageLocation::StageGroupHash)
                             ? L"map available : MapLevel Not found"
                             : L"map available : StageGroupHash Not Found");
        return false;
    });
}

std::optional<StageLocation> Room::GetAvailableRandomMap() const {
    auto player = std::ranges::find_if(members, [](const Member& member) { return member.team != Spectator; });
    if (player == members.end()) return {};
    PvpStageTable table;
    // A map for everybody must be open to the first player too, so his licenses are enough to find
    // the candidates. A group hash of 0 is the random choice itself and can't be drawn.
    table.SetPvpStage(player->user.Licenses);
    std::vector<StageLocation> maps;
    for (auto [gameType, stage] : table.GetEntries())
        if (stage->License.StageGroupHash && gameType == info.GameType && stage->Min <= members.size() &&
            members.size() <= stage->Max && IsThisMapAvailableForChange(stage->License))
            maps.push_back(stage->License);
    if (maps.empty()) return {};
    uint32_t drawn = Random::GlobalNext(0, uint32_t(maps.size()));
    Log(Level::Info, L"PvpRoom::GetAvailableRandomMap() - Selected Random Map Index: %d/%d [StageLocation:%d-%d]",
        drawn, maps.size(), maps[drawn].StageGroupHash, maps[drawn].Level);
    return maps[drawn];
}

}
