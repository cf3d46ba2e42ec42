#pragma once

#include "net/protocol/ServerClient.h"
#include "net/protocol/pvp/Channel.h"
#include "net/protocol/pvp/Rooms.h"
#include "practice/stage/Realm.h"

#include <algorithm>
#include <set>

namespace Kesk::Vorxen::Practice {

namespace PvpRequest = Net::Protocol::Pvp::ToServer;
namespace PvpAnswer = Net::Protocol::Pvp::FromServer;

// A room of the PvP channel with its members, and the game that they play. It tells its members what happens in it.
class PvpRoom {
public:
    struct Member {
        Character* character;
        Net::ServerClient* connection; // none for a resident
        uint32_t team;
        bool ready = false;
        bool standIn = false; // a resident who comes, moves and goes to keep the teams even

        const std::wstring& GetName() const { return character->Info.CharacterName; }
    };

    PvpRoom(Realm& realm, PvpRoomInfo info, std::wstring password)
        : info(std::move(info)), password(std::move(password)), realm(realm) {}

    Member* Find(const std::wstring& name);
    uint32_t Count(uint32_t team) const { return uint32_t(std::ranges::count(members, team, &Member::team)); }
    std::pair<uint32_t, uint32_t> GetCounts() const { return {Count(BlueTeam) + Count(RedTeam), Count(Spectator)}; }
    bool HasPlace(uint32_t team) const;
    std::optional<uint32_t> FindPlace() const; // in the team with fewer people
    bool IsPlaying() const { return info.RoomStatus == PvpRoomInfo::Playing; }
    bool IsOver() const;
    PvpAnswer::RoomInfo Describe() const;

    // Tells the others, not the new member.
    void Add(Member member);
    void Remove(const std::wstring& name);
    void Move(Member& member, uint32_t team);
    void ResetReady();
    std::vector<const Character*> Balance(); // gives the stand-ins who have gone

    // The StartGame result that keeps the game from starting, or 0.
    uint32_t GetObstacle() const;

    // Sends all its people to the map. False when this room can't play it.
    bool Start(StageLocation map);
    void Admit(const Member& member);
    void Finish();
    bool FollowRematch(); // true when one has begun

    template <class Message> void Tell(const Message& message) {
        for (Member& member : members)
            if (member.connection) member.connection->Send(message);
    }

    PvpRoomInfo info;
    std::wstring password;
    std::vector<Member> members;
    std::set<std::wstring> banned, trusted; // `trusted` have given the password

private:
    uint32_t CountSettled(uint32_t team) const;

    Realm& realm;
    std::shared_ptr<Stage> stage;
    std::shared_ptr<Stage> last; // while its players may want a rematch
};

}
