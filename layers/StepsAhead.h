#pragma once

#include "net/protocol/stage/Objects.h"

#include <deque>
#include <functional>
#include <optional>

namespace Kesk::Vorxen::Mirvo::Layers {

// The hero's steps, shown as soon as their keys are pressed and kept until the server confirms them. Its reports are a
// round trip old, so the hero isn't put where they say, but where he will be once the server knows all his keys.
class StepsAhead {
public:
    using Report = Net::Protocol::Stage::FromServer::ChangeAction;

    struct Step {
        uint32_t action;
        Math::Vector3 direction;
        std::optional<Math::Vector3> place; // the hero's place at the server then, if it was shown
        float age = 0;
    };

    // Whether the hero stands or walks, so that a key takes effect at once.
    static bool IsFree(uint32_t action);
    static bool IsWalk(uint32_t action);

    // A key for this action was pressed. `shown`: where the hero began it; if he is busy, and may do it later, nowhere.
    void Begin(uint32_t action, Math::Vector3 direction, std::optional<Math::Vector3> shown, float age = 0);

    // Whether the server tells something new, which must be shown. Otherwise it confirms a step, or doesn't know of the
    // newest ones yet.
    bool IsNews(const Report& report, Math::Vector3 shown);

    // The keys of a busy hero that the server didn't know of when it told its last news. It will answer them next.
    std::deque<Step> TakeUnknown() { return std::exchange(steps, {}); }

    // The server will answer the keys that are on their way otherwise than was shown.
    void Forget() { steps.clear(); }

    // Since the server's last report, the hero has moved on there by so much.
    void Follow(Math::Vector3 way) { gap = gap + way; }

    // By how much the hero is shifted in this frame towards his place at the server: gently, unless he is far from it,
    // and round a wall's corner.
    Math::Vector3 Update(float seconds, const std::function<bool(Math::Vector3 way)>& isWalkable);

    float GetDelay() const { return delay; }

private:
    std::deque<Step> steps;
    Report last;
    Math::Vector3 gap; // from where the hero is shown to his place at the server
    float delay = 0;   // from a key to its answer, as it was last
};

}
