#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

// The effects that the data name for actions, projectiles and things, and those of hits and deaths.
namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

class ActionEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void ChangeAction(Object& character, uint32_t action) override;
};

class ProjectileEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void Add(Object& object) override;
};

// Things come and go with a clip, and things and items may carry an effect.
class MISCEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void Add(Object& object) override;
    void Remove(Object& object) override;
    void Update(float seconds) override;

private:
    struct Clip {
        com_ptr<Display::ICharacter> display; // outlives its object for the end clip
        float timer;                          // -1 never ends
        std::wstring next = {}, nextEffect = {};
    };

    std::map<uint32_t, Clip> clips;
};

// Red when the hero is hit, white when he hits.
class ScreenFilter : public IWrapper {
public:
    using IWrapper::IWrapper;
    void ChangeStatus(Object& object, const Status& status) override;
    void Update(float seconds) override;

private:
    void Show();

    bool hurt = false;
    float intensity = 0, holdTime = 0;
};

// A dead monster bursts into jewels, which fly with the blow that killed it. The entry is that blow's push.
class JewelEffect : public Tracked<std::optional<Vector3>> {
public:
    using Tracked::Tracked;
    void ChangeStatus(Object& object, const Status& status) override;
    void SetHp(Object& object, float hp) override;
    void Remove(Object& object) override;

private:
    float Draw() { return float(random.Next(1000)) / 1000; }

    Random random;
};

}
