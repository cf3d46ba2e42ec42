#pragma once

#include "practice/stage/Drops.h"
#include "practice/stage/Player.h"
#include "practice/stage/Rules.h"
#include "practice/stage/Shots.h"

#include <list>
#include <random>
#include <set>

namespace Kesk::Vorxen::Practice {

// A running stage with all that is in it.
class Stage : public std::enable_shared_from_this<Stage> {
public:
    Stage(Realm& realm, StageLocation location, std::wstring name);
    ~Stage();

    Realm& realm;
    const StageLocation location;
    const std::wstring name; // of a square; else the password, or empty
    const Info::StageGroup& group;
    const Info::StageInfo& info;

    std::vector<Player*> players; // with residents, spectators and those who still load
    std::unique_ptr<Rules> rules; // a square's or an island's; PvpRoom replaces them by a match's
    Drops drops{*this};
    Shots shots{*this};
    Timers timers;
    std::mt19937 random;   // with the same seed in every stage
    bool peaceful = false; // nobody is hurt and no mind fights
    bool over = false;     // nobody joins any more
    std::weak_ptr<Stage> successor;
    std::set<std::wstring> banned; // players whom their party has voted out

    bool IsSquare() const { return group.GameType == TownSquare; }
    bool IsIsland() const { return group.GameType == Islands || group.GameType == SideStages; }
    bool IsFull() const { return players.size() >= group.Capacity; }

    // Adds a player who has yet to load the stage. Without a connection the server plays him.
    Player& Join(Character& character, Seat seat = {}, Net::ServerClient* connection = nullptr);

    // Shows the stage to the player, and the player to the others.
    void Enter(Player& player);

    // Lets a resident join and enter, unless it is here already. Outside squares it fights, and follows the leader.
    Player& Bring(const Resident& resident, Seat seat = {}, const Player* leader = nullptr);

    // A non-player or a crate, shown to all. Null when the data know none of that name.
    Actor* Spawn(const std::wstring& name, Math::Vector3 position, uint16_t team);

    // Takes an actor out and tells all; a silent removal is no kill. The object lives until Sweep or the next Step.
    void Remove(Actor& actor, bool silent = false);
    void Sweep();

    // Moves all but the dismissed, residents too, to a new stage on their connections. False when there is no such
    // location.
    bool MoveOn(StageLocation target);

    // Who is in the stage and can be seen: players, non-players and crates.
    std::vector<Actor*> GetActors() const;

    // By this number the health of non-players grows, here as in every client.
    int GetPartySize() const;

    // Null when there is none.
    Actor* Find(uint32_t serial) const;
    Player* FindPlayer(uint32_t serial) const;
    Player* FindPlayer(const std::wstring& name) const;

    uint32_t MakeSerial() { return ++lastSerial; }
    bool Chance(float probability) { return Draw(0, 1) < probability; }
    float Draw(float least, float most) { return std::lerp(least, most, std::generate_canonical<float, 24>(random)); }

    // The client's own test, so that both stop at the same wall.
    bool IsWalkable(Math::Vector3 position, float radius) const;

    void Step(float seconds);

    // To all who have entered.
    template <class Message> void Broadcast(const Message& message, const Actor* but = nullptr) {
        for (Player* player : players)
            if (player->entered && player != but) player->Send(message);
    }

private:
    Info::MoveMap map;
    std::list<std::unique_ptr<Actor>> actors;
    uint32_t lastSerial = 0;
};

}
