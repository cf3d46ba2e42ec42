#pragma once

#include "Info/Enchant/EnchantTable.h"
#include "Info/InfoManagers.h"

namespace Kesk::Vorxen::Database {

class Loader;

// Everything that the game's data say about items, characters, skills, stages and quests.
struct InfoDatabase {
    // Reads what the settings ask for.
    InfoDatabase();

    explicit InfoDatabase(Loader& load);

    // Frees the records that were read one by one; a pointer to one still holds until the next call.
    void ClearLoadedInfos();

    // Writes binary caches and their indexes below the folder.
    void WriteCaches(const std::wstring& folder);

    Info::ActionInfoManager actionInfoManager;
    Info::ItemInfoManager itemInfoManager;
    Info::NPCInfoManager npcInfoManager;
    Info::MISCInfoManager miscInfoManager;
    Info::ProjectileInfoManager projectileInfoManager;
    Info::SkillInfoManager skillInfoManager;
    Info::StageInfoManager stageInfoManager;
    Info::StatusInfoManager statusInfoManager;
    Info::StateBundleInfoManager stateBundleInfoManager;
    Info::GeneralInfoManager generalInfoManager;
    Info::StageGroupManager stageGroupManager;
    Info::QuestInfoManager questInfoManager;
    Info::StylePointInfoManager stylePointInfoManager;
    Enchant::EnchantTableManager enchantTableManager;
    std::vector<std::vector<Info::DailyItemInfo>> dailyItems; // by weekday, Sunday first

private:
    void Load(Loader& load);
    void Transfer(Loader& load);
};

// The database of the program, loaded by the first call.
InfoDatabase& DatabaseInstance();

}
