#pragma once

#include "visuals/display/Painter.h"

namespace Kesk::Vorxen::Display {

// What stands still in a stage, and its air.
class Scenery {
public:
    struct Prop {
        Picture picture;
        Math::Vector3 position;
        Math::Vector2 scale; // units a pixel, mirrored below 0
        float alpha = 1;

        float GetReach() const { return std::max(picture.size.x, picture.size.y) * scale.y; }
    };

    Scenery() = default;
    Scenery(IDirect3DDevice9& device, const std::wstring& file);

    // The light changes gradually, and props before the camera's target turn half transparent.
    void Update(float seconds, const ICamera& camera);
    void SetLight(Math::Vector3 color) { wantedLight = color; }

    // Light and fog at a place. Figures take only a quarter of the light.
    Ink GetInk(Math::Vector3 at, const ICamera& camera, bool figure = false) const;

    // Sky, far picture, ground and what lies flat on it.
    void PaintGround(Painter& painter, const ICamera& camera) const;
    void Paint(Painter& painter, const ICamera& camera, const Prop& prop) const;

    std::vector<Prop> props; // upright

private:
    // The rectangle's top is the far edge.
    struct Floor {
        com_ptr<IDirect3DTexture9> sheet;
        Math::Rect area;
        float tile;
        bool solid = true; // nothing shines through

        bool Spans(const Floor& other) const {
            return solid && area.left <= other.area.left && area.right >= other.area.right;
        }
    };

    void PaintFloor(Painter& painter, const ICamera& camera, const Floor& floor) const;

    float width = 0, depth = 0;
    std::vector<Floor> floors; // the ground, then the patches on it
    std::vector<Prop> flatProps;
    com_ptr<IDirect3DTexture9> farSheet;
    Math::Vector2 farSize;
    Math::Vector3 sky, light{1, 1, 1}, wantedLight = light, fog;
    Math::Vector3 daylight = light; // in which sky and far picture were painted
    float fogNear = 0, fogFar = 1, fogMost = 0;
};

}
