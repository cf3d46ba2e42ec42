#include "layers/StepsAhead.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;
using StringUtil::Hash;

constexpr uint32_t Stand = Hash(L"Stand"), Run = Hash(L"Run"), Dash = Hash(L"Dash");

bool StepsAhead::IsWalk(uint32_t action) { return action == Run || action == Dash; }
bool StepsAhead::IsFree(uint32_t action) { return action == Stand || IsWalk(action); }

void StepsAhead::Begin(uint32_t action, Vector3 direction, std::optional<Vector3> shown, float age) {
    if (shown) shown = *shown + gap;
    steps.push_back({action, direction, shown, age});
}

bool StepsAhead::IsNews(const Report& report, Vector3 shown) {
    // Some servers repeat twice a second that the hero walks: that confirms the oldest step at most.
    const bool walksOn =
        IsWalk(report.animation) && report.animation == last.animation && report.direction == last.direction;
    last = report;
    const auto end = walksOn && !steps.empty() ? steps.begin() + 1 : steps.end();
    auto confirmed = std::find_if(steps.begin(), end, [&](const Step& step) {
        return step.action == report.animation &&
               (!IsWalk(step.action) || Math::Dot(step.direction, report.direction) > 0.99f);
    });
    const bool isAnswer = confirmed != end;
    if (isAnswer) {
        const Step step = *confirmed;
        steps.erase(steps.begin(), confirmed + 1);
        if (step.place) {
            const Vector3 error = report.positoin - *step.place;
            for (Step& later : steps)
                if (later.place) later.place = *later.place + error;
            gap = gap + error;
            delay = std::min(step.age, 0.5f); // a connection that stalled doesn't count
            return false;
        }
    }
    // A refusal makes the hero stand. A report that he walks is only older than his newest keys, as after a wall.
    const bool isOld = isAnswer || IsWalk(report.animation);
    if (isOld && std::ranges::any_of(steps, [](const Step& step) { return step.place.has_value(); })) return false;
    // What was shown is void, and what it knew of is in this report: it will answer only the newest keys.
    std::erase_if(steps, [this](const Step& step) { return step.place || step.age > delay; });
    gap = report.positoin - shown;
    return true;
}

Vector3 StepsAhead::Update(float seconds, const std::function<bool(Vector3)>& isWalkable) {
    constexpr float Patience = 2, Far = 100, Softness = 5, MostSpeed = 100; // below running speed, so never backwards
    for (Step& step : steps) step.age += seconds;
    if (!steps.empty() && steps.front().age > Patience) steps.clear();

    gap.y = 0;
    float distance = Math::Length(gap);
    Vector3 move = distance > Far ? gap : gap * std::min({1.f, Softness * seconds, MostSpeed * seconds / distance});
    if (distance > 0 && distance < Far && !isWalkable(move) && isWalkable({})) {
        const Vector3 along = std::abs(move.x) > std::abs(move.z) ? Vector3{move.x, 0, 0} : Vector3{0, 0, move.z};
        const Vector3 across = move - along;
        // Nor has a walker passed the wall at the server. Who stands there has found a way.
        if (isWalkable(along)) move = along;
        else if (isWalkable(across) && Math::Length(across) > Math::Length(along) / 4) move = across;
        else if (!steps.empty() || IsWalk(last.animation)) move = {};
    }
    gap = gap - move;
    return move;
}

}
