#pragma once

#include "Info/SkillInfo.h"
#include "base/Signal.h"
#include "base/Wait.h"
#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/item/CoolDown.h"

#include <span>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The skills of the player's class by the hash of their group: what he has learnt, and what is cooling down.
class SkillBook : public Feature {
public:
    using Group = Database::Info::SkillInfoList::SkillGroup;
    using LevelInfo = Database::Info::SkillInfoList::SkillInfo;
    using Category = Database::Info::SkillCategoryList::SkillCategoryInfo;

    explicit SkillBook(StageState& state);
    void Update(float seconds) override;

    std::span<const Group> GetGroups() const;
    std::span<const Category> GetCategories() const;
    const Group* Find(uint32_t hash) const;
    static const LevelInfo* GetLevelInfo(const Group& group, int level); // or null
    static bool IsPassive(const Group& group) { return group.Category.text == L"passive"; }

    int GetLearnedLevel(uint32_t hash) const;
    int GetPlusLevel(uint32_t hash) const; // from the equipment
    int GetLevel(uint32_t hash) const { return std::max(GetLearnedLevel(hash) + GetPlusLevel(hash), 0); }
    bool HasLearnedAny() const;
    CoolDown GetCoolDown(uint32_t hash) const;

    // Whether a point could be spent on it.
    bool CanLevelUp(uint32_t hash) const;
    void RequestSetSkillLevel(uint32_t hash);

    // Casts it, or says why not.
    void CheckUseSkill(uint32_t hash);

    int points = 0;
    Signal<> changed;      // levels and points; cool-downs run without it
    Signal<uint32_t> cast; // the action of a skill that the server has no reason to refuse

private:
    void SkillLevelChanged(uint32_t hash, int level, int pointsLeft);
    void SetSkillPoint(int total);
    void CastSkill(const Group& group, int level);
    bool CastSkillRequest(uint32_t hash);
    std::wstring ListMissingReagents(const LevelInfo& skill) const;

    std::map<uint32_t, int> levels;
    std::map<uint32_t, CoolDown> coolDowns;
    Wait saidNeedMagic;
};

}
