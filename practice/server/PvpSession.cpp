/*
 * Turns the requests of one connection in the PvP channel into calls on rooms that all these
 * sessions share. The constructor registers the handlers; Admit then ties the connection to a
 * character, and until that has happened the channel's requests are dropped. InChannel and InRoom
 * make the checks that their handlers rely on, so a handler for a room can use the room and the
 * member without testing them. Since the channel knows the users of other sessions, a request here
 * can also take somebody else out of a room or end his connection.
 */
#include "practice/server/PvpSession.h"

#include "community/PartyRecords.h"
#include "net/protocol/Constants.h"
#include "net/protocol/pvp/Connection.h"
#include "practice/server/PracticeServer.h"
#include "practice/world/World.h"

namespace Kesk::Vorxen::Practice {

PvpSession::PvpSession(PracticeServer& server, int socket) : Session(server, socket), rooms(server.pvpRooms) {
    bindings.On<PvpRequest::Auth>([&](const auto& m) { Admit(m.SecuKey); });
    bindings.On<PvpRequest::Alive>([](const auto&) {});
    BindChannel();
    BindRoom();
}

// The channel was given a reference to user, a field of this session, so it has to let go of it
// before the memory does. A session without a character was never admitted or has already been
// taken out by Admit.
PvpSession::~PvpSession() {
    if (user.character) rooms.Leave(user);
}

void PvpSession::Admit(const std::wstring& key) {
    using enum PvpAnswer::Auth::Refusal;
    Ticket ticket = server.TakeTicket(key);
    Character* character = server.characters.Find(ticket.account, ticket.character);
    // A ticket that carries a stage is meant for StageSession, which in turn turns down one
    // without a stage.
    if (!character || ticket.stage) return Send(PvpAnswer::Auth{NotRegistered});
    // This is about a second key on the same connection. The same character on another connection
    // is no reason to refuse: the loop below ends the other one.
    if (user.character) return Send(PvpAnswer::Auth{AlreadyConnected});
    // A character is in one place: a connection that it has left behind ends.
    for (PvpSession& other : server.pvp.GetSessions())
        if (other.user.character == character) {
            // Leave comes first because a user's name is read through his character. Clearing the
            // user afterwards keeps the other session's destructor from leaving a second time.
            rooms.Leave(other.user);
            other.user = {};
            other.Close();
        }
    // Enter needs the character and the connection in place. The answer to the key goes out before
    // it, so the client gets that ahead of anything the channel sends on arrival.
    user = {character, this};
    Send(PvpAnswer::Auth{0, character->Describe()});
    rooms.Enter(user);
}

// The handler is copied into the binding, because the call that registers it has long returned
// when a message arrives.
template <class Message> void PvpSession::InChannel(auto handler) {
    bindings.On<Message>([this, handler](const Message& m) {
        if (user.character) handler(m);
    });
}

// Whoever has a room is also a member of it under his name; the result of Find is used on the
// strength of that. Settle runs after a refused request too, and it needs the sender's room to be
// still set. So a request that takes the sender out of his room doesn't belong here: QuitRoom is
// bound by InChannel, and Kick ignores the sender's own name.
template <class Message> void PvpSession::InRoom(auto handler) {
    bindings.On<Message>([this, handler](const Message& m) {
        if (!user.room) return;
        handler(m, *user.room, *user.room->Find(user.GetName()));
        rooms.Settle(*user.room);
    });
}

void PvpSession::BindChannel() {
    InChannel<PvpRequest::CreateRoom>([&](const auto& m) { rooms.Create(user, m.Info, m.Password); });
    InChannel<PvpRequest::JoinRoom>([&](const auto& m) { rooms.Join(user, m.RoomId, m.Password); });
    InChannel<PvpRequest::JoinRoomAsSpectator>([&](const auto& m) { rooms.Watch(user, m.RoomId); });
    InChannel<PvpRequest::QuickJoin>([&](const auto&) { rooms.QuickJoin(user); });
    InChannel<PvpRequest::QuitRoom>(
        [&](const auto&) { user.room ? rooms.Quit(user) : Send(PvpAnswer::QuitRoom{PvpAnswer::QuitRoom::NotInRoom}); });
    InChannel<PvpRequest::RoomInfo>([&](const auto& m) {
        const PvpRoom* room = rooms.FindRoom(m.RoomId);
        Send(room ? room->Describe() : PvpAnswer::RoomInfo{.Result = 1});
    });
    InChannel<PvpRequest::GarnoGuild::ListMembers>([&](const auto&) {
        const Guild* guild = server.characters.FindGuild(user.GetName());
        // The first field is 1 without a guild, and the list then stays empty; with a guild it is
        // 0.
        PvpAnswer::GarnoGuild::ListMembers list{!guild};
        if (guild)
            for (const auto& [name, member] : guild->Members) list.Members.push_back({name, member.Grade});
        Send(list);
    });
    InChannel<PvpRequest::Chat>([&](const auto& m) { Chat(m); });
    InChannel<PvpRequest::PvpMissionCleared>([&](const auto& m) { Send(m); });
    InChannel<PvpRequest::StageDisconnected>([&](const auto&) { Send(PvpAnswer::PvpMissionCleared{}); });
}

void PvpSession::BindRoom() {
    using Member = PvpRoom::Member;
    InRoom<PvpRequest::ChangeTeam>([&](const auto& m, PvpRoom& room, Member& me) {
        using enum PvpAnswer::ChangeTeam::Refusal;
        // The number comes from the client, so it is tested before HasPlace and Move get to see
        // it.
        if (m.Team > RedTeam && m.Team != Spectator) Send(PvpAnswer::ChangeTeam{{}, NoSuchTeam});
        else if (!room.HasPlace(m.Team)) Send(PvpAnswer::ChangeTeam{{}, Full});
        else room.Move(me, m.Team);
    });
    InRoom<PvpRequest::Ready>([&](const auto&, PvpRoom& room, Member& me) {
        // One request both sets and clears the mark: it is flipped, and the new value is what the
        // room hears.
        room.Tell(PvpAnswer::Ready{me.GetName(), me.ready = !me.ready});
    });
    InRoom<PvpRequest::Kick>([&](const auto& m, PvpRoom& room, Member& me) {
        if (!IsOwner() || m.CharacterName == me.GetName() || !room.Find(m.CharacterName)) return;
        // The ban goes by name and is noted before the member is gone. Only somebody who is in the
        // room can be banned, as the line above has returned for everybody else.
        if (m.WithBan) room.banned.insert(m.CharacterName);
        // A member who is no user of the channel, such as a resident, has no connection to be told
        // on, so only his name is removed.
        if (PvpRooms::User* other = rooms.FindUser(m.CharacterName)) rooms.Quit(*other, PvpAnswer::QuitRoom::Kicked);
        else room.Remove(m.CharacterName);
    });
    InRoom<PvpRequest::ChangeRoomInfo>([&](const auto& m, PvpRoom& room, Member&) { ChangeRoomInfo(room, m); });
    InRoom<PvpRequest::StartGame>([&](const auto& m, PvpRoom& room, Member&) {
        using enum PvpAnswer::StartGame::Refusal;
        // An obstacle of 0 means that the game may start. Who isn't the owner gets NotAllowed
        // before the state of the room is looked at, and the map is tried last, by Start itself.
        if (uint32_t obstacle = IsOwner() ? room.GetObstacle() : uint32_t(NotAllowed))
            Send(PvpAnswer::StartGame{obstacle});
        else if (!room.Start(m.Map)) Send(PvpAnswer::StartGame{NoSuchMap});
    });
    InRoom<PvpRequest::IntrusiveGame>([&](const auto&, PvpRoom& room, Member& me) {
        using enum PvpAnswer::StartGame::Refusal;
        if (!room.IsPlaying()) Send(PvpAnswer::StartGame{NotPlaying});
        else if (me.team != Spectator && room.info.GameType != BattleGround) Send(PvpAnswer::StartGame{MayOnlyWatch});
        else room.Admit(me);
    });
}

void PvpSession::ChangeRoomInfo(PvpRoom& room, const PvpRequest::ChangeRoomInfo& request) {
    using enum PvpAnswer::ChangeRoomInfo::Refusal;
    PvpRoomInfo info = request.NewInfo;
    if (!IsOwner() || room.IsPlaying()) return Send(PvpAnswer::ChangeRoomInfo{NotAllowed});
    // The larger team sets the lower limit: with 3 blue and 2 red members, 2 places per team are
    // refused and 3 are accepted.
    if (info.MaxNumberOfMembersPerTeam < std::max(room.Count(BlueTeam), room.Count(RedTeam)))
        return Send(PvpAnswer::ChangeRoomInfo{TooFewPlaces});
    // A private room that names no new password keeps its old one.
    if (!info.IsPrivateRoom || !request.Password.empty()) room.password = request.Password;
    // The password decides, not the flag in the request. A private room without an old or a new
    // password ends up public, and a public one sent with a password becomes private.
    info.IsPrivateRoom = !room.password.empty();
    // These three belong to the room. Whatever the request holds for them is overwritten before
    // the whole info is replaced.
    info.Id = room.info.Id;
    info.Owner = room.info.Owner;
    info.RoomStatus = room.info.RoomStatus;
    room.info = info;
    rooms.TellChannel(PvpAnswer::ChangeRoomInfo{0, info});
    room.Tell(PvpAnswer::ChangeRoomInfo{0, info});
    // Those who were ready had agreed to the old settings, so they have to say so again.
    room.ResetReady();
}

void PvpSession::Chat(const PvpRequest::Chat& line) {
    // This line is a command: it is answered with a whisper to the sender alone and isn't passed
    // on as chat.
    if (line.Text == L".ask duel") {
        Community::ControlChatInfo invitation{L"Invite", {std::to_wstring(rooms.rooms.front().info.Id)}}; // Tova's
        return server.company.Whisper(Tova, user.GetName(), invitation.ToString());
    }
    PvpAnswer::Chat said{user.GetName(), line.Text, line.Type};
    // Without a room the type of the line doesn't matter: it goes to all who are in no room.
    // Within a room, TeamChat reaches the sender's own team, himself included, and other types
    // reach every member with a connection.
    if (!user.room) return rooms.TellChannel(said);
    uint32_t team = user.room->Find(user.GetName())->team;
    for (const PvpRoom::Member& member : user.room->members)
        if (member.connection && (member.team == team || line.Type != Constants::TeamChat))
            member.connection->Send(said);
}

}
