/*
 * Describes items: what they are, who may use them, what they cost, what they turn into when
 * identified and what they give as a set. ItemInfo is the main record, with its flags packed into
 * Attribute and its conditions in Limit; the other records refer to items by hash or by id. Fields
 * both reads and writes, and the few steps that must happen only on reading test f.reading.
 * GetPriceAfterRate is the one calculation on prices.
 */
#pragma once

#include "Info/ActionInfo.h"

namespace Kesk::Vorxen::Database::Info {

struct ItemInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemInfo";

    enum Type : int32_t { Equipment, Instant, Quest, Reagent, Misc, Jewel, Unidentified };

    // A set of flags: info->Attributes[ItemInfo::Attribute::TRADE].
    struct Attribute {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemInfo::Attribute";

        // The values are bit positions and also indexes into Flags in Fields. A new flag goes at
        // the end of both, and the loop's last flag changes with it; the 16 bits leave room for
        // four more.
        enum Flag {
            TRADE,
            TRADEAFTERUSE,
            CONSUME,
            CASH,
            SAVE,
            USE,
            ENCHANTPARTS,
            ACQUIREBYTURN,
            STAGEITEM,
            USEEX,
            PASSIVE,
            USEWHENGHOST
        };

        uint16_t bits = 0;

        // The shift binds tighter than the and: for CASH, bit 3, bits 8 gives 8 >> 3 & 1 = 1.
        bool operator[](Flag flag) const { return bits >> flag & 1; }

        void Fields(auto& f) {
            static constexpr Serializer::Key Flags[] = {L"TRADE", L"TRADEAFTERUSE", L"CONSUME", L"CASH", L"SAVE",
                L"USE", L"ENCHANTPARTS", L"ACQUIREBYTURN", L"STAGEITEM", L"USEEX", L"PASSIVE", L"USEWHENGHOST"};
            int read = 0;
            for (int flag = TRADE; flag <= USEWHENGHOST; ++flag) {
                // On reading, value starts at 0, so an optional flag that is absent counts as off.
                uint16_t value = f.reading ? 0 : (*this)[Flag(flag)];
                // The eight flags before STAGEITEM are required in the data, those from it onward
                // are optional. The order of the enum therefore decides which may be left out.
                if (flag < STAGEITEM) f(Flags[flag], value);
                else f.Optional(Flags[flag], value);
                // Puts each flag at its bit: TRADE, CASH and USE give 1 + 8 + 32 = 41. The data
                // must hold 0 or 1, as a 2 would land on the bit of the next flag.
                read += value << flag;
            }
            if (f.reading) bits = uint16_t(read);
        }
    };

    // Who may use the item, and where.
    struct Limit {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemInfo::Limit";
        // Marks an item without a class restriction, so compare with it before treating Class as a
        // particular class.
        static constexpr uint32_t EveryClass = 9999;

        uint32_t Class = EveryClass;
        int32_t Level = 1, MaxLevel = 99, PvpLevel = 1, MaxPvpLevel = 99;
        int32_t Str = 0, Int = 0, Dex = 0, Vit = 0;
        uint32_t StageType = 0xFFFFFF;
        bool BFatal = true;

        void Fields(auto& f) {
            f(L"Class", Class);
            f.Optional(L"Level", Level);
            f.Optional(L"MaxLevel", MaxLevel);
            f.Optional(L"PvpLevel", PvpLevel);
            f.Optional(L"MaxPvpLevel", MaxPvpLevel);
            f(L"Str", Str);
            f(L"Int", Int);
            f(L"Dex", Dex);
            f(L"Vit", Vit);
            f.Optional(L"StageType", StageType);
            f.Optional(L"BFatal", BFatal);
            // Raises the lower limits to at least 1 on reading, so a 0 in the data becomes 1. The
            // upper limits stay as given, and writing changes nothing.
            if (f.reading) {
                Level = std::max(Level, 1);
                PvpLevel = std::max(PvpLevel, 1);
            }
        }
    };

    Name Id;
    int32_t ShopType = 0;
    std::vector<std::wstring> Sellers;
    int32_t SellCategory = 0;
    uint32_t Price = 0;
    // ItemType holds a value of the enum Type as a plain integer, so a number outside the enum is
    // possible and a switch needs a default.
    int32_t SellPrice = 0, SellCount = 1, ItemType = Equipment, MaxCnt = 0;
    uint8_t MaxUse = 1;
    Attribute Attributes;
    int32_t EquipParts = 0;
    std::vector<int32_t> OnePiece;
    int32_t EquipLv = 0; // the grade of equipment
    int32_t CooldownCat = 0;
    float Cooldown = 0;
    Limit Limits;
    std::vector<ActionInfo::State> States;
    std::vector<StateBundleInfo::Condition> StateBundleConditions;
    std::wstring AnimationPath, DisplayName, EffectCategory, EffectPath, MeshName, IconName, Description;
    // Starts at 1 on each axis, so an item whose data give no scale keeps its normal size.
    Math::Vector3 Scale{1, 1, 1};

    void Fields(auto& f) {
        f(L"Id", Id);
        f.Optional(L"ShopType", ShopType);
        f.Optional(L"Sellers", Sellers);
        f.Optional(L"SellCategory", SellCategory);
        f(L"Price", Price);
        f.Optional(L"SellPrice", SellPrice);
        f.Optional(L"SellCount", SellCount);
        f(L"ItemType", ItemType);
        f(L"MaxCnt", MaxCnt);
        f.Optional(L"MaxUse", MaxUse);
        f(L"Attributes", Attributes);
        f(L"EquipParts", EquipParts);
        f.Optional(L"OnePiece", OnePiece);
        f(L"EquipLv", EquipLv);
        f(L"CooldownCat", CooldownCat);
        f(L"Cooldown", Cooldown);
        f(L"Limits", Limits);
        f(L"States", States);
        f.Optional(L"StateBundleConditions", StateBundleConditions);
        f(L"AnimationPath", AnimationPath);
        f(L"DisplayName", DisplayName);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"MeshName", MeshName);
        f.Optional(L"IconName", IconName);
        f.Optional(L"Description", Description);
        f.Optional(L"Scale", Scale);
    }
};

// What a store's discount or commission leaves of a price; above ten gold the copper stays as it is.
inline uint32_t GetPriceAfterRate(uint32_t price, float rate) {
    // The share that is left, in ten-thousandths: a rate of 0.05 gives 9500. The clamp keeps it
    // between 0 and 10000, so a price can neither grow nor turn negative. It has 64 bits because
    // price / 100 * kept can exceed 32.
    uint64_t kept = std::lround((1 - std::clamp(rate, 0.f, 1.f)) * 10000);
    // Rounds down. At 0.05, a price of 1234 becomes 1172. Above 100000 the last two digits are set
    // aside: 123456 gives 1234 * 9500 / 10000 = 1172, then 117200 + 56 = 117256. Even a rate of 1
    // leaves those 56, while a price up to 100000 falls to 0.
    return uint32_t(price <= 100000 ? price * kept / 10000 : price / 100 * kept / 10000 * 100 + price % 100);
}

// Items of a category cool down together.
struct ItemCategory {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemCategory";
    int32_t categoryType = 0;
    float cooldown = 0;

    void Fields(auto& f) {
        f(L"categoryType", categoryType);
        f(L"cooldown", cooldown);
    }
};

// What an unidentified item can turn into.
struct UnidentifiedItemInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::UnidentifiedItemInfo";

    struct ProbabilityTable {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::UnidentifiedItemInfo::ProbabilityTable";
        std::wstring Id;
        uint8_t StackedCount = 1;
        float Probability = 0;
        uint32_t ExpireMin = 0;
        uint16_t CashEnchant1Index = 0, CashEnchant2Index = 0;
        uint64_t Instance = 0;

        void Fields(auto& f) {
            f(L"Id", Id);
            f.Optional(L"StackedCount", StackedCount);
            f(L"Probability", Probability);
            f.Optional(L"ExpireMin", ExpireMin);
            f.Optional(L"CashEnchant1Index", CashEnchant1Index);
            f.Optional(L"CashEnchant2Index", CashEnchant2Index);
            f.Optional(L"Instance", Instance);
        }
    };

    std::wstring Id;
    bool AutomaticIdentify = false;
    std::vector<ProbabilityTable> ProbabilityTables;

    void Fields(auto& f) {
        f(L"Id", Id);
        // The data hold this flag as a 32-bit integer, not as a bool; without it the item isn't
        // identified automatically.
        OptionalAs<int32_t>(f, L"AutomaticIdentify", AutomaticIdentify);
        f(L"ProbabilityTables", ProbabilityTables);
    }
};

// Items that give more when they are worn together.
struct SetItemInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SetItemInfo";

    struct SetEffect {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SetItemInfo::SetEffect";
        uint8_t PieceCnt = 0;
        std::vector<ActionInfo::State> States;
        std::vector<StateBundleInfo::Condition> StateBundleConditions;

        void Fields(auto& f) {
            // May be absent and is then 0, so a comparison with the number of worn pieces has to
            // allow for an effect that asks for none.
            f.Optional(L"PieceCnt", PieceCnt);
            f.Optional(L"States", States);
            f.Optional(L"StateBundleConditions", StateBundleConditions);
        }
    };

    std::vector<uint32_t> Items;
    std::vector<SetEffect> SetEffects;

    void Fields(auto& f) {
        f(L"Items", Items);
        f.Optional(L"SetEffects", SetEffects);
    }
};

// One entry in the list of a weekday in InfoDatabase::dailyItems; the day itself isn't stored here
// but follows from the position of that list, with Sunday at 0.
struct DailyItemInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::DailyItemInfo";
    uint32_t ItemHash = 0;
    uint16_t SlotCount = 0;

    void Fields(auto& f) {
        f(L"ItemHash", ItemHash);
        f(L"SlotCount", SlotCount);
    }
};

}
