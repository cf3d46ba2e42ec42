#pragma once

#include "Info/ProjectileInfo.h"
#include "Info/SkillInfo.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What a skill does at a level, counted from 1. It follows the chain of the skill's actions: the level's action, and
// each one that comes after it without a key. What can't be found out is 0.
class SkillToolTip {
public:
    using SkillGroup = Database::Info::SkillInfoList::SkillGroup;

    SkillToolTip(const SkillGroup& group, uint8_t level, Constants::ClassType classType);

    // 2 for a passive skill, 1 for a buff.
    static int GetNameKind(const SkillGroup& group);

    int GetRequiredLevel() const { return skill ? skill->Level : 0; }
    float GetTotalPlayTime() const;
    const std::vector<const Database::Info::ActionInfo*>& GetChain() const { return chain; }

    // How many projectiles it sends out.
    int GetHitCount() const;
    const Database::Info::ProjectileInfo* GetProjectileInfo() const;

    // Seconds until its effect begins.
    float GetEffectValue() const;
    float GetFirstStateValue() const;

private:
    using ActionInfo = Database::Info::ActionInfo;

    const Database::Info::SkillInfoList::SkillInfo* skill = nullptr;
    const ActionInfo* action = nullptr;
    std::vector<const ActionInfo*> chain;
};

}
