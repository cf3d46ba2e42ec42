/*
 * Builds the stage's decorations from its scene info and switches them by name. The constructors
 * have the entry in its map before they call Enable, so the start takes the same path as a later
 * switch. Effects and sounds lie in Held, where assigning a new or empty one stops the old.
 */
#include "stagerenderer/MapObjects.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using MirvoBase::Info::StageSceneInfo;

AmbienceSound::AmbienceSound(Scene& scene, const StageSceneInfo& info) {
    for (const auto& [name, sound] : info.AmbienceSound) {
        entries[name] = {sound, scene.CreateStream(name, sound.Type == 1)};
        Enable(name, sound.Enabled);
    }
}

void AmbienceSound::Entry::Play() {
    // Between 2 and 6 seconds, a draw of 500 gives 4. The delay runs from the start of the sound,
    // not from its end.
    delay = std::lerp(info.MinRandomDelay, info.MaxRandomDelay, float(Random::GlobalNext(0, 1000)) / 1000);
    if (sound) sound->Play();
}

void AmbienceSound::Enable(const std::wstring& name, bool on) {
    Entry* entry = Find(entries, name);
    if (!entry) return;
    entry->info.Enabled = on;
    if (on) entry->Play();
    else if (entry->sound) entry->sound->Stop();
}

void AmbienceSound::SetActive(bool on) {
    // True just for the change from off to on, so a repeated call doesn't restart the loops.
    // Sounds that don't loop are left to Update.
    bool resumed = !std::exchange(active, on) && on;
    for (auto& [name, entry] : entries) {
        if (!on && entry.sound) entry.sound->Stop();
        if (resumed && entry.info.Enabled && entry.Loops()) entry.Play();
    }
}

void AmbienceSound::Update(float seconds) {
    // While the sounds are inactive, the delays stand still, and later go on with what was left.
    for (auto& [name, entry] : entries)
        if (active && entry.info.Enabled && !entry.Loops() && (entry.delay -= seconds) <= 0) entry.Play();
}

ClientMapObject::ClientMapObject(Scene& scene, const StageSceneInfo& info) : scene(scene) {
    for (const auto& [name, thing] : info.MapObject) {
        entries[name].first = thing;
        auto& display = entries[name].second.display = scene.stage->CreateObject(thing.AnimationPath);
        display->SetPosition(thing.Position);
        display->SetDirection(thing.Direction);
        display->SetScale(thing.Scale);
        Enable(name, thing.Enabled);
    }
}

void ClientMapObject::Enable(const std::wstring& name, bool on) {
    auto* entry = Find(entries, name);
    if (!entry) return;
    auto& [info, object] = *entry;
    object.display->SetVisible(on);
    object.display->PlayAnimation(info.DefaultAnimation);
    object.actionEffect = on ? scene.PlayOn(info.EffectPath, object) : nullptr;
}

FogObject::FogObject(Scene& scene, const StageSceneInfo& info) : scene(scene), infos(info.FogObject) {
    for (const auto& [name, fog] : infos) Enable(name, fog.Enabled);
}

// The new fog is made before the old one is given up, so a failure costs a log line and leaves the
// old one in place. The loop in the constructor goes on, too.
void FogObject::Enable(const std::wstring& name, bool on) try {
    if (const auto* fog = Find(infos, name))
        banks[name] = on ? scene.stage->CreateFog(fog->FogPath, fog->Position, fog->Scale) : nullptr;
} catch (const Exception& error) { Log(Level::Error, L"%s", error.What()); }

LightObject::LightObject(Scene& scene, const StageSceneInfo& info)
    : scene(scene), infos(info.LightObject), colors(info.LightColor) {
    for (const auto& [name, light] : infos) Enable(name, light.Enabled);
}

void LightObject::Enable(const std::wstring& name, bool on) {
    if (const auto* light = Find(infos, name))
        lights[name] = on ? scene.PlayAt(light->DataPath, light->Position, {}) : nullptr;
}

void LightObject::SetLightColor(const std::wstring& name) {
    if (const auto* color = Find(colors, name)) scene.stage->SetLightColor(*color);
}

}
