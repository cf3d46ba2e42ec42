#pragma once

#include "net/protocol/stage/Objects.h"

#include <deque>
#include <optional>

namespace Kesk::Vorxen::Mirvo::Layers {

// The hero's steps that were shown as soon as their keys were pressed, until the server tells of them. It hears of a
// key one way late, and its answer takes as long again; so he stands where it will have him once it knows all keys.
class StepsAhead {
public:
    using Report = Net::Protocol::Stage::FromServer::ChangeAction;

    // He stands, or goes somewhere by himself.
    static bool IsFree(uint32_t action);
    static bool IsWalk(uint32_t action);

    // He has begun to do this, at the place where he is shown. Without one he is busy, and may do it afterwards.
    void Begin(uint32_t action, Math::Vector3 direction, std::optional<Math::Vector3> shown);

    // Whether the server tells something new, which must be shown. Otherwise it confirms a step, or doesn't know of the
    // newest ones yet.
    bool IsNews(const Report& report, Math::Vector3 shown);

    // The server will answer the keys that are on their way in another way than was shown.
    void Forget() { steps.clear(); }

    // The server has let him go on its own, and is so much further on.
    void Follow(Math::Vector3 way) { gap = gap + way; }

    // By how much he moves in this frame towards his place at the server: softly, unless he is far from it.
    Math::Vector3 Update(float seconds);

    float GetDelay() const { return delay; }

private:
    struct Step {
        uint32_t action;
        Math::Vector3 direction;
        std::optional<Math::Vector3> place; // where he belonged then, if it was shown
        float age = 0;
    };

    std::deque<Step> steps;
    Report last;
    Math::Vector3 gap; // from where he is shown to where he belongs
    float delay = 0;   // from a key to its answer, as it was last
};

}
