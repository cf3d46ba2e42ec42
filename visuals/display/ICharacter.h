#pragma once

#include "base/com_ptr.h"
#include "visuals/display/Painter.h"

namespace Kesk::Vorxen::Display {

// A figure in a scene. Figures whose file is missing are not seen, but behave like the others.
class ICharacter : public ReferenceCounted {
public:
    void SetPosition(Math::Vector3 to) { position = to; }
    const Math::Vector3& GetPosition() const { return position; }
    void SetScale(Math::Vector3 to) { scale = to; }

    // Where it looks; it keeps its side when it looks straight at or away from the viewer.
    void SetDirection(Math::Vector3 to);
    const Math::Vector3& GetDirection() const { return direction; }

    void SetVisible(bool shown) { visible = shown; }
    bool IsVisible() const { return visible; }
    void SetAlpha(float to) { alpha = to; }
    float GetAlpha() const { return alpha; }

    // Light that lies on the whole figure, or on top of that on a mesh; its alpha is the strength.
    void SetGlow(Math::Vector4 color) { glow = color; }
    const Math::Vector4& GetGlow() const { return glow; }
    void SetPartGlow(const std::wstring& mesh, Math::Vector4 color);

    // The weapon leaves a streak of light.
    void SetTrail(bool on) { trail = on; }

    // Puts on a mesh, or takes it off, which brings back what it covered.
    void SetPart(const std::wstring& mesh, bool shown);
    bool HasPart(const std::wstring& mesh) const;
    void ClearParts();

    // Loops as the motion does; a speed of 1 is its own. An unknown motion is the one named "Stand".
    void PlayAnimation(const std::wstring& name, float speed = 1);
    void PlayAnimationEx(const std::wstring& name, bool loop, float speed);
    bool IsPlaying(const std::wstring& name) const;
    float GetAnimationLength() const;

    // Holds the animation for a while, or for longer if it is held already.
    void Pause(float seconds) { paused = std::max(paused, seconds); }
    void Resume() { paused = 0; }

    // From the feet to the top of the head, in units.
    float GetHeight() const { return figure ? figure->height * scale.y : 0; }

private:
    friend class IStage;

    struct Frame {
        float xx, xy, yx, yy, x, y; // axes and origin
        float alpha;

        Plane In(const Plane& plane) const {
            return {plane.At(x, y), plane.right * xx + plane.down * xy, plane.right * yx + plane.down * yy};
        }
    };

    struct Joint {
        const Part* part;
        const Mesh* mesh; // that brought it
        size_t parent;    // stands before it
        const Motion::Track* track = nullptr;
        Frame frame = {};
    };

    explicit ICharacter(std::shared_ptr<const Figure> figure) { SetFigure(std::move(figure)); }

    void SetFigure(std::shared_ptr<const Figure> figure);
    void Update(float seconds);
    void Dress();
    void BindTracks();
    void Pose(float at);
    const Picture* GetPicture(const Joint& joint) const;
    Math::Rect GetBounds() const;
    Plane GetPlane(const ICamera& camera) const;
    Math::Vector3 GetPoint(std::wstring_view name, const ICamera& camera);
    void Paint(Painter& painter, const ICamera& camera, Ink ink, float screenHeight);
    void PaintTrail(Painter& painter, const Plane& plane);

    std::shared_ptr<const Figure> figure;
    std::vector<const Mesh*> worn; // the last one lies on top
    std::vector<Joint> joints;     // made for the first pose after a change of clothes
    std::vector<size_t> order[2];  // of drawing: from before, from behind
    const Motion* motion = nullptr;
    float time = 0, speed = 1, paused = 0;
    bool loop = true;

    Math::Vector3 position, direction, scale{1, 1, 1};
    bool left = false, away = false, visible = true, trail = false;
    float alpha = 1;
    Math::Vector4 glow;
    std::map<std::wstring, std::pair<const Mesh*, Math::Vector4>> partGlows;
};

}
