#include "layers/SquareAreas.h"

namespace Kesk::Vorxen::Mirvo::Layers {

static bool Contains(const Math::Vector4& area, Math::Vector3 at, float margin = 0) {
    auto between = [=](float value, float a, float b) {
        return value >= std::min(a, b) - margin && value < std::max(a, b) + margin;
    };
    return between(at.x, area.x, area.z) && between(at.z, area.y, area.w);
}

std::optional<SquareAreas::Entered> SquareAreas::Update(
    const Database::Info::StageInfo& stage, Math::Vector3 position) {
    static constexpr const wchar_t* Gates[] = {L"SelectStage", L"SelectPvP", L"SelectSquare"};
    // The server may set the player back by a step, out of an area: to enter it again is no new visit.
    constexpr float Threshold = 12;
    auto enters = [&](const StagePlace& place) {
        if (Contains(place.Area, position)) return inside.insert(&place).second;
        if (!Contains(place.Area, position, Threshold)) inside.erase(&place);
        return false;
    };

    for (const auto& [name, event] : stage.Events) {
        if (!enters(event)) continue;
        if (event.Type >= 1 && event.Type <= 3) return Entered{Gates[event.Type - 1]};
        if (event.Type == 0 && event.Value != -1) return Entered{Format(L"OpenShopArea %d", event.Value)};
    }
    for (const auto& [name, point] : stage.ActivePoints)
        if (enters(point)) return Entered{point.Type == 0 || point.Type == 1 ? Gates[point.Type] : L"", true};
    return {};
}

}
