#include "layers/StepsAhead.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;
using StringUtil::Hash;

constexpr uint32_t Stand = Hash(L"Stand"), Run = Hash(L"Run"), Dash = Hash(L"Dash");

bool StepsAhead::IsWalk(uint32_t action) { return action == Run || action == Dash; }
bool StepsAhead::IsFree(uint32_t action) { return action == Stand || IsWalk(action); }

void StepsAhead::Begin(uint32_t action, Vector3 direction, Vector3 shown) {
    steps.push_back({action, direction, shown + gap});
}

bool StepsAhead::IsNews(const Report& report, Vector3 shown) {
    auto confirmed = std::ranges::find_if(steps, [&](const Step& step) {
        return step.action == report.animation &&
               (!IsWalk(step.action) || Math::Dot(step.direction, report.direction) > 0.99f);
    });
    if (confirmed != steps.end()) {
        Vector3 error = report.positoin - confirmed->place;
        delay = std::min(confirmed->age, 0.5f); // a line that stood still tells nothing
        steps.erase(steps.begin(), confirmed + 1);
        for (Step& step : steps) step.place = step.place + error;
        gap = gap + error;
        return false;
    }
    // A refusal would leave him standing. Who walks has met a wall, say, before his newest key was known.
    if (!steps.empty() && IsWalk(report.animation)) return false;
    steps.clear();
    gap = report.positoin - shown;
    return true;
}

Vector3 StepsAhead::Update(float seconds) {
    constexpr float Patience = 2, Far = 100, Softness = 5, MostSpeed = 100; // less than he runs: he never slides back
    for (Step& step : steps) step.age += seconds;
    if (!steps.empty() && steps.front().age > Patience) steps.clear();

    gap.y = 0;
    float distance = Math::Length(gap);
    Vector3 move = distance > Far ? gap : gap * std::min({1.f, Softness * seconds, MostSpeed * seconds / distance});
    gap = gap - move;
    return move;
}

}
