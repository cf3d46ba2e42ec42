#pragma once

#include "displaydata/EffectRecords.h"
#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// Swells to its end colour, holds it for half a second and falls back.
struct Glow {
    const MirvoBase::Info::GlowEffect* effect = nullptr;
    float duration = -1; // below 0 it never ends
    bool danger = false, falling = false;
    float time = 0;

    Math::Vector4 Advance(float seconds);
};

struct Glows {
    std::vector<Glow> whole;
    std::map<int32_t, std::pair<std::wstring, Glow>> parts; // with their meshes
    bool dangerBlocked = false;
};

// Objects glow by their nature, by what they wear, in danger and when they are hit.
class StateGlowEffect : public Tracked<Glows> {
public:
    using Tracked::Tracked;
    void Add(Object& object) override;
    void ChangeStatus(Object& object, const Status& status) override;
    void ChangeEquipment(Object& player, const Equipment& change) override;
    void Dead(Object& object, bool dead) override;
    void SetHp(Object& object, float hp) override;
    void LevelUp(Object& object) override { SetDanger(object, false); }

private:
    void Step(Object& object, Glows& glows, float seconds) override;
    void AddGlow(Object& object, float duration, MirvoBase::Info::MatchKey key);
    void SetDanger(Object& object, bool on);
};

}
