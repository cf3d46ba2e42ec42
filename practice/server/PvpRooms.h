#pragma once

#include "practice/server/PvpRoom.h"
#include "practice/world/Residents.h"

#include <list>
#include <ranges>

namespace Kesk::Vorxen::Practice {

// The PvP channel: who is there, and its rooms. Everybody is told who comes and goes; who is in no room, also what
// becomes of the rooms.
class PvpRooms {
public:
    struct User {
        Character* character = nullptr;
        Net::ServerClient* connection = nullptr;
        PvpRoom* room = nullptr;

        const std::wstring& GetName() const { return character->Info.CharacterName; }
    };

    explicit PvpRooms(Realm& realm) : realm(realm) {}

    // The residents keep their rooms open while anybody is in the channel.
    void Enter(User& user);
    void Leave(User& user);
    User* FindUser(const std::wstring& name) const;
    PvpRoom* FindRoom(uint32_t id);

    void Create(User& user, const PvpRoomInfo& info, const std::wstring& password);
    void Join(User& user, uint32_t id, const std::wstring& password);
    void Watch(User& user, uint32_t id);
    void QuickJoin(User& user);
    void Quit(User& user, uint32_t reason = 0);

    // A resident who agrees joins the owner's team.
    void Invite(const Resident& resident, uint32_t id);

    // After any change in a room: evens its teams, lets a resident start its game, and tells the channel.
    void Settle(PvpRoom& room);

    // Sends the people of finished games back to their rooms.
    void Update();

    template <class Message> void TellChannel(const Message& message) {
        for (User* user : users)
            if (!user->room) user->connection->Send(message);
    }

    template <class Message> void TellEverybody(const Message& message) {
        for (User* user : users) user->connection->Send(message);
    }

    std::list<PvpRoom> rooms;

private:
    PvpRoom& Open(PvpRoomInfo info, const std::wstring& owner, const std::wstring& password = {});
    void OpenResidentsRooms();
    void Place(User& user, PvpRoom& room, uint32_t team);
    void SendRoomList(User& user) const;
    void TellGuilds(User& newcomer) const;

    Realm& realm;
    std::vector<User*> users;
    uint32_t lastRoom = 0;
};

}
