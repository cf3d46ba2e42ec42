#pragma once

#include "platform/device/IDirect3DBuffer9.h"
#include "visuals/display/Figure.h"
#include "visuals/display/ICamera.h"

#include <array>
#include <optional>

namespace Kesk {
class ID3DXEffect;
}

namespace Kesk::Vorxen::Display {

// What becomes of a picture's colours: they are multiplied by one colour, then the other is added.
struct Ink {
    Math::Vector3 color{1, 1, 1}, glow = {};
    float alpha = 1;
    bool add = false; // covers nothing, only lights up
};

// Quads in the order in which they are drawn. Their sheets must live until then; without one they are white.
class Quads {
public:
    // The passes of Shaders/Scene/Sprites.fx.
    enum Pass { Sprite, SolidTiles, Tiles };

    // Clockwise from the upper left; the two lower corners may have an ink of their own.
    void Add(IDirect3DTexture9* sheet, const Math::Rect& area, const std::array<Math::Vector3, 4>& corners,
        const Ink& ink, const Ink* lower = nullptr, Pass pass = Sprite);

    // With its pivot at the plane's origin.
    void Add(const Picture& picture, const Plane& plane, const Ink& ink);

    struct Vertex {
        Math::Vector3 position;
        uint32_t color, glow;
        float u, v;
    };

    struct Batch {
        IDirect3DTexture9* sheet;
        Pass pass;
        int quads;
    };

    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
};

// Collects the quads of a scene and draws them.
class Painter : public Quads {
public:
    explicit Painter(IDirect3DDevice9& device);
    ~Painter();

    void Clear();
    void Flush(const Math::Matrix4& matrix);

    // Overlapping parts that fade as one picture: add them to `apart` in the plane that this gives for the area of
    // the scene's plane. Nothing when there is no room left in this frame.
    std::optional<Plane> Fade(const Plane& plane, const Math::Rect& area, float pixelsPerUnit, float alpha);
    Quads apart;

private:
    void Draw(const Quads& quads, const Math::Matrix4& matrix, com_ptr<IDirect3DBuffer9>& buffer);
    void DrawApart();

    IDirect3DDevice9& device;
    com_ptr<ID3DXEffect> effect;
    com_ptr<IDirect3DBuffer9> indices, ownBuffer, apartBuffer;
    com_ptr<IDirect3DTexture9> easel; // takes what is drawn apart, in rows
    Math::Rect lastCell;              // as high as its row
};

}
