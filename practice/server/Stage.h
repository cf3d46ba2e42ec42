#pragma once

#include "practice/server/StageSession.h"
#include "practice/server/World.h"

#include <random>

namespace Kesk::Vorxen::Practice {

// A running stage with all that is in it.
class Stage {
public:
    Stage(StageLocation location, std::wstring name);

    const StageLocation location;
    const std::wstring name; // of a square; else the password, when there is one

    void Enter(StageSession& player);
    void Leave(StageSession& player);

    // What a player's action does to those in front of him.
    void Strike(const StageSession& player, float range, int damage);

    // Goes on by this time.
    void Step(float seconds);

    template <class Message> void Broadcast(const Message& message) {
        for (StageSession* player : players) player->Send(message);
    }

private:
    // Somebody or something that can be struck.
    struct Target {
        Constants::ObjectType type;
        uint32_t name;
        uint16_t level;
        float radius;
        const std::vector<Database::Info::NonPlayerInfo::Item>* items; // that it may leave
        int maxHp, hp;
        Math::Vector3 position;
        uint32_t serial = 0;
        float away = 0; // seconds until it comes back
    };

    struct Drop {
        uint32_t item;
        Math::Vector3 position;
    };

    void Place(const std::wstring& name, Math::Vector3 position);
    void Show(const Target& target, StageSession& player) const;
    void Destroy(Target& target);
    void Move(StageSession& player, float seconds) const;
    void PickUp(StageSession& player);

    const Database::Info::StageGroup& group;
    const Database::Info::StageInfo& info;
    Database::Info::MoveMap map;
    const bool isSquare; // where nobody fights
    std::vector<StageSession*> players;
    std::vector<Target> targets;
    std::map<uint32_t, Drop> drops; // by serial
    uint32_t lastSerial = 0;
    float sinceReport = 0;
    std::mt19937 random; // the same fortune for every stage
};

}
