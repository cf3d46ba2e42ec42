#pragma once

#include "Info/ActionInfo.h"
#include "Info/ProjectileInfo.h"

#include <list>

namespace Kesk::Vorxen::Practice {

class Actor;
class Stage;

// The projectiles of a stage. They fly as the clients show them.
class Shots {
public:
    explicit Shots(Stage& stage) : stage(stage) {}

    void Fire(Actor& shooter, const Database::Info::ActionInfo::LinkedProjectile& link);
    void Step(float seconds);

private:
    struct Shot {
        const Database::Info::ProjectileInfo& info;
        uint32_t serial, shooter, target;
        Math::Vector3 position, direction;
        float duration, age = 0;
        std::map<uint32_t, float> lastHits; // by victim
        Math::Vector3 offset = {};          // from the actor that it circles
    };

    bool Fly(Shot& shot, float seconds);
    bool Hit(Shot& shot, Actor& shooter, float radius, bool all);

    Stage& stage;
    std::list<Shot> flying;
};

}
