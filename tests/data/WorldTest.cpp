/*
 * Checks the shipped game data as a whole: that what refers to something finds it, and that the
 * numbers make a playable balance. The tests share one database, read from XML at the first call
 * of Load, after the suite has added the data folder to the search paths. Some tests go through
 * its records, others read the files themselves and compare them as XML or plain text. Each
 * failure names the record or file, so that the data can be corrected without a debugger.
 */
#include "Info/CheckDatabase.h"
#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "base/xml/Parser.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen;
using namespace Vorxen::Database;
using namespace Vorxen::Database::Info;

class World : public testing::Test {
protected:
    static void SetUpTestSuite() { Resource::ResourceInstance().AddSearchPath((SourceFolder() / "data").wstring()); }

    // Both objects are static, so the data is read once however many tests ask. The loader comes
    // first because the database is built from it.
    static InfoDatabase& Load() {
        static Loader load(Loader::Xml);
        static InfoDatabase database(load);
        return database;
    }

    static float Sum(const std::vector<ActionInfo::State>& states, const std::wstring& category) {
        float sum = 0;
        for (const ActionInfo::State& state : states)
            if (state.params.text(L"category") == category) sum += state.params.num(L"value");
        return sum;
    }

    // A plain blow with the best weapon that one can buy at this level.
    static float GetAttack(int classType, int level) {
        // With an average weapon blow of 10 from 8 to 12, 30 Str and 16 Dex the result is 10 + 10
        // + 1 = 21. A class without a fitting weapon keeps 0 here and strikes with its own
        // strength alone.
        float best = 0;
        for (const auto& [key, item] : Load().itemInfoManager.Items)
            if (item.Limits.Class == uint32_t(classType) && item.Limits.Level <= level && item.EquipLv < 2)
                best = std::max(best, (Sum(item.States, L"ATKMIN") + Sum(item.States, L"ATKMAX")) / 2);
        // The record is used without a check, so each class needs one for the level asked for.
        const StatusInfo& hero = *Load().statusInfoManager.GetStat(level, Constants::GetClassStr(classType));
        return best + float(hero.Str) / 3 + float(hero.Dex) / 16;
    }

    // The map is loaded when a stage is first asked about. Height plays no part, and a place
    // outside the map has no cell and counts as blocked.
    static bool CanWalk(const StageInfo& stage, Math::Vector3 place) {
        MoveMap& map = *stage.MoveMapData;
        if (!map.Loaded) map.Load();
        const MoveMap::Cell* cell = map.FindCell(place.x, place.z, 1);
        return cell && cell->WalkLevel == 1;
    }
};

TEST_F(World, IsWhole) {
    for (const std::wstring& problem : CheckDatabase()) ADD_FAILURE() << StringUtil::ToUtf8(problem);
}

TEST_F(World, EveryFontThatIsNamedIsThere) {
    auto fonts = FindInSources(R"(ui2/[Kk]esk[Ff]ont/[A-Za-z/]+\.xml\|[A-Za-z0-9_]+")");
    // Without this a pattern that no longer matches would let the test pass with nothing checked.
    ASSERT_FALSE(fonts.empty());
    for (const auto& [match, where] : fonts) {
        if (where.ends_with(".h")) continue; // examples and defaults
        // The pattern takes the closing quote along, and it is cut off here. A match such as
        // ui2/KeskFont/Some.xml|Bold then asks for that file and for Name="Bold" in it.
        Locator font(StringUtil::FromUtf8(match.substr(0, match.size() - 1)));
        std::string name = "Name=\"" + StringUtil::ToUtf8(font.GetInnerPath()) + '"';
        auto& files = Resource::ResourceInstance();
        EXPECT_TRUE(files.Exists(font.GetFilePath()) && files.Read(font.GetFilePath()).find(name) != name.npos)
            << match << " in " << where;
    }
}

TEST_F(World, EveryLevelUpToTwentyHasSomethingToLearn) {
    for (int classType = Constants::Duz; classType < Constants::ClassCount; ++classType)
        for (int level = 2; level <= 20; ++level) {
            int open = 0;
            for (const auto& group : Load().skillInfoManager.GetSkillGroupList(Constants::GetClassStr(classType)))
                for (const auto& skill : group.Skills) open += skill.Info->Level <= level;
            // The count covers all levels so far: at least 1 at level 2 and 19 at level 20. A
            // level may add nothing if an earlier one gave two.
            EXPECT_GE(open, level - 1) << "class " << classType << " at level " << level;
        }
}

TEST_F(World, AMonsterOfOnesLevelDiesInThreeToSixBlows) {
    constexpr int Boss = 5;
    for (const auto& [key, npc] : Load().npcInfoManager.Npcs)
        for (int classType = Constants::Duz; classType < Constants::ClassCount; ++classType) {
            // Bosses are meant to last longer, and what gives no experience isn't there to be
            // fought.
            if (npc.NpcType >= Boss || !npc.Exp || !Constants::IsCreatableClass(classType)) continue;
            auto health = float(Load().statusInfoManager.GetStat(int(npc.Lv), npc.BasicStat)->Hp);
            // MAXHP is a share on top of the basic health: 100 with 0.5 makes 150, which an attack
            // of 30 brings down in 5 blows. The quotient isn't rounded, hence the lower bound just
            // under three.
            float blows = health * (1 + Sum(npc.States, L"MAXHP")) / GetAttack(classType, int(npc.Lv));
            EXPECT_TRUE(blows > 2.9f && blows < 6)
                << StringUtil::ToUtf8(npc.Name.text) << " bears " << blows << " blows of class " << classType;
        }
}

TEST_F(World, APotionMatters) {
    for (const auto& [key, item] : Load().itemInfoManager.Items)
        for (const ActionInfo::State& state : item.States) {
            if (state.type != StateInfo::CHARGE || state.params.text(L"category") != L"HP") continue;
            if (state.params.text(L"type") == L"RATE") continue; // keeps up with the hero by itself
            // The measure is the health of a Duz at the level the potion asks for, whoever drinks
            // it. Healing 60 of 100 gives 0.6, well inside the bounds.
            auto health = float(Load().statusInfoManager.GetStat(item.Limits.Level, L"Duz")->Hp);
            float part = state.params.num(L"value") / health;
            EXPECT_TRUE(part > 0.4f && part < 0.8f) << StringUtil::ToUtf8(item.Id.text) << " heals " << part;
        }
}

TEST_F(World, WhoFallsIsThereUntilHisMotionHasEnded) {
    auto read = [](const std::wstring& file) { return Resource::ResourceInstance().Read(file); };
    for (const auto& [key, npc] : Load().npcInfoManager.Npcs) {
        const auto* fall = Load().actionInfoManager.Retrieve(npc.TemplateName.hash, L"Die");
        const std::string figure = read(npc.AnimationPath);
        // The attribute lists several files, divided by blanks, and the first is the one searched
        // for the motion. The text is copied out here, before the temporary parser is gone.
        const std::wstring motions = Xml::Parser(figure).FindElements(L"figure").at(0)->Get(L"motions");
        const std::string file = read(L"Scene/figures/motions/" + StringUtil::Split(motions, L' ')[0] + L".xml");
        Xml::Parser films(file);
        for (const Xml::Element* motion : films.FindElements(L"motion")) {
            if (motion->Get(L"name") != L"Die") continue;
            // The action and the drawn motion keep their lengths in separate files, and only this
            // comparison holds them together.
            EXPECT_EQ(fall->playTime, motion->GetNumber(L"length")) << StringUtil::ToUtf8(npc.Name.text);
        }
    }
}

TEST_F(World, TheLightThatAStageKeepsForAnEventIsLit) {
    auto read = [](const std::wstring& file) { return Resource::ResourceInstance().Read(file); };
    const std::string list = read(L"Display/StageInfo.xml");
    int lights = 0;
    Xml::Parser stages(list);
    for (const Xml::Element* stage : stages.FindElements(L"value")) {
        if (stage->Get(L"EventFile").empty()) continue;
        const std::string scene = read(stage->Get(L"StageFile")), events = read(stage->Get(L"EventFile"));
        Xml::Parser file(scene);
        for (const Xml::Element* colors : file.FindElements(L"LightColor"))
            for (const Xml::Element& color : *colors) {
                const std::string name = StringUtil::ToUtf8(color.Get(L"key"));
                // The event addresses a light by its key, so the name must stand there exactly as
                // DataPath="key". This is a search in the text, not in the parsed elements.
                EXPECT_NE(events.find("DataPath=\"" + name + '"'), events.npos)
                    << StringUtil::ToUtf8(stage->Get(L"StageID")) << name;
                ++lights;
            }
    }
    // At least one stage must have had such a light, or the loops above have proved nothing.
    EXPECT_GT(lights, 0);
}

TEST_F(World, EverybodyStandsWhereOneCanWalk) {
    for (const auto& [key, stage] : Load().stageInfoManager.stages) {
        // Starts as a copy, to which every other kind of position is added before all are tested
        // in one loop.
        std::vector<Math::Vector3> places = stage.LocationCenters;
        for (const auto& team : stage.PlayerStartingPoints)
            for (const auto& start : team) places.push_back(start.Position);
        for (const auto& [from, start] : stage.SquareStartingPoints) places.push_back(start.Position);
        for (const auto& [name, event] : stage.Events) places.push_back(event.Position);
        for (const auto& [name, point] : stage.ActivePoints) places.push_back(point.Position);

        std::string text = Resource::ResourceInstance().Read(stage.ScriptName);
        Xml::Parser script(text);
        for (const Xml::Element* spawn : script.FindElements(L"item")) {
            std::wstring name = spawn->Get(L"Name");
            // These three are neither in the table of npcs nor in that of misc objects, so a spawn
            // under another unknown name counts as a mistake.
            bool isResident = name == L"Tova" || name == L"Bram" || name == L"Nils";
            EXPECT_TRUE(isResident || Load().npcInfoManager.Retrieve(name) || Load().miscInfoManager.Retrieve(name))
                << StringUtil::ToUtf8(name);
            auto [x, y, z, w] = StringUtil::ToVector4(spawn->Get(L"Position"));
            places.push_back({x, y, z});
        }
        for (Math::Vector3 place : places)
            EXPECT_TRUE(CanWalk(stage, place)) << StringUtil::ToUtf8(stage.Id.text) << ' ' << place.x << ' ' << place.z;
    }
}

}
