#include "Info/InfoDatabase.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/slots/ItemToolTipParser.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/SkillToolTipParser.h"
#include "practice/world/World.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::Info::StateInfo;

struct ToolTipParserTest : Tests::StateTest {
    static std::string Join(const ToolTipLines& lines) {
        std::wstring text;
        for (const ToolTipLine& line : lines) text += line.text + L"\n";
        return StringUtil::ToUtf8(text);
    }

    static ItemInfo Item(const wchar_t* id) { return *ClientLogic::Item::GetItemInfo(StringUtil::Hash(id)); }
    static bool Has(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }
};

TEST_F(ToolTipParserTest, TellsWhatAnInstanceMakesOfAnItem) {
    const struct {
        const wchar_t* item;
        int64_t instance;
        const char *said, *unsaid;
    } cases[] = {
        {L"HealingPotion", 0, "Cooldown : 8 s\nTradable\n\nRestores health : 45\n", "Time left"},
        {L"LanternHelm", 0, "Lantern Helm (unappraised)\n\nBinds when worn\nTradable\n", "Bound to you"},
        {L"LanternHelm", 1ll << 49, "Bound to you\nNot tradable\n", "Binds"},
        {L"IronSword", 1 << 21 | 2 << 22 | 5 << 25, "Gleaming Iron Sword +5\n", "strengthen"},
        {L"IronSword", 1ll << 48 | 5 << 25, "Broken (light) Iron Sword\n", "[Attack]"},
        {L"FoxHood", 512ll << 38 | 1ll << 49, "[Health] +2%\n\n[Health] +3%\n", "Broken"},
        {L"FestivalRobe", 1ll << 38, "Equipment: Body, Legs\n\n[Strength] +5\n", "melted"},
        {L"MarketPermit", Practice::MakeTerm(26 * 60 + 30), "[Time left] : 1 d 2 h 3", "expired"},
        {L"MarketPermit", 2001 | 1 << 12 | 1 << 16, "[Time left] : expired", " min"},
        {L"MurkleJelly", 0, "Material\n\nUsed in alchemy\n", "Equipment"},
    };
    for (const auto& [item, instance, said, unsaid] : cases) {
        std::string text = Join(ParseItemToolTip(Item(item), instance, session.clock));
        EXPECT_TRUE(Has(text, said) && !Has(text, unsaid)) << text;
        const bool isBroken = text.starts_with("Broken");
        EXPECT_EQ(ParseItemToolTip(Item(item), instance, session.clock)[0].fontKey == L"Item_Destroyed_Name", isBroken);
    }
    ItemInfo jelly = Item(L"MurkleJelly");
    jelly.Limits.BFatal = false;
    const std::string text = Join(ParseItemToolTip(jelly, 0, session.clock));
    EXPECT_TRUE(Has(text, "Used in alchemy\n\nCan't be used while you are down.\n\nIt wobbles")) << text;
    for (bool usable : {true, false})
        EXPECT_EQ(std::ranges::count(ParseItemToolTip(Item(L"IronSword"), 0, session.clock, usable),
                      L"NotUse_Item_Type", &ToolTipLine::fontKey),
            !usable);
}

TEST_F(ToolTipParserTest, SumsAnItemsOwnStatesAndListsThoseOfEnchantments) {
    ItemInfo item = Item(L"BrassRing");
    auto add = [&](StateInfo::Type type, std::map<std::wstring, std::wstring> parameters) {
        item.States.emplace_back().type = type;
        item.States.back().params.insert(parameters.begin(), parameters.end());
    };
    add(StateInfo::INCSTAT, {{L"category", L"STR"}, {L"value", L"-3"}});
    add(StateInfo::INCSTAT, {{L"category", L"ATKMAX"}, {L"value", L"20"}});
    add(StateInfo::INCSTAT, {{L"category", L"DEF"}, {L"value", L"15"}});
    add(StateInfo::RESIST, {{L"amount", L"2.5"}});
    add(StateInfo::RESIST, {{L"type", L"1"}, {L"amount", L"2"}});
    add(StateInfo::INCSTAT, {{L"category", L"STR"}, {L"value", L"4"}, {L"marker", L"identify"}});
    std::string text = Join(ParseItemToolTip(item, 0, session.clock));
    EXPECT_TRUE(Has(text, "[Attack] 0 ~ 20\n[Defence] 15\n[Strength] -1\nFire resistance +12\n[Strength] +4\n"))
        << text;
}

TEST_F(ToolTipParserTest, TellsWhatASkillDoes) {
    const struct {
        Constants::ClassType type;
        const wchar_t* skill;
        const char* said;
    } cases[] = {
        {Constants::ClassType(1), L"Slam",
            "(5/max)\nAttack : 288%~360%\nRange : 85\nMagic cost : 20\nDuration : 0.85 s\nCast time : 0.46 s\n"
            "Cooldown : 3.6 s\nLasts : 1.5 s\nCurse : rooted\n\n"},
        {Constants::ClassType(1), L"Cry", "(5/max)\nRange : 150\nMagic cost : 15\n"},
        {Constants::ClassType(2), L"Shadow", "\nLasts : 10 s\nBoon : quickened\nFaster by : 20%\n\n"},
        {Constants::ClassType(3), L"Frost", "(5/max)\nShots : 1\nRange : 320\nAttack : 200%~250%\nMagic cost : 32\n"},
        {Constants::ClassType(3), L"Frost", "\nCurse : slowed\nSlower by : 40%\nLasts : 4 s\n"},
        {Constants::ClassType(5), L"Tame", "\nCooldown : 4 s\nUses : Hound Treat (1)\n\n"},
    };
    for (const auto& [type, skill, said] : cases) {
        const auto* group =
            Database::DatabaseInstance().skillInfoManager.FindSkillGroup(Constants::GetClassStr(type), skill);
        std::string text = Join(ParseSkillToolTip(*group, 5, type));
        EXPECT_TRUE(Has(text, said)) << text;
    }
}

TEST_F(ToolTipParserTest, EveryItemAndSkillIsToldInWords) {
    Locale::Parameters keys{{L"Key.B", L"X"}}; // as a stage names them
    const auto& data = Database::DatabaseInstance();
    for (const auto& [hash, item] : data.itemInfoManager.Items)
        EXPECT_FALSE(Has(Join(ParseItemToolTip(item, 0, session.clock, false)), "$"))
            << Join(ParseItemToolTip(item, 0, session.clock));
    for (int type = 0; type < Constants::ClassCount; ++type)
        for (const auto& skill : data.skillInfoManager.GetSkillGroupList(Constants::GetClassStr(type)))
            for (int level = 0; level <= skill.CommonerMaxLv; ++level) {
                std::string text = Join(ParseSkillToolTip(skill, level, Constants::ClassType(type)));
                EXPECT_FALSE(Has(text, "$") || Has(text, "(From level : 0)")) << text;
                EXPECT_EQ(Has(text, Format(" Lv%d\n", level)), level > 0) << text;
                EXPECT_EQ(Has(text, Format(" Lv%d\n(From level", level + 1)), level < skill.CommonerMaxLv) << text;
            }
}

TEST_F(ToolTipParserTest, NumbersHaveOnlyThePartsThatTheyNeed) {
    for (auto [amount, text] : {std::pair{0, L"0 copper"}, {100, L"1 silver"}, {10001, L"1 gold 1 copper"},
             {1020305, L"102 gold 3 silver 5 copper"}})
        EXPECT_EQ(GetMoneyText(amount), text);
    for (auto [value, text] : {std::pair{2.f, L"2"}, {2.5f, L"2.5"}, {4.2f, L"4.2"}, {0.29f, L"0.29"}})
        EXPECT_EQ(FormatValue(value), text);
}

}
