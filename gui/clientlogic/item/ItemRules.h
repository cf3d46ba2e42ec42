#pragma once

#include "Info/Enchant/EnchantBitfields.h"
#include "gui/clientlogic/item/ItemStack.h"
#include "net/protocol/ItemRecords.h"

// Questions about a single item.
namespace Kesk::Vorxen::VorxenUIForCEGUI::ClientLogic::Item {

using Database::Enchant::EnchantBitfields;

// Null, with a log line, for what the data lack.
const ItemInfo* GetItemInfo(uint32_t hash);

// In the player's language.
const std::wstring& GetItemDisplayName(const ItemInfo& info);

// The record with the states that enchanting added.
ItemInfo GetEnchantedItemInfo(const ItemInfo& info, EnchantBitfields bits);

bool IsWearable(const ItemInfo& info);
bool IsEquipmentItem(const ItemInfo& info); // wearable, and no costume
bool IsCashEquipment(const ItemInfo& info); // a costume
bool IsReinforceableEquipment(const ItemInfo& info);
bool IsExtractable(const ItemInfo& info);
inline bool IsCashItem(const ItemInfo& info) { return info.Attributes[ItemInfo::Attribute::CASH]; }

// Whether a right click uses it.
bool CheckItemSlotFlag(const ItemInfo& info);

bool IsClassAllowed(const ItemInfo& info, int classType);
inline bool IsForAllClasses(const ItemInfo& info) { return info.Limits.Class == ItemInfo::Limit::EveryClass; }

// In other items than equipment these bits mean something else.
bool IsDestroyed(const ItemInfo& info, EnchantBitfields bits);

enum class Belonging { Free, BindsWhenWorn, Bound };
Belonging GetBelonging(const ItemInfo& info, EnchantBitfields bits);

constexpr int MaxReinforcement = 9, MaxLightReinforcement = 4;
bool CanReinforce(const ItemInfo& info, EnchantBitfields bits);
bool CanLightReinforce(const ItemInfo& info, EnchantBitfields bits);
bool CanAppraise(const ItemInfo& info, EnchantBitfields bits);
bool CanRestoreAppraisal(const ItemInfo& info, EnchantBitfields bits);
bool CanRestoreStrengthen(const ItemInfo& info, EnchantBitfields bits);
bool CanAlchemy(const ItemInfo& info);

// The parameter of the first state that has it, or an empty text. "Type" tells the special items apart.
const std::wstring& GetItemPropertyText(const ItemInfo& info, const std::wstring& key);
int GetItemPropertyNumber(const ItemInfo& info, const std::wstring& key);

int CountStates(const ItemInfo& info, Database::Info::StateInfo::Type type);

// The translation of "UI.Global.ToolTipLabel.<name>".
const std::wstring& GetLabel(const std::wstring& name);

// With what enchanting made of it: "Gleaming Harbour Sword +3".
std::wstring BuildItemName(const ItemInfo& info, EnchantBitfields bits);

// For questions: "Healing Potion ×5".
std::wstring DescribeStack(const ItemStack& stack);

}
