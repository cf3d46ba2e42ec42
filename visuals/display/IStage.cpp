/*
 * Keeps what stands in a 3D scene and moves it on in time. What the create methods make goes into
 * the stage's lists and out to the caller as a counted pointer, and Sweep later drops what has no
 * holder but its list. Update sweeps first, then advances figures, effects, jewels and scenery.
 * Painting goes through Paint, which fills the painter, and a queued Flush that draws it:
 * OnRenderQueue does this for an active stage, Draw for one that isn't. Effects and shapes point
 * at their figures without counting them, so they rely on Sweep to clear those pointers in time.
 */
#include "visuals/display/IStage.h"

#include "base/Exception.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "platform/device/IDirect3DDevice9.h"
#include "runtime/audio/IAudio.h"

#include <algorithm>

namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3;

com_ptr<IStage> IStage::Create(const Framework::System& system, const std::wstring& file) {
    return com_ptr<IStage>(new IStage(system, file));
}

// The shadow is a reference into the library's map, so the library has to be set before it and
// held as long as the stage. GetEffect throws when the shadow can't be read, and then no stage
// comes into being.
IStage::IStage(const Framework::System& system, const std::wstring& file)
    : system(system), library(Library::Share(*system.graphics->GetDevice())),
      shadow(library->GetEffect(L"Scene/effects/effects.xml|shadow").layers.front()),
      painter(*system.graphics->GetDevice()) {
    if (!file.empty()) scenery = Scenery(*system.graphics->GetDevice(), file);
}

IStage::~IStage() { Activate(false); }

void IStage::Activate(bool on) {
    // The exchange stores the new state and yields the old one, so a repeated call neither adds
    // the listener twice nor removes one that was not added.
    if (std::exchange(active, on) == on) return;
    if (!on) return system.graphics->GetRasterizer().RemoveQueueListener(this);
    system.graphics->GetRasterizer().AddQueueListener(this);
    camera.SetTargetHeight(-0.1f); // so that the figure it looks at has its chest in the middle
    FitScreen();
}

void IStage::FitScreen() {
    auto screen = system.graphics->GetBackBufferInfo();
    camera.SetAspectRatio(float(screen.width) / float(screen.height));
}

// The queued drawing asks the camera for its matrix when it runs, and it fits the screen anew each
// time, so a resized back buffer is followed.
void IStage::OnRenderQueue() {
    FitScreen();
    Paint();
    system.render->QueueDrawing({Graphics::Layer::Scene}, [this](auto&) { painter.Flush(camera.GetMatrix()); });
}

// The queued drawing holds the stage by a counted pointer, so the caller may let go of it before
// the queue runs. The matrix is copied now, but the quads stay in the painter and must not be
// painted anew until then.
void IStage::Draw() {
    Paint();
    system.render->QueueDrawing(
        {}, [stage = com_ptr(this), matrix = camera.GetMatrix()](auto&) { stage->painter.Flush(matrix); });
}

// An empty name makes a character without a figure, which is neither painted nor picked until it
// gets one. The returned pointer is what keeps it: once the caller drops that, the next Sweep
// takes it out.
com_ptr<ICharacter> IStage::CreateObject(const std::wstring& file) {
    return characters.emplace_back(new ICharacter(file.empty() ? nullptr : library->GetFigure(file)));
}

void IStage::ChangeModel(ICharacter& character, const std::wstring& file) {
    character.SetFigure(library->GetFigure(file));
}

// GetFigure reports a bad file by a null pointer, which is turned into an exception here.
void IStage::PreloadCharacter(const std::wstring& file) {
    if (!library->GetFigure(file)) throw Exception(L"no figure " + file);
}

com_ptr<IShape> IStage::CreateShape(IShape::Kind kind, const ICharacter* host) {
    return shapes.emplace_back(new IShape(kind, host));
}

// The look is fetched first, so an unknown effect throws before anything is added to the list. The
// effect is already playing when it is returned.
com_ptr<IEffect> IStage::CreateEffectAt(const std::wstring& file, Vector3 position, Vector3 direction) {
    const EffectLook& look = library->GetEffect(file);
    com_ptr<IEffect> effect = effects.emplace_back(new IEffect(look));
    effect->position = position;
    effect->direction = direction;
    return effect;
}

// The position and direction are only a start; Sweep copies them from the host again for as long
// as it has one.
com_ptr<IEffect> IStage::CreateEffectOn(const std::wstring& file, const ICharacter& host) {
    com_ptr<IEffect> effect = CreateEffectAt(file, host.position, host.direction);
    effect->host = &host;
    return effect;
}

com_ptr<IEffect> IStage::CreateFog(const std::wstring& file, Vector3 position, Vector3 scale) {
    com_ptr<IEffect> effect = CreateEffectAt(file, position);
    effect->scale = scale;
    effect->time = position.x; // so that the banks of a stage don't drift in step
    return effect;
}

// Looks are compared by address, which works because the library keeps one entry for each path.
// "file" and "file|name" are different entries and are counted apart.
int IStage::CountEffects(const std::wstring& file) const {
    const EffectLook* look = &library->GetEffect(file);
    return int(std::ranges::count_if(effects, [&](auto& effect) { return effect->playing && &effect->look == look; }));
}

void IStage::CreateJewelBurst(const JewelBurst& burst) {
    const EffectLayer& look = library->GetEffect(burst.name).layers.front();
    // A draw of 500 lands halfway, so between(0.8, 2.2) gives 1.5.
    auto between = [&](float least, float most) { return std::lerp(least, most, float(random.Next(1001)) / 1000); };
    for (int i = 0; i < burst.count; ++i) {
        Vector3 spread = Vector3{between(-1, 1), between(0.8f, 2.2f), between(-1, 1)} * burst.dispersion;
        // The jewel keeps a bare pointer to a layer in the library, which the stage holds as long
        // as its jewels. With both times to live at 0, the next Update removes it.
        jewels.push_back({&look, burst.position, burst.force + spread, burst.gravity, burst.colour, burst.size,
            between(burst.ttlMin, burst.ttlMax)});
    }
}

void IStage::SetFocus(Vector3 at, float height, float zoom) {
    constexpr float SeenAtZoomOne = 56;
    // A larger zoom brings the eye nearer: 0.4 gives 56 / 0.4 = 140 eye distances. The lower limit
    // keeps a zoom of 0 from dividing by zero.
    float distance = SeenAtZoomOne / std::max(zoom, 0.01f) * ICamera::EyeDistance;
    camera.Place(at + Math::Normalize(Vector3{0, height, -1}) * distance, at);
}

const ICharacter* IStage::PickObject(Vector2 place, const ICharacter* except) const {
    constexpr float Slack = 8; // units around a figure that count as the figure
    const ICharacter* nearest = nullptr;
    for (const auto& character : characters) {
        // A figure that only the stage still holds is about to be swept, so it can't be picked any
        // more.
        if (character->GetRefCount() == 1 || !character->visible || !character->figure) continue;
        if (character.Get() == except) continue;
        Vector3 foot = camera.Project(character->position);
        Vector2 seen = camera.GetSeenSize(character->position);
        // The distances from the foot are fractions of the picture; times the size seen at the
        // figure's depth they become units. With 200 units across, a place 0.05 beside the foot is
        // 10 units off.
        float beside = std::abs(place.x - foot.x) * seen.x, above = (foot.y - place.y) * seen.y;
        if (beside < character->figure->shadow * character->scale.x + Slack && above > -Slack &&
            above < character->GetHeight() + Slack && (!nearest || character->position.z < nearest->position.z))
            nearest = character.Get();
    }
    return nearest;
}

// Drops what nobody else holds any more. An effect whose figure has gone ends where that stood.
void IStage::Sweep() {
    // A count of one is the reference in the stage's own list.
    auto released = [](const auto& thing) { return thing->GetRefCount() == 1; };
    for (auto& effect : effects) {
        if (!effect->host) continue;
        // Copied before the host is checked for release, so an effect that loses its figure keeps
        // the last place and direction of it.
        effect->position = effect->host->position;
        effect->direction = effect->host->direction;
        if (!released(effect->host)) continue;
        effect->host = nullptr;
        // A loop has no end of its own and would go on at the empty spot for as long as somebody
        // held it.
        if (effect->look.loop) effect->Stop();
    }
    // A shape's position is relative to its host. Without one it would jump to the world's origin,
    // so it shrinks to nothing there until its holder drops it.
    for (auto& shape : shapes)
        if (shape->host && released(shape->host)) shape->host = nullptr, shape->size = {};
    // A released effect that plays once stays until it has stopped; a released loop goes at once.
    std::erase_if(effects, [&](auto& effect) { return released(effect) && (!effect->playing || effect->look.loop); });
    std::erase_if(shapes, released);
    // Characters go last, because the loops above still read them through the bare host pointers.
    std::erase_if(characters, released);
}

void IStage::Update(float seconds) {
    Sweep();
    for (auto& character : characters) character->Update(seconds);
    UpdateEffects(seconds);
    UpdateJewels(seconds);
    scenery.Update(seconds, camera);
}

// A sound that several effects start at once is heard once.
void IStage::UpdateEffects(float seconds) {
    sounded.clear();
    for (auto& effect : effects) {
        if (!effect->playing) continue;
        effect->time += seconds;
        for (const EffectLayer& layer : effect->look.layers) {
            // A layer sounds in the one step that crosses its delay: with a delay of 0.5, going
            // from 0.48 to 0.51 plays it, and the next step starts beyond it. The start value of
            // -1 lets a delay of 0 count as crossed. Time doesn't wrap, so a loop sounds in its
            // first round alone.
            if (!system.audio || effect->before >= layer.delay || effect->time < layer.delay) continue;
            // Compared by text, since different layers can name the same sound.
            if (std::ranges::any_of(sounded, [&](auto* sound) { return *sound == layer.sound; })) continue;
            sounded.push_back(&layer.sound);
            if (auto sound = system.audio->CreateSoundAt(layer.sound, effect->position)) sound->Play();
        }
        effect->before = effect->time;
        if (!effect->look.loop && effect->time >= effect->look.length) effect->Stop();
    }
}

void IStage::UpdateJewels(float seconds) {
    for (Jewel& jewel : jewels) {
        jewel.left -= seconds;
        jewel.velocity = jewel.velocity + jewel.gravity * seconds;
        jewel.position = jewel.position + jewel.velocity * seconds;
        if (jewel.position.y >= 0) continue;
        jewel.position.y = 0;
        // A bounce keeps 45 percent of the speed: (10, -20, 0) becomes (4.5, 9, 0). The absolute
        // value sends the jewel upward even if it was already rising.
        jewel.velocity = Vector3{jewel.velocity.x, std::abs(jewel.velocity.y), jewel.velocity.z} * 0.45f;
    }
    std::erase_if(jewels, [](const Jewel& jewel) { return jewel.left <= 0; });
}

}
