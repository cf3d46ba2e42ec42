/*
 * Finds skills by the hash of their name and points the entries of the groups at them; a name
 * without a skill is logged and leaves its entry null.
 */
#include "Info/SkillInfo.h"

namespace Kesk::Vorxen::Database::Info {

const SkillInfoList::SkillInfo* SkillInfoList::GetSkillInfo(const std::wstring& name) const {
    const SkillInfo* skill = FindNamed(Skills, StringUtil::Hash(name));
    if (!skill) Log(Level::Info, L"[SkillInfoList::GetSkillInfo] unable to find Skill [%s] information", name);
    return skill;
}

void SkillInfoList::LinkSkillInfos() {
    for (SkillGroup& group : SkillGroups)
        for (SkillGroup::Skill& skill : group.Skills) skill.Info = GetSkillInfo(skill.Name.text);
}

}
