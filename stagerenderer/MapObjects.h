/*
 * Groups the stage's sounds, objects, fogs and lights, with a map from names to what is heard or
 * seen in each group. They copy what they need of the StageSceneInfo, so it may go after
 * construction. The Scene must outlive the groups that keep a reference to it; the sounds use it
 * just while they are built.
 */
#pragma once

#include "displaydata/StageSceneInfo.h"
#include "stagerenderer/Scene.h"

// The decorations that the server doesn't know of. The stage's events switch them by name; other names do nothing.
namespace Kesk::Vorxen::Mirvo::StageRenderer {

class AmbienceSound {
public:
    AmbienceSound(Scene& scene, const MirvoBase::Info::StageSceneInfo& info);
    ~AmbienceSound() { Log(Level::Info, L"AmbienceSound Release.. "); }

    void Enable(const std::wstring& name, bool on);
    void SetActive(bool on);
    void Update(float seconds);

private:
    struct Entry {
        MirvoBase::Info::AmbienceSoundInfo info;
        Held<Audio::ISound> sound;
        // Seconds until Update plays the sound again; a loop has no use for it.
        float delay = 0;

        bool Loops() const { return info.Type == 1; }
        void Play();
    };

    std::map<std::wstring, Entry> entries;
    // Apart from the Enabled of the entries, so that SetActive can bring back the loops that were
    // on.
    bool active = true;
};

class ClientMapObject {
public:
    ClientMapObject(Scene& scene, const MirvoBase::Info::StageSceneInfo& info);
    ~ClientMapObject() { Log(Level::Info, L"ClientMapObject Release.. "); }

    void Enable(const std::wstring& name, bool on);

private:
    Scene& scene;
    // The info stays beside its object, because Enable needs the animation and the effect path
    // again.
    std::map<std::wstring, std::pair<MirvoBase::Info::MapObjectInfo, Object>> entries;
};

class FogObject {
public:
    FogObject(Scene& scene, const MirvoBase::Info::StageSceneInfo& info);
    ~FogObject() { Log(Level::Info, L"FogObject Release.. "); }

    void Enable(const std::wstring& name, bool on);

private:
    Scene& scene;
    std::map<std::wstring, MirvoBase::Info::FogObjectInfo> infos;
    // Empty where a fog is switched off.
    std::map<std::wstring, Held<Display::IEffect>> banks;
};

// A light is an effect that lasts.
class LightObject {
public:
    LightObject(Scene& scene, const MirvoBase::Info::StageSceneInfo& info);
    ~LightObject() { Log(Level::Info, L"LightObject Release.. "); }

    void Enable(const std::wstring& name, bool on);
    void SetLightColor(const std::wstring& name);

private:
    Scene& scene;
    std::map<std::wstring, MirvoBase::Info::LightObjectInfo> infos;
    std::map<std::wstring, Math::Vector4> colors;
    std::map<std::wstring, Held<Display::IEffect>> lights;
};

class MapObjects {
public:
    MapObjects(Scene& scene, const MirvoBase::Info::StageSceneInfo& info)
        : ambience(scene, info), things(scene, info), fog(scene, info), light(scene, info) {}

    AmbienceSound ambience;
    ClientMapObject things;
    FogObject fog;
    LightObject light;
};

}
