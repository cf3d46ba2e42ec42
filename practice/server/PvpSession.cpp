#include "practice/server/PvpSession.h"

#include "net/protocol/pvp/Channel.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"
#include "practice/server/PracticeServer.h"

namespace Kesk::Vorxen::Practice {

using namespace Net::Protocol::Pvp;

PvpSession::PvpSession(PracticeServer& server, int socket) : Session(server, socket) {
    bindings.On<ToServer::Auth>([&](const auto& m) {
        Ticket ticket = server.TakeTicket(m.SecuKey);
        const Character* character = server.characters.Find(ticket.account, ticket.character);
        if (!character || ticket.stage) return Send(FromServer::Auth{1});
        user = character->Describe();
        Send(FromServer::Auth{0, user});
        TellOthers(FromServer::UserEntered{user, FromServer::NoRoom});

        FromServer::RoomList list;
        for (const PvpSession& session : server.pvp.GetSessions()) {
            if (!session.user.CharacterName.empty()) list.Users.push_back(session.user);
            if (!session.room.Id) continue;
            list.Rooms.push_back(session.room);
            list.Counts.push_back({1, 0});
        }
        Send(list);
    });
    bindings.On<ToServer::CreateRoom>([&](const auto& m) {
        if (room.Id || user.CharacterName.empty()) return Send(FromServer::CreateRoom{2});
        room = m.Info;
        room.Id = server.MakeRoomId();
        room.Owner = user.CharacterName;
        room.IsPrivateRoom = !m.Password.empty();
        Send(FromServer::CreateRoom{0, 0, room});
        TellOthers(FromServer::RoomCreated{room});
    });
    bindings.On<ToServer::QuitRoom>([&](const auto&) {
        Send(FromServer::QuitRoom{room.Id ? 0u : 3u});
        QuitRoom();
    });
    bindings.On<ToServer::Chat>([&](const auto& m) {
        FromServer::Chat line{user.CharacterName, m.Text, m.Type};
        Send(line);
        TellOthers(line);
    });
}

PvpSession::~PvpSession() {
    QuitRoom();
    if (!user.CharacterName.empty()) TellOthers(FromServer::UserLeaved{user.CharacterName, FromServer::NoRoom});
}

template <class Message> void PvpSession::TellOthers(const Message& message) {
    for (PvpSession& session : server.pvp.GetSessions())
        if (&session != this && !session.user.CharacterName.empty()) session.Send(message);
}

void PvpSession::QuitRoom() {
    if (room.Id) TellOthers(FromServer::RoomRemoved{room.Id});
    room = {};
}

}
