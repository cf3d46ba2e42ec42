/*
 * Checks the wording of item and skill tooltips by parsing entries of the shipped database and
 * reading back the lines as text. Long tooltips are gathered into one string and handed to
 * ExpectShown under a name, while single rules are checked by looking for a piece of text. Items
 * are changed as copies, but skill actions, projectiles and enchantments are looked up by the
 * parser itself, so those tests edit the shared database in place. Such an edit has to be undone
 * before the test ends where later tests read the same entry.
 */
#include "Info/Enchant/Enchant.h"
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/slots/ItemToolTipParser.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/SkillToolTipParser.h"
#include "practice/world/World.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::Info::StateInfo;

struct ToolTipParserTest : Tests::StateTest {
    // Ends each line with a line break, so a searched part that ends in "\n" also proves that
    // nothing follows it on its line.
    static std::string Join(const ToolTipLines& lines) {
        std::wstring text;
        for (const ToolTipLine& line : lines) text += line.text + L"\n";
        return StringUtil::ToUtf8(text);
    }

    // With the styles, which are colours.
    static std::string Read(const ToolTipLines& lines) {
        std::wstring text;
        for (const ToolTipLine& line : lines) text += line.fontKey + L": " + line.text + L"\n";
        return StringUtil::ToUtf8(text);
    }

    // Returns a copy, so a test may change limits, states or the cooldown without touching the
    // database. The id has to exist there, as the result is dereferenced unchecked.
    static ItemInfo Item(const wchar_t* id) { return *ClientLogic::Item::GetItemInfo(StringUtil::Hash(id)); }
    static bool Has(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }
};

TEST_F(ToolTipParserTest, TellsAllThatAnInstanceMakesOfAnItem) {
    std::string told;
    // The number beside an item packs several values by bit position. MaxLightReinforcement goes
    // in at bit 22, so 2 << 22 is a light reinforcement of 2, and an enchantment's key goes in at
    // bit 38. Shifts that reach past 31 bits need the 64-bit 1ll.
    for (auto [item, instance] : std::initializer_list<std::pair<const wchar_t*, int64_t>>{{L"HealingPotion", 0},
             {L"MurkleJelly", 0}, {L"SoakedLetter", 0}, {L"HeroPermit", 0}, {L"OakStaff", 0}, {L"PearlEarring", 0},
             {L"LanternHelm", 0}, {L"LanternHelm", 1ll << 49}, {L"IronSword", 1 << 21 | 2 << 22 | 5 << 25},
             {L"IronSword", 1 << 21 | ClientLogic::Item::MaxLightReinforcement << 22},
             {L"IronSword", 1ll << 48 | 5 << 25}, {L"FoxHood", 512ll << 38 | 1ll << 49}, {L"FestivalRobe", 1ll << 38}})
        told += Read(ParseItemToolTip(Item(item), instance, session.clock)) + "\n";
    ExpectShown(told, "tooltips-items");

    // 26 * 60 + 30 minutes are 1 day, 2 hours and 30 minutes. The expected text stops after the
    // first digit of the minutes, so the last digit is left open. The second term is packed by
    // hand and has to read as expired.
    for (auto [instance, term] : {std::pair(Practice::MakeTerm(26 * 60 + 30), "[Time left] : 1 d 2 h 3"),
             {2001 | 1 << 12 | 1 << 16, "[Time left] : expired\n"}}) {
        const std::string text = Read(ParseItemToolTip(Item(L"MarketPermit"), instance, session.clock));
        EXPECT_TRUE(Has(text, term)) << text;
    }
    // StageType is a mask of the places where the item may be used: clearing the two bits makes
    // the tooltip name both places. With BFatal off it also says that the item is of no use to
    // someone who is down.
    ItemInfo jelly = Item(L"MurkleJelly");
    jelly.Limits.BFatal = false;
    jelly.Limits.StageType &= ~uint32_t(Constants::SideStages | Constants::TownSquare);
    const std::string text = Read(ParseItemToolTip(jelly, 0, session.clock));
    EXPECT_TRUE(Has(text, "Not usable in : side stages, squares\n")) << text;
    EXPECT_TRUE(Has(text, "Can't be used while you are down.\n")) << text;
    ItemInfo potion = Item(L"HealingPotion");
    // A cooldown of zero has to leave out the whole line, not tell of zero seconds.
    potion.Cooldown = 0;
    EXPECT_FALSE(Has(Read(ParseItemToolTip(potion, 0, session.clock)), "Cooldown"));
    // The count is compared with a bool: no such line for a usable item, exactly one for an
    // unusable one.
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
    // States of the same kind are summed before they are told: the ring brings +2 strength itself,
    // so -3 makes it -1. The attack has a maximum of 20 and no minimum, which reads as 0.
    add(StateInfo::INCSTAT, {{L"category", L"STR"}, {L"value", L"-3"}});
    add(StateInfo::INCSTAT, {{L"category", L"ATKMAX"}, {L"value", L"20"}});
    add(StateInfo::INCSTAT, {{L"category", L"DEF"}, {L"value", L"15"}});
    add(StateInfo::RESIST, {{L"amount", L"2.5"}});
    add(StateInfo::RESIST, {{L"type", L"1"}, {L"amount", L"2"}});
    // The marker keeps this state out of the sum. Its +4 gets a line of its own after the others,
    // although it is strength again.
    add(StateInfo::INCSTAT, {{L"category", L"STR"}, {L"value", L"4"}, {L"marker", L"identify"}});
    std::string text = Join(ParseItemToolTip(item, 0, session.clock));
    EXPECT_TRUE(Has(text, "[Attack] 0 ~ 20\n[Defence] 15\n[Strength] -1\nFire resistance +12\n[Strength] +4\n"))
        << text;

    // The parser reads the shared tables, so the option has to be put into them. Key 9 is made
    // here and erased at the end, and the check is an EXPECT so that a failure still reaches the
    // erase.
    auto& options =
        const_cast<Database::Enchant::EnchantTableManager&>(Database::Enchant::GetTables()).CashEnchant.at(0);
    options[9].States.emplace_back().type = StateInfo::INCSKILLLEVEL;
    // Parameters are texts, so the hash of the skill is written out as a decimal number.
    options[9].States[0].params.insert({{L"skillHash", std::to_wstring(StringUtil::Hash(L"Slam"))}, {L"level", L"2"}});
    // Shifting 9 to bit 38 makes the instance point at the option that was just added.
    text = Join(ParseItemToolTip(Item(L"FoxHood"), 9ll << 38, session.clock));
    EXPECT_TRUE(Has(text, "[Slam] +2\n")) << text;
    options.erase(9);
}

TEST_F(ToolTipParserTest, TellsAllThatASkillDoes) {
    std::string told;
    // The tuples hold class, skill and level. Level 0 covers a skill that is not learned yet,
    // whose tooltip has only the next level to tell of.
    for (auto [type, skill, level] :
        {std::tuple(0, L"Guard", 1), {0, L"Tough", 0}, {1, L"Slam", 5}, {1, L"Cry", 5}, {2, L"Venom", 5},
            {2, L"Shadow", 5}, {3, L"Frost", 5}, {3, L"Mend", 5}, {3, L"Focus", 5}, {5, L"Tame", 5}}) {
        const auto* group =
            Database::DatabaseInstance().skillInfoManager.FindSkillGroup(Constants::GetClassStr(type), skill);
        told += Read(ParseSkillToolTip(*group, level, Constants::ClassType(type))) + "\n";
    }
    ExpectShown(told, "tooltips-skills");
}

// Whatever an action's data may say, with a number of its own for each parameter.
TEST_F(ToolTipParserTest, TellsWhatEachStateOfASkillDoes) {
    // ParseSkillToolTip is given the skill group and finds the action through the database. The
    // states under test must therefore go into the stored action itself, and the copy in former
    // brings it back at the end.
    const auto& data = Database::DatabaseInstance();
    const auto* slash = data.skillInfoManager.FindSkillGroup(Constants::GetClassStr(0), L"Slash");
    const auto* shipped = data.actionInfoManager.RetrieveByClass(0, slash->Skills[0].Info->ActionName.hash);
    auto& action = const_cast<Database::Info::ActionInfo&>(*shipped);
    const Database::Info::ActionInfo former = action;
    using Parameters = std::map<std::wstring, std::wstring>;
    const Parameters common{{L"probability", L"0.11"}, {L"regen", L"1.2"}, {L"defence", L"13"}, {L"range", L"114"},
        {L"regenRate", L"0.15"}, {L"lowerRate", L"0.16"}, {L"duration", L"1.7"}, {L"damage", L"18"},
        {L"curse", L"0.19"}, {L"amount", L"4"}, {L"debuffRate", L"0.21"}, {L"subCategoryName", L"Hp_Label"},
        {L"speed", L"2.2"}, {L"speedFactor", L"-0.23"}, {L"hp", L"24"}, {L"regenAmount", L"25"}, {L"value", L"26"},
        {L"minDmgRate", L"0.5"}};
    std::string always, told;
    // Gives what the states add to the tooltip of Slash. Lines from the heading of the next level
    // on are cut off, as they would tell the same again, and lines that are also in always are
    // dropped. During the first call always is still empty, so nothing is dropped and the result
    // becomes that base.
    auto tell = [&](std::vector<Database::Info::ActionInfo::State> states) {
        action.States = std::move(states);
        ToolTipLines lines = ParseSkillToolTip(*slash, 1, Constants::Duz);
        lines.erase(std::ranges::find(lines, L"NextSkillName", &ToolTipLine::fontKey), lines.end());
        std::erase_if(lines, [&](const ToolTipLine& line) { return Has(always, Read({line})); });
        return Read(lines);
    };
    always = tell({});
    // Leaves out states without a text and blocks that were told before, so the second round of
    // parameters adds a state only where its wording changes.
    auto add = [&](const std::string& what, const std::string& lines) {
        if (const std::string part = what + "\n" + lines; !lines.empty() && !Has(told, part)) told += part + "\n";
    };
    // Each type is tried with two sets, since some wordings depend on the category or on the
    // presence of a parameter such as maxDmg or relativeDmg. The inner loop needs the types from
    // ATTACK to IGNORESTATE to be consecutive numbers.
    for (const Parameters& more : {Parameters{{L"category", L"STR"}, {L"maxDmg", L"30"}, {L"backstabDmg", L"2"}},
             {{L"category", L"HP"}, {L"type", L"RATE"}, {L"relativeDmg", L"0.3"}, {L"sort", L"2"}}})
        for (int type = StateInfo::ATTACK; type <= StateInfo::IGNORESTATE; ++type) {
            Database::Info::ActionInfo::State state;
            state.type = StateInfo::Type(type);
            for (const Parameters& some : {common, more}) state.params.insert(some.begin(), some.end());
            add(StringUtil::ToUtf8(StateInfo::TypeToString(state.type)), tell({state}));
        }
    // Now the text comes from a projectile that the action refers to by name, so tell gets no
    // states. Splinter has to be stored before Bomb, whose state names it.
    action.projectiles.resize(1);
    for (const auto& [name, type, parameters] : std::initializer_list<std::tuple<const wchar_t*, int, Parameters>>{
             {L"Splinter", StateInfo::ATTACK, {{L"maxDmg", L"40"}, {L"minDmgRate", L"0.5"}}},
             {L"Bomb", StateInfo::CREATEPROJECTILE, {{L"name", L"Splinter"}}},
             {L"Balm", StateInfo::SELFHEAL, {{L"hp", L"24"}}}}) {
        Database::Info::ProjectileInfo shot{.Name = name, .Speed = 50, .Duration = 2};
        shot.States.emplace_back().type = StateInfo::Type(type);
        shot.States[0].params.insert(parameters.begin(), parameters.end());
        // The name is taken before shot is moved into the database.
        action.projectiles[0].projectileName = shot.Name;
        Database::DatabaseInstance().projectileInfoManager.Projectiles.Put(shot.Name.hash, std::move(shot));
        add(StringUtil::ToUtf8(name), tell({}));
    }
    action = former;
    ExpectShown(told, "tooltips-states");
}

TEST_F(ToolTipParserTest, EveryItemAndSkillIsToldInWords) {
    Locale::Parameters keys{{L"Key.B", L"X"}}; // as a stage names them
    const auto& data = Database::DatabaseInstance();
    // Words are looked up by keys between dollar signs, so a "$" that is left in the text shows a
    // key without a translation.
    for (const auto& [hash, item] : data.itemInfoManager.Items)
        EXPECT_FALSE(Has(Join(ParseItemToolTip(item, 0, session.clock, false)), "$"))
            << Join(ParseItemToolTip(item, 0, session.clock));
    for (int type = 0; type < Constants::ClassCount; ++type)
        for (const auto& skill : data.skillInfoManager.GetSkillGroupList(Constants::GetClassStr(type)))
            for (int level = 0; level <= skill.CommonerMaxLv; ++level) {
                // With a maximum of 5, level 0 must show no " Lv0" but " Lv1" as the next level,
                // and level 5 must show " Lv5" and nothing of a sixth.
                std::string text = Join(ParseSkillToolTip(skill, level, Constants::ClassType(type)));
                EXPECT_FALSE(Has(text, "$") || Has(text, "(From level : 0)")) << text;
                EXPECT_EQ(Has(text, Format(" Lv%d\n", level)), level > 0) << text;
                EXPECT_EQ(Has(text, Format(" Lv%d\n(From level", level + 1)), level < skill.CommonerMaxLv) << text;
            }
}

TEST_F(ToolTipParserTest, NumbersHaveOnlyThePartsThatTheyNeed) {
    // A silver is 100 copper and a gold 10000, so 1020305 splits into 102, 3 and 5. Parts that are
    // zero are left out, except that an amount of zero is still told in copper.
    for (auto [amount, text] : {std::pair{0, L"0 copper"}, {100, L"1 silver"}, {10001, L"1 gold 1 copper"},
             {1020305, L"102 gold 3 silver 5 copper"}})
        EXPECT_EQ(GetMoneyText(amount), text);
    // 4.2f and 0.29f lie slightly below the written numbers, so cutting off digits instead of
    // rounding would give 4.19 and 0.28.
    for (auto [value, text] : {std::pair{2.f, L"2"}, {2.5f, L"2.5"}, {4.2f, L"4.2"}, {0.29f, L"0.29"}})
        EXPECT_EQ(FormatValue(value), text);
}

}
