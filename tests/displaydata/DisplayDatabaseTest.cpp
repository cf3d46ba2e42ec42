/*
 * Tests how the display tables are loaded, checked, cached and looked up. Each test begins with a
 * DataFolder, in which it damages or replaces files, and then builds a DisplayDatabase, whose
 * constructor does the reading. Files and settings therefore have to be in place before that
 * object is made. The checks that follow look at the tables, at the log or at the exception,
 * depending on whether a fault is to be survived or to end the start.
 */
#include "displaydata/DisplayDatabase.h"

#include "Info/Loader.h"
#include "base/serializer/XmlStream.h"
#include "displaydata/CheckDisplayDatabase.h"
#include "runtime/config/Config.h"
#include "tests/displaydata/Data.h"
#include "tests/support/Records.h"
#include "tests/support/ShownText.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::MirvoBase;
using Config::ConfigInstance;

TEST(CheckDisplayDatabase, FindsNothingInTheShippedData) {
    DataFolder data;
    EXPECT_EQ(Join(CheckDisplayDatabase()), "");
}

// Each change breaks a reference, a tag or an attribute in a file of its own, and all are checked
// in one run. So a fault in one file mustn't keep the others from being reported.
TEST(CheckDisplayDatabase, NamesFileAndRecord) {
    DataFolder data;
    data.Change("Display/NonPlayerInfo.xml", "\"#Murkle\"", "\"#Murkel\"");
    data.Change("Display/StateBundleInfo.xml", "state-burn", "state-brun");
    data.Change("Display/StageInfo.xml", "Stage/Kiln.xml", "Stage/Klin.xml");
    data.Change("Display/Stage/Steps.xml", "<CameraInitialize", "<Camera");
    data.Change("Display/Database/Shop/Jewellery.xml", "#BrassRing", "17");
    data.Change("Display/Database/RuntimeEffect/SimpleEffects.xml", "|joins", "|joints");
    data.Change("Display/Database/EmoticonInfos/EmoticonInfos.xml", "\"Laugh\"", "\"Smile\"");
    data.Change("Display/Database/Character/Characters.xml", "key=\"4\"", "key=\"44\"");
    data.Change("Display/Database/Quest/QuestInfos.xml", "</Quests>", "");
    data.Change("Database/Items/Weapons.xml", "Weapon3", "Weapon9");
    data.Change("Database/Projectiles/Weapons.xml", "|Pop", "|boom");
    // One replacement makes two mistakes, an unknown picture and a misspelt attribute, and both
    // must be reported.
    data.Change("Display/Stage/Hushwood.xml", R"(MinimapBackgroundImagePath="Hushwood" MinimapVisionFog)",
        R"(MinimapBackgroundImagePath="Nowhere" MinimapVisonFog)");
    data.Change("Database/Stages/Hushwood.xml", "Bgm.Hushwood", "Bgm.Rushwood");

    std::string problems = Join(CheckDisplayDatabase());
    // These are pieces of the expected lines and may end in the middle of a word, as No does for
    // Nowhere.
    for (const char* problem : {
             "Display/NonPlayerInfo.xml: Murkle: there is no record of this name under the key ",
             "Display/StateBundleInfo.xml: Burn: there is no picture Mirvo/state-brun",
             "Display/Stage/Klin.xml: Resource not found",
             "Display/Stage/Steps.xml: Display/Stage/Steps.xml(",
             "Display/Database/Shop/Jewellery.xml: 4: there is no item 17",
             "SimpleEffects.xml: Join: there is no effect Scene/effects/effects.xml|joints",
             "EmoticonInfos.xml: $Emote.Laugh$: there is no animation Smile",
             "Characters.xml: 4: there is no record of class 4",
             "QuestInfos.xml: Unable to parse the XML document",
             "Database/Items/Weapons.xml: LanternBow: there is no mesh Weapon9",
             "Database/Projectiles/Weapons.xml: Shell: there is no effect Display/Effect/Shots.xml|boom",
             "Database/Stages: 000103: there is no sound Bgm.Rushwood",
             "Hushwood.xml: StageInfo: there is no minimap ground No",
             "StageInfo has no key MinimapVisonFog",
         })
        EXPECT_NE(problems.find(problem), problems.npos) << problem;
    // The whole list is shown once if a line was missing, since the single failures tell only what
    // was looked for.
    if (HasFailure()) ADD_FAILURE() << problems;
}

// What the records of each folder name: all of it is missed when nothing is there.
TEST(CheckDisplayDatabase, MissesAllThatIsNamed) {
    // Collects the lines of both rounds; as a set it drops repetitions and sorts them, so the
    // result doesn't depend on the order of the files.
    std::set<std::string> missed;
    for (const auto& gone : {std::vector{"ui2/Images", "Scene", "Sounds", "Display/Effect"}, {"Database"}}) {
        DataFolder data;
        for (const char* folder : gone)
            for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder() / "data" / folder)) {
                const auto file = entry.path().lexically_relative(SourceFolder() / "data");
                // An empty document hides each shipped file, so the files can still be opened but
                // contain none of the named things.
                if (entry.is_regular_file()) WriteFile(file, "<none/>");
            }
        for (const std::wstring& problem : CheckDisplayDatabase()) {
            const std::string text = StringUtil::ToUtf8(problem);
            // Reduces a problem to its folder and kind. From "Database/Items/Weapons.xml:
            // LanternBow: there is no mesh Weapon9" remains "Database/Items: there is no mesh":
            // the file name, the record and the last word are cut off.
            const size_t what = text.find(": there is no "), file = text.rfind('/', text.find(':'));
            if (what != text.npos) missed.insert(text.substr(0, file) + text.substr(what, text.rfind(' ') - what));
        }
    }
    std::string list;
    for (const std::string& line : missed) list += line + "\n";
    ExpectShown(list, "missing");
}

// Writes a table as XML, reads it back and compares both in the form that Store gives them, so the
// records need no comparison of their own. The XML is shown when they differ.
template <class T> static void ExpectSameFromXml(const T& table) {
    Serializer::XmlStreamWriter writer;
    writer.Write(L"table", table);
    std::string text = writer.Text();
    EXPECT_EQ(Store(table), Store(Serializer::XmlStreamReader(text).Read<T>(L"table"))) << text;
}

TEST(DisplayDatabase, TablesReadBackEqualFromXml) {
    DataFolder data;
    DisplayDatabase display;
    // Without a loaded stage the StageInfo compared below would have nothing in it that could get
    // lost.
    display.LoadStageInfo(StringUtil::Hash(L"000101"));
    ObjectInfoManager& objects = display.ObjectInfos;
    // The tuple holds references, so no table is copied. A new table has to be added here to be
    // covered.
    auto all = std::tie(objects.ActionInfos, objects.ProjectileInfos, objects.JewelInfos, objects.NonPlayerInfos,
        objects.MiscInfos, objects.StateBundles, objects.StageInfos, objects.StageGroups, objects.PvpStageInfoTable,
        objects.TutorialStages, display.GlowInfos.NonPlayerInfos, display.GlowEffects, display.ReactionEffects,
        display.SimpleEffects, display.CameraEffectInfo, display.StageInfo, display.Quests, display.QuestObjectList,
        display.FamiliarNpcInfos, display.DungeonInfos, display.MsgActivityItemInfos, display.UITextTable,
        display.EnchantShopDescriptionTable, display.LoadingImageInfos, display.TutorialInfoTable.TutorialInfos,
        display.TutorialInfoTable.HelpTutorialInfos, display.PlayGuide, display.GuildDisplayInfos,
        display.CharacterInfos, display.QuickSkillTable, display.QuickMainTable, display.SelectStageGroupInfoList,
        display.EmoticonChatTable, display.ServerCommandInfoTable, display.ChattingTypes, display.ImeInfos,
        display.ClientInfo, display.ServerTable, display.UserHistory);
    // Calls the comparison once for each table, with the type of that table.
    std::apply([](const auto&... tables) { (ExpectSameFromXml(tables), ...); }, all);
}

TEST(DisplayDatabase, CachesGiveTheSameTables) {
    DataFolder data;
    // The folders for both sets of caches are made before anything is written into them.
    for (const char* folder : {"Display/Database", "Again/Display/Database"})
        std::filesystem::create_directories(folder);
    DisplayDatabase().WriteCaches(L".");
    // With this switch off the next database is built from the caches just written. It goes on
    // again right after that, since the configuration outlives this test.
    ConfigInstance().Set(L"database", L"forceXmlData", L"0");
    DisplayDatabase cached;
    ConfigInstance().Set(L"database", L"forceXmlData", L"1");
    cached.WriteCaches(L"Again");

    int caches = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Again")) {
        if (!entry.is_regular_file()) continue;
        std::filesystem::path name = std::filesystem::relative(entry.path(), "Again");
        // Writing the caches anew from what was read out of them must give the same bytes, or
        // something was lost on the way.
        EXPECT_EQ(ReadFile(name), ReadFile(entry.path())) << name;
        ++caches;
    }
    // A further cache has to be counted here; the loop alone wouldn't notice one that is missing
    // from the second set.
    EXPECT_EQ(caches, 23);
    // Two sets of empty caches would be equal too, so one known record is looked up.
    EXPECT_TRUE(Find(cached.ServerTable, 1)) << "the caches hold nothing";
}

// Builds a database only for the exception it may throw, and gives "none" if there is none.
static std::wstring GetLoadError() {
    try {
        DisplayDatabase display;
    } catch (const Exception& error) { return error.What(); }
    return L"none";
}

TEST(DisplayDatabase, AFileThatCannotBeReadEndsTheStart) {
    struct Case {
        const char* file;
        const wchar_t* error;
    };
    for (auto [file, error] : {
             Case{"Display/ActionInfo.xml", L"MirvoBase ActionInfo Read Failed"},
             Case{"Display/Database/PvpStage/PvpStages.xml", L"MirvoBase PvpStageInfos Read Failed"},
             Case{"Display/Database/Npc/NpcGlow.xml", L"MirvoBase NpcGlow Read Failed"},
             Case{"Display/Database/Quest/QuestInfos.xml", L"MirvoBase Quest Read Failed"},
             Case{"ui2/Stage/ChattingType.xml", L"ui2/stage/ChattingType.xml(1): kesk/ChattingTypes is missing"},
         }) {
        DataFolder data;
        // The document is well formed but has none of the expected content, so the loaders
        // themselves have to notice it.
        WriteFile(file, "<kesk/>");
        EXPECT_TRUE(GetLoadError().starts_with(error)) << StringUtil::ToUtf8(GetLoadError());
        // Only the file name is looked for, because the message may write the folder in another
        // case, as with ui2/stage.
        EXPECT_NE(GetLoadError().find(StringUtil::FromUtf8(std::filesystem::path(file).filename().string())),
            std::wstring::npos);
    }
    // A new folder, in which the files replaced above are whole again.
    DataFolder data;
    data.Change("ui2/Stage/ChattingType.xml", "EmoteChat", "EmotionChat");
    EXPECT_EQ(GetLoadError(), L"ui2/stage/ChattingType.xml: can't found chat types = EmotionChat");
}

TEST(DisplayDatabase, ABadMiscListCostsOnlyTheMiscObjects) {
    DataFolder data;
    WriteFile("Display/MISCInfoList.xml", "<MISCInfoList>");
    // Has to be there before the database, whose constructor writes the line that is counted.
    LogLines log;
    DisplayDatabase display;
    EXPECT_EQ(log.Count(L"[MirvoBase::MiscInfos] XML Parsing Error.["), 1);
    EXPECT_EQ(display.ObjectInfos.MiscInfos.size(), 0u);
    // The other tables are loaded all the same, unlike in the test before, where a bad file stops
    // everything.
    EXPECT_TRUE(display.ObjectInfos.StageInfos.Find(L"square"));
}

TEST(DisplayDatabase, DamagedFilesOfThePlayerAreSetAside) {
    DataFolder data;
    for (const char* file : {"UserHistory.b", "IgnoreList.xml", "ChattingSetting.b", "completeTable.xml"})
        WriteFile(file, "x");
    DisplayDatabase display;
    // The default values take the place of what couldn't be read, so the start goes on.
    EXPECT_EQ(display.UserHistory.LastSelectPvpType, 1u);
    EXPECT_TRUE(display.ChattingSetting.Get(L"Trade"));
    for (const char* file : {"UserHistory.b", "IgnoreList.xml", "ChattingSetting.b", "completeTable.xml"})
        EXPECT_TRUE(std::filesystem::exists(std::string(file) + ".damaged")) << file;
}

TEST(DisplayDatabase, KeepsTheChatSettings) {
    DataFolder data;
    {
        // The first database is gone before the second is built, so the setting can only come back
        // from the saved file.
        DisplayDatabase display;
        EXPECT_TRUE(display.ChattingSetting.Get(L"Trade"));
        display.ChattingSetting.Set(L"Trade", false);
        display.ChattingSetting.Save();
    }
    EXPECT_FALSE(DisplayDatabase().ChattingSetting.Get(L"Trade"));
}

TEST(DisplayDatabase, KnowsWhomACharacterIgnores) {
    DataFolder data;
    // The lists are nested: under the number 1 stands the character Ana, and under her the names
    // she ignores, here Ben.
    WriteFile("IgnoreList.xml",
        "<x><IgnoreList><item key='1'><value>"
        "<item key='Ana'><value><item value='Ben'/></value></item></value></item></IgnoreList></x>");
    DisplayDatabase display;
    EXPECT_EQ(display.IgnoreList, (decltype(display.IgnoreList){{1, {{L"Ana", {L"Ben"}}}}}));
}

TEST(DisplayDatabase, AStageWithoutSceneIsEmpty) {
    DataFolder data;
    data.Change("Display/Stage/Kiln.xml", "<CameraInitialize", "<Camera");
    DisplayDatabase display;
    // A stage with content is loaded first, so that the unknown one after it shows whether
    // anything is left over.
    display.LoadStageInfo(StringUtil::Hash(L"000101"));
    EXPECT_EQ(display.StageInfo.Title, L"$Stage.Steps$");

    LogLines log;
    display.LoadStageInfo(StringUtil::Hash(L"Nowhere"));
    EXPECT_EQ(Store(display.StageInfo), Store(Info::StageSceneInfo()));
    EXPECT_EQ(log.Count(L"no display record"), 1);

    display.LoadStageInfo(StringUtil::Hash(L"000102"));
    EXPECT_EQ(display.StageInfo.Title, L"$Stage.Kiln$") << "what stands before the error";
    // The damaged element is the camera itself, so it keeps the value it has without being read,
    // while the title before it is already taken over.
    EXPECT_EQ(display.StageInfo.CameraInitialize.Perspective, 1);
    EXPECT_EQ(log.Count(L"the scene of stage 000102 is incomplete"), 1);
}

TEST(DisplayDatabase, AFailedReloadChangesNothing) {
    DataFolder data;
    DisplayDatabase display;
    auto* murkle = display.ObjectInfos.NonPlayerInfos.Find(L"Murkle");
    EXPECT_THROW(display.ObjectInfos.ReloadAll(false), Exception);
    // The address is compared, not the content: pointers that others hold into the table must
    // survive a failed reload.
    EXPECT_EQ(display.ObjectInfos.NonPlayerInfos.Find(L"Murkle"), murkle);

    data.Change("Display/NonPlayerInfo.xml", "$Npc.Murkle$", "Jelly");
    display.ObjectInfos.ReloadAll(true);
    EXPECT_EQ(display.ObjectInfos.NonPlayerInfos.Find(L"Murkle")->DisplayName, L"Jelly");
}

TEST(DisplayDatabase, TheFirstRecordOfAKeyStays) {
    DataFolder data;
    data.Change("Display/Database/GlowEffect/Equipment.xml", "Name=\"Light1\"", "Name=\"Other\"");
    // The list now names Mine.xml in the place of States.xml, so its single record joins those of
    // Equipment.xml.
    data.Change("Display/Database/GlowEffect/GlowEffectList.xml", "States.xml", "Mine.xml");
    WriteFile("Display/Database/GlowEffect/Mine.xml",
        "<x><GlowEffects><item><key Part='0' LightLevel='1' Reinforcement='0'/>"
        "<value Name='Mine' Interval='1' AlphaTo='0' ColorTo='(0, 0, 0)'/></item></GlowEffects></x>");
    DisplayDatabase display;
    // The key is made of Part, LightLevel and Reinforcement, in this order, as in the attributes
    // of the record above.
    EXPECT_EQ(Find(display.GlowEffects, {0, 1, 0})->Name, L"Mine");
    EXPECT_EQ(Find(display.GlowEffects, {0, 1, 1})->Name, L"Other");
    EXPECT_FALSE(Find(display.GlowEffects, {7, 1, 1}));
}

TEST(DisplayDatabase, LookUps) {
    DataFolder data;
    // The new record is put in front of the shipped ones and bears a name of its own, so the
    // result tells which table was asked.
    data.Change("Display/Database/Misc/MiscGlow.xml", "<ItemInfos>",
        "<ItemInfos><item key='#Lampwing'><value Name='Other'/></item>");
    data.Change("Display/Database/SelectStage/SelectStageGroupInfos.xml", "key=\"0\"", "key=\"5\"");
    data.Change("Display/Database/Quick/VoiceChat/VoiceChat.xml", "<QuickSubTable>", "<Unused>");
    data.Change("Display/Database/Quick/VoiceChat/VoiceChat.xml", "SubFile=\"\"", "SubFile=\"Sub.xml\"");
    // Has to be set before the database is built, which picks the ImeInfo for this language while
    // loading.
    ConfigInstance().Set(L"Locale", L"Language", L"KOREAN");
    DisplayDatabase display;

    EXPECT_EQ(display.GlowInfos.Find(L"Lampwing")->Name, L"Other") << "misc objects come first";
    EXPECT_TRUE(display.GlowInfos.Find(StringUtil::Hash(L"Colossus")));
    EXPECT_EQ(display.FindIdByStageGroupHash(StringUtil::Hash(L"NormalScenario")), 5);
    // An unknown stage group gives -1, which can't be mistaken for an id such as the 5 above.
    EXPECT_EQ(display.FindIdByStageGroupHash(1), -1);
    EXPECT_EQ(display.SelectStageGroupInfoList.size(), 1u);
    EXPECT_TRUE(display.FindGuildDisplayInfo(5));
    EXPECT_FALSE(display.FindGuildDisplayInfo(6));
    // The parts join to DuzMonsterBlow, and where they are divided makes no difference to the key.
    EXPECT_TRUE(Find(display.ReactionEffects, {L"DuzMon", L"sterBlow", L""})) << "only the joined text counts";
    EXPECT_EQ(display.ImeInfo.ImeNativeLanguageMode, 1u) << "whatever the case of the language";
    EXPECT_EQ(Find(display.ServerCommandInfoTable, L"WorldCup")->EventList.at(0).Event, L"RunEvent");
}

}
