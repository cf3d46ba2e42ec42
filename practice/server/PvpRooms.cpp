#include "practice/server/PvpRooms.h"

#include "practice/world/World.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

using PvpAnswer::NoRoom;
using enum PvpAnswer::JoinRoom::Refusal;

// The others are told before the newcomer is added, and the list is sent after it, so he finds
// himself in it. The first user opens the residents' rooms, which Leave clears again with the last
// one.
void PvpRooms::Enter(User& user) {
    if (users.empty()) OpenResidentsRooms();
    TellEverybody(PvpAnswer::UserEntered{user.character->Describe(), NoRoom});
    users.push_back(&user);
    SendRoomList(user);
    TellGuilds(user);
}

// The newcomer gets the guild of everybody present, residents included; the others get only his,
// and nothing if he has no guild.
void PvpRooms::TellGuilds(User& newcomer) const {
    PvpAnswer::GarnoGuild::SetPlayers all;
    for (const Guild& guild : realm.characters.GetGuilds()) {
        const KeskGuildInfo& info = guild.Info;
        for (const auto& [name, member] : guild.Members)
            if (FindUser(name) || FindResident(name))
                all.GuildInfos[name] = {info.GuildId, std::to_wstring(info.GuildId), info.GuildName, info.CreatedDate,
                    info.MasterName, int32_t(guild.Members.size()), info.Message};
    }
    newcomer.connection->Send(all);
    auto own = all.GuildInfos.find(newcomer.GetName());
    for (User* user : users)
        if (user != &newcomer && own != all.GuildInfos.end())
            user->connection->Send(PvpAnswer::GarnoGuild::SetPlayer{own->first, own->second});
}

void PvpRooms::Leave(User& user) {
    std::erase(users, &user);
    // Quit still sends to the user, so his connection has to exist until Leave returns.
    if (user.room) Quit(user);
    TellEverybody(PvpAnswer::UserLeaved{user.GetName(), NoRoom});
    if (users.empty()) rooms.clear();
}

// Balance seats the owner in red and another resident in blue, so a person finds opponents at
// once. The last room starts right away and shows a running game.
void PvpRooms::OpenResidentsRooms() {
    using Locale::LocalizeText;
    const StageLocation ring{Hash(L"Tidering")}, breakwater{Hash(L"Breakwater")};
    Open({.Title = LocalizeText(L"$Practice.Tova.Room$"), .GameType = DeathMatch, .Map = ring}, Tova.name).Balance();
    Open({.Title = LocalizeText(L"$Practice.Bram.Room$"),
             .GameType = BattleGround,
             .Map = breakwater,
             .BattleGroundInfo = {3, 300}},
        Bram.name, L"open")
        .Balance();
    PvpRoom& endless =
        Open({.Title = LocalizeText(L"$Practice.Tova.Match$"), .GameType = BattleGround, .Map = breakwater}, Tova.name);
    endless.Balance();
    endless.Start(breakwater);
}

// Id, owner, status and limits are set here whatever the given info says. A team size of 0 becomes
// 1, and 9 becomes 4.
PvpRoom& PvpRooms::Open(PvpRoomInfo info, const std::wstring& owner, const std::wstring& password) {
    info.Id = ++lastRoom;
    info.Owner = owner;
    info.RoomStatus = PvpRoomInfo::Waiting;
    info.IsPrivateRoom = !password.empty();
    info.MaxNumberOfMembersPerTeam = std::clamp(info.MaxNumberOfMembersPerTeam, 1u, 4u);
    info.MaxNumberOfSpectator = 20;
    return rooms.emplace_back(realm, info, password);
}

void PvpRooms::SendRoomList(User& to) const {
    PvpAnswer::RoomList list;
    for (const PvpRoom& room : rooms) {
        // Rooms and Counts belong together by index, so both grow in the same step.
        list.Rooms.push_back(room.info);
        list.Counts.push_back(room.GetCounts());
    }
    for (const User* user : users)
        if (!user->room) list.Users.push_back(user->character->Describe());
    for (const Resident& resident : Residents) list.Users.push_back(realm.characters.Find(resident.name)->Describe());
    to.connection->Send(list);
}

PvpRooms::User* PvpRooms::FindUser(const std::wstring& name) const {
    auto user = std::ranges::find(users, name, &User::GetName);
    return user == users.end() ? nullptr : *user;
}

PvpRoom* PvpRooms::FindRoom(uint32_t id) {
    auto room = std::ranges::find_if(rooms, [&](const PvpRoom& room) { return room.info.Id == id; });
    return room == rooms.end() ? nullptr : &*room;
}

void PvpRooms::Create(User& user, const PvpRoomInfo& info, const std::wstring& password) {
    if (user.room) return user.connection->Send(PvpAnswer::CreateRoom{PvpAnswer::CreateRoom::AlreadyInRoom});
    if (info.GameType != DeathMatch && info.GameType != BattleGround)
        return user.connection->Send(PvpAnswer::CreateRoom{PvpAnswer::CreateRoom::Failed});
    PvpRoom& room = Open(info, user.GetName(), password);
    TellEverybody(PvpAnswer::UserLeaved{user.GetName(), room.info.Id});
    user.connection->Send(PvpAnswer::CreateRoom{0, BlueTeam, room.info});
    user.room = &room;
    room.Add({user.character, user.connection, BlueTeam});
    room.Tell(room.Describe()); // the client knows only the levels with which it came
    TellChannel(PvpAnswer::RoomCreated{room.info});
    Settle(room);
}

void PvpRooms::Join(User& user, uint32_t id, const std::wstring& password) {
    PvpRoom* room = FindRoom(id);
    auto refuse = [&](uint32_t reason) { user.connection->Send(PvpAnswer::JoinRoom{reason, 0, {id}}); };
    if (user.room) return refuse(AlreadyIn);
    if (!room) return refuse(NoSuchRoom);
    if (room->banned.contains(user.GetName())) return refuse(Banned);
    if (password != room->password) return refuse(WrongPassword);
    // Remembered even if no seat is free: the client may then ask to watch, and Watch gets no
    // password but looks here.
    room->trusted.insert(user.GetName());
    // A running battleground can still be joined; a running game of another type can only be
    // watched.
    if (room->IsPlaying() && room->info.GameType != BattleGround) refuse(OnlyToWatch);
    else if (auto team = room->FindPlace()) Place(user, *room, *team);
    else refuse(room->HasPlace(Spectator) ? OnlyToWatch : Full);
}

void PvpRooms::Watch(User& user, uint32_t id) {
    PvpRoom* room = FindRoom(id);
    auto refuse = [&](uint32_t reason) { user.connection->Send(PvpAnswer::JoinRoom{reason, 0, {id}}); };
    if (user.room) refuse(AlreadyIn);
    else if (!room) refuse(NoSuchRoom);
    else if (room->banned.contains(user.GetName())) refuse(Banned);
    else if (room->info.IsPrivateRoom && !room->trusted.contains(user.GetName())) refuse(WrongPassword);
    else if (!room->HasPlace(Spectator)) refuse(Full);
    else Place(user, *room, Spectator);
}

void PvpRooms::QuickJoin(User& user) {
    for (PvpRoom& room : rooms | std::views::reverse) // those of people first
        if (!room.info.IsPrivateRoom && !room.IsPlaying() && room.FindPlace() && !room.banned.contains(user.GetName()))
            return Join(user, room.info.Id, {});
    user.connection->Send(PvpAnswer::JoinRoom{NoneWaits});
}

void PvpRooms::Place(User& user, PvpRoom& room, uint32_t team) {
    TellEverybody(PvpAnswer::UserLeaved{user.GetName(), room.info.Id});
    user.room = &room;
    room.Add({user.character, user.connection, team});
    auto [info, teams, spectators, result] = room.Describe();
    user.connection->Send(PvpAnswer::JoinRoom{0, team, info, teams, spectators});
    for (const PvpRoom::Member& member : room.members)
        if (member.ready) user.connection->Send(PvpAnswer::Ready{member.GetName(), true});
    // Asks the client to request its way into the game that is already going on.
    if (room.IsPlaying()) user.connection->Send(PvpAnswer::RequestIntrusiveGame{});
    Settle(room);
}

// The user must be in a room. If he owned it and no person is left to inherit, the residents in it
// are announced as back in the channel and the room is removed; a resident's own room stays, since
// its owner is still a member.
void PvpRooms::Quit(User& user, uint32_t reason) {
    PvpRoom& room = *user.room;
    room.Remove(user.GetName());
    TellEverybody(PvpAnswer::UserEntered{user.character->Describe(), room.info.Id});
    if (room.Find(room.info.Owner)) Settle(room);
    else {
        for (const PvpRoom::Member& left : room.members)
            TellEverybody(PvpAnswer::UserEntered{left.character->Describe(), room.info.Id});
        TellChannel(PvpAnswer::RoomRemoved{room.info.Id});
        // From here on `room` refers to nothing, so its id is used before.
        rooms.remove_if([gone = &room](const PvpRoom& other) { return &other == gone; });
    }
    // Cleared before SendRoomList, which lists only users without a room.
    user.room = nullptr;
    user.connection->Send(PvpAnswer::QuitRoom{reason});
    SendRoomList(user);
}

void PvpRooms::Invite(const Resident& resident, uint32_t id) {
    PvpRoom* room = FindRoom(id);
    if (!room || !resident.agrees || room->IsPlaying() || room->Find(resident.name)) return;
    // The owner is always found, because Quit removes a room whose owner is no longer a member.
    uint32_t team = room->Find(room->info.Owner)->team;
    room->Add({realm.characters.Find(resident.name), nullptr, room->HasPlace(team) ? team : Spectator});
    Settle(*room);
}

// A resident can't press start, so his room begins by itself once a person in it is ready and
// nothing else is in the way. Without that person residents would start playing among themselves.
// Counts and status are sent last, so that they include what Balance and Start changed.
void PvpRooms::Settle(PvpRoom& room) {
    for (const Character* standIn : room.Balance())
        TellEverybody(PvpAnswer::UserEntered{standIn->Describe(), room.info.Id});
    auto isEager = [](const PvpRoom::Member& member) { return member.connection && member.ready; };
    if (FindResident(room.info.Owner) && std::ranges::any_of(room.members, isEager) && !room.GetObstacle())
        room.Start(room.info.Map);
    auto [players, spectators] = room.GetCounts();
    TellChannel(PvpAnswer::RoomMemberCountChanged{room.info.Id, players, spectators});
    TellChannel(PvpAnswer::RoomStatusChanged{room.info.RoomStatus, room.info.Id});
}

void PvpRooms::Update() {
    for (PvpRoom& room : rooms) {
        // Looks at games finished in earlier calls; one that ends now gets its first look in the
        // next call.
        bool changed = room.FollowRematch();
        if (room.IsOver()) room.Finish(), changed = true;
        // After Finish no person is ready, so Settle evens the teams but doesn't start a new game
        // yet.
        if (changed) Settle(room);
    }
}

}
