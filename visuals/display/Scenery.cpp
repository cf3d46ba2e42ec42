/*
 * Builds a stage from an XML file and paints it as a camera sees it. The constructor turns the
 * elements into floors, flat props and upright props; Update moves the light and the upright
 * props' alpha on by the time passed, and the painting methods read that state without changing
 * it. GetInk mixes the present light with the fog at a depth, for floors and props alike. Quads
 * are drawn in the order in which they are added, so PaintGround works from the sky forward to the
 * flat props, while Paint adds a single upright prop.
 */
#include "visuals/display/Scenery.h"

#include "base/Find.h"
#include "runtime/resource/Resource.h"
#include "visuals/display/Attributes.h"

#include <algorithm>

namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3;

// What touches an edge of the stage goes on beyond it.
constexpr float Margin = 2000;

// Alpha is the highest byte. One pixel below 255 is enough to make a floor count as not solid, and
// then it never hides another in PaintFloor.
static bool IsOpaque(IDirect3DTexture9& sheet) {
    return std::ranges::all_of(sheet.ReadPixels(), [](uint32_t pixel) { return pixel >> 24 == 255; });
}

// The elements are read once, from first to last: a prop must stand before the places that name
// it, and floors are painted in the order of the file.
Scenery::Scenery(IDirect3DDevice9& device, const std::wstring& file) {
    Xml::Parser document(Resource::ResourceInstance().Read(file), file);
    const Xml::Element& root = *document.GetRoot().begin();
    width = root.GetNumber(L"width");
    depth = root.GetNumber(L"depth");
    sky = Color(root, L"sky", {});
    light = wantedLight = daylight = Color(root, L"light", light);
    fog = Color(root, L"fog", {});
    fogNear = root.GetNumber(L"fogNear");
    // Keeps the range at least 1 wide, since GetInk divides by it.
    fogFar = std::max(root.GetNumber(L"fogFar"), fogNear + 1);
    fogMost = root.GetNumber(L"fogMost");

    std::map<std::wstring, com_ptr<IDirect3DTexture9>> sheets;
    auto sheet = [&](const std::wstring& name) {
        if (!sheets[name]) sheets[name] = LoadSheet(device, Folder(file) + name);
        return sheets[name];
    };
    std::map<std::wstring, const Xml::Element*> kinds;
    for (const Xml::Element& element : root) {
        if (element.Is(L"ground") || element.Is(L"patch")) {
            auto [x, z, wide, deep] =
                element.Is(L"patch") ? Numbers<4>(element, L"area") : std::array{0.f, 0.f, width, depth};
            // With a stage 3000 wide, a patch at x 0 that is 1000 wide runs from -2000 to 1000:
            // only a side that touches the edge is extended. The far edge stays where it is.
            floors.push_back({sheet(element.Get(L"picture")),
                {x > 0 ? x : -Margin, z + deep, x + wide < width ? x + wide : width + Margin, z > 0 ? z : -Margin},
                std::max(1.0f, element.GetNumber(L"tile"))});
            if (floors.size() > 1) floors.back().solid = IsOpaque(*floors.back().sheet);
        } else if (element.Is(L"far")) {
            farSheet = sheet(element.Get(L"picture"));
            farSize = {std::max(1.0f, element.GetNumber(L"width")), element.GetNumber(L"height")};
        } else if (element.Is(L"prop")) kinds[element.Get(L"name")] = &element;
        else if (element.Is(L"place")) {
            const Xml::Element* kind = FindOrEmpty(kinds, element.Get(L"prop"));
            if (!kind) throw Fail(L"%s: no prop %s", file, element.Get(L"prop"));
            float scale = kind->GetNumber(L"scale", 1) * element.GetNumber(L"size", 1);
            (kind->GetNumber(L"flat") ? flatProps : props)
                .push_back({Cut(sheet(Locator(file).GetFilenameNoExtension() + L".png"), Numbers<4>(*kind, L"picture"),
                                Pair(*kind, L"pivot")),
                    {element.GetNumber(L"x"), 0, element.GetNumber(L"z")},
                    {element.GetNumber(L"left") ? -scale : scale, scale}});
        }
    }
    if (floors.empty()) throw Fail<FileIO::DamagedFileException>(L"%s has no ground", file);
}

void Scenery::Update(float seconds, const ICamera& camera) {
    constexpr float Knee = 22;
    // The share is capped at 1, so that a step of more than half a second lands on the wanted
    // light and not beyond it.
    light = light + (wantedLight - light) * std::min(1.0f, 2 * seconds);
    Vector3 hero = camera.Project(camera.Facing(camera.GetTarget()).At(0, -Knee));
    for (Prop& prop : props) {
        Vector3 foot = camera.Project(prop.position);
        Vector2 seen = camera.GetSeenSize(prop.position);
        // Turns the distance on the screen into units and these into pixels of the picture,
        // counted from its pivot. A negative scale.x mirrors it: with the pivot at 50 and a scale
        // of -0.5, a knee 30 units right of the foot falls on 50 - 60 = -10, beside the picture.
        Vector2 pixel = prop.picture.pivot +
                        Vector2{(hero.x - foot.x) * seen.x / prop.scale.x, (hero.y - foot.y) * seen.y / prop.scale.y};
        bool hides =
            prop.position.z < camera.GetTarget().z && pixel.x > 0 && pixel.x < prop.picture.size.x && pixel.y > 0;
        prop.alpha = std::clamp(prop.alpha + (hides ? -3 : 3) * seconds, 0.5f, 1.0f);
    }
}

Ink Scenery::GetInk(Vector3 at, const ICamera& camera, bool figure) const {
    // Without light a figure keeps 0.8 of its colour, at 0.4 it has 0.9, and from 0.8 on all of
    // it.
    auto quarter = [](float part) { return std::min(1.0f, 0.8f + 0.25f * part); };
    Vector3 color = figure ? Vector3{quarter(light.x), quarter(light.y), quarter(light.z)} : light;
    // With fogNear 1000, fogFar 3000 and fogMost 0.6, a depth of 2000 gives 0.3: the colour keeps
    // 0.7 and 0.3 of the fog is added.
    float mist = std::clamp((camera.GetDepth(at) - fogNear) / (fogFar - fogNear), 0.0f, 1.0f) * fogMost;
    return {color * (1 - mist), fog * mist};
}

// In strips, for the fog is worked out at the corners. What a later floor hides in its whole width is left out.
void Scenery::PaintFloor(Painter& painter, const ICamera& camera, const Floor& floor) const {
    constexpr float Strip = 200;
    const Math::Rect& area = floor.area;
    float nearest = std::max(area.bottom, camera.GetPosition().z + 10);
    for (float far = area.top, near; far > nearest; far = near) {
        near = std::max(far - Strip, nearest);
        bool hidden = false;
        // The later floors are found by address, so `floor` must be an element of `floors` and not
        // a copy.
        for (const Floor& above : std::span(&floor + 1, floors.data() + floors.size())) {
            if (!above.Spans(floor) || above.area.bottom >= far) continue;
            hidden |= above.area.top >= far;
            // Ends the strip where a later floor begins or stops covering it. If one lies from 900
            // to 500, the strip from 1000 ends at 900 and is painted, those down to 500 are
            // skipped, and painting goes on there. Either edge is below `far`, so each round gets
            // nearer.
            near = std::max(near, above.area.top >= far ? above.area.bottom : above.area.top);
        }
        if (hidden) continue;
        Ink nearInk = GetInk({0, 0, near}, camera);
        painter.Add(floor.sheet.Get(),
            {0, (area.top - far) / floor.tile, area.Width() / floor.tile, (area.top - near) / floor.tile},
            {{{area.left, 0, far}, {area.right, 0, far}, {area.right, 0, near}, {area.left, 0, near}}},
            GetInk({0, 0, far}, camera), &nearInk, floor.solid ? Quads::SolidTiles : Quads::Tiles);
    }
}

void Scenery::PaintGround(Painter& painter, const ICamera& camera) const {
    if (farSheet) {
        constexpr float Edge = 0.004f; // keeps the opposite edge out, which the tiles' wrapping would mix in
        Plane plane = camera.Facing({0, 0, depth});
        auto band = [&](float top, float bottom) {
            return std::array{plane.At(-Margin, top), plane.At(width + Margin, top), plane.At(width + Margin, bottom),
                plane.At(-Margin, bottom)};
        };
        // The pictures already contain the daylight, so only what is missing from it darkens them:
        // 0.4 where 0.8 is usual gives a half. The comparison also keeps a usual 0 from being a
        // divisor.
        auto share = [](float now, float usual) { return now < usual ? now / usual : 1; };
        Vector3 hour{share(light.x, daylight.x), share(light.y, daylight.y), share(light.z, daylight.z)};
        painter.Add(nullptr, {}, band(-Margin, -farSize.y), {{sky.x * hour.x, sky.y * hour.y, sky.z * hour.z}}, nullptr,
            Quads::SolidTiles);
        painter.Add(farSheet.Get(), {-Margin / farSize.x, Edge, (width + Margin) / farSize.x, 1 - Edge},
            band(-farSize.y, 2), {hour}, nullptr, Quads::SolidTiles);
    }
    for (const Floor& floor : floors) PaintFloor(painter, camera, floor);
    for (const Prop& prop : flatProps)
        if (camera.Sees(prop.position, prop.GetReach()))
            painter.Add(prop.picture, Plane::Flat(prop.position).Scaled(prop.scale.x, prop.scale.y),
                GetInk(prop.position, camera));
}

void Scenery::Paint(Painter& painter, const ICamera& camera, const Prop& prop) const {
    Ink ink = GetInk(prop.position, camera);
    ink.alpha = prop.alpha;
    painter.Add(prop.picture, camera.Facing(prop.position).Scaled(prop.scale.x, prop.scale.y), ink);
}

}
