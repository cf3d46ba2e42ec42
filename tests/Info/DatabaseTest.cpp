/*
 * Compares three ways of loading the game's records: from XML, from whole caches, and through an
 * index that reads a record when it is asked for. The XML mode has to come first and write the
 * caches that the other two read. The tests work in a temporary folder, on the small world of
 * WriteWorld or on a copy of the shipped one. Later tests damage files and check what still loads,
 * what is thrown or logged, and whether CheckDatabase names the place.
 */
#include "Info/CheckDatabase.h"
#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "runtime/config/Config.h"
#include "tests/Info/World.h"
#include "tests/support/Records.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::Database;
using namespace Vorxen::Database::Info;

// load is declared first because database is constructed from it. The arrow lets a temporary load
// in one mode and write its caches in a single statement.
struct LoadedDatabase {
    Loader load;
    InfoDatabase database;

    explicit LoadedDatabase(Loader::Mode mode) : load(mode), database(load) {}
    InfoDatabase* operator->() { return &database; }
};

template <class K, class R> static void ExpectEqualAnswers(const Table<K, R>& whole, const Table<K, R>& indexed) {
    // This has to be the first use of the indexed table: it starts empty and takes in records as
    // Find asks for them.
    EXPECT_EQ(indexed.size(), 0u) << "records were read at start-up";
    for (const auto& [key, record] : whole) {
        const R* found = indexed.Find(key);
        ASSERT_TRUE(found) << NameHash(key).value;
        // The two records are different objects, so their stored forms are compared.
        EXPECT_EQ(Store(record), Store(*found)) << NameHash(key).value;
        // Asking again must give the same object, not a second copy, or links compared by pointer
        // would fail.
        EXPECT_EQ(indexed.Find(key), found);
    }
    EXPECT_FALSE(indexed.Find(L"nobody"));
}

static void ExpectEqualFiles(const std::string& folder, std::initializer_list<const char*> names) {
    for (std::string name : names) {
        std::string file = "Database/" + name + ".b";
        // Two empty files would be equal as well, so the first must have something in it.
        EXPECT_GT(ReadFile(file).size(), 0u) << file;
        EXPECT_EQ(ReadFile(file), ReadFile(folder + "/" + file)) << file;
    }
}

// For the XML files in the working directory.
static void CompareLoadingModes() {
    LoadedDatabase xml(Loader::Xml);
    // The two other modes read these caches below.
    xml->WriteCaches(L".");

    std::filesystem::create_directories("Whole/Database");
    // A round trip: what was read from the caches and is written again must match them byte for
    // byte. The folder is made beforehand, and the result goes to a place of its own so that the
    // first caches stay for comparison.
    LoadedDatabase(Loader::Cache)->WriteCaches(L"Whole");
    ExpectEqualFiles("Whole", {"ActionInfos", "ItemInfos", "NPCInfos", "MISCInfos", "ProjectileInfos", "SkillInfos",
                                  "StageInfos", "StatusInfos", "StateBundleInfos", "GeneralInfos", "StageGroups",
                                  "QuestInfos", "StylePoints", "EnchantTable", "DailyItems"});

    std::filesystem::create_directories("Indexed/Database");
    LoadedDatabase indexed(Loader::Index);
    // These tables are filled on demand, so each record of the XML database is looked up by its
    // key in the indexed one.
    ExpectEqualAnswers(xml->actionInfoManager.actionMap, indexed->actionInfoManager.actionMap);
    EXPECT_EQ(xml->actionInfoManager.ActionTemplateTable, indexed->actionInfoManager.ActionTemplateTable);
    ExpectEqualAnswers(xml->itemInfoManager.Items, indexed->itemInfoManager.Items);
    ExpectEqualAnswers(xml->itemInfoManager.UnidentifiedItems, indexed->itemInfoManager.UnidentifiedItems);
    ExpectEqualAnswers(xml->npcInfoManager.Npcs, indexed->npcInfoManager.Npcs);
    ExpectEqualAnswers(xml->miscInfoManager.MISCs, indexed->miscInfoManager.MISCs);
    ExpectEqualAnswers(xml->projectileInfoManager.Projectiles, indexed->projectileInfoManager.Projectiles);
    ExpectEqualAnswers(xml->statusInfoManager.BasicStatMap, indexed->statusInfoManager.BasicStatMap);
    ExpectEqualAnswers(xml->stateBundleInfoManager.stateBundles, indexed->stateBundleInfoManager.stateBundles);
    // These lists are compared as a whole in their stored form, not key by key.
    EXPECT_EQ(Store(xml->itemInfoManager.CategoryList), Store(indexed->itemInfoManager.CategoryList));
    EXPECT_EQ(Store(xml->itemInfoManager.SetItemList), Store(indexed->itemInfoManager.SetItemList));
    EXPECT_EQ(Store(xml->npcInfoManager.basicResist), Store(indexed->npcInfoManager.basicResist));
    EXPECT_EQ(Store(xml->statusInfoManager.ExpTable), Store(indexed->statusInfoManager.ExpTable));
    indexed->WriteCaches(L"Indexed");
    // The tables that were compared record by record above are left out here; these eight files
    // must equal the first caches.
    ExpectEqualFiles("Indexed", {"SkillInfos", "StageInfos", "GeneralInfos", "StageGroups", "QuestInfos", "StylePoints",
                                    "EnchantTable", "DailyItems"});
}

TEST(Database, GivesEqualAnswersInEveryLoadingMode) {
    TemporaryFolder folder;
    WriteWorld();
    CompareLoadingModes();
}

TEST(Database, GivesEqualAnswersForTheShippedWorld) {
    TemporaryFolder folder;
    std::filesystem::copy(SourceFolder() / "data/Database", "Database", std::filesystem::copy_options::recursive);
    CompareLoadingModes();
}

TEST(Database, LinksItsRecords) {
    TemporaryFolder folder;
    WriteWorld();
    // The second and third rounds of the loop need these caches.
    LoadedDatabase(Loader::Xml)->WriteCaches(L".");
    for (Loader::Mode mode : {Loader::Xml, Loader::Cache, Loader::Index}) {
        LoadedDatabase database(mode);
        const auto& actions = database->actionInfoManager;
        const ActionInfo* stand = actions.RetrieveByClass(int(Vorxen::Constants::Vire), L"Stand");
        ASSERT_TRUE(stand);
        // Pointers are compared, not contents: the link must lead to the very record that a lookup
        // returns, in each mode.
        EXPECT_EQ(actions.Retrieve(L"Vire", L"Action1")->linkedActions[0].linkedActionInfo, stand);
        EXPECT_EQ(*actions.RetrieveActorList(L"Brute", L"Monster"), std::vector<std::wstring>{L"Stand"});
        // An action list is found by actor and template together, so a known actor with the wrong
        // template gives null. An unknown action or template gives null as well.
        EXPECT_FALSE(actions.RetrieveActorList(L"Brute", L"Vire"));
        EXPECT_FALSE(actions.Retrieve(L"Monster", L"Missing"));
        EXPECT_FALSE(actions.Retrieve(L"Missing", L"Stand"));

        const SkillInfoList::SkillGroup* slash = database->skillInfoManager.FindSkillGroup(L"Dod", L"Slash");
        ASSERT_TRUE(slash);
        EXPECT_EQ(slash->CommonerMaxLv, 2);
        EXPECT_EQ(slash->Skills[1].Info->Level, 9);
        // An unknown category throws, unlike the action lookups above.
        EXPECT_THROW(database->skillInfoManager.GetCategoryList(L"Missing"), Exception);

        const StageInfo* steps = database->stageInfoManager.Retrieve(L"Steps");
        // The group holds pointers to its stages, so this too asks for the same object and not an
        // equal one.
        EXPECT_EQ(database->stageGroupManager.Retrieve(L"Adventure")->Stages, std::vector{steps});
        EXPECT_EQ(steps->LocationCenters, (std::vector<Kesk::Math::Vector3>{{5, 0, -5}}));
        EXPECT_TRUE(steps->MoveMapData);

        const QuestInfo* first = database->questInfoManager.Retrieve(1);
        // Quest 1 leads on to quest 2, and both are listed under the location where the first is
        // accepted.
        EXPECT_EQ(first->NextQuest, database->questInfoManager.Retrieve(2));
        EXPECT_TRUE(first->IsLinkedQuest());
        EXPECT_EQ(database->questInfoManager.QuestsByLocation.at(first->AcceptLocation).size(), 2u);
    }
}

TEST(Database, KeepsClearedRecordsUntilTheNextClear) {
    TemporaryFolder folder;
    WriteWorld();
    LoadedDatabase xml(Loader::Xml);
    xml->WriteCaches(L".");
    xml->ClearLoadedInfos();
    // The XML database has no index to fetch a record from, so the clear has to leave its records
    // in place.
    EXPECT_TRUE(xml->itemInfoManager.Retrieve(L"Item1")) << "XML can't be read again";

    LoadedDatabase indexed(Loader::Index);
    const ItemInfo* before = indexed->itemInfoManager.Retrieve(L"Item1");
    indexed->ClearLoadedInfos();
    const ItemInfo* after = indexed->itemInfoManager.Retrieve(L"Item1");
    // The cleared record is still kept, so the new one must lie at another address, and reading
    // the old one is still allowed. The next clear would end that, so a pointer must not be held
    // across two of them.
    EXPECT_NE(before, after);
    EXPECT_EQ(before->Id.text, after->Id.text);

    // The first Remove drops the loaded record and the second finds none. Retrieve then reads it
    // through the index again, so a removal here doesn't last.
    EXPECT_TRUE(indexed->itemInfoManager.Items.Remove(L"Item1"));
    EXPECT_FALSE(indexed->itemInfoManager.Items.Remove(L"Item1"));
    EXPECT_TRUE(indexed->itemInfoManager.Retrieve(L"Item1"));
}

TEST(Database, ReadsWhatTheSettingsAskFor) {
    TemporaryFolder folder;
    WriteWorld();
    LoadedDatabase(Loader::Xml)->WriteCaches(L".");
    // With the XML files gone, a database that can still be built must have come from the caches.
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Database"))
        if (entry.path().extension() == ".xml") std::filesystem::remove(entry);
    auto& config = Config::ConfigInstance();
    config.Set(L"database", L"preloadScript", L"0");
    // XML is still asked for at this point, and its files are missing.
    EXPECT_THROW(InfoDatabase(), FileIO::FileNotFoundException);
    config.Set(L"database", L"forceXmlData", L"0");
    // Turning forceXmlData off leads to the caches, which are read whole, so the items are there
    // at once.
    EXPECT_GT(InfoDatabase().itemInfoManager.Items.size(), 0u);
    config.Set(L"database", L"fullLoading", L"0");
    // Without full loading the index is used, and no item is read before it is asked for.
    EXPECT_EQ(InfoDatabase().itemInfoManager.Items.size(), 0u);
    // The configuration is shared by the whole program, so the changes must not reach the next
    // test.
    config = {};
}

TEST(Database, GoesOnWithoutADamagedList) {
    TemporaryFolder folder;
    WriteWorld();
    // The first text breaks off and must be logged once as a parsing error; the second is well
    // formed but has another root and is not logged. The last check tells them apart by their
    // second letter: the comparison is true for the first, which expects a count of 1, and false
    // for the other, which expects 0.
    for (const char* list : {"<MISCs><file path=", "<other/>"}) {
        WriteFile("Database/MISC/MISCList.xml", list);
        LogLines log;
        LoadedDatabase database(Loader::Xml);
        EXPECT_EQ(database->miscInfoManager.MISCs.size(), 0u);
        // The damage must stay within its own list; the other records still load.
        EXPECT_TRUE(database->npcInfoManager.Retrieve(L"Npc0"));
        EXPECT_EQ(log.Count(L"[MISCInfoManager::Init] XML Parsing Error.["), list[1] == 'M');
    }
}

TEST(Database, ErrorsNameTheirFile) {
    TemporaryFolder folder;
    std::filesystem::copy(SourceFolder() / "data/Database", "Database", std::filesystem::copy_options::recursive);
    const std::string file = "Database/Items/Weapons.xml", sound = ReadFile(file);
    for (const char* damage : {"<", "ATACK"}) {
        std::string damaged = sound;
        // "<" breaks the XML itself, while ATACK leaves it well formed with a word that loading
        // must refuse. Each takes the place of the first INCSTAT, 7 letters long, in a fresh copy
        // of the sound text.
        WriteFile(file, damaged.replace(damaged.find("INCSTAT"), 7, damage));
        try {
            LoadedDatabase database(Loader::Xml);
            // Reached when the loading didn't throw, which is a failure in itself.
            ADD_FAILURE() << damage;
        } catch (const Exception& error) { EXPECT_TRUE(strstr(error.what(), file.c_str())) << error.what(); }
    }
}

TEST(Database, ALocatorLeadsToOnePlaceInEveryLoadingMode) {
    TemporaryFolder folder;
    std::filesystem::copy(SourceFolder() / "data/Database", "Database", std::filesystem::copy_options::recursive);
    std::string text = ReadFile("Database/Projectiles/Weapons.xml"), whole = "Display/Effect/Shots.xml|Pop";
    // Ends because the new text doesn't contain the old one, so each round leaves one place fewer
    // to find.
    for (size_t at; (at = text.find(whole)) != text.npos;) text.replace(at, whole.size(), "/Blast.xml");
    WriteFile("Database/Projectiles/Weapons.xml", text);
    LoadedDatabase(Loader::Xml)->WriteCaches(L".");
    // A locator that starts with a slash is taken from the folder of the XML file that holds it,
    // here Database/Projectiles. The caches lie one folder higher, so the two other modes must not
    // start from the folder of the file they read.
    for (Loader::Mode mode : {Loader::Xml, Loader::Cache, Loader::Index})
        EXPECT_EQ(LoadedDatabase(mode)->projectileInfoManager.Retrieve(L"Shell")->DestroyEffectPath.ToWString(),
            L"Database/Projectiles/Blast.xml");
}

TEST(Database, KeepsTheFirstOfEqualKeys) {
    TemporaryFolder folder;
    WriteWorld();
    std::string file = ReadFile("Database/NPC/Npcs.xml");
    // The second file repeats the records of the first. One gets the text Late but goes on under
    // the old key, so the text shows which of the two was kept.
    WriteFile("Database/NPC/More.xml", file.replace(file.find("\"Npc0\""), 6, "\"Late\""));
    WriteFile("Database/NPC/NPCList.xml", "<NPCList><item value='Database/NPC/Npcs.xml'/>"
                                          "<item value='Database/NPC/More.xml'/></NPCList>");
    auto& config = Config::ConfigInstance();
    config.Set(L"Database", L"checkDuplicatedHash", L"1");
    LogLines log;
    LoadedDatabase database(Loader::Xml);
    // The check for duplicates is needed just while loading; the shared settings are emptied again
    // before the results are looked at.
    config = {};
    EXPECT_EQ(database->npcInfoManager.Retrieve(L"Npc0")->Name.text, L"Npc0");
    // Three keys are met twice, and one of the reports names the record with the changed text.
    EXPECT_EQ(log.Count(L"Found Duplicated Hash : ["), 3);
    EXPECT_EQ(log.Count(L"Name : [Late]"), 1);
}

TEST(CheckDatabase, NamesTheFileAndTheRecordOfEveryBrokenReference) {
    // The first place in file where from occurs is replaced by to. problem need only be a part of
    // the joined report, so "there is no stage group 1" also matches a longer number that starts
    // with 1. That is what the rows that put a 1 before a hash rely on.
    struct Damage {
        const char *file, *from, *to;
        const char* problem;
    };
    // First come references that lead nowhere and values that aren't known, then a list that can't
    // be parsed, keys that a record doesn't have, keys used twice and a listed file that doesn't
    // exist.
    const Damage damages[] = {
        {"Actions/Class.xml", "Arrow", "Arow", "Database/Actions/Class.xml: Dod/Action0: there is no projectile Arow"},
        {"Actions/Actors.xml", "\"Stand", "\"Sit", "Monster/Brute: there is no action Sit"},
        {"Actions/Class.xml", "classType value=\"", "classType value=\"x", "there is no action class x"},
        {"Actions/Class.xml", "input value=\"", "input value=\"x", "there is no input x"},
        {"Items/Items.xml", "Burn", "Bum", "Database/Items/Items.xml: Item0: there is no state bundle Bum"},
        {"Items/Items.xml", "Item1", "Itm1", "Database/Items/Items.xml: Itm1: there is no record of this name"},
        {"Items/Items.xml", "ItemType value=\"0", "ItemType value=\"none", "Database/Items/Items.xml: "},
        {"Items/Unidentified.xml", "Item0", "Item9", "Box: there is no item Item9"},
        {"NPC/Npcs.xml", "Item0", "Item9", "Database/NPC/Npcs.xml: Npc0: there is no item Item9"},
        {"NPC/Npcs.xml", "Duz", "Due", "there is no basic stat Due"},
        {"Skills/Skills.xml", "Slash1", "Flash1", "Duz/Slash: there is no skill Slash1"},
        {"Skills/Skills.xml", "Sword", "Word", "Database/Skills/Skills.xml: Duz/Slash: there is no skill category"},
        {"Stages/Steps.xml", "Steps.map", "Stops.map", "Steps: there is no file Database/Stages/Stops.map"},
        {"StageGroups.xml", "item value=\"", "item value=\"1",
            "Database/StageGroups.xml: Adventure: there is no stage"},
        {"QuestInfos.xml", "StageGroupHash value=\"", "StageGroupHash value=\"1", "quest 1: there is no stage group 1"},
        {"QuestInfos.xml", "AcceptSourceHash value=\"", "AcceptSourceHash value=\"1",
            "quest 1: there is no non-player"},
        {"QuestInfos.xml", "item value=\"1\"", "item value=\"7\"", "unable to find quest(7) in aceept condition of"},
        {"Items/Enchant/Catalyst.xml", "TableHash value=\"0", "TableHash value=\"5", "there is no probability set 5"},
        {"Items/ItemList.xml", "<file", "<file><", "Database/Items/ItemList.xml: "},
        {"Items/Items.xml", "<ItemType ", "<Prize value='1'/><ItemType ", "value has no key Prize"},
        {"Items/Items.xml", "<value ", "<value Prize='1' ", "value has no key Prize"},
        {"QuestInfos.xml", "<key value=\"2\"", "<key value=\"1\"", "a second record has the key 1"},
        {"NPC/NPCList.xml", "<item ", "<item value='Database/NPC/Npcs.xml'/><item ", "Npcs.xml: a second record has"},
        {"MISC/MISCList.xml", "Miscs.xml", "Mics.xml", "Database/MISC/Mics.xml: "},
    };
    TemporaryFolder folder;
    WriteWorld();
    // The untouched world must have no problems, or one of its own could pass for the damage made
    // below.
    EXPECT_EQ(CheckDatabase(), std::vector<std::wstring>());
    for (const auto& [file, from, to, problem] : damages) {
        std::string path = std::string("Database/") + file, sound = ReadFile(path), damaged = sound;
        size_t place = damaged.find(from);
        // If the text isn't there, nothing would be damaged and the row would test nothing, so it
        // is reported and the loop goes on.
        if (place == damaged.npos) {
            ADD_FAILURE() << path << " lacks " << from;
            continue;
        }
        // For the first row Arrow becomes Arow, and the report must then name the file, the action
        // Dod/Action0 and the projectile that is missing.
        WriteFile(path, damaged.replace(place, strlen(from), to));
        std::string problems = Join(CheckDatabase());
        EXPECT_NE(problems.find(problem), problems.npos) << path << ": " << problem << " is not in:\n" << problems;
        // Puts the sound text back, so that each damage is tested alone.
        WriteFile(path, sound);
    }
}

TEST(CheckDatabase, NamesEveryDamagedFileOfTheShippedWorld) {
    TemporaryFolder folder;
    std::filesystem::copy(SourceFolder() / "data/Database", "Database", std::filesystem::copy_options::recursive);
    // The check also reports files that records name but that aren't there, so Scene is linked in
    // beside the copied records. The link spares copying it.
    std::filesystem::create_directory_symlink(SourceFolder() / "data/Scene", "Scene");
    ASSERT_EQ(CheckDatabase(), std::vector<std::wstring>());
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Database")) {
        std::string file = entry.path().string(), sound = ReadFile(file);
        // Other kinds of files and those whose names end in Script.xml are left as they are.
        if (!file.ends_with(".xml") || file.ends_with("Script.xml")) continue;
        // Half of an XML file lacks at least the end of its root, so it can't be parsed. At least
        // one problem must then start with the file's own path; further problems that follow from
        // the missing records are allowed.
        WriteFile(file, std::string_view(sound).substr(0, sound.size() / 2));
        auto problems = CheckDatabase();
        EXPECT_TRUE(std::ranges::any_of(problems, [&](const std::wstring& problem) {
            return problem.starts_with(StringUtil::FromUtf8(file + ": "));
        })) << file;
        // Restored before the next file is cut, so that a report can't come from an earlier one.
        WriteFile(file, sound);
    }
}

}
