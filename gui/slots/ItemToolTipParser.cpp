/*
 * Turns an item record and its enchantment bits into the lines of a tooltip. ParseItemToolTip
 * derives an enchanted record from both and calls the Build functions in the order of display.
 * These return rows that end in a newline, or an empty string when there is nothing to tell, which
 * the local add then skips. Bonuses come from the item's states: GetStates picks them by type and
 * marker, and Bonus, StatRow and ResistanceRow format them.
 */
#include "gui/slots/ItemToolTipParser.h"

#include "Info/Enchant/Enchant.h"
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/item/Bags.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using namespace ClientLogic::Item;
using Database::Info::Parameters;
using Database::Info::StateInfo;
using Attribute = ItemInfo::Attribute;

std::wstring FormatValue(float value) {
    // Rounding to hundredths first decides how many decimals are worth showing: 1.25 gives 125 and
    // two decimals, 1.5 gives 150 and one, 2 gives 200 and none.
    const long hundredths = std::lround(value * 100);
    return Format(hundredths % 10 > 0 ? L"%.2f" : hundredths / 10 % 10 > 0 ? L"%.1f" : L"%.0f", value);
}

namespace {

// In the order of their rows.
constexpr std::pair<std::wstring_view, const wchar_t*> Stats[] = {{L"ATKMIN", L"MinAtk_Label"},
    {L"ATKMAX", L"MaxAtk_Label"}, {L"DEF", L"Amore_Label"}, {L"STR", L"Str_Label"}, {L"INT", L"Int_Label"},
    {L"VIT", L"Vit_Label"}, {L"DEX", L"Dex_Label"}, {L"MAXHP", L"Hp_Label"}, {L"MAXMP", L"Mp_Label"}};
// The number is the element as the states give it, and the order here is that of the rows. An
// element that isn't listed gets no row.
constexpr std::pair<int, const wchar_t*> Elements[] = {{0, L"ResistFire_Label"}, {2, L"ResistIce_Label"},
    {4, L"ResistLand_Label"}, {3, L"ResistLightning_Label"}, {6, L"ResistPoison_Label"}};

std::wstring GetStatCategoryLabel(const std::wstring& category) {
    for (auto [name, label] : Stats)
        if (name == category) return GetLabel(label);
    // StatRow and the cash options take an empty label as a sign to leave the stat out.
    return {};
}

std::wstring Row(const std::wstring& label) { return GetLabel(label) + L"\n"; }

// A bonus to a stat; a rate is a fraction.
struct Bonus {
    float value = 0;
    bool isRate = false;

    static Bonus Read(const Parameters& params) { return {params.num(L"value"), params.text(L"type") == L"RATE"}; }
    // The factor lies slightly above 100, so a fraction that is stored a little too low doesn't
    // lose a percent when int cuts it off: 0.29 gives about 29.0003 and shows as 29%.
    std::wstring GetText() const { return isRate ? Format(L"%d%%", int(value * 100.001f)) : Format(L"%d", int(value)); }
};

std::wstring StatRow(const std::wstring& category, Bonus bonus, float maxAttack) {
    // Both ends of the attack range share the row of ATKMIN, as in "10 ~ 15", and ATKMAX returns
    // nothing further down. The upper end is shown in the unit of the lower one.
    if (category == L"ATKMIN")
        return Format(
            L"[%s] %s ~ %s\n", GetLabel(L"Atck_Label"), bonus.GetText(), Bonus{maxAttack, bonus.isRate}.GetText());
    std::wstring label = GetStatCategoryLabel(category);
    if (label.empty() || category == L"ATKMAX") return {};
    return Format(L"[%s] %s%s\n", label, bonus.value > 0 && category != L"DEF" ? L"+" : L"", bonus.GetText());
}

std::wstring ResistanceRow(int element, float amount) {
    // The amount counts steps of 5, so 3 shows as +15.
    for (auto [number, label] : Elements)
        if (number == element) return Format(L"%s %s%d\n", GetLabel(label), amount > 0 ? L"+" : L"", int(amount * 5));
    return {};
}

// The item's own states of a type have no marker.
std::vector<Parameters> GetStates(const ItemInfo& info, StateInfo::Type type, const std::wstring& marker = {}) {
    // The states keep their order in the item, which BuildMarkedStatText depends on.
    std::vector<Parameters> found;
    for (const auto& state : info.States)
        if (state.type == type && state.params.text(L"marker") == marker) found.push_back(state.params);
    return found;
}

std::wstring BuildAddStatusText(const ItemInfo& info) {
    std::map<std::wstring, Bonus> sums;
    for (const Parameters& params : GetStates(info, StateInfo::INCSTAT)) {
        const std::wstring& category = params.text(L"category");
        Bonus bonus = Bonus::Read(params);
        // States of the same category add up, so 10 and 5 make one row of 15.
        sums[category].value += bonus.value;
        // The unit of ATKMAX is stored with ATKMIN, because StatRow formats both ends with the one
        // Bonus it receives.
        sums[category == L"ATKMAX" ? L"ATKMIN" : category].isRate = bonus.isRate;
    }
    std::wstring text;
    float maxAttack = sums[L"ATKMAX"].value;
    for (auto [name, label] : Stats) {
        std::wstring category(name);
        // A category without states was created as 0 by the lookup and is left out. An item with
        // just a maximum of 15 still gets its attack row, as "0 ~ 15".
        if (sums[category].value != 0 || (category == L"ATKMIN" && maxAttack != 0))
            text += StatRow(category, sums[category], maxAttack);
    }
    return text;
}

std::wstring BuildResistanceText(const ItemInfo& info) {
    std::map<int, float> amounts;
    for (const Parameters& params : GetStates(info, StateInfo::RESIST))
        amounts[params.integer(L"type")] = params.num(L"amount");
    std::wstring text;
    // Walking Elements and not the map gives the rows their fixed order.
    for (auto [element, label] : Elements)
        if (amounts[element] != 0) text += ResistanceRow(element, amounts[element]);
    return text;
}

std::wstring BuildMarkedStatText(const ItemInfo& info, const std::wstring& marker) {
    std::wstring text;
    float maxAttack = 0;
    for (const Parameters& params : GetStates(info, StateInfo::INCSTAT, marker)) {
        // Here each state makes its own row and nothing is summed. ATKMAX only leaves its value
        // for the ATKMIN state that follows, so it has to come first among the states with this
        // marker.
        if (params.text(L"category") == L"ATKMAX") maxAttack = params.num(L"value");
        text += StatRow(params.text(L"category"), Bonus::Read(params), maxAttack);
    }
    return text;
}

std::wstring BuildMarkedResistanceText(const ItemInfo& info, const std::wstring& marker) {
    std::wstring text;
    for (const Parameters& params : GetStates(info, StateInfo::RESIST, marker))
        text += ResistanceRow(params.integer(L"type"), params.num(L"amount"));
    return text;
}

std::wstring BuildLimitText(const ItemInfo& info) {
    constexpr int TopLevel = 65;
    const ItemInfo::Limit& limits = info.Limits;
    std::wstring text, stats;
    if (!IsForAllClasses(info))
        text = Format(L"%s: %s\n", GetLabel(L"UseItemClass_Label"),
            limits.Class >= Constants::ClassCount
                ? L""
                : Locale::LocalizeText(Constants::GetClassLocaleKey(int(limits.Class))));
    for (auto [label, low, high] : {std::tuple{L"UseItemLimitStageLevel_Label", limits.Level, limits.MaxLevel},
             {L"UseItemLimitPvpLevel_Label", limits.PvpLevel, limits.MaxPvpLevel}})
        if (low > 1 || high < TopLevel)
            text += Format(
                L"%s: %d%s~%d%s\n", GetLabel(label), low, GetLabel(L"Up"), std::min(high, TopLevel), GetLabel(L"Down"));
    for (auto [label, least] : {std::pair{L"Str_Label", limits.Str}, {L"Int_Label", limits.Int},
             {L"Vit_Label", limits.Vit}, {L"Dex_Label", limits.Dex}})
        if (least > 0) stats += Format(L" %s %d", GetLabel(label), least);
    return stats.empty() ? text : Format(L"%s%s :%s\n", text, GetLabel(L"UseItemLimitStatus_Label"), stats);
}

std::wstring GetEquipPartLabel(int part) {
    constexpr const wchar_t* names[] = {L"Weapon", L"Head", L"Chest", L"Leg", L"Hand", L"Foot", L"Support", L"Necklace",
        L"Ring", L"Earing", L"Weapon", L"Head", L"Chest", L"Leg", L"Hand", L"Foot", L"Support", L"Mask", L"Back",
        L"Hip", L"Etc1", L"Etc2"};
    // A negative part becomes a huge size_t and so gives an empty text too. Several names stand
    // twice because the costume parts have numbers of their own: 0 and 10 are both Weapon.
    return size_t(part) < std::size(names) ? GetLabel(Format(L"EquipPart_%s_Label", names[part])) : L"";
}

std::wstring BuildItemTypeText(const ItemInfo& info) {
    switch (info.ItemType) {
    case ItemInfo::Quest: return Row(L"QuestItem_Label");
    case ItemInfo::Reagent: return Row(L"ReagentItem_Label");
    case ItemInfo::Misc: return Row(L"MiscItem_Label");
    case ItemInfo::Jewel: return Row(L"JewelItem_Label");
    case ItemInfo::Equipment: break;
    default: return {};
    }
    std::wstring text = GetLabel(L"EquipmentItem_Label") + L": " + GetEquipPartLabel(info.EquipParts);
    // A piece that covers several places names them all in one row, parted by commas.
    for (int part : info.OnePiece) text += L", " + GetEquipPartLabel(part);
    return text + L"\n";
}

std::wstring BuildChargeText(const ItemInfo& info, const std::wstring& category, const wchar_t* label) {
    std::wstring text;
    for (const Parameters& params : GetStates(info, StateInfo::CHARGE)) {
        // A charge without a type is passed over, as it can't be told whether its value is an
        // amount or a rate.
        if (params.text(L"category") != category || !params.contains(L"type")) continue;
        bool isRate = params.text(L"type") != L"AMOUNT";
        float value = params.num(L"value");
        // A rate is capped at the whole bar, so 1.5 shows as 100%, while an amount of 250 stays
        // 250.
        text += Format(L"%s : %s\n", GetLabel(label), Bonus{isRate ? std::min(value, 1.f) : value, isRate}.GetText());
    }
    return text;
}

std::wstring BuildImpossibleGameTypeText(const ItemInfo& info) {
    constexpr std::pair<uint32_t, const wchar_t*> types[] = {{Constants::Islands, L"NormalStageGameType_Label"},
        {Constants::SideStages, L"SideStageGameType_Label"}, {Constants::DeathMatch, L"PvpGameType_Label"},
        {Constants::Survival, L"SurvivalGameType_Label"}, {Constants::Chaos, L"ChaosGameType_Label"},
        {Constants::TownSquare, L"Square_Label"}};
    std::wstring text;
    for (auto [bit, label] : types)
        if (info.ItemType != ItemInfo::Equipment && !(info.Limits.StageType & bit))
            text += (text.empty() ? GetLabel(L"ImpossibleUseItemArea_Label") + L" : " : L", ") + GetLabel(label);
    return text;
}

std::wstring GetCashEnchantOptionText(const ItemInfo& info, const Database::Enchant::CashEnchantInfo* option) {
    std::wstring text;
    if (!option) return text;
    // Skills are looked up by class, so an item for all classes needs one to stand in for them.
    int classType = IsForAllClasses(info) ? Constants::Dore : int(info.Limits.Class);
    for (const auto& state : option->States) {
        const Parameters& params = state.params;
        if (state.type == StateInfo::INCSTAT) {
            std::wstring label = GetStatCategoryLabel(params.text(L"category"));
            Bonus bonus = Bonus::Read(params);
            if (!label.empty())
                text += Format(L"[%s] +%s\n", label, bonus.isRate ? bonus.GetText() : params.text(L"value"));
        }
        if (state.type != StateInfo::INCSKILLLEVEL || uint32_t(classType) >= Constants::ClassCount) continue;
        const auto* skill = Database::DatabaseInstance().skillInfoManager.FindSkillGroup(
            Constants::GetClassHash(classType), StringUtil::ToUInt(params.text(L"skillHash")));
        if (!skill) continue;
        // The level is read as a signed byte, so 255 means -1, and the format prints the sign in
        // both directions. A level of 0 gives no text.
        if (int level = int8_t(params.integer(L"level")))
            text += Format(L"[%s] %+d\n", Locale::LocalizeText(skill->DisplayName), level);
        // The first skill that is found ends the loop, so states behind it add nothing.
        break;
    }
    return text;
}

std::wstring ParseCashEnchantOptions(const ItemInfo& info, EnchantBitfields bits) {
    // Zero bits mean that there is no enchantment to look up.
    if (!bits.value || !IsCashEquipment(info)) return {};
    auto [first, second] =
        Database::Enchant::GetTables().GetCashEnchantInfo(bits.GetCashEnchant1Index(), bits.GetCashEnchant2Index());
    // Either option may be null, which gives an empty text, so one alone works as well.
    return GetCashEnchantOptionText(info, first) + GetCashEnchantOptionText(info, second);
}

std::wstring BuildEnchantNotes(const ItemInfo& info, EnchantBitfields bits) {
    if (!IsEquipmentItem(info) || bits.IsDestroyed()) return {};
    std::wstring text = L"---------------------------\n";
    if (!bits.IsAppraised()) text += Row(L"Enchant_Appraisal_Discription");
    text += Row(L"Enchant_Extraction_Discription");
    // The hint about reinforcement goes away once the item has its first level.
    if (IsReinforceableEquipment(info) && !bits.GetReinforcementLevel())
        text += Row(L"Enchant_Reinforcement_Discription");
    return text;
}

std::wstring BuildTermText(const ItemInfo& info, EnchantBitfields bits, const ServerClock& clock) {
    // A year of 0 stands for no term at all.
    if (IsEquipmentItem(info) || !bits.GetExpireTime().date.Year || !bits.GetExpireTime().IsValid()) return {};
    std::wstring text = Format(L"\n[%s] : ", GetLabel(L"Item_LeftTerm_Label"));
    int64_t seconds = clock.GetSecondsUntil(bits.GetExpireTime());
    if (seconds <= 0) return text + Row(L"Item_LeftTermEnd_Label");
    // The minute that has begun counts, so 30 seconds show as 1 minute and not 0. 90061 seconds
    // give 1502 minutes, which are split into 1 day, 1 hour and 2 minutes.
    int64_t minutes = seconds / 60 + 1, hours = minutes / 60, days = hours / 24;
    if (days) text += Format(L"%d%s ", days, GetLabel(L"Day_Label"));
    if (hours) text += Format(L"%d%s ", hours % 24, GetLabel(L"Time_Label"));
    return text + std::to_wstring(minutes % 60) + Row(L"Minute_Label");
}

}

ToolTipLines ParseItemToolTip(const ItemInfo& record, int64_t instance, const ServerClock& clock, bool usable) {
    const EnchantBitfields bits = instance;
    // What follows reads info and not record, so that changes by enchantment reach the lines.
    const ItemInfo info = GetEnchantedItemInfo(record, bits);
    // The prefix picks the fonts for an item that can't be used; lines that don't add it look the
    // same in both cases.
    const std::wstring style = usable ? L"" : L"NotUse_";
    ToolTipLines lines;
    std::wstring gap; // a blank row that waits for the next line
    auto add = [&](const std::wstring& font, std::wstring text) {
        if (text.ends_with(L'\n')) text.pop_back();
        // An empty text stops before the exchange, so the gap goes on waiting for a line that has
        // something to show. The newline at the end was dropped above because the next line starts
        // a row anyway.
        return !text.empty() && AddToolTipLine(lines, 1, 0, font, std::exchange(gap, {}) + text);
    };

    add(IsDestroyed(info, bits) ? L"Item_Destroyed_Name" : GetItemlabelFont(&info), BuildItemName(info, bits));
    gap = L"\n";
    if (info.Attributes[Attribute::USE] && info.Cooldown > 0)
        add(style + L"Item_CoolDown", Format(L"%s : %s%s", GetLabel(L"CoolDownTime_Label"), FormatValue(info.Cooldown),
                                          GetLabel(L"Second_Label")));
    Belonging belonging = GetBelonging(info, bits);
    if (belonging == Belonging::BindsWhenWorn) add(L"Item_EquipTrade_Possible", Row(L"EquipmentToBelongItem_Label"));
    if (belonging == Belonging::Bound) add(L"Item_EquipTrade_ImPossible", Row(L"BelongItem_Label"));
    // A bound item can't be traded even if its record has the TRADE attribute, so one of the two
    // texts appears in either case.
    if (info.Attributes[Attribute::TRADE] && belonging != Belonging::Bound)
        add(L"Item_Trade_Possible", Row(L"TradePossibleItem_Label"));
    else add(L"Item_Trade_ImPossible", Row(L"TradeImpossibleItem_Label"));
    if (IsCashItem(info)) add(L"Item_Trade_ImPossible", Row(L"SellImpossibleItem_Label"));
    add(style + L"Item_LimitLabel", BuildLimitText(info));
    add(style + L"Item_Type", BuildItemTypeText(info));
    gap = L"\n";
    // If the alchemy line used up the gap, a new one is set; if there was no such line, the gap
    // from above is still waiting. The stats are thus parted by one blank row.
    if (CanAlchemy(info) && add(L"Item_Alchemy", Row(L"UseAlchemyEnchantItem_Label"))) gap = L"\n";

    // This count tells later whether the stats added lines. If they didn't, the earlier gap is
    // still there and no second one is needed.
    size_t withoutOptions = lines.size();
    if (IsWearable(info) && !IsDestroyed(info, bits)) {
        add(style + L"Item_AddStatus", BuildAddStatusText(info));
        add(style + L"Item_Resistance", BuildResistanceText(info));
        // Bonuses from these sources come after the item's own, in a font for each source.
        for (auto [marker, font] :
            {std::pair{L"identify", L"Item_From_Identify"}, {L"reinforcement", L"Item_From_Reinforcement"},
                {L"lightReinforcement", L"Item_From_LightReinforcement"}}) {
            add(style + font, BuildMarkedStatText(info, marker));
            add(style + font, BuildMarkedResistanceText(info, marker));
        }
    }
    if (lines.size() > withoutOptions) gap = L"\n";
    add(style + L"Item_ChargeHP", BuildChargeText(info, L"HP", L"Hp_Recover_Label"));
    add(style + L"Item_ChargeMP", BuildChargeText(info, L"MP", L"Mp_Recover_Label"));
    add(style + L"Item_ImpossibleGameType", BuildImpossibleGameTypeText(info));
    if (info.ItemType != ItemInfo::Equipment && !info.Limits.BFatal)
        add(style + L"Item_ImpossibleFatal", Row(L"HpZeroToImpssoibleUseItem_Message"));
    add(L"Item_SkillPlus", ParseCashEnchantOptions(info, bits));
    gap = L"\n";
    add(L"NotUse_Item_Description", Locale::LocalizeText(info.Description));
    // An item without a description leaves the gap unused. It is dropped because the notes open
    // with a dashed row and the term with its own newline.
    gap.clear();
    add(style + L"Item_Description_Enchant", BuildEnchantNotes(info, bits));
    add(L"Item_Trade_Possible", BuildTermText(info, bits, clock));
    return lines;
}

}
