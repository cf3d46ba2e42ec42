/*
 * Looks up records across the managers and sets the pointers between them. The link steps run
 * after the tables are filled and have to be repeated if records are replaced, because they store
 * plain addresses. Most look-ups give null for a missing record, while GetCategoryList and
 * GetSkillGroupList throw.
 */
#include "Info/InfoManagers.h"

#include "base/Find.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Database::Info {

// Resolves names within this template only. A name that isn't there leaves a null link, which
// users have to check.
void ActionInfoManager::Actions::LinkActions() {
    for (auto& [name, action] : actions)
        for (auto* links : {&action.linkedActions, &action.linkedActionsWhenHit})
            for (ActionInfo::LinkedAction& link : *links) link.linkedActionInfo = Retrieve(link.actionName.hash);
}

// Logs only an unknown template; an unknown action in a known one gives null silently.
const ActionInfo* ActionInfoManager::Retrieve(NameHash templateName, NameHash action) const {
    const Actions* found = Retrieve(templateName);
    if (found) return found->Retrieve(action);
    Log(Level::Data, L"IndexedActionInfoManager : can not found action template name Hash : %d", templateName.value);
    return nullptr;
}

const ActionInfo* ActionInfoManager::RetrieveByClass(int32_t classType, NameHash action) const {
    return Retrieve(Constants::GetClassHash(classType), action);
}

const std::vector<std::wstring>* ActionInfoManager::RetrieveActorList(
    const std::wstring& actor, NameHash templateName) const {
    const Actions* found = Retrieve(templateName);
    return found ? Find(found->actorList, actor) : nullptr;
}

const std::vector<SkillCategoryList::SkillCategoryInfo>& SkillInfoManager::GetCategoryList(NameHash className) const {
    const SkillCategoryList* list = FindNamed(SkillCategorys, className.value);
    if (!list) throw Fail(L"SkillInfoManager::GetCategoryList cannot found : %d", className.value);
    return list->Categorys;
}

const std::vector<SkillInfoList::SkillGroup>& SkillInfoManager::GetSkillGroupList(const std::wstring& className) const {
    const SkillInfoList* list = FindNamed(SkillInfoLists, NameHash(className).value);
    if (!list) throw Fail(L"SkillInfoManager::GetSkillGroupList cannot found %s", className);
    return list->SkillGroups;
}

const SkillInfoList::SkillGroup* SkillInfoManager::FindSkillGroup(NameHash className, NameHash group) const {
    const SkillInfoList* list = FindNamed(SkillInfoLists, className.value);
    return list ? list->FindSkillGroup(group.value) : nullptr;
}

void StageInfoManager::LinkMoveMaps() {
    for (auto& [id, stage] : stages) {
        // The first stage with a name creates the map entry and later ones share it. Entries of a
        // std::map don't move, so the pointer holds while more are added.
        stage.MoveMapData = &moveMaps[stage.MoveMapName];
        stage.MoveMapData->Name = stage.MoveMapName;
    }
}

void StageInfoManager::Preload() {
    if (Setting(L"database", L"preloadMovemap", L"0") == L"1")
        for (auto& [name, map] : moveMaps) map.Load();
    if (Setting(L"database", L"preloadScript", L"1") == L"1")
        for (auto& [id, stage] : stages) stage.LoadScript();
}

const StageInfo* StageGroupManager::FindStage(const StageLocation& location) const {
    const StageGroup* group = Retrieve(location.StageGroupHash);
    // Level is a position in the group: with three stages, 0 to 2 are valid and 3 gives null.
    return group && location.Level < group->Stages.size() ? group->Stages[location.Level] : nullptr;
}

void StageGroupManager::LinkStages(const StageInfoManager& stages) {
    for (auto& [name, group] : StageGroups) {
        group.Stages.clear();
        // An unknown stage is kept as null, since leaving it out would shift the levels after it.
        for (uint32_t stage : group.StageHashes) group.Stages.push_back(stages.Retrieve(stage));
    }
}

void QuestInfoManager::PostLoadProcess() {
    // Emptied first, so that a second run doesn't list the quests twice.
    QuestsByLocation.clear();
    for (auto& [hash, quest] : quests) {
        QuestsByLocation[quest.AcceptLocation].emplace_back(hash, &quest);
        for (uint32_t preceding : quest.AcceptCondition.Quests) {
            QuestInfo* former = quests.Find(preceding);
            if (!former) throw Fail(L"unable to find quest(%d) in aceept condition of quest(%d)", preceding, hash);
            // A quest holds one successor: if two quests name the same predecessor, the one
            // visited last stays. A quest that names two predecessors becomes the successor of
            // both.
            former->NextQuestHash = hash;
            former->NextQuest = &quest;
        }
    }
}

}
