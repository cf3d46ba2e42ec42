#include "gui/clientlogic/item/ItemRules.h"

#include "Info/Enchant/Enchant.h"
#include "Info/InfoDatabase.h"
#include "base/Find.h"
#include "base/Log.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::ClientLogic::Item {

using Attribute = ItemInfo::Attribute;

const ItemInfo* GetItemInfo(uint32_t hash) {
    const ItemInfo* info = Database::DatabaseInstance().itemInfoManager.Retrieve(hash);
    if (!info) Log(Level::Warning, L"can not found iteminfo %d", int32_t(hash));
    return info;
}

const std::wstring& GetItemDisplayName(const ItemInfo& info) { return Locale::GetLocaleString(info.DisplayName); }

ItemInfo GetEnchantedItemInfo(const ItemInfo& info, EnchantBitfields bits) {
    return IsEquipmentItem(info) ? Database::Enchant::MakeEnchantedItemInfo(info, bits) : info;
}

static bool IsWornAt(const ItemInfo& info, int firstPart, int lastPart) {
    return info.MaxCnt == 1 && info.ItemType == ItemInfo::Equipment && info.EquipParts >= firstPart &&
           info.EquipParts <= lastPart;
}

bool IsWearable(const ItemInfo& info) { return IsWornAt(info, Constants::Weapon, Constants::Extra2); }
bool IsEquipmentItem(const ItemInfo& info) { return Database::Enchant::IsEnchantable(info); }
bool IsCashEquipment(const ItemInfo& info) { return IsWornAt(info, Constants::CashWeapon, Constants::Extra2); }
bool IsReinforceableEquipment(const ItemInfo& info) { return IsWornAt(info, Constants::Weapon, Constants::Foot); }
bool IsExtractable(const ItemInfo& info) { return IsCashEquipment(info) ? info.SellPrice != 0 : IsWearable(info); }

bool CheckItemSlotFlag(const ItemInfo& info) {
    return info.Attributes[Attribute::USEEX] || info.Attributes[Attribute::USE];
}

bool IsClassAllowed(const ItemInfo& info, int classType) {
    return IsForAllClasses(info) || info.Limits.Class == uint32_t(classType);
}

bool IsDestroyed(const ItemInfo& info, EnchantBitfields bits) { return IsEquipmentItem(info) && bits.IsDestroyed(); }

Belonging GetBelonging(const ItemInfo& info, EnchantBitfields bits) {
    if (info.ItemType != ItemInfo::Equipment || info.Attributes[Attribute::TRADEAFTERUSE]) return Belonging::Free;
    return bits.IsBound() ? Belonging::Bound : Belonging::BindsWhenWorn;
}

bool CanReinforce(const ItemInfo& info, EnchantBitfields bits) {
    return IsReinforceableEquipment(info) && !bits.IsDestroyed() && bits.GetReinforcementLevel() < MaxReinforcement;
}

bool CanLightReinforce(const ItemInfo& info, EnchantBitfields bits) {
    return IsReinforceableEquipment(info) && !bits.IsDestroyed() &&
           bits.GetLightReinforcementLevel() < MaxLightReinforcement;
}

bool CanAppraise(const ItemInfo& info, EnchantBitfields bits) {
    return IsEquipmentItem(info) && !bits.IsDestroyed() && !bits.IsAppraised();
}

bool CanRestoreAppraisal(const ItemInfo& info, EnchantBitfields bits) {
    return IsEquipmentItem(info) && !bits.IsDestroyed() && bits.IsAppraised();
}

bool CanRestoreStrengthen(const ItemInfo& info, EnchantBitfields bits) {
    return IsReinforceableEquipment(info) && bits.IsDestroyed();
}

bool CanAlchemy(const ItemInfo& info) {
    const Database::Enchant::AlchemyTable* recipe = Find(Database::Enchant::GetTables().alchemy, info.Id.hash);
    return recipe && !recipe->Requirements.empty();
}

const std::wstring& GetItemPropertyText(const ItemInfo& info, const std::wstring& key) {
    static const std::wstring none;
    for (const auto& state : info.States)
        if (state.params.contains(key)) return state.params.text(key);
    return none;
}

int GetItemPropertyNumber(const ItemInfo& info, const std::wstring& key) {
    return StringUtil::ToInt(GetItemPropertyText(info, key));
}

int CountStates(const ItemInfo& info, Database::Info::StateInfo::Type type) {
    return int(std::ranges::count_if(info.States, [&](const auto& state) { return state.type == type; }));
}

const std::wstring& GetLabel(const std::wstring& name) {
    return Locale::GetLocaleString(L"$UI.Global.ToolTipLabel." + name + L"$");
}

std::wstring BuildItemName(const ItemInfo& info, EnchantBitfields bits) {
    std::wstring name = GetItemDisplayName(info);
    if (!IsEquipmentItem(info)) return name;
    if (bits.IsDestroyed()) {
        bool byLight = bits.value >> 48 & 1;
        return Format(L"%s(%s) %s", GetLabel(L"Item_Broken_TitleLabel"),
            GetLabel(byLight ? L"Enchant_LightReinforcement_Label" : L"Enchant_Reinforcement_Label"), name);
    }
    if (int light = bits.GetLightReinforcementLevel(); light >= 1 && light <= MaxLightReinforcement)
        name = GetLabel(Format(L"Item_TitleOption_LightReinforce_Level%d", light)) + L" " + name;
    if (!bits.IsAppraised()) name += L" " + GetLabel(L"Item_NonAppraisal_TitleLabel");
    if (int level = bits.GetReinforcementLevel()) name += Format(L" +%d", level);
    return name;
}

std::wstring DescribeStack(const ItemStack& stack) {
    return BuildItemName(*stack.info, stack.instance) + (stack.count > 1 ? Format(L" ×%d", stack.count) : L"");
}

}
