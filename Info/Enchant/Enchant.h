#pragma once

#include "Info/Enchant/EnchantBitfields.h"
#include "Info/Enchant/EnchantTable.h"

// What the enchantments of one item make of its record, and what further ones cost.
namespace Kesk::Vorxen::Database::Enchant {

// The items that reinforcement takes, the jewels by light-reinforcement level.
constexpr uint32_t ReinforcementMineral = 2542204;
constexpr uint32_t LightReinforcementJewels[] = {28137201, 28137202, 28137203, 28137204};

// The money and the items that an operation takes.
struct EnchantRequirement {
    uint32_t Fee = 0;
    std::vector<RequiredItem> RequiredItems;
};

// The tables of the game database.
const EnchantTableManager& GetTables();

using Tables = const EnchantTableManager&;

// A copy of the record with the states that identifying and both reinforcements added.
Info::ItemInfo MakeEnchantedItemInfo(const Info::ItemInfo& info, EnchantBitfields bits, Tables tables = GetTables());
void MakeReinforcementParam(
    const Info::ItemInfo& info, EnchantBitfields bits, Info::ItemInfo& out, Tables tables = GetTables());
void MakeLightReinforcementParam(const Info::ItemInfo& info, EnchantBitfields bits, Info::ItemInfo& out);

// Whether the item is equipment that can be enchanted at all.
bool IsEnchantable(const Info::ItemInfo& info);

EnchantRequirement GetReinforcementRequirement(
    const Info::ItemInfo& info, EnchantBitfields bits, Tables tables = GetTables());
EnchantRequirement GetLightReinforcementRequirement(
    const Info::ItemInfo& info, EnchantBitfields bits, Tables tables = GetTables());
EnchantRequirement GetAlchemyRequirement(const Info::ItemInfo& info, Tables tables = GetTables());

// For attaching magic.
EnchantRequirement GetSellPriceRequirement(const Info::ItemInfo& info, EnchantBitfields bits);

// The fee that the first or the last state of the item names; for restoring.
EnchantRequirement GetStateFeeRequirement(const Info::ItemInfo& info);
EnchantRequirement GetLastStateFeeRequirement(const Info::ItemInfo& info);

// For appraisal and extraction.
uint32_t GetIdentifyFee(const Info::ItemInfo& info, EnchantBitfields bits, Tables tables = GetTables());

// For time-limited items. The moment of expiry holds before the last day.
bool HasValidExpireTime(EnchantBitfields instance, const DateTime& time);
bool IsExpired(const DateTime::Date& today, EnchantBitfields instance);

}
