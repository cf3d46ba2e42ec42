/*
 * Derives the status of players and non-players and regenerates them between reports. A change of
 * state bundles, equipment or party size, or a crossing between life and death, leads to
 * Recalculate, which asks the virtual Calculate for new values and refits the health and magic
 * ratios to the new maxima. Both ratios are kept from 0 to 1, and points are computed from them.
 */
#include "gui/clientlogic/ObjectData.h"

#include "Info/InfoDatabase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Database::Info;

// 0 for NaN, too.
static float ToRatio(float value) { return value > 0 ? std::min(value, 1.f) : 0; }

bool CharacterData::HasState(StateInfo::Type wanted) const {
    return std::ranges::any_of(stateBundles, [&](auto& entry) { return FindState(entry.second.info->states, wanted); });
}

void CharacterData::SetHpRatio(float ratio) {
    bool wasAlive = hpRatio > 0;
    // Stored before StatusCalculate, since Calculate depends on whether hpRatio is above 0.
    hpRatio = ToRatio(ratio);
    if (wasAlive != (hpRatio > 0)) StatusCalculate();
}

void CharacterData::SetMpRatio(float ratio) { mpRatio = ToRatio(ratio); }

void CharacterData::SetStateBundle(const StateBundleInfo& bundle, bool on) {
    // Putting on a bundle that is there already replaces its entry, so its elapsed time starts at
    // 0 again.
    if (on) stateBundles[bundle.name.hash] = {&bundle};
    else if (!stateBundles.erase(bundle.name.hash)) return;
    auto fills = [&](const wchar_t* category) { return on && HasFill(bundle.states, category, AsNpc()); };
    Recalculate(fills(L"MAXHP"), fills(L"MAXMP"));
}

void CharacterData::StatusCalculate() { Recalculate(false, false); }

void CharacterData::Recalculate(bool fillHp, bool fillMp) {
    std::vector<const StateBundleInfo*> bundles;
    for (auto& [hash, bundle] : stateBundles) bundles.push_back(bundle.info);
    auto values = Calculate(bundles);
    // Without values the former status, maxima and ratios stay as they were.
    if (!values) return;
    status = std::move(*values);

    auto resize = [](float& ratio, uint32_t& max, float value, bool fill) {
        auto former = float(std::exchange(max, uint32_t(std::clamp(value, 0.f, 1e9f))));
        ratio = KeepPoints(ratio, former, float(max), fill);
    };
    // The dead get no filled health, so putting on a bundle or an item can't revive them.
    resize(hpRatio, maxHp, status.maxHp.value, fillHp && hpRatio > 0);
    resize(mpRatio, maxMp, status.maxMp.value, fillMp);
}

bool CharacterData::UpdateRegen(float seconds, const ShowRegen& show) {
    for (auto& [hash, bundle] : stateBundles) bundle.elapsed += seconds;
    // The loops work on copies: SetHpRatio may recalculate and replace `status`, and with it the
    // very lists being walked.
    float hp = hpRatio, mp = mpRatio;
    auto tick = [&](RegenEntry& entry, float& ratio, uint32_t max) {
        // Shown numbers are differences of whole points: with a maximum of 1000, going from 0.4995
        // to 0.5035 shows 503 - 499 = 4. A step within one point shows nothing but still moves the
        // ratio.
        auto before = int(ratio * float(max));
        if (!entry.Tick(ratio, max, seconds)) return 0;
        ratio = ToRatio(ratio);
        return entry.showNumbers ? int(ratio * float(max)) - before : 0;
    };
    if (hp > 0) tick(hpRegen, hp, maxHp), tick(mpRegen, mp, maxMp);
    for (RegenEntry& entry : status.mpRegenList)
        if (int change = tick(entry, mp, maxMp); change > 0 && AsPlayer()) show(0, change);
    for (RegenEntry& entry : status.hpRegenList)
        if (int change = tick(entry, hp, maxHp)) show(change, 0);
    // Asked again, because damage over time in the list above may have brought health to 0.
    if (hp > 0)
        for (RegenEntry& entry : actionRegenList) tick(entry, mp, maxMp);

    if (hp == hpRatio && mp == mpRatio) return false;
    // Magic goes first: when SetHpRatio crosses 0 it refits mpRatio to a new maximum, and setting
    // magic afterwards would undo that.
    SetMpRatio(mp);
    SetHpRatio(hp);
    return true;
}

bool PlayerData::IsInvisible() const {
    auto hides = [](const StateBundleInfo::State& state) {
        return state.type == StateInfo::INVISIBLE && !state.params.contains(L"marker");
    };
    return CharacterData::IsInvisible() ||
           std::ranges::any_of(equipment, [&](auto& item) { return std::ranges::any_of(item.info->States, hides); });
}

bool PlayerData::HasLifeBonus() const {
    return std::ranges::any_of(addItemStates,
        [this](const AddItemState& item) { return item.life == 1 && !item.stackable && (item.pvpUse || !pvpMode); });
}

const EquippedItem* PlayerData::FindEquipped(uint16_t position) const {
    auto found = std::ranges::find(equipment, position, &EquippedItem::position);
    return found == equipment.end() ? nullptr : &*found;
}

void PlayerData::Equip(const ItemInfo* item, uint16_t position, int64_t instance) {
    Wear(equipment, {item, position, instance}, [this](bool fillHp, bool fillMp) { Recalculate(fillHp, fillMp); });
}

bool PlayerData::AddLicense(const StageLocation& license) {
    auto known = std::ranges::find(stageLicenses, license.StageGroupHash, &StageLocation::StageGroupHash);
    if (known == stageLicenses.end()) stageLicenses.push_back(license);
    else if (known->Level < license.Level) known->Level = license.Level;
    else return false;
    return true;
}

// Besides the status this refreshes `statusInfo` and the base regeneration of the class. When the
// row is missing it returns before touching either.
std::optional<StatusValues> PlayerData::Calculate(StateBundles bundles) {
    auto& database = Database::DatabaseInstance();
    auto* row = database.statusInfoManager.GetStat(level, Constants::GetClassStr(classType));
    if (!row) {
        Log(Level::Warning, L"GUI : Error StatusCalculate can not found statusInfo");
        return {};
    }
    statusInfo = row;
    if (auto& classes = database.generalInfoManager.GeneralInfos.CharacterInfos; size_t(classType) < classes.size()) {
        hpRegen.value = classes[size_t(classType)].RegenHp;
        mpRegen.value = classes[size_t(classType)].RegenMp;
    }
    return CalculatePlayerStatus(*row, equipment, bundles, hpRatio > 0, pcRoom && !pvpMode);
}

void NpcData::SetPlayerCount(int players) {
    // StatusCalculate holds on to points, not to the share, so the former ratio is put back: half
    // of 1000 becomes half of 2000.
    float hp = hpRatio;
    playerCount = players;
    StatusCalculate();
    SetHpRatio(hp);
}

std::optional<StatusValues> NpcData::Calculate(StateBundles bundles) {
    return CalculateNpcStatus(*statusInfo, *info, bundles, hpRatio > 0, playerCount);
}

}
