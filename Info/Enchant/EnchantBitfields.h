/*
 * Packs the state of one item into 64 bits and reads it back through Bits and Set. The views for
 * equipment, cash equipment and time-limited items overlap, so a setter of one view overwrites
 * fields of another. The caller has to know the kind of the item first.
 */
#pragma once

#include "base/DateTime.h"

namespace Kesk::Vorxen::Database::Enchant {

// The 64-bit instance value that comes with every item. The kind of the item decides which view of it holds.
struct EnchantBitfields {
    struct IdentifyOption {
        uint8_t type, grade;
    };

    uint64_t value = 0;

    EnchantBitfields(uint64_t value = 0) : value(value) {}

    // Equipment.
    IdentifyOption GetIdentifyOption(int index) const {
        if (index < 0 || index > 2) return {};
        // Seven bits per option: option 1 has its type in bits 7 to 10 and its grade in 11 to 13.
        return {uint8_t(Bits(7 * index, 4)), uint8_t(Bits(7 * index + 4, 3))};
    }
    bool IsAppraised() const { return Bits(21, 1); }
    int GetLightReinforcementLevel() const { return Bits(22, 3); }
    int GetReinforcementLevel() const { return Bits(25, 4); }
    int GetMagicalAttach() const { return Bits(29, 9); }
    bool IsDestroyed() const { return Bits(47, 2); }
    bool IsBound() const { return Bits(49, 1); }

    // The index must be 0 to 2, as 3 would reach the appraisal bit, and the type below 16, or it
    // runs into the grade.
    void SetIdentifyOption(int index, IdentifyOption option) { Set(7 * index, 7, option.type | option.grade << 4); }
    void SetAppraised() { Set(21, 1, 1); }
    // Clears the three options together with the appraisal bit behind them.
    void ClearAppraisal() { Set(0, 22, 0); }
    void SetLightReinforcementLevel(int level) { Set(22, 3, level); }
    void SetReinforcementLevel(int level) { Set(25, 4, level); }
    // Bit 47 or, for light reinforcement, bit 48; IsDestroyed answers for both.
    void SetDestroyed(bool byLight) { Set(47 + byLight, 1, 1); }
    void ClearDestroyed() { Set(47, 2, 0); }
    void SetBound() { Set(49, 1, 1); }

    // Cash equipment.
    uint32_t GetCashEnchant1Index() const { return Bits(38, 11); }
    uint32_t GetCashEnchant2Index() const { return Bits(49, 11); }

    // Time-limited items: the moment of expiry, all zero for none, and the last day.
    DateTime GetExpireTime() const {
        auto field = [&](int first, int count) { return uint16_t(Bits(first, count)); };
        return {{field(0, 12), field(12, 4), field(16, 5)}, {field(21, 5), field(26, 6), field(32, 6)}};
    }
    void SetExpireTime(const DateTime& moment) {
        Set(0, 21, moment.date.Year | moment.date.Month << 12 | moment.date.Day << 16);
        Set(21, 17, moment.time.Hour | moment.time.Minute << 5 | moment.time.Second << 11);
    }
    DateTime::Date GetExpireDate() const {
        return {uint16_t(Bits(38, 11)), uint16_t(Bits(54, 4)), uint16_t(Bits(49, 5))};
    }

private:
    uint32_t Bits(int first, int count) const { return uint32_t(value >> first) & ((1u << count) - 1); }
    void Set(int first, int count, uint64_t bits) {
        // Old and new bits are combined by XOR, which flips just those that differ: 101 to 011
        // flips 110. Bits beyond count are cut off.
        value ^= (Bits(first, count) ^ (bits & ((1u << count) - 1))) << first;
    }
};

}
