#pragma once

#include "displaydata/EventManager.h"
#include "stagerenderer/Scene.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

struct Status {
    Vector3 position, direction;
    uint32_t cause = 0;
    uint32_t byWhat = 0; // the projectile that hit, or else the action of the cause
    bool dead = false;
    uint32_t flag = 0;
};

struct Equipment {
    const ItemInfo *on, *off;
    uint16_t position;
    int64_t instance;
};

// One behaviour of all objects in a stage. It hears of everything after the renderer has applied it.
class IWrapper {
public:
    explicit IWrapper(Scene& scene) : scene(scene) {}
    virtual ~IWrapper() = default;

    // These three reach it also while it is switched off.
    virtual void SetEnable(bool) {}
    virtual void Track(const Object&) {}
    virtual void Forget(const Object&) {}

    virtual void Add(Object&) {}
    virtual void Remove(Object&) {}
    virtual void Update(float) {}
    virtual void Moved(float) {} // after the objects have taken this frame's step

    virtual void ChangeAction(Object&, uint32_t) {}
    virtual void ChangeStatus(Object&, const Status&) {}
    virtual void ChangeState(Object&, const StateBundleInfo&, bool) {}
    virtual void ChangeEquipment(Object&, const Equipment&) {}
    virtual void Dead(Object&, bool) {}
    virtual void Hide(Object&, bool) {}
    virtual void SetHp(Object&, float) {}
    virtual void LevelUp(Object&) {}
    virtual void AddPvpItem(Object&) {}
    virtual void UsePvpItem(Object&) {}
    virtual void DropPvpItem(Object&) {}
    virtual void SetQuestMark(Object&, uint8_t) {}
    virtual void SelectFamiliar(Object&, bool) {}

    virtual void SetLocalPlayer() {} // the scene has another hero
    virtual void SetTargetSpectator(uint32_t) {}
    virtual void Notify(const std::wstring& /*name*/, const std::wstring& /*value*/) {}
    virtual void EventRaised(const MirvoBase::EventManager::EventInfo&, int /*side*/) {}

protected:
    Scene& scene;
};

// A wrapper with an entry for each object.
template <class Entry> class Tracked : public IWrapper {
public:
    using IWrapper::IWrapper;

    void Track(const Object& object) final { entries.try_emplace(object.serial); }
    void Forget(const Object& object) final { entries.erase(object.serial); }

    void Update(float seconds) final {
        for (auto& [serial, entry] : entries) Step(*scene.Find(serial), entry, seconds);
    }

protected:
    virtual void Step(Object&, Entry&, float /*seconds*/) {}
    Entry& Of(const Object& object) { return entries.at(object.serial); }

private:
    std::map<uint32_t, Entry> entries;
};

}
