#pragma once

#include "Info/ItemInfo.h"
#include "Info/NonPlayerInfo.h"

// What levels, equipment and bundles make of a character. Server and client both work it out; only ratios travel.
namespace Kesk::Vorxen::Database::Info {

enum ModifierSource { FromEquipment, FromBundles, ModifierSources };

// One value with what changes it: all amounts first, then all rates together.
struct Stat {
    float value = 0, base = 0;
    float contribution[ModifierSources] = {};
    float amount[ModifierSources] = {}, rate[ModifierSources] = {};

    void ApplyStatModifiers(float from);
};

// Regeneration, or damage over time.
struct RegenEntry {
    bool showNumbers = false;
    bool isRate = false; // the value is a part of the maximum, not points
    float value = 0;     // for each interval
    int32_t kind = -1;   // of damage
    float interval = 1, elapsed = 0;

    // True when an interval has passed. The ratio may leave 0 to 1.
    bool Tick(float& ratio, uint32_t max, float seconds);
};

struct StatusValues {
    Stat Str, Int, Dex, Vit, maxHp, maxMp, defence, avoid, attackMin, attackMax;
    std::array<Stat, 11> resists; // by kind of damage
    std::vector<RegenEntry> hpRegenList, mpRegenList;
    std::map<uint32_t, int32_t> skillLevelBonus; // by skill group, from cash enchants
};

struct EquippedItem {
    const ItemInfo* info = nullptr;
    uint16_t position = 0;
    int64_t instance = 0;
};

using StateBundles = std::span<const StateBundleInfo* const>;

// A premium player has a fifth more health and magic, though not in PvP.
StatusValues CalculatePlayerStatus(const StatusInfo& row, std::span<const EquippedItem> equipment,
    StateBundles bundles = {}, bool alive = true, bool premium = false);
StatusValues CalculateNpcStatus(
    const StatusInfo& row, const NonPlayerInfo& npc, StateBundles bundles = {}, bool alive = true, int partySize = 1);

// What a non-player regains each second by its own states.
RegenEntry GetNpcRegen(const NonPlayerInfo& npc);

// Whether what the states add to "MAXHP" or "MAXMP" is filled at once. Of several the last one decides for players, the
// first one for others.
bool HasFill(std::span<const StateBundleInfo::State> states, std::wstring_view category, bool firstDecides = false);
bool HasFill(std::span<const ActionInfo::State> states, std::wstring_view category);

// The part of a new maximum that is filled. The points stay as far as they fit; `fills` adds those by which it grew.
float KeepPoints(float part, float former, float max, bool fills);

// Puts a piece in the place of what is worn there; one without a record only takes that off. After each step the status
// is to be worked out anew.
using Recalculate = std::function<void(bool fillHp, bool fillMp)>;
void Wear(std::vector<EquippedItem>& worn, const EquippedItem& piece, const Recalculate& recalculate);

// What strength adds to damage and dexterity takes from cool-downs.
constexpr float GetStatRate(int stat) { return stat <= 500 ? float(stat) * 0.0003030303f : 0.15151516f; }
constexpr float GetCoolDownFactor(int dex) { return 1 - GetStatRate(dex); }

// The first state of a type, or null.
template <class States> auto FindState(const States& states, StateInfo::Type type) -> decltype(&states.front()) {
    auto found = std::ranges::find(states, type, &StateBundleInfo::State::type);
    return found == states.end() ? nullptr : &*found;
}

}
