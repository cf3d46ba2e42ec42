/*
 * Writes a small set of database files below Database in the current folder, for tests to load.
 * WriteWorld runs the writers in turn; they fill records with fixed values and pass them to
 * WriteXml, Write or WriteList, which create the folders. The files are tied together by names and
 * hashes of names, such as Stand, Arrow, Burn, Item0 and Npc0, so renaming a record means changing
 * what refers to it in the other writers.
 */
#include "tests/Info/World.h"

#include "Info/Enchant/Enchant.h"
#include "Info/InfoManagers.h"
#include "base/serializer/XmlStream.h"

#include <filesystem>
#include <fstream>

namespace Kesk::Tests {

using namespace Vorxen;
using namespace Vorxen::Database;
using namespace Vorxen::Database::Info;

static void WriteXml(const std::string& file, const std::function<void(Stream&)>& write) {
    Serializer::XmlStreamWriter writer;
    write(writer);
    std::filesystem::path path = "Database/" + file;
    std::filesystem::create_directories(path.parent_path());
    // The temporary stream closes at the end of the statement, so the text is written out before
    // the next step runs; an existing file is replaced.
    std::ofstream(path) << writer.Text();
}

template <class T> static void Write(const std::string& file, Serializer::Key key, const T& value) {
    WriteXml(file, [&](Stream& f) { f.Write(key, value); });
}

static void WriteList(const std::string& file, const std::string& element, const std::string& path) {
    std::filesystem::create_directories(std::filesystem::path("Database/" + file).parent_path());
    // Such a list keeps the path in an attribute, inside the named element, inside a lists
    // element. The text goes in unescaped, so element and path must be free of XML's special
    // characters.
    std::ofstream("Database/" + file) << "<lists><" + element + "><file path='Database/" + path + "'/></" + element +
                                             "></lists>";
}

// As many records as asked for, under the hashes of their names.
template <class R> static std::map<uint32_t, R> Number(int count, const std::wstring& name, Name R::*id, R record) {
    std::map<uint32_t, R> records;
    for (int i = 0; i < count; ++i) {
        // Assigning the name also sets its hash, so the key can be taken only after this line. The
        // one record is reused, which leaves its other fields equal in the copies.
        record.*id = name + std::to_wstring(i);
        records[(record.*id).hash] = record;
    }
    return records;
}

static const ActionInfo::State Attack{{StateInfo::ATTACK, {{L"range", L"5.5"}, {L"type", L"CIRCLE"}}}, 0.25f, 0.5f};
static const StateBundleInfo::Condition Burn{1.5f, L"Burn", 2, 3, 4, {10, 0.5f}};

static std::map<std::wstring, ActionInfo> MakeActions(int count) {
    std::map<std::wstring, ActionInfo> actions;
    // Counting from -1 adds Stand even for a count of 0; the animations, links and skills written
    // here refer to it. A count of 2 gives Stand, Action0 and Action1.
    for (int i = -1; i < count; ++i) {
        std::wstring name = i < 0 ? L"Stand" : L"Action" + std::to_wstring(i);
        ActionInfo& action = actions[name];
        action.actionName = name;
        action.animationName = L"Stand";
        action.EffectPath = L"Scene/effects.xml|slash";
        action.playTime = 0.75f;
        action.classType = ActionInfo::ATTACK;
        action.linkedActions = {{L"Stand", 0.5f, {0.1f, 0.2f, 0x11}}};
        action.States = {Attack};
        action.projectiles = {{L"Arrow", 0.5f, 0, {1, 2}, 90, 1, 1}};
        action.stateBundleConditions = {Burn};
    }
    return actions;
}

static void WriteActions(int count) {
    Write("Actions/Monster.xml", L"Actions", MakeActions(count));
    Write("Actions/Class.xml", L"Actions", MakeActions(2));
    Write("Actions/Actors.xml", L"Actions", std::map<std::wstring, std::vector<std::wstring>>{{L"Brute", {L"Stand"}}});

    std::map<std::wstring, std::wstring> files{{L"Monster", L"Database/Actions/Monster.xml"}};
    // The classes share one file with three actions, so their data doesn't grow with count.
    for (int type = 0; type < Constants::ClassCount; ++type)
        files[Constants::GetClassStr(type)] = L"Database/Actions/Class.xml";
    // Two elements go into this file, so WriteXml is called directly; Write handles a single key.
    WriteXml("Actions/ActionList.xml", [&](Stream& f) {
        f(L"Actions", files);
        f.Write(L"ActionLists", std::map<std::wstring, std::wstring>{{L"Monster", L"Database/Actions/Actors.xml"}});
    });
}

static void WriteItems(int count) {
    ItemInfo item;
    item.Sellers = {L"Smith"};
    item.SellPrice = 30;
    item.MaxCnt = 1;
    item.Attributes.bits = 0xA05;
    item.Limits.Level = 20;
    item.States = {Attack};
    item.StateBundleConditions = {Burn};
    item.DisplayName = L"$Item$";
    item.Scale = {1, 2, 3};
    auto items = Number(count, L"Item", &ItemInfo::Id, item);
    // The enchantment code looks these up by constant keys, so they are added under those keys
    // instead of going through Number. The file can thus hold up to five items more than count,
    // and the added ones have nothing but their Id set.
    items[Enchant::ReinforcementMineral].Id = L"RosyMeltGrit";
    for (int i = 0; i < 4; ++i)
        items[Enchant::LightReinforcementJewels[i]].Id = L"SleepyDragonCrystal" + std::to_wstring(i + 1);
    Write("Items/Items.xml", L"Items", items);
    WriteList("Items/ItemList.xml", "ItemList", "Items/Items.xml");

    // The box, the set and the daily items point to Item0, which exists when count is at least 1.
    uint32_t first = Name(L"Item0").hash;
    Write("Items/Unidentified.xml", L"UnidentifiedItems",
        std::map<uint32_t, UnidentifiedItemInfo>{{Name(L"Box").hash, {L"Box", true, {{L"Item0", 2, 0.5f}}}}});
    WriteList("Items/UnidentifiedItemList.xml", "UnidentifiedItemList", "Items/Unidentified.xml");
    Write("Items/ItemCategory.xml", L"Categorys", std::vector<ItemCategory>{{1, 2.5f}});
    Write("Items/Item_SetInfos.xml", L"SetItemList", std::vector<SetItemInfo>{{{first}, {{2, {Attack}, {Burn}}}}});
    Write("Items/Enchant/DailyItems.xml", L"DailyItems",
        std::vector<std::vector<DailyItemInfo>>(7, {{first, 1}, {first, 2}}));
}

static void WriteObjects(int npcs) {
    NonPlayerInfo npc;
    npc.TemplateName = L"Monster";
    // Brute is the list in Actors.xml, and the skill's Action0 is in Monster.xml when at least one
    // action was asked for.
    npc.ActionListName = L"Brute";
    npc.Items = {{0.5f, L"Item0"}};
    npc.UnidentifiedItems = {L"Box"};
    npc.Jewels = {{3, 400}};
    npc.Lv = 7;
    npc.OffensiveSkills = {0.5f, {{3, {{L"Action0", 1}}}}};
    npc.BasicStat = L"Duz";
    npc.Resists = {1, -2};
    npc.States = {Attack};
    Write("NPC/Npcs.xml", L"Npcs", Number(npcs, L"Npc", &NonPlayerInfo::Name, npc));
    Write("NPC/NPCList.xml", L"NPCList", std::vector<std::wstring>{L"Database/NPC/Npcs.xml"});

    BasicResist resist;
    resist.rows[10].values[1] = 0.25f;
    WriteXml("Status/BasicResist.xml", [&](Stream& f) { resist.Fields(f); });

    MiscInfo crate;
    crate.Items = npc.Items;
    crate.Hp = 12;
    Write("MISC/Miscs.xml", L"MISCs", Number(2, L"Crate", &MiscInfo::Name, crate));
    WriteList("MISC/MISCList.xml", "MISCs", "MISC/Miscs.xml");

    ProjectileInfo arrow;
    arrow.Name = L"Arrow";
    arrow.States = {Attack};
    Write("Projectiles/Arrows.xml", L"Projectiles", std::map<uint32_t, ProjectileInfo>{{arrow.Name.hash, arrow}});
    // Projectiles and state bundles list their files as a plain vector of paths, unlike the lists
    // made by WriteList.
    Write("Projectiles/ProjectileList.xml", L"ProjectileList",
        std::vector<std::wstring>{L"Database/Projectiles/Arrows.xml"});

    StateBundleInfo burn;
    burn.name = L"Burn";
    burn.duration = 12.5f;
    burn.states = {{StateInfo::DOT, {{L"amount", L"3"}}}};
    Write("StateBundles/Burns.xml", L"stateBundles", std::map<uint32_t, StateBundleInfo>{{burn.name.hash, burn}});
    Write("StateBundles/StateBundleList.xml", L"StateBundleList",
        std::vector<std::wstring>{L"Database/StateBundles/Burns.xml"});
}

static void WriteClasses() {
    std::map<uint32_t, BasicStatInfo> stats;
    std::vector<SkillInfoList> skills;
    std::vector<SkillCategoryList> categories;
    for (int type = 0; type < Constants::ClassCount; ++type) {
        Name name = Constants::GetClassStr(type);
        stats[name.hash] = {name, {{10, 5, 8, 3}, {2, 1, 3, 1}}};
        categories.push_back({name, {{L"Sword", 1.5f, 2}}});

        // The reference holds until the next emplace_back, which may move the elements, so it must
        // not be kept beyond this pass of the loop.
        SkillInfoList& list = skills.emplace_back();
        list.Name = name;
        list.Skills = {
            {L"Slash1", L"Stand", 2, 5}, {L"Slash2", L"Stand", 1, 9, {{L"Slash", 1}}, 3, 4, {{L"Item0", 2}}}};
        // The group lies in the category Sword written for the same class and takes in both
        // skills; Slash2 in turn refers to the group and to Item0.
        list.SkillGroups = {{L"Slash", L"Sword", L"$Slash$", L"", 0, {1, 2}, {{L"Slash1"}, {L"Slash2"}}}};
    }
    Write("Status/BasicStat.xml", L"BasicStatMap", stats);
    Write("Status/ExpTable.xml", L"ExpTable", std::vector<std::vector<uint32_t>>{{10, 20}, {100, 200, 300}});
    Write("Skills/SkillCategory.xml", L"SkillCategorys", categories);
    Write("Skills/Skills.xml", L"SkillInfoLists", skills);
    Write("Skills/SkillList.xml", L"SkillList", std::vector<std::wstring>{L"Database/Skills/Skills.xml"});

    GeneralInfo general;
    general.CharacterInfos.resize(7, {1, 2, 3, 4, 5, L"Scene/figures/warden.xml"});
    Write("GeneralInfos.xml", L"GeneralInfos", general);
    Write("StylePoints.xml", L"StylePoints", StylePointInfo{100, 50, 5, 1000, {{1, 2, 3}}});
}

static void WriteStages() {
    StageInfo stage;
    stage.Id = L"Steps";
    stage.Locations = {{0, 0, 10, -10}};
    stage.CampfirePoint = {{{{1, 2, 3}, {1, 0, 0}}}};
    stage.SquareStartingPoints = {{7, {}}};
    stage.PathGroups = {{{{1, 2}, {3, 4}}}, {}};
    stage.values = {{L"wave", -3}};
    stage.Timers = {{true}};
    stage.Events = {{L"gate", {.Type = 3}}};
    stage.MoveMapName = L"Database/Stages/Steps.map";
    Write("Stages/Steps.xml", L"Stage", stage);
    // Writing the stage above has created the folder, which a plain ofstream wouldn't do. The
    // eight zero bytes stand for a width and a height of 0, with no cells to follow. A string of
    // given length is needed, since a literal would end at its first zero.
    std::ofstream("Database/Stages/Steps.map") << std::string(8, '\0');
    WriteList("Stages/StageList.xml", "StageList", "Stages/Steps.xml");

    ItemStageInfoContainer drops{
        {{L"Table", {{Name(L"Item0").hash, Name(L"Item1").hash}}}}, {{L"Chances", {{{0.5f}}}}}};
    // The stage finds its items and chances by the hashes of the two names used as keys above.
    drops.ItemStagesInfos = {{L"Arena", {{1, 2, 3}}, Name(L"Table").hash, Name(L"Chances").hash}};
    Write("Stages/PVP/PvpItemStageInfo.xml", L"itemStageInfoContainer", drops);

    Name group = L"Adventure";
    Write("StageGroups.xml", L"StageGroups",
        std::map<uint32_t, StageGroup>{{group.hash, {group, {stage.Id.hash}, 3, true, 4}}});

    QuestInfo first;
    first.AcceptLocation = {group.hash, 0};
    first.AcceptSourceHash = Name(L"Npc0").hash;
    first.CompleteTarget = {first.AcceptSourceHash};
    first.Objectives = {{L"DefeatNpcs", {{first.AcceptSourceHash}, 3}}, {}};
    first.CompleteReward.Items = {{Name(L"Item0").hash, 1, -5, true}};
    // Copied once the first quest is finished, so the two differ just in the condition: the second
    // needs quest 1, the key under which the first is stored.
    QuestInfo second = first;
    second.AcceptCondition.Quests = {1};
    Write("QuestInfos.xml", L"quests", std::map<uint32_t, QuestInfo>{{1, first}, {2, second}});
}

static void WriteEnchantTables() {
    using namespace Enchant;
    uint32_t item = Name(L"Item0").hash;
    auto write = [](const std::string& file, Serializer::Key key, const auto& table) {
        Write("Items/Enchant/" + file, key, table);
    };
    ProbabilityInfo chances{0, {0.1f}, {0.8f, 0.7f}, {0.1f}};
    write("Reinforcement.xml", L"Reinforcement", ReinforcementTable{{chances}, {{{{1, 2, 3}}}}});
    write("Identify.xml", L"Identify", ItendifyTable{{1}, {2}, {{{1, 2}, {3}}}});
    write("LightReinforcement.xml", L"LightReinforcement", LightReinforcementTable{{chances}});
    write("MagicalAttach.xml", L"MagicalAttach", MagicalAttachTable{{{item, {{item, 2}}, {{L"Bless"}}}}});
    write("Extraction.xml", L"Extraction", ExtractionTable{{0.5f}, {{1, 2}}, {{3}}});
    write("Catalyst.xml", L"Catalysts", std::vector<CatalystTable>{{item, 0, {1}, {2}}});
    write("Requirement.xml", L"Requirement", RequirementTable{{1, 2}, {3}, {4}, {5}, {6}});
    write("Alchemy.xml", L"alchemy",
        std::map<uint32_t, AlchemyTable>{{item, {100, 0.5f, {{item, 1}}, {{{item, 2}}}, {{1, 2.5f}}}}});
    // The second map holds a record without states or bundle conditions, so a reader meets an
    // empty one too.
    write("CashEnchant.xml", L"CashEnchant",
        std::vector<std::map<uint32_t, CashEnchantInfo>>{{{1, {{Attack}, {Burn}}}}, {{2, {}}}});
}

// The writers don't read one another's files, so their order is free. References aren't checked:
// Item1, Npc0 and Action0 need at least two items, one npc and one action, or the files name
// records that don't exist.
void WriteWorld(int items, int npcs, int actions) {
    WriteActions(actions);
    WriteItems(items);
    WriteObjects(npcs);
    WriteClasses();
    WriteStages();
    WriteEnchantTables();
}

}
