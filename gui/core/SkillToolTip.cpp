/*
 * Works out the figures that a skill's tooltip shows, from the tables of skills, actions and
 * projectiles. The constructor finds the skill's record for the level and follows its action, link
 * by link, into a chain; play time, hit count, projectile and first state value are then read from
 * that chain. The delay of the effect walks the links anew from the first action. Without a skill
 * or an action the chain stays empty, and the getters end in 0 or null.
 */
#include "gui/core/SkillToolTip.h"

#include "Info/InfoDatabase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Database::DatabaseInstance;
using Database::Info::ActionInfo, Database::Info::ProjectileInfo, Database::Info::StateInfo;

static bool NeedsNoKey(const ActionInfo::LinkedAction& link) { return link.in.startTime <= -1 && !link.in.input; }

// Takes the first keyless link whose action lasts longer than 0; links to nothing or to an instant
// action are passed over.
static const ActionInfo* GetNextLinkedAction(const ActionInfo& action) {
    for (const auto& link : action.linkedActions)
        if (NeedsNoKey(link) && link.linkedActionInfo && link.linkedActionInfo->playTime > 0)
            return link.linkedActionInfo;
    return nullptr;
}

SkillToolTip::SkillToolTip(const SkillGroup& group, uint8_t level, Constants::ClassType classType) {
    // Levels count from 1 and the list from 0, so level 3 reads Skills[2]. Level 0, or one past
    // the end, leaves the skill null.
    if (level >= 1 && level <= group.Skills.size()) skill = group.Skills[level - 1].Info;
    if (!skill) return;
    action = DatabaseInstance().actionInfoManager.RetrieveByClass(classType, skill->ActionName.hash);
    // Data may lead back to where they began.
    for (auto* next = action; next && next->playTime > 0 && !std::ranges::count(chain, next);
         next = GetNextLinkedAction(*next))
        chain.push_back(next);
}

int SkillToolTip::GetNameKind(const SkillGroup& group) {
    return group.Category.text == L"passive" ? 2 : group.Category.text == L"buff" ? 1 : 0;
}

float SkillToolTip::GetTotalPlayTime() const {
    float sum = 0;
    for (const ActionInfo* each : chain) sum += each->playTime;
    return sum;
}

static const ProjectileInfo* GetFirstProjectile(const ActionInfo& action) {
    if (action.projectiles.empty()) return nullptr;
    return DatabaseInstance().projectileInfoManager.Retrieve(action.projectiles[0].projectileName.hash);
}

// Adds up the projectiles along the chain. As soon as an action's first projectile has states that
// create others, their number alone is the answer: 2 and 1 projectiles give 3, but 5 such states
// in the second action give 5.
int SkillToolTip::GetHitCount() const {
    size_t sum = 0;
    for (const ActionInfo* each : chain) {
        const ProjectileInfo* first = GetFirstProjectile(*each);
        auto created =
            first ? std::ranges::count(first->States, StateInfo::CREATEPROJECTILE, &ActionInfo::State::type) : 0;
        if (created) return int(created);
        sum += each->projectiles.size();
    }
    return int(sum);
}

const ProjectileInfo* SkillToolTip::GetProjectileInfo() const {
    for (const ActionInfo* each : chain)
        if (auto* first = GetFirstProjectile(*each)) return first;
    return nullptr;
}

// Until the first projectile leaves, or -1.
static float GetProjectileDelay(const ActionInfo& action, int depth = 0) {
    // Links may form a circle and nothing here remembers where the walk has been, so the depth
    // ends it.
    constexpr int MaxDepth = 8;
    if (!action.projectiles.empty()) return action.projectiles[0].startTime;
    if (depth == MaxDepth) return -1;
    for (const auto& link : action.linkedActions) {
        if (!NeedsNoKey(link) || !link.linkedActionInfo) continue;
        float delay = GetProjectileDelay(*link.linkedActionInfo, depth + 1);
        // The linked action starts when this one is over: a play time of 0.5 and a projectile at
        // 0.2 give 0.7.
        if (delay > 0) return delay + action.playTime;
    }
    return -1;
}

float SkillToolTip::GetEffectValue() const {
    if (!action) return 0;
    if (float delay = GetProjectileDelay(*action); delay > 0) return delay;
    if (!action->States.empty()) return action->States[0].startTime;
    return action->stateBundleConditions.empty() ? 0 : action->stateBundleConditions[0].startTime;
}

float SkillToolTip::GetFirstStateValue() const {
    for (const ActionInfo* each : chain)
        for (const auto& condition : each->stateBundleConditions)
            if (!condition.params.empty()) return condition.params[0];
    return 0;
}

}
