/*
 * Draws a circle on each added object and short-lived shapes for attacks. ChangeAction shows what
 * the character's action covers, Remove what a projectile covers as it goes, both through
 * DrawAttackArea. That puts its shapes into shown, where Moved ages them and drops them after half
 * a second.
 */
#include "stagerenderer/wrapper/Diagram.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

using Display::IShape;

void Diagram::Add(Object& object) {
    float radius = object.miscInfo                           ? object.miscInfo->Radius
                   : object.npcInfo || object.projectileInfo ? object.radius
                                                             : 3;
    Of(object) = scene.stage->CreateShape(IShape::Circle, object.display.Get());
    Of(object)->SetSize(radius, radius);
}

void Diagram::Remove(Object& object) {
    // The entry is empty if Add came while this was switched off, as Track is called even then.
    // The area doesn't follow, since the object is leaving.
    if (object.projectileInfo && Of(object)) DrawAttackArea(object, object.projectileInfo->States, false);
}

void Diagram::ChangeAction(Object& character, uint32_t) {
    DrawAttackArea(character, character.actionInfo->States, true);
}

void Diagram::DrawAttackArea(const Object& object, const std::vector<ActionInfo::State>& states, bool follow) {
    const auto* attack = FindState(states, StateInfo::ATTACK);
    if (!attack) return;

    // The direction counts as one of eight; the offset is to its right and ahead.
    auto sign = [](float value) { return float((value > 0) - (value < 0)); };
    // Only the signs count, so (0.9, 0, 0.1) becomes the diagonal (0.71, 0, 0.71).
    Vector3 ahead = Math::Normalize(Vector3{sign(object.direction.x), 0, sign(object.direction.z)});
    if (ahead == Vector3()) ahead.z = 1;
    auto draw = [&](IShape::Kind kind, Vector2 size, Vector3 color, Vector2 offset = {}) {
        auto shape = scene.stage->CreateShape(kind, follow ? object.display.Get() : nullptr);
        shape->SetSize(size.x, size.y);
        shape->SetPosition((follow ? Vector3() : object.display->GetPosition()) +
                           Vector3{ahead.z, 0, -ahead.x} * offset.x + ahead * offset.y);
        shape->SetDirection(ahead);
        shape->SetColor(color);
        shown.push_back({shape});
    };

    const Database::Info::Parameters& params = attack->params;
    const std::wstring& type = params.text(L"type");
    // A fan reaches across the front: from 315 to 45 degrees it is 45 + 360 - 315 = 90 wide.
    float range = params.num(L"range"), sweep = params.num(L"endAngle") + 360 - params.num(L"startAngle");
    // Rectangles take half sizes and are placed by their middle: width 4, range 10, x -2 and z 0
    // give the half (2, 5) at the offset (0, 5), straight ahead.
    Vector2 half{params.num(L"width") / 2, range / 2};
    if (type == L"FANSHAPE") draw(IShape::Fan, {sweep * 0.017453292f, range}, {1, 0, 0});
    else if (type == L"CIRCLE") draw(IShape::Circle, {range, range}, {0, 0, 1});
    else if (type == L"SEGMENT") draw(IShape::Rectangle, {0.5f, half.y}, {1, 1, 0}, {0.5f, half.y});
    else if (type == L"RECTANGLE")
        draw(IShape::Rectangle, half, {0, 1, 0}, half + Vector2{params.num(L"x"), params.num(L"z")});
}

void Diagram::Moved(float seconds) {
    for (Area& area : shown) area.age += seconds;
    std::erase_if(shown, [](const Area& area) { return area.age > 0.5f; });
}

}
