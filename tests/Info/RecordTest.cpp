/*
 * Checks how database records convert between text and typed values, which defaults they keep when
 * XML leaves fields out, and how they derive data: stats by level, quest results and map cells.
 * The XML tests go through ReadXml, which reads one record from an element named x. BasicStatInfo
 * and MoveMap need a second step, BuildLevels or Load, before their lookups can find something.
 */
#include "Info/InfoManagers.h"
#include "base/serializer/BinaryStream.h"
#include "base/serializer/XmlStream.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using namespace Vorxen::Database;
using namespace Vorxen::Database::Info;

template <class T> static T ReadXml(const char* text) { return Serializer::XmlStreamReader(text).Read<T>(L"x"); }

TEST(StateInfo, ConvertsItsNames) {
    for (int type = StateInfo::ATTACK; type <= StateInfo::IGNORESTATE; ++type)
        EXPECT_EQ(StateInfo::StringToType(StateInfo::TypeToString(StateInfo::Type(type))), type);
    EXPECT_EQ(StateInfo::TypeToString(StateInfo::IGNORESTATE), L"IGNORESTATE");
    EXPECT_EQ(StateInfo::TypeToString(StateInfo::NOLOGIC), L"NOLOGIC");
    EXPECT_EQ(StateInfo::StringToType(L"CREATEPROJECTILE"), StateInfo::CREATEPROJECTILE);
    for (const wchar_t* name : {L"stun", L"", L"STUNNED"}) EXPECT_THROW(StateInfo::StringToType(name), Exception);
    for (int type : {-1, 62, 64}) EXPECT_THROW(StateInfo::TypeToString(StateInfo::Type(type)), Exception);
}

TEST(Parameters, ReadTypedValues) {
    Parameters params{{L"range", L"5.5"}, {L"count", L"-7"}, {L"bFill", L"False"}};
    EXPECT_EQ(params.num(L"range"), 5.5f);
    EXPECT_EQ(params.integer(L"count"), -7);
    EXPECT_FALSE(params.flag(L"bFill"));
    // A flag that isn't there counts as true, so absence must not be taken for off.
    EXPECT_TRUE(params.flag(L"missing"));
    EXPECT_EQ(params.num(L"missing", 3), 3);
    EXPECT_EQ(params.text(L"missing"), L"");
}

TEST(ActionInfo, ConvertsInputs) {
    using Input = ActionInfo::LinkedAction::Input;
    struct Case {
        const wchar_t* text;
        uint32_t input;
        const wchar_t* written;
    };
    // Words become bits, so their order, extra spaces and unknown words are lost: LB and JUMP give
    // 0x10 | 0x400000 and come back as JUMP LB, in the writer's own order. The eight direction
    // bits together are written as one word: 0xFF1 is ATTACKA with ALLDIRECTION.
    for (auto [text, input, written] : {
             Case{L"ATTACKA LB", 0x11, L"ATTACKA LB"},
             Case{L"ATTACKARELEASE", 0x100000, L"ATTACKARELEASE"},
             Case{L"LB  JUMP", 0x400010, L"JUMP LB"},
             Case{L"ALLDIRECTION ATTACKA", 0xFF1, L"ATTACKA ALLDIRECTION"},
             Case{L"DASH_ALLDIRECTION STOP", 0xFF008, L"DASH_ALLDIRECTION STOP"},
             Case{L"DASH_LF DASH_L LF", 0x28200, L"LF DASH_L DASH_LF"},
             Case{L"nothing", 0, L""},
             Case{L"", 0, L""},
             Case{L"ATTACKA ", 0x1, L"ATTACKA"},
         }) {
        EXPECT_EQ(Input::StringToInput(text), input) << StringUtil::ToUtf8(text);
        EXPECT_EQ(Input::InputToString(input), written);
    }
}

TEST(Records, KeepTheirDefaultsInXml) {
    auto item = ReadXml<ItemInfo>(
        "<x Id='Sword' Price='5' ItemType='0' MaxCnt='1' EquipParts='0' EquipLv='0' CooldownCat='0' Cooldown='0' "
        "AnimationPath='' DisplayName=''><Attributes TRADE='2' TRADEAFTERUSE='0' CONSUME='0' CASH='1' SAVE='0' USE='0' "
        "ENCHANTPARTS='0' ACQUIREBYTURN='0' USEEX='1'/><Limits Class='3' Level='-4' Str='0' Int='0' Dex='0' Vit='0'/>"
        "<States/></x>");
    EXPECT_EQ(item.Id.hash, StringUtil::Hash(L"Sword"));
    EXPECT_EQ(item.Scale, (Math::Vector3{1, 1, 1}));
    EXPECT_EQ(item.SellCount, 1);
    // The XML says -4, and reading raises it to 1.
    EXPECT_EQ(item.Limits.Level, 1);
    EXPECT_EQ(item.Limits.MaxLevel, 99);
    EXPECT_TRUE(item.Attributes[ItemInfo::Attribute::CASH]);
    EXPECT_TRUE(item.Attributes[ItemInfo::Attribute::USEEX]);
    // The 2 given for TRADE is binary 10: it leaves TRADE's own bit clear and sets the one above,
    // so TRADEAFTERUSE is on although its attribute is 0.
    EXPECT_FALSE(item.Attributes[ItemInfo::Attribute::TRADE]) << "a larger value belongs to the next flag";
    EXPECT_TRUE(item.Attributes[ItemInfo::Attribute::TRADEAFTERUSE]);

    auto action = ReadXml<ActionInfo>("<x actionName='Run' animationName='' playTime='1'/>");
    EXPECT_EQ(action.classType, ActionInfo::NORMAL);
    EXPECT_EQ(action.EffectCancelTime, -1);

    auto quest = ReadXml<QuestInfo>(
        "<x AcceptSourceHash='5'><AcceptLocation StageGroupHash='1' Level='0'/><CompleteTarget/></x>");
    EXPECT_EQ(quest.CompleteCondition.Class, QuestInfo::Condition::EveryClass);
    EXPECT_TRUE(quest.AcceptCondition.IsSatisfied({4, 99, 0, 0, 0}));
    EXPECT_FALSE(quest.AcceptCondition.IsSatisfied({4, 100, 0, 0, 0}));
    EXPECT_FALSE(quest.IsRepeatable());
}

TEST(BasicStatInfo, AddsItsRowsUpToLevel99) {
    BasicStatInfo stat{L"Duz", {{10, 5, 8, 3}, {2, 1, 3, 1}}};
    // A level is the first row plus one growth row per level, with the columns Str, Dex, Vit and
    // Int: level 1 has Str 10 + 2, and level 99 has 10 + 99 * 2 = 208. Hp at level 1 is five times
    // the Vit of 11.
    stat.BuildLevels();
    const StatusInfo* first = stat.GetStat(1);
    EXPECT_EQ((std::vector{first->Str, first->Dex, first->Vit, first->Int, first->Hp, first->Mp}),
        (std::vector{12, 6, 11, 4, 55, 20}));
    EXPECT_EQ(stat.GetStat(20)->Hp, 343);
    EXPECT_EQ(stat.GetStat(99)->Str, 208);
    EXPECT_FALSE(stat.GetStat(0));
    EXPECT_FALSE(stat.GetStat(100));

    stat.Stats.push_back({100, 0, 0, 0});
    stat.BuildLevels();
    // Growth rows are taken in turn, so four levels add 2, 100, 2 and 100 to the 10.
    EXPECT_EQ(stat.GetStat(4)->Str, 10 + 2 + 100 + 2 + 100);

    // Without a growth row there are no levels, and the rebuild drops the ones built before.
    stat.Stats.resize(1);
    stat.BuildLevels();
    EXPECT_FALSE(stat.GetStat(1));
}

TEST(QuestInfo, DecidesItsResult) {
    constexpr uint32_t Wolf = 1, Sheep = 2;
    QuestInfo::Objective defeat{L"DefeatNpcs", {{Wolf}, 3}}, protect{L"ProtectNpc", {{Sheep}, 1}}, none;
    struct Case {
        const char* what;
        std::vector<QuestInfo::Objective> objectives;
        std::vector<uint32_t> before;
        std::wstring event;
        uint32_t target, count;
        std::vector<uint32_t> after;
        QuestInfo::Result result;
    };
    // Counters stop at the needed count, so 2 + 5 becomes 3, and missing ones start at 0. A defeat
    // objective is met at its count, a protect objective fails the quest at its count, and an
    // objective without a type doesn't hold up success.
    for (const auto& [what, objectives, before, event, target, count, after, result] : std::vector<Case>{
             {"nothing to do", {}, {}, L"", 0, 0, {}, QuestInfo::Success},
             {"one more", {defeat}, {1}, L"DestroyObject", Wolf, 1, {2}, QuestInfo::Undecided},
             {"the last one, and too many", {defeat}, {2}, L"DestroyObject", Wolf, 5, {3}, QuestInfo::Success},
             {"another target", {defeat}, {2}, L"DestroyObject", Sheep, 1, {2}, QuestInfo::Undecided},
             {"another event", {defeat}, {2}, L"CreateObject", Wolf, 1, {2}, QuestInfo::Undecided},
             {"one of two", {defeat, defeat}, {3, 0}, L"", 0, 0, {3, 0}, QuestInfo::Undecided},
             {"a death ends it at once", {protect, defeat}, {0, 2}, L"DestroyObject", Sheep, 1, {1, 2},
                 QuestInfo::Failure},
             {"counters are missing", {none, defeat}, {}, L"DestroyObject", Wolf, 3, {0, 3}, QuestInfo::Success},
         }) {
        QuestInfo quest;
        quest.Objectives = objectives;
        auto counters = before;
        EXPECT_EQ(quest.UpdateParameter(event, target, count, counters), result) << what;
        EXPECT_EQ(counters, after) << what;
    }
    EXPECT_THROW(ReadXml<QuestInfo::Objective>("<x Type=''><Type value='Dance'/></x>"), Exception);
}

TEST(MoveMap, ReadsTheLastRowFirst) {
    TemporaryFolder folder;
    Serializer::BinaryStreamWriter file;
    file.Write(L"width", 3);
    file.Write(L"height", 2);
    // The sizes in the file are half the cell counts: 3 by 2 becomes 6 by 4, which needs 24 cells.
    // The first row in the file becomes the last in memory, so cell 0 lands at index 3 * 6 and
    // cell 23 at index 5.
    for (int cell = 0; cell < 24; ++cell) {
        file.Write(L"WalkLevel", cell);
        file.Write(L"FloorType", -cell);
    }
    std::string_view bytes = StringUtil::AsText(file.Bytes());
    WriteFile("sound.map", bytes);
    MoveMap map{L"sound.map"};
    map.Load();
    EXPECT_EQ(map.Width, 6);
    EXPECT_EQ(map.Height, 4);
    EXPECT_EQ(map.Cells[3 * 6].WalkLevel, 0);
    EXPECT_EQ(map.Cells[5].FloorType, -23);
    // Indexes 6 + 2 and 6 hold the file's cells 14 and 12. These numbers differ in bit 1, and with
    // 1 as the third argument just the former is found.
    EXPECT_EQ(map.FindCell(6.5f, 4.6f, 1), &map.Cells[6 + 2]);
    EXPECT_EQ(map.FindCell(3.1f, 4.6f), &map.Cells[6]);
    EXPECT_FALSE(map.FindCell(3.1f, 4.6f, 1));
    EXPECT_FALSE(map.FindCell(19.3f, 0));
    EXPECT_FALSE(map.FindCell(0, 18.2f));

    // One byte less leaves the last cell incomplete; loading must throw and must not mark the map
    // as loaded.
    WriteFile("short.map", bytes.substr(0, bytes.size() - 1));
    MoveMap damaged{L"short.map"};
    EXPECT_THROW(damaged.Load(), Exception);
    EXPECT_FALSE(damaged.Loaded);
}

}
