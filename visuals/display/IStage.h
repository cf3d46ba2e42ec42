#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"
#include "platform/device/IDirect3DBuffer9.h"
#include "runtime/System.h"
#include "visuals/display/Figure.h"

namespace Kesk {
class ID3DXEffect;
}

// The 3D scene: cut-out figures that stand upright on a ground, x right, z away from the viewer, y up.
namespace Kesk::Vorxen::Display {

class IStage;

// Looks at its target from a direction; what is seen there is `view size / lens` units high.
class ICamera {
public:
    void SetTarget(Math::Vector3 to) { target = to; }
    void SetPosition(Math::Vector3 eye) { direction = Math::Normalize(eye - target); }
    void SetLens(float zoom) { lens = zoom; }
    void SetViewSize(float size) { viewSize = size; }
    void SetAspectRatio(float widthByHeight) { aspect = widthByHeight; }

    // Without perspective all things are as large as at the target.
    void SetProjectionMode(bool inPerspective) { perspective = inPerspective; }

private:
    friend class IStage;

    Math::Vector3 target, direction{0, 0.70711f, -0.70711f};
    float lens = 0.4f, viewSize = 56, aspect = 1;
    bool perspective = true;
};

// A figure in a scene. Figures whose file is missing are not seen, but behave like the others.
class ICharacter : public ReferenceCounted {
public:
    void SetPosition(Math::Vector3 to) { position = to; }
    const Math::Vector3& GetPosition() const { return position; }
    void SetScale(Math::Vector3 to) { scale = to; }

    // Where it looks; it keeps its side when it looks straight at or away from the viewer.
    void SetDirection(Math::Vector3 to);

    void SetVisible(bool shown) { visible = shown; }
    bool IsVisible() const { return visible; }
    void SetAlpha(float to) { alpha = to; }
    float GetAlpha() const { return alpha; }

    // Light that lies on the whole figure, its alpha the strength.
    void SetGlow(Math::Vector4 color) { glow = color; }

    // Puts on a mesh, or takes it off, which brings back what it covered.
    void SetPart(const std::wstring& mesh, bool shown);
    void ClearParts();

    // Loops as the motion does; a speed of 1 is its own. An unknown motion is the one named "Stand".
    void PlayAnimation(const std::wstring& name, float speed = 1);
    void PlayAnimationEx(const std::wstring& name, bool loop, float speed);
    float GetAnimationLength() const;

private:
    friend class IStage;

    struct Frame {
        float xx, xy, yx, yy, x, y; // axes and origin
        float alpha;
    };

    struct Joint {
        const Part* part;
        size_t parent; // stands before it
        const Motion::Track* track = nullptr;
    };

    explicit ICharacter(std::shared_ptr<const Figure> figure);

    void Dress();
    std::vector<Frame> Pose() const; // one for each joint

    std::shared_ptr<const Figure> figure;
    std::vector<const Mesh*> worn; // the last one lies on top
    const Motion* motion = nullptr;
    std::vector<Joint> joints;
    float time = 0, speed = 1;
    bool loop = true;

    Math::Vector3 position, scale{1, 1, 1};
    bool left = false, away = false, visible = true;
    float alpha = 1;
    Math::Vector4 glow;
};

class IStage : public ReferenceCounted {
public:
    static com_ptr<IStage> Create(Framework::System& system);

    com_ptr<ICharacter> CreateObject(const std::wstring& file);
    ICamera& GetCamera() { return camera; }

    // Looks at a point from before and above: height 1 means at 45 degrees, 0 level.
    void SetFocus(Math::Vector3 at, float height, float zoom);

    void Update(float seconds);

    // Draws the figures into the current queue. The focus stands low in the picture, as feet do.
    void Draw();

private:
    struct Vertex {
        Math::Vector3 position;
        uint32_t color, glow;
        float u, v;
    };

    struct Batch {
        com_ptr<IDirect3DTexture9> sheet;
        int quads;
    };

    explicit IStage(Framework::System& system);
    ~IStage() override;

    Math::Matrix4 GetMatrix() const;
    void AddFigure(const ICharacter& character);
    void AddPicture(const com_ptr<IDirect3DTexture9>& sheet, const Math::Rect& area, const Math::Vector3 (&corners)[4],
        uint32_t color, uint32_t glow);
    void Flush(IDirect3DDevice9& device, const Math::Matrix4& matrix);

    Framework::System& system;
    ICamera camera;
    std::vector<com_ptr<ICharacter>> characters;
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    com_ptr<IDirect3DTexture9> shadow;
    com_ptr<ID3DXEffect> effect;
    com_ptr<IDirect3DBuffer9> buffer;
};

}
