#pragma once

#include "practice/server/StageSession.h"
#include "practice/server/World.h"

namespace Kesk::Vorxen::Practice {

// A running stage with all that is in it.
class Stage {
public:
    Stage(const StageInfo& info, std::wstring name);

    const StageLocation location;
    const std::wstring name; // of a square; else the password, when there is one

    void Enter(StageSession& player);
    void Leave(StageSession& player);

    // What the player's weapon does to whom it reaches.
    void Strike(const StageSession& player);

    // Goes on by this time.
    void Step(float seconds);

    template <class Message> void Broadcast(const Message& message) {
        for (StageSession* player : players) player->Send(message);
    }

private:
    struct Creature {
        const Spawn* spawn;
        uint32_t serial;
        int hits;       // that it still bears
        float away = 0; // seconds until it comes back
        Math::Vector3 position;

        float GetHealth() const { return spawn->hits ? float(hits) / spawn->hits : 1; }
        Net::Protocol::Stage::FromServer::CreateNonPlayer Describe() const;
    };

    struct Drop {
        uint32_t item;
        Math::Vector3 position;
    };

    void PickUp(StageSession& player);

    const StageInfo& info;
    std::vector<StageSession*> players;
    std::vector<Creature> creatures;
    std::map<uint32_t, Drop> drops; // by serial
    uint32_t lastSerial = 0;
    float sinceReport = 0;
};

}
