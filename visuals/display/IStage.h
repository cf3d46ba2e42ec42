#pragma once

#include "base/Random.h"
#include "graphics/IRasterizer.h"
#include "runtime/System.h"
#include "visuals/display/ICharacter.h"
#include "visuals/display/IEffect.h"
#include "visuals/display/IShape.h"
#include "visuals/display/Library.h"
#include "visuals/display/Scenery.h"

// The 3D scene: cut-out figures that stand upright on a ground, x right, z away from the viewer, y up.
namespace Kesk::Vorxen::Display {

struct JewelBurst {
    Math::Vector3 position;
    std::wstring name; // of an effect, whose last frame takes the colour
    float size = 1;
    int count = 1;
    Math::Vector3 colour;
    float dispersion = 1;
    Math::Vector3 force, gravity;
    float ttlMin = 0, ttlMax = 0;
};

// What it creates stands in it as long as somebody holds it.
class IStage : public ReferenceCounted, Graphics::IRasterizer::IQueueListener {
public:
    // Without a file there is no ground.
    static com_ptr<IStage> Create(const Framework::System& system, const std::wstring& file = {});

    // An active scene fills the screen, below all else.
    void Activate(bool on);

    // Draws a scene that is not active into the current queue.
    void Draw();
    void Update(float seconds);

    com_ptr<ICharacter> CreateObject(const std::wstring& file);
    void ChangeModel(ICharacter& character, const std::wstring& file);
    com_ptr<IShape> CreateShape(IShape::Kind kind, const ICharacter* host = nullptr);

    // These throw for what can't be read.
    com_ptr<IEffect> CreateEffectAt(const std::wstring& file, Math::Vector3 position, Math::Vector3 direction = {});
    com_ptr<IEffect> CreateEffectOn(const std::wstring& file, const ICharacter& host);
    com_ptr<IEffect> CreateFog(const std::wstring& file, Math::Vector3 position, Math::Vector3 scale);
    void CreateJewelBurst(const JewelBurst& burst);
    void PreloadEffect(const std::wstring& file) { library->GetEffect(file); }
    void PreloadCharacter(const std::wstring& file);

    // Hold it to keep the figures and effects that were read beyond the scene's end.
    const std::shared_ptr<Library>& GetLibrary() const { return library; }

    // Colours the edges of the picture; 0 is off.
    void SetScreenFilter(Math::Vector3 color, float intensity) { filter = {color, {}, intensity}; }
    void SetLightColor(Math::Vector4 color) { scenery.SetLight({color.x, color.y, color.z}); }

    // Looks at a point from before and above: height 1 means at 45 degrees, 0 level. Zoom 0.4 shows a whole figure.
    void SetFocus(Math::Vector3 at, float height, float zoom);
    ICamera& GetCamera() { return camera; }

    // Places are fractions of the picture.
    Math::Vector3 ProjectToScreen(Math::Vector3 point) const { return camera.Project(point); }
    Math::Vector3 GetPointPosition(ICharacter& character, std::wstring_view point, Math::Vector3 offset) const {
        return camera.Project(character.GetPoint(point, camera) + offset);
    }
    const ICharacter* PickObject(Math::Vector2 place, const ICharacter* except = nullptr) const;

    // What is going on, for tests and measurements. The quads are those of the last frame.
    int CountEffects(const std::wstring& file) const;
    size_t CountObjects() const { return characters.size(); }
    size_t CountJewels() const { return jewels.size(); }
    const Ink& GetScreenFilter() const { return filter; }
    const Quads& GetQuads() const { return painter; }

private:
    struct Jewel {
        const EffectLayer* look;
        Math::Vector3 position, velocity, gravity, color;
        float size, left;
    };

    // A prop, a character or an effect.
    struct Upright {
        float z;
        size_t number;
        const Scenery::Prop* prop = nullptr;
        ICharacter* character = nullptr;
        const IEffect* effect = nullptr;
    };

    IStage(const Framework::System& system, const std::wstring& file);
    ~IStage() override;

    void OnRenderQueue() override;
    void FitScreen();
    void Sweep();
    void UpdateEffects(float seconds);
    void UpdateJewels(float seconds);

    void Paint();
    void PaintShadow(Math::Vector3 at, float radius, float alpha);
    void PaintEffect(const IEffect& effect, bool flat);
    void PaintShape(const IShape& shape);
    void PaintFilter();

    Framework::System system;
    std::shared_ptr<Library> library;
    const EffectLayer& shadow;
    Painter painter;
    Scenery scenery;
    ICamera camera;
    Ink filter{.alpha = 0};
    bool active = false;

    std::vector<com_ptr<ICharacter>> characters;
    std::vector<com_ptr<IEffect>> effects;
    std::vector<com_ptr<IShape>> shapes;
    std::vector<Jewel> jewels;
    Random random;

    // Of this frame.
    std::vector<Upright> uprights;
    std::vector<const std::wstring*> sounded;
};

}
