/*
 * Turns the state of a stage into the painter's quads, from back to front, since quads of one list
 * are drawn in the order they were added. The ground comes first, then shadows, shapes and the
 * flat layers of effects, then whatever stands upright, sorted by depth, and at last jewels and
 * the screen filter. Paint collects the upright things in a list while it paints what lies beneath
 * them. The helpers work out a plane or corners and hand them to the painter, whose Flush draws
 * them later.
 */
#include "graphics/IRender.h"
#include "visuals/display/IStage.h"

#include <algorithm>
#include <numbers>

// The order in which a scene is painted, and how its smaller things look.
namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3;

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

void IStage::Paint() {
    // Figures may have moved or been released since the last Update, so effects take their hosts'
    // places again and dead host pointers are cleared before use.
    Sweep();
    painter.Clear();
    uprights.clear();
    scenery.PaintGround(painter, camera);

    // All shadows share a picture, so they are one call.
    for (const Scenery::Prop& prop : scenery.props) {
        if (!camera.Sees(prop.position, prop.GetReach())) continue;
        PaintShadow(prop.position, prop.picture.size.x * prop.scale.y * 0.5f, 1);
        uprights.push_back({prop.position.z, uprights.size(), &prop});
    }
    for (auto& character : characters) {
        if (!character->figure || !character->visible || character->alpha <= 0) continue;
        // Only an active scene leaves out figures beyond the view. The margin grows with the
        // figure: a height of 100 gives a reach of 160.
        if (active && !camera.Sees(character->position, character->GetHeight() * 1.3f + 30)) continue;
        PaintShadow(character->position, character->figure->shadow * 1.25f * character->scale.x, character->alpha);
        uprights.push_back({character->position.z, uprights.size(), nullptr, character.Get()});
    }
    for (auto& shape : shapes) PaintShape(*shape);
    for (auto& effect : effects) {
        if (!effect->playing || (effect->host && !effect->host->visible)) continue;
        PaintEffect(*effect, true);
        // One unit nearer than its place, so that it is painted over a figure at the same spot: 49
        // comes after 50.
        uprights.push_back({effect->position.z - 1, uprights.size(), nullptr, nullptr, effect.Get()});
    }

    // Greater z is farther away and goes first. The number settles equal depths by order of entry,
    // because this sort is not stable and ties could otherwise swap between frames.
    std::ranges::sort(uprights, {}, [](const Upright& upright) { return std::pair(-upright.z, upright.number); });
    float screenHeight = system.render->GetTargetSize().y;
    for (auto [z, number, prop, character, effect] : uprights) {
        if (prop) scenery.Paint(painter, camera, *prop);
        else if (effect) PaintEffect(*effect, false);
        else character->Paint(painter, camera, scenery.GetInk(character->position, camera, true), screenHeight);
    }
    for (const Jewel& jewel : jewels) {
        float scale = jewel.look->scale * jewel.size;
        // Fades over the last half second: with 0.25 left, the alpha is 0.5.
        painter.Add(jewel.look->GetFrame(jewel.look->frames - 1), camera.Facing(jewel.position).Scaled(scale, scale),
            {jewel.color, {}, std::min(1.0f, 2 * jewel.left)});
    }
    if (filter.alpha > 0) PaintFilter();
}

void IStage::PaintShadow(Vector3 at, float radius, float alpha) {
    // Scales the picture so that its pivot's x spans the radius: a pivot at 32 and a radius of 16
    // give 0.5 across and 0.31 in depth.
    float scale = radius / shadow.picture.pivot.x;
    if (radius > 0) painter.Add(shadow.picture, Plane::Flat(at).Scaled(scale, scale * 0.62f), {.alpha = alpha * 0.5f});
}

// Paint calls this twice for an effect, once for the layers on the ground and once for the upright
// ones, and a layer is painted in the call that matches it.
void IStage::PaintEffect(const IEffect& effect, bool flat) {
    for (const EffectLayer& layer : effect.look.layers) {
        // With a delay of 0.2 and a length of 0.5, time 1.3 is round 2.2: a loop is then a fifth
        // through its film, and a single run is over. ReadLayer keeps the length above zero.
        double rounds = (effect.time - layer.delay) / layer.length;
        if (layer.flat != flat || rounds < 0 || (rounds >= 1 && !layer.loop)) continue;
        auto progress = float(rounds - std::floor(rounds));

        Vector2 sway = layer.sway * std::sin(progress * FullTurn);
        float lift = layer.lift + sway.y + (layer.onHead && effect.host ? effect.host->GetHeight() : 0);
        Vector3 at = effect.position + effect.direction * layer.ahead + Vector3{sway.x, 0, 0};
        // Lifted along the plane that faces the camera rather than along the world's y. Flat
        // layers ignore the lift.
        if (!flat) at = camera.Facing(at).At(0, -lift);
        Vector2 scale = Vector2{effect.scale.x, flat ? effect.scale.z : effect.scale.y} * layer.scale;
        if (!camera.Sees(at, layer.picture.size.x * std::max(scale.x, scale.y))) continue;

        Plane plane = flat ? Plane::Flat(at) : layer.aim ? camera.Aiming(at, effect.direction) : camera.Facing(at);
        float turn = layer.turn * FullTurn / 360;
        plane = plane.Turned({std::cos(turn), std::sin(turn)}).Scaled(scale.x, layer.mirror ? -scale.y : scale.y);
        // Progress picks the frame: 0.25 of 8 frames is frame 2.
        painter.Add(layer.GetFrame(int(progress * float(layer.frames))), plane, layer.ink);
    }
}

void IStage::PaintShape(const IShape& shape) {
    constexpr int Sectors = 24;
    Vector3 ahead = Math::Normalize(Vector3{shape.direction.x, 0, shape.direction.z});
    Plane plane = Plane::Flat(shape.position + (shape.host ? shape.host->position : Vector3()));
    // At right angles to ahead on the ground: facing (0, 0, 1) gives (1, 0, 0). As down is set to
    // ahead, a positive second coordinate lies in front.
    plane.right = {ahead.z, 0, -ahead.x};
    plane.down = ahead;
    Ink veil{shape.color, {}, 0.35f};
    auto [x, y] = shape.size;
    if (shape.kind == IShape::Rectangle)
        return painter.Add(nullptr, {}, {plane.At(-x, -y), plane.At(x, -y), plane.At(x, y), plane.At(-x, y)}, veil);

    bool fan = shape.kind == IShape::Fan;
    auto rim = [&](float sector) {
        // Runs from minus half to plus half of the opening, with ahead in the middle: a fan of 2
        // radians goes from -1 to 1.
        float angle = (sector / Sectors - 0.5f) * (fan ? std::min(x, FullTurn) : FullTurn);
        return plane.At(std::sin(angle) * (fan ? y : x), std::cos(angle) * y);
    };
    // A quad takes the centre and three points of the rim, so it covers two sectors and twelve
    // quads close the shape.
    for (float sector = 0; sector < Sectors; sector += 2)
        painter.Add(nullptr, {}, {plane.origin, rim(sector), rim(sector + 1), rim(sector + 2)}, veil);
}

// A ring that clears towards the middle, where the fight is.
void IStage::PaintFilter() {
    constexpr int Sectors = 16;
    Vector2 seen = camera.GetSeenSize(camera.GetTarget());
    // Scaled by half the size seen at the target, so that a radius of 1 is half the picture. Its
    // corners lie at about 1.41, within the outer radius of 1.45.
    Plane screen = camera.Facing(camera.GetTarget()).Scaled(seen.x / 2, seen.y / 2);
    auto ring = [&](int sector, float radius) {
        float angle = FullTurn * float(sector) / Sectors;
        return screen.At(std::sin(angle) * radius, std::cos(angle) * radius + camera.GetTargetHeight());
    };
    Ink clear{filter.color, {}, 0};
    // The two outer points come first and take the filter; the last two take the clear ink, which
    // has the same colour, so only the opacity falls inwards.
    for (int sector = 0; sector < Sectors; ++sector)
        painter.Add(nullptr, {},
            {ring(sector, 1.45f), ring(sector + 1, 1.45f), ring(sector + 1, 0.75f), ring(sector, 0.75f)}, filter,
            &clear);
}

}
