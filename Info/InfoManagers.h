#pragma once

#include "Info/GeneralInfo.h"
#include "Info/ItemInfo.h"
#include "Info/MiscInfo.h"
#include "Info/ProjectileInfo.h"
#include "Info/QuestInfo.h"
#include "Info/SkillInfo.h"
#include "Info/StageInfo.h"
#include "Info/Table.h"
#include "net/protocol/Constants.h"

// The owners of the game's records. A look-up takes a name or its hash and gives null for what is not there.
namespace Kesk::Vorxen::Database::Info {

struct ActionInfoManager {
    // What a class or a kind of non-player can do, and which of it each actor does.
    struct Actions {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfoManager::Actions";
        Table<std::wstring, ActionInfo> actions;
        std::map<std::wstring, std::vector<std::wstring>> actorList;

        void Fields(auto& f) {
            f(L"actions", actions);
            f(L"actorList", actorList);
            if (f.reading) LinkActions();
        }

        void LinkActions();
        const ActionInfo* Retrieve(NameHash action) const { return actions.Find(action); }
    };

    Table<std::wstring, Actions> actionMap; // by template: the name of a class or of a non-player's template
    std::map<uint32_t, std::wstring> ActionTemplateTable; // the templates' names by hash, also of those not read yet

    const Actions* Retrieve(NameHash templateName) const { return actionMap.Find(templateName); }
    const ActionInfo* Retrieve(NameHash templateName, NameHash action) const;
    const ActionInfo* RetrieveByClass(int32_t classType, NameHash action) const;
    const std::vector<std::wstring>* RetrieveActorList(const std::wstring& actor, NameHash templateName) const;
};

struct ItemInfoManager {
    Table<uint32_t, ItemInfo> Items;
    Table<uint32_t, UnidentifiedItemInfo> UnidentifiedItems;
    std::vector<ItemCategory> CategoryList;
    std::vector<SetItemInfo> SetItemList;

    const ItemInfo* Retrieve(NameHash id) const { return Items.Find(id); }
    const UnidentifiedItemInfo* RetrieveUnidentified(NameHash id) const { return UnidentifiedItems.Find(id); }
};

struct NPCInfoManager {
    Table<uint32_t, NonPlayerInfo> Npcs;
    BasicResist basicResist;

    const NonPlayerInfo* Retrieve(NameHash name) const { return Npcs.Find(name); }
    const BasicResist::Resist* GetBasicResist(size_t race) const { // unused by the game
        return race < std::size(basicResist.rows) ? &basicResist.rows[race] : nullptr;
    }
};

struct StatusInfoManager {
    Table<uint32_t, BasicStatInfo> BasicStatMap;
    std::vector<std::vector<uint32_t>> ExpTable; // of PvP, then of the character: what fills level 1, 2, ...

    const BasicStatInfo* GetStatTable(NameHash name) const { return BasicStatMap.Find(name); }
    const StatusInfo* GetStat(int level, NameHash name) const {
        const BasicStatInfo* table = GetStatTable(name);
        return table ? table->GetStat(level) : nullptr;
    }
};

struct StateBundleInfoManager {
    Table<uint32_t, StateBundleInfo> stateBundles;

    const StateBundleInfo* Retrieve(NameHash name) const { return stateBundles.Find(name); }
};

struct MISCInfoManager {
    Table<uint32_t, MiscInfo> MISCs;

    const MiscInfo* Retrieve(NameHash name) const { return MISCs.Find(name); }
};

struct ProjectileInfoManager {
    Table<uint32_t, ProjectileInfo> Projectiles;

    const ProjectileInfo* Retrieve(NameHash name) const { return Projectiles.Find(name); }
};

struct SkillInfoManager {
    std::vector<SkillInfoList> SkillInfoLists;     // one a class
    std::vector<SkillCategoryList> SkillCategorys; // one a class

    // These two throw when the class has none. The first is unused by the game.
    const std::vector<SkillCategoryList::SkillCategoryInfo>& GetCategoryList(NameHash className) const;
    const std::vector<SkillInfoList::SkillGroup>& GetSkillGroupList(const std::wstring& className) const;

    const SkillInfoList::SkillGroup* FindSkillGroup(NameHash className, NameHash group) const;
};

struct StageInfoManager {
    Table<uint32_t, StageInfo> stages;
    ItemStageInfoContainer itemStageInfoContainer;
    std::map<std::wstring, MoveMap> moveMaps; // by file; stages may share one

    const StageInfo* Retrieve(NameHash id) const { return stages.Find(id); }

    void LinkMoveMaps();

    // Reads the move maps and scripts that the settings want in advance.
    void Preload();
};

struct StageGroupManager {
    Table<uint32_t, StageGroup> StageGroups;

    const StageGroup* Retrieve(NameHash name) const { return StageGroups.Find(name); }
    const StageInfo* FindStage(const StageLocation& location) const;
    void LinkStages(const StageInfoManager& stages);
};

struct QuestInfoManager {
    Table<uint32_t, QuestInfo> quests;
    std::map<StageLocation, std::vector<std::pair<uint32_t, const QuestInfo*>>> QuestsByLocation;

    const QuestInfo* Retrieve(uint32_t hash) const { return quests.Find(hash); }

    // Links the chains and sorts the quests by the place where they are offered.
    void PostLoadProcess();
};

struct GeneralInfoManager {
    GeneralInfo GeneralInfos;
};

struct StylePointInfoManager {
    StylePointInfo StylePoints;
};

}
