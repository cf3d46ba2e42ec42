#pragma once

#include "practice/server/PvpRooms.h"
#include "practice/server/Session.h"

namespace Kesk::Vorxen::Practice {

// A player in the PvP channel.
class PvpSession : public Session {
public:
    PvpSession(PracticeServer& server, int socket);
    ~PvpSession();

private:
    void Admit(const std::wstring& key);
    void BindChannel();
    void BindRoom();

    // A request that needs an accepted key.
    template <class Message> void InChannel(auto handler);

    // A request that needs a room, which is settled afterwards.
    template <class Message> void InRoom(auto handler);
    bool IsOwner() const { return user.room->info.Owner == user.GetName(); }
    void ChangeRoomInfo(PvpRoom& room, const PvpRequest::ChangeRoomInfo& request);
    void Chat(const PvpRequest::Chat& line);

    PvpRooms& rooms;
    PvpRooms::User user; // without a character until the key is accepted
};

}
