/*
 * Draws the shadow still left on a cooling slot as up to four quads that meet in the middle, from
 * the angle and flag set beforehand.
 */
#include "gui/drawing/SlotCoolDown.h"

#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

void SlotCoolDown::SetAngle(float degrees) {
    angle = degrees;
    if (angle >= 360) active = false;
}

void SlotCoolDown::DrawContent() {
    if (!active || angle < 0.0001f) return;
    constexpr uint32_t Shadow = 0xB40A1115;
    constexpr Math::Vector2 edge[] = {{1, 0}, {2, 0}, {2, 1}, {2, 2}, {1, 2}, {0, 2}, {0, 1}, {0, 0}, {1, 0}};

    // Each quarter keeps what lies between the hand, its corner, its end and the middle.
    std::vector<Graphics::Vertex::PositionColorTexture2> vertices;
    for (int quarter = 0; quarter < 4; ++quarter) {
        // Eighths of a turn passed in this quarter: 60 degrees give 1.33 in quarter 0, so the hand
        // stands at {2, 0.33} and the later quarters stay whole.
        float passed = std::max(angle / 45 - float(2 * quarter), 0.f);
        if (passed >= 2) continue;
        const Math::Vector2* corner = &edge[2 * quarter + 1];
        const Math::Vector2* from = corner - (passed < 1);
        Math::Vector2 hand = from[0] + (from[1] - from[0]) * (passed - float(passed >= 1));
        // Past the corner the hand is given twice, so the quad becomes a triangle with four
        // vertices.
        for (Math::Vector2 point : {hand, passed < 1 ? *corner : hand, corner[1], Math::Vector2{1, 1}})
            vertices.push_back({point.x * GetSize().x / 2, point.y * GetSize().y / 2, 0, Shadow});
    }
    Framework::System& system = MirvoCEGUI::MirvoCEGUIInstance().GetSystem();
    system.render->Draw(
        {.quads = vertices, .material = system.graphics->GetMaterial(L"Shaders/GUI/Materials.xml|Solid")});
}

}
