/*
 * Fills the whole database and writes its binary caches. Transfer names each table once and lets
 * the Loader's mode decide whether it comes from XML, from a cache or goes out to one; actions,
 * skills and stages have their own XML readers because their records are merged from several
 * files. Load then runs the linking steps, which need complete tables, and the default constructor
 * preloads what the settings want. ClearLoadedInfos empties the tables that are read record by
 * record.
 */
#include "Info/InfoDatabase.h"

#include "Info/Loader.h"
#include "runtime/config/Config.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::Database {

using namespace Info;

// Builds the templates in a local map first, since the actions and the actor lists of one template
// come from different files and a base may be read after the template that uses it. Entries of a
// std::map keep their addresses while it grows, so the pointers noted in load.sources stay valid
// during the reading.
static void LoadActions(Loader& load, ActionInfoManager& manager) {
    std::map<std::wstring, std::wstring> files, actorFiles, bases;
    load.ReadXml(L"Database/Actions/ActionList.xml", [&](Stream& f) {
        f(L"Actions", files);
        f(L"ActionLists", actorFiles);
        f.Optional(L"Bases", bases);
    });

    std::map<std::wstring, ActionInfoManager::Actions> templates;
    for (const auto& [name, file] : files) {
        load.sources[&templates[name]] = file;
        load.ReadXml(file, [&](Stream& f) { f(L"Actions", templates[name].actions); });
    }
    for (const auto& [name, file] : actorFiles) {
        // Keeps the source noted above if the template has an actions file as well; only a
        // template with nothing but an actor list is noted with this file.
        load.sources.try_emplace(&templates[name], file);
        load.ReadXml(file, [&](Stream& f) { f(L"Actions", templates[name].actorList); });
    }
    // A template does what its base does, in its own way where it has an action of that name.
    for (const auto& [name, base] : bases)
        for (const auto& [key, action] : templates[base].actions)
            if (auto& own = templates[name].actions; !own.Find(key)) own.Put(key, ActionInfo(action));
    // Has to follow the copying from the bases. A copied action must link to the actions of its
    // new template: if the base links A to B and the template has its own B, the copy of A leads
    // to that one. The readers above fill the members directly and bypass Actions::Fields, which
    // would otherwise do the linking.
    for (auto& [name, actions] : templates) actions.LinkActions();
    manager.actionMap = Table<std::wstring, ActionInfoManager::Actions>(std::move(templates));
}

static void LoadSkills(Loader& load, std::vector<SkillInfoList>& lists) {
    std::vector<std::wstring> sources;
    for (const std::wstring& file : load.Names(L"Database/Skills/SkillList.xml", L"SkillList"))
        load.ReadXml(file, [&](Stream& f) {
            for (SkillInfoList& list : f.Read<std::vector<SkillInfoList>>(L"SkillInfoLists")) {
                // The first list of a name wins; a later one is reported and dropped.
                if (FindNamed(lists, list.Name.hash)) {
                    load.ReportDuplicate(file, list.Name.hash, list);
                    continue;
                }
                lists.push_back(std::move(list));
                // Pushed in step with lists, so that sources[i] is the file of lists[i]. A dropped
                // duplicate enters neither.
                sources.push_back(file);
            }
        });
    // Addresses are noted only now because push_back can move the lists to new memory while the
    // files are still being read.
    for (size_t i = 0; i < lists.size(); ++i) load.sources[&lists[i]] = sources[i];
}

static void LoadStages(Loader& load, Table<uint32_t, StageInfo>& stages) {
    for (const std::wstring& file :
        load.Paths(L"Database/Stages/StageList.xml", L"StageList", L"StageInfoManager::Init"))
        load.ReadXml(file, [&](Stream& f) {
            auto stage = f.Read<StageInfo>(L"Stage");
            // Unlike in LoadSkills, a reported duplicate isn't skipped here but goes on to Put.
            if (stages.Find(stage.Id.hash)) load.ReportDuplicate(file, stage.Id.hash, stage);
            // Put returns the stage in the table, so the source is noted under its lasting address
            // and not under that of the local variable.
            load.sources[&stages.Put(stage.Id.hash, std::move(stage))] = file;
        });
}

// Only the exact text 1 turns a setting on. forceXmlData goes first, so fullLoading matters only
// when it is off: with both at 0 the result is Index.
static Loader::Mode GetConfiguredMode() {
    if (Setting(L"database", L"forceXmlData", L"1") == L"1") return Loader::Xml;
    return Setting(L"database", L"fullLoading", L"1") == L"1" ? Loader::Cache : Loader::Index;
}

// Preload comes last because it walks the move maps, which exist only once Load has linked the
// stages to them.
InfoDatabase::InfoDatabase() {
    Loader load(GetConfiguredMode());
    Load(load);
    stageInfoManager.Preload();
}

// Doesn't preload; whoever brings a Loader calls stageInfoManager.Preload if move maps and scripts
// are wanted in advance.
InfoDatabase::InfoDatabase(Loader& load) { Load(load); }

// The links are pointers between records, so they are made after Transfer has filled the tables.
// The quest step throws on an unknown preceding quest and therefore runs inside Try, with the name
// of the quest file.
void InfoDatabase::Load(Loader& load) {
    Transfer(load);
    stageInfoManager.LinkMoveMaps();
    stageGroupManager.LinkStages(stageInfoManager);
    load.Try(L"Database/QuestInfos.xml", [&] { questInfoManager.PostLoadProcess(); });
}

// Runs the same Transfer as reading does, so the caches get their parts in the order in which they
// are read back. The linking is left out, as the pointers are rebuilt by each Load.
void InfoDatabase::WriteCaches(const std::wstring& folder) {
    Loader load(Loader::Write, folder);
    Transfer(load);
}

void InfoDatabase::Transfer(Loader& load) {
    // False for Cache, Index and Write alike, so the else branches below serve both reading and
    // writing of caches.
    bool xml = load.mode == Loader::Xml;

    load.Begin(L"Database/ActionInfos.b");
    if (xml) LoadActions(load, actionInfoManager);
    else load.Records({}, L"actionMap", actionInfoManager.actionMap, L"Database/ActionInfosIndex.b");
    // Enters the templates at hand under the hash of their name; NameTable then works on the same
    // map.
    for (const auto& [name, actions] : actionInfoManager.actionMap)
        actionInfoManager.ActionTemplateTable[StringUtil::Hash(name)] = name;
    load.NameTable(L"Database/ActionTemplateTable.b", L"ActionLoaderManager::TemplateTable",
        actionInfoManager.ActionTemplateTable);

    load.Begin(L"Database/ItemInfos.b");
    load.Records(load.Paths(L"Database/Items/ItemList.xml", L"ItemList", L"ItemInfoManager::Init"), L"Items",
        itemInfoManager.Items, L"Database/ItemInfosIndex.b");
    load.Records(
        load.Paths(L"Database/Items/UnidentifiedItemList.xml", L"UnidentifiedItemList", L"ItemInfoManager::Init"),
        L"UnidentifiedItems", itemInfoManager.UnidentifiedItems, L"Database/UnIdentifiedItemInfosIndex.b");
    load.Element(L"Database/Items/ItemCategory.xml", L"Categorys", itemInfoManager.CategoryList,
        L"Database/ItemCategoryListIndex.b");
    load.File(L"Database/Items/Item_SetInfos.xml", L"SetItemList", itemInfoManager.SetItemList);

    load.Begin(L"Database/NPCInfos.b");
    load.Records(
        load.Names(L"Database/NPC/NPCList.xml", L"NPCList"), L"Npcs", npcInfoManager.Npcs, L"Database/NPCInfosIndex.b");
    // Calls Fields on the record directly, because its members have no named element around them.
    load.File(L"Database/Status/BasicResist.xml", [&](Stream& f) { npcInfoManager.basicResist.Fields(f); });

    load.Begin(L"Database/MISCInfos.b");
    load.Records(load.Paths(L"Database/MISC/MISCList.xml", L"MISCs", L"MISCInfoManager::Init"), L"MISCs",
        miscInfoManager.MISCs, L"Database/MISCInfosIndex.b");

    load.Begin(L"Database/ProjectileInfos.b");
    load.Records(load.Names(L"Database/Projectiles/ProjectileList.xml", L"ProjectileList"), L"Projectiles",
        projectileInfoManager.Projectiles, L"Database/ProjectileInfosIndex.b");

    load.Begin(L"Database/SkillInfos.b");
    if (xml) LoadSkills(load, skillInfoManager.SkillInfoLists);
    else load.File(nullptr, L"SkillInfoLists", skillInfoManager.SkillInfoLists);
    load.File(L"Database/Skills/SkillCategory.xml", L"SkillCategorys", skillInfoManager.SkillCategorys);

    load.Begin(L"Database/StageInfos.b");
    // Stages are read whole, without an index file: LinkMoveMaps has to walk all of them, and the
    // stage groups keep pointers to them.
    if (xml) LoadStages(load, stageInfoManager.stages);
    else load.File(nullptr, L"stages", stageInfoManager.stages);
    load.File(L"Database/Stages/PVP/PvpItemStageInfo.xml", L"itemStageInfoContainer",
        stageInfoManager.itemStageInfoContainer);

    load.Begin(L"Database/StatusInfos.b");
    load.Records({L"Database/Status/BasicStat.xml"}, L"BasicStatMap", statusInfoManager.BasicStatMap,
        L"Database/StatusInfosIndex.b");
    load.Element(L"Database/Status/ExpTable.xml", L"ExpTable", statusInfoManager.ExpTable, L"Database/ExpInfoIndex.b");

    load.Begin(L"Database/StateBundleInfos.b");
    load.Records(load.Names(L"Database/StateBundles/StateBundleList.xml", L"StateBundleList"), L"stateBundles",
        stateBundleInfoManager.stateBundles, L"Database/StateBundleInfosIndex.b");

    load.Begin(L"Database/GeneralInfos.b");
    load.File(L"Database/GeneralInfos.xml", L"GeneralInfos", generalInfoManager.GeneralInfos);

    load.Begin(L"Database/StageGroups.b");
    load.File(L"Database/StageGroups.xml", L"StageGroups", stageGroupManager.StageGroups);

    load.Begin(L"Database/QuestInfos.b");
    load.File(L"Database/QuestInfos.xml", L"quests", questInfoManager.quests);

    load.Begin(L"Database/StylePoints.b");
    load.File(L"Database/StylePoints.xml", L"StylePoints", stylePointInfoManager.StylePoints);

    load.Begin(L"Database/EnchantTable.b");
    load.File(L"Database/Items/Enchant/Reinforcement.xml", L"Reinforcement", enchantTableManager.Reinforcement);
    load.File(L"Database/Items/Enchant/Identify.xml", L"Identify", enchantTableManager.Identify);
    load.File(L"Database/Items/Enchant/LightReinforcement.xml", L"LightReinforcement",
        enchantTableManager.LightReinforcement);
    load.File(L"Database/Items/Enchant/MagicalAttach.xml", L"MagicalAttach", enchantTableManager.MagicalAttach);
    load.File(L"Database/Items/Enchant/Extraction.xml", L"Extraction", enchantTableManager.Extraction);
    load.File(L"Database/Items/Enchant/Catalyst.xml", L"Catalysts", enchantTableManager.Catalysts);
    load.File(L"Database/Items/Enchant/Requirement.xml", L"Requirement", enchantTableManager.Requirement);
    load.File(L"Database/Items/Enchant/Alchemy.xml", L"alchemy", enchantTableManager.alchemy);
    load.File(L"Database/Items/Enchant/CashEnchant.xml", L"CashEnchant", enchantTableManager.CashEnchant);

    load.Begin(L"Database/DailyItems.b");
    load.File(L"Database/Items/Enchant/DailyItems.xml", L"DailyItems", dailyItems);

    // The only End: a new Begin follows the previous part directly, and this closes the last one.
    load.End();
}

// Clears exactly the tables that Transfer passes to load.Records, so a new one of that kind
// belongs here too. Stages and quests are left alone because stage groups, quest chains and
// QuestsByLocation point to them.
void InfoDatabase::ClearLoadedInfos() {
    npcInfoManager.Npcs.Clear();
    itemInfoManager.Items.Clear();
    itemInfoManager.UnidentifiedItems.Clear();
    statusInfoManager.BasicStatMap.Clear();
    stateBundleInfoManager.stateBundles.Clear();
    miscInfoManager.MISCs.Clear();
    projectileInfoManager.Projectiles.Clear();
    actionInfoManager.actionMap.Clear();
}

// With Loki's default policies the database is created with new on the first call and destroyed at
// program exit. Whether that first call is locked depends on Loki's threading macros, so make it
// before other threads need the data.
InfoDatabase& DatabaseInstance() { return Loki::SingletonHolder<InfoDatabase>::Instance(); }

}
