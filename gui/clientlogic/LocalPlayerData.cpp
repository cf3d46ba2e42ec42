/*
 * Keeps the hero's levels, experience, money and lives as the server's messages change them. An
 * XpGain may mean experience or a payment to a player, so XpGain decides by the serials known so
 * far and notes the doubtful ones. PlayerCame takes such a booking back once a player with that
 * serial appears. Experience may stand below 0 for a while, which the getters hide from the
 * display.
 */
#include "gui/clientlogic/LocalPlayerData.h"

#include "Info/InfoDatabase.h"
#include "base/Saturate.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// List 0 is that of PvP.
static uint32_t GetExpOf(size_t list, size_t level, const wchar_t* warning) {
    auto& table = Database::DatabaseInstance().statusInfoManager.ExpTable;
    // Level 3 is at index 2. Level 0 wraps round to a huge index, fails the test and is warned
    // about, while a level past the table gives 0 silently.
    if (list < table.size() && level - 1 < table[list].size()) return table[list][level - 1];
    if (!level) LogText(Level::Warning, std::source_location::current(), warning);
    return 0;
}

// `line` must be below 12 and follows the order of GetStatusLineValues.
const std::wstring& GetStatusLabel(size_t line) {
    static constexpr const wchar_t* Names[] = {L"Str_Label", L"Dex_Label", L"Vit_Label", L"Int_Label", L"MinAtk_Label",
        L"MaxAtk_Label", L"Amore_Label", L"Avoid_label", L"Hp_Label", L"Mp_Label", L"IncreasedDamageRate",
        L"ReducedCoolDownRate"};
    return Locale::GetLocaleString(Format(L"$UI.Global.ToolTipLabel.%s$", Names[line]));
}

LocalPlayerData::LocalPlayerData(StageState& state) : Feature(state) {
    Receive<FromServer::CharacterInfo>([this](const auto& m) { CharacterInfo(m); });
    Receive<FromServer::XpGain>([this](const auto& m) { XpGain(m); });
    Receive<FromServer::Dailyitem::ConnectedWeek>([this](const auto& m) {
        weekday = m.Week;
        today = m.ConnectedDate;
        dayBegan();
    });
}

void LocalPlayerData::BeginStage() {
    const auto& group = *state.place.group;
    // This must come before `serial` is cleared: a serial shows that the hero had a figure in the
    // last stage. On the first stage there is none, and the lives from CharacterInfo stay.
    if (serial && (!group.SharedLife || state.place.location.Level == 0)) lives = group.InitailLife;
    serial = 0;
    announced = dead = shopping = false;
    stateBundles.clear();
    actionRegenList.clear();
    players.clear();
    doubts.clear();
}

void LocalPlayerData::CharacterInfo(const FromServer::CharacterInfo& info) {
    // Checked before anything is stored, so a bad message leaves the old data whole.
    if (info.classtype >= Constants::ClassCount) throw Fail<Exception>(L"unknown class %d", info.classtype);
    classType = Constants::ClassType(info.classtype);
    level = info.level;
    exp = info.xp;
    pvpLevel = info.pvpLevel;
    pvpExp = info.pvpXp;
    money = info.money;
    lives = info.life;
    // Once the hero is created, a later CharacterInfo no longer changes the spectator flag, unless
    // the place has no info.
    if (!state.place.info || !IsCreated()) {
        Log(Level::Info, L"*Stage/CharacterInfo - Set GUI Spectator.");
        state.place.spectator = info.IsSpectator;
        if (info.IsSpectator) Log(Level::Info, L"*GUI/SetSpectatorFlag- spectator hit.");
    }
    if (IsCreated()) StatusCalculate();
    Log(Level::Info, L"*Stage/Parsed - CharacterInfo has been dispatched.");
    changed();
}

// In an XpGain about money, storyXp is the serial of the player who gets it, and pvpXp the sum.
void LocalPlayerData::XpGain(const FromServer::XpGain& gain) {
    const auto named = uint32_t(gain.storyXp);
    const bool mayBeMoney = !gain.type && named && gain.pvpXp;
    if (mayBeMoney && players.contains(named)) return Pay(named, gain.pvpXp);
    // With a type set, a gain that names the hero's own serial is money as well.
    if (gain.type && named && named == serial && gain.pvpXp) return ChangeMoney(gain.pvpXp);
    const int before = pvpLevel;
    // A loss stops at 0, and a total already below 0 isn't pushed lower: 50 and -80 give 0, -30
    // and 20 give -10, -30 and -5 stay at -30.
    for (auto [total, more] : {std::pair{&exp, gain.storyXp}, {&pvpExp, gain.pvpXp}})
        *total = std::clamp<int64_t>(*total + more, std::min<int64_t>(*total, 0), UINT32_MAX);
    while (IsCreated() && GetPvpMaxXp() && pvpExp >= GetPvpMaxXp()) state.objects.PvpLevelUp(serial, pvpLevel + 1);
    // The levels won are kept too, so that PlayerCame can take them back with the amount.
    if (mayBeMoney) doubts.emplace(named, Doubt{gain.pvpXp, pvpLevel - before});
    gained({gain.type == FromServer::XpGain::Reward, gain.storyXp, gain.pvpXp});
    changed();
}

void LocalPlayerData::Pay(uint32_t to, int32_t amount) {
    if (to == serial) ChangeMoney(amount);
    paid(to, amount);
}

void LocalPlayerData::PlayerCame(uint32_t newcomer) {
    players.insert(newcomer);
    // Several gains may have named the same serial, and each is undone by itself.
    while (auto doubt = doubts.extract(newcomer)) {
        auto [amount, levels] = doubt.mapped();
        exp -= newcomer;
        pvpExp -= amount;
        // Gives back what the lost levels had cost. At level 3 with 200, taking away 500 leaves
        // -300; the step down to level 2 adds its 300 again and ends at 0.
        for (; levels && pvpLevel > 1; --levels) pvpExp += GetExpOf(0, --pvpLevel, L"");
        gained({false, int32_t(-newcomer), int32_t(-uint32_t(amount))}); // the least number has no opposite
        Pay(newcomer, amount);
        changed();
    }
}

// The hero's CreatePlayer may hold levels whose LevelUp comes later, and is then ignored: their experience goes here.
void LocalPlayerData::Reach(uint16_t storyLevel, uint16_t ringLevel) {
    for (auto [story, own, reached] : {std::tuple(true, &level, storyLevel), {false, &pvpLevel, ringLevel}}) {
        // A level of 0 means that none is known yet, so there is nothing to leave.
        if (*own) LeaveLevels(story, *own, reached);
        *own = std::max(*own, reached);
    }
}

void LocalPlayerData::LeaveLevels(bool story, int first, int next) {
    int64_t& total = story ? exp : pvpExp;
    // `story` is also the index of the table's list, 1 or 0. Going from 3 to 5 takes off the cost
    // of levels 3 and 4, and the total may fall below 0 until the XpGain arrives.
    for (int passed = std::max(first, 1); passed < next; ++passed) total -= GetExpOf(story, passed, L"");
}

uint32_t LocalPlayerData::GetMaxExp() const {
    return statusInfo ? GetExpOf(1, statusInfo->Level, L"GUI: Waring ,can not found exp table") : 0;
}

uint32_t LocalPlayerData::GetPvpMaxXp() const {
    return GetExpOf(0, pvpLevel, L"GUI: Waring ,can not found pvp exp table");
}

uint32_t LocalPlayerData::GetExp() const {
    uint32_t max = GetMaxExp();
    // Stays within the level until LevelUp comes: with a maximum of 100, 130 shows as 99, and -5
    // as 0.
    return max && exp > max ? max - 1 : uint32_t(std::max<int64_t>(exp, 0));
}

StatusLines LocalPlayerData::GetStatusLineValues() const {
    using Database::Info::GetStatRate;
    auto str = int(status.Str.value), dex = int(status.Dex.value);
    // The last two are cut to whole ten thousandths: rates of 0.25 give 12500 for damage and 2500
    // for cool-downs.
    return {str, dex, int(status.Vit.value), int(status.Int.value), int(status.attackMin.value),
        int(status.attackMax.value), int(status.defence.value), int(status.avoid.value), int(maxHp), int(maxMp),
        int((1 + GetStatRate(str)) * 10000), int(GetStatRate(dex) * 10000)};
}

std::optional<uint16_t> LocalPlayerData::GetLicenseLevel(uint32_t stageGroupHash) const {
    auto known = std::ranges::find(stageLicenses, stageGroupHash, &StageLocation::StageGroupHash);
    return known == stageLicenses.end() ? std::optional<uint16_t>() : known->Level;
}

void LocalPlayerData::SetMoney(uint32_t value) {
    money = value;
    changed();
}

void LocalPlayerData::ChangeMoney(int64_t delta) { SetMoney(SaturatedSum(money, delta)); }

}
