/*
 * Keeps the score of a PvP match: a Fighter for each player, the kills of both teams, the items
 * held and the spectators. Several messages may tell of the same death, so flags in `counted` let
 * each of its effects count once, until Revive clears them. What happened before the local player
 * came arrives as sums and is kept apart from what is seen here. Team scores, ranking and winner
 * are worked out from these records when asked for.
 */
#include "gui/clientlogic/Match.h"

#include "Info/InfoDatabase.h"
#include "base/Saturate.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Objects.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static const Database::Info::ItemInfo* FindItem(uint32_t hash) {
    const auto* item = Database::DatabaseInstance().itemInfoManager.Retrieve(hash);
    if (!item) Log(Level::Data, L"acquire pvp item can not found item info %d", hash);
    return item;
}

Match::Match(StageState& state) : Feature(state) {
    HearObjects();
    ReceiveScores();
    ReceiveItems();
    ReceiveSpectators();
    Receive<FromServer::PlayEvent>([this](const auto& m) { PlayEvent(m.eventid); });
}

void Match::BeginStage() {
    fighters.clear();
    hero = {};
    spectators.clear();
    teamKills.clear();
    standing.reset();
    waiting = state.place.IsPvp();
    started = false;
    goal = 0;
    spectatorTarget = 0;
    // Ends the row of kills from the last stage.
    deaths.Init();
}

void Match::HearObjects() {
    Hear(state.objects.added, [this](const ObjectData& object) {
        // The hero's record was set aside when his figure was removed. It goes back under his new
        // serial, so his score outlives the change of figure.
        if (hero && state.objects.IsLocal(object.serial)) {
            hero.key() = object.serial;
            fighters.insert(std::move(hero));
        }
        if (!object.AsPlayer() || !FindFighter(object.serial)) return;
        if (int team = object.AsPlayer()->team; team != Team::Blue && team != Team::Red)
            Log(Level::Info, L"not found Team = %d", team);
        // The sums of past deaths may have come before this player, when CheckOut could not find
        // him yet.
        CheckOut(object.serial);
        if (state.place.spectator) waiting = false;
        changed();
    });
    Hear(state.objects.playerChanged, [this](const PlayerData& player) {
        // More than a test: FindFighter also copies the player's present team into his record.
        if (FindFighter(player.serial)) changed();
    });
    Hear(state.objects.removed, [this](const ObjectData& object) {
        auto fighter = fighters.extract(object.serial);
        if (!fighter) return;
        if (state.objects.IsLocal(object.serial)) hero = std::move(fighter);
        changed();
    });
    Hear(deaths.killed, [this](uint32_t victim, uint32_t killer, int) { Killed(victim, killer); });
}

void Match::ReceiveScores() {
    Receive<FromServer::PlayerDied>([this](const auto& m) {
        Fighter* victim = FindFighter(m.playerserial);
        // PlayerDied and Pvp::PlayerDie may both tell of one death, in either order. Each has its
        // own flag against repeats, and the kill and the death that they share have flags in
        // CountKill.
        if (!victim || std::exchange(victim->counted.fall, true)) return;
        ++victim->falls;
        // A serial of 0 means that no player dealt the blow, so no kill is counted here.
        if (m.hitplayerserial) CountKill(m.playerserial, m.hitplayerserial);
        changed();
    });
    // Of players who are created dead, the fall may be told again, but is in the sums that a latecomer gets.
    Receive<FromServer::CreatePlayer>([this](const auto& m) {
        Fighter* fighter = m.hp <= 0 ? FindFighter(m.playerserial) : nullptr;
        if (fighter) fighter->counted = {true, true, true, true};
    });
    Receive<FromServer::Revive>([this](const auto& m) {
        // Clears all the flags, or the next death of this player would not count.
        if (Fighter* fighter = FindFighter(m.playerserial)) fighter->counted = {};
    });
    // The kill comes back through `deaths.killed` to Killed, which does the counting.
    Receive<FromServer::Pvp::PlayerDie>(
        [this](const auto& m) { deaths.Kill(m.ObjectSerial, m.FromSerial, state.objects.IsLocal(m.FromSerial)); });
    Receive<FromServer::Pvp::PlayerSave>([this](const auto& m) {
        deaths.Revive(m.ObjectSerial, m.FromSerial);
        Log(Level::Trace, L"[DeathManager] - Character Revived %d - (from)%d", m.ObjectSerial, m.FromSerial);
    });
    // The kills and deaths before the local player came, also of players who are yet to be created.
    Receive<FromServer::Pvp::MatchResultInfo>([this](const auto& m) {
        for (auto [serial, count] : m.SerialkillCount) SetPast(serial, &Fighter::kills, &Fighter::pastKills, count);
        for (auto [serial, count] : m.SerialDieCount) {
            SetPast(serial, &Fighter::deaths, &Fighter::pastDeaths, count);
            // Must follow SetPast, whose sum it tests.
            CheckOut(serial);
        }
        changed();
    });
    Receive<FromServer::Pvp::BattleGroundInfo>([this](const auto& m) {
        goal = m.Info.GoalKillCount;
        if (m.Info.LimitPlayTime > 0 && !standing) countdown(m.Info.LimitPlayTime); // else NotifyBattleGroundInfo told
        changed();
    });
    Receive<FromServer::Pvp::NotifyBattleGroundInfo>([this](const auto& m) {
        // The first one is from before the player came, a later one is the present score.
        const auto since = standing ? teamKills : decltype(teamKills)();
        if (!standing) standing.emplace();
        // The kills seen here are taken off, because GetTeamScore adds them again. With 12 at
        // first, then 5 seen and 18 reported, the standing becomes 13 and the score 18. The
        // maximum keeps a late, lower report from taking points away.
        for (auto [team, kills] : m.TeamlKillInfo)
            if (team == Team::Blue || team == Team::Red)
                (*standing)[team] = std::max((*standing)[team], kills - FindOrEmpty(since, team));
            else Log(Level::Data, L"SetTeamSkillInfo first data set error first = %d, second = %d", team, kills);
        if (m.RemainTime > 0) countdown(m.RemainTime);
        Start();
    });
    Hear(state.player.paid, [this](uint32_t serial, int32_t money) {
        Fighter* fighter = FindFighter(serial);
        if (!fighter) return;
        fighter->money = SaturatedSum(fighter->money, money);
        changed();
    });
}

void Match::ReceiveItems() {
    Receive<FromServer::AcquirePvPItem>([this](const auto& m) {
        if (const auto* item = FindItem(m.itemid))
            ChangeItem(L"Add", m.playerserial, [&](Fighter& fighter) {
                fighter.item = item;
                // The first use of an item with several uses only clears `itemUntouched`. With a
                // MaxUse of 3, the fourth UsePvPItem brings the count to 0 and removes the item;
                // one with a single use goes at the first.
                fighter.itemUses = item->MaxCnt >= 1 ? int(item->MaxUse) : 1;
                fighter.itemUntouched = fighter.itemUses > 1;
            });
    });
    Receive<FromServer::UsePvPItem>([this](const auto& m) {
        if (const auto* item = FindItem(m.itemid))
            ChangeItem(L"Use", m.playerserial, [&](Fighter& fighter) {
                uint32_t held = fighter.item ? fighter.item->Id.hash : 0;
                if (held != item->Id.hash)
                    Log(Level::Data, L"UseItem Item is not same: old : %d, command : %d", held, m.itemid);
                else if (!std::exchange(fighter.itemUntouched, false) && --fighter.itemUses <= 0)
                    fighter.item = nullptr;
            });
    });
    Receive<FromServer::DropPvPItem>([this](const auto& m) {
        ChangeItem(L"Drop", m.playerserial, [](Fighter& fighter) { fighter.item = nullptr; });
    });
    // A use that overtakes its AcquirePvPItem waits for that very item. Outside PvP no items are
    // kept, so the check passes and nothing waits.
    state.early.Follows<FromServer::UsePvPItem>([this](const auto& m) {
        const Fighter& fighter = FindOrEmpty(fighters, m.playerserial);
        return !state.place.IsPvp() || (fighter.item && fighter.item->Id.hash == m.itemid);
    });
    state.early.Follows<FromServer::DropPvPItem>(
        [this](const auto& m) { return !state.place.IsPvp() || FindOrEmpty(fighters, m.playerserial).item; });
}

void Match::ChangeItem(const wchar_t* verb, uint32_t serial, const std::function<void(Fighter&)>& change) {
    if (!state.place.IsPvp())
        Log(Level::Warning, L"PVP %sItem this stage is not Pvp Stage,Stage Group : %d", verb,
            state.place.location.StageGroupHash);
    // Outside PvP FindFighter gives null, so nothing is changed there beyond the warning and the
    // signal.
    if (Fighter* fighter = FindFighter(serial)) change(*fighter);
    changed();
}

void Match::ReceiveSpectators() {
    Receive<FromServer::Pvp::NotifySpectators>([this](const auto& m) {
        spectators = m.Spectators;
        for (const std::wstring& name : spectators) Log(Level::Info, L"Spectator User Name : %s", name);
        changed();
    });
    Receive<FromServer::Pvp::NotifySpectatorInOut>([this](const auto& m) {
        // True when the list already agrees with the message: one enters who is listed, or one
        // leaves who isn't.
        if (m.Entered == (std::ranges::count(spectators, m.CharacterName) > 0))
            return Log(Level::Data, L"SpectatorInformation::NotifySpectatorInOut() - Already %s Spectator : %s",
                m.Entered ? L"Added" : L"Removed", m.CharacterName);
        Log(Level::Info, L"Spectator %s User Name : %s", m.Entered ? L"Joined" : L"Quited", m.CharacterName);
        if (m.Entered) spectators.push_back(m.CharacterName);
        else std::erase(spectators, m.CharacterName);
        changed();
    });
    // Only a leaving waits, for the entry of the same name.
    state.early.Follows<FromServer::Pvp::NotifySpectatorInOut>(
        [this](const auto& m) { return m.Entered || std::ranges::count(spectators, m.CharacterName); });
}

// Null outside PvP. A player needs no figure yet.
Match::Fighter* Match::FindFighter(uint32_t serial) {
    const PlayerData* player = state.place.IsPvp() ? state.objects.FindPlayer(serial) : nullptr;
    if (!player) return nullptr;
    // The first call for a player makes his record, and each call brings its team up to date.
    fighters[serial].team = player->team;
    return &fighters[serial];
}

void Match::SetPast(uint32_t serial, int Fighter::*sum, int Fighter::*past, int count) {
    if (!state.place.IsPvp()) return;
    // Taken from the map directly, not through FindFighter, because the player may not be created
    // yet.
    Fighter& fighter = fighters[serial];
    count = std::clamp(count, 0, 999); // three digits are shown
    // Replaces the former past sum and keeps what was counted since: with 7 kills, 5 of them past,
    // a new past of 6 gives 8.
    fighter.*sum += count - std::exchange(fighter.*past, count);
}

// Marks a player as dead who had lost all lives before the local player came.
void Match::CheckOut(uint32_t serial) {
    const PlayerData* player = state.objects.FindPlayer(serial);
    // With 3 lives at the start, 3 past deaths still leave him in play and the fourth puts him
    // out. Falls seen since then don't count here.
    if (player && !player->dead && FindOrEmpty(fighters, serial).pastDeaths > state.place.group->InitailLife)
        state.objects.PlayerDead(serial, true);
}

void Match::Killed(uint32_t victim, uint32_t killer) {
    Fighter* fallen = FindFighter(victim);
    // The team's point has its own flag, since PlayerDied may already have counted the kill and
    // the death but never the point. An unknown victim has no flags, so his death counts each
    // time.
    if (fallen && std::exchange(fallen->counted.teamKill, true)) return;
    CountKill(victim, killer);
    // The point goes to the side opposite the victim's, whoever the killer was.
    if (int team = fallen ? fallen->team : 0; team == Blue || team == Red) ++teamKills[team == Blue ? Red : Blue];
    else if (victim != DeathManager::Nobody && state.place.IsBattleGround())
        Log(Level::Data, L"PVP BattleGround PlayerDied Team Error Team = %d, serial = %d", team, victim);
    changed();
}

void Match::CountKill(uint32_t victim, uint32_t killer) {
    // The second call may add a record, but a std::map leaves the others in place, so `fallen`
    // stays valid.
    Fighter *fallen = FindFighter(victim), *victor = FindFighter(killer);
    // The flag is set only if the killer is found. Otherwise the kill stays open for a later
    // message about the same death that names a known one.
    if (victor && !(fallen && std::exchange(fallen->counted.kill, true))) ++victor->kills;
    if (fallen && !std::exchange(fallen->counted.death, true)) ++fallen->deaths;
    for (uint32_t serial : {killer, victim})
        if (serial != DeathManager::Nobody && !FindFighter(serial)) Log(Level::Info, L"not found player = %d", serial);
}

void Match::PlayEvent(int32_t id) {
    using enum FromServer::PlayEvent::Event;
    if (id == Go) return Start();
    // The signs of the countdown only end the waiting; it is Go that starts the match. Other
    // events are ignored.
    if (id != GetReady && id != Fight && (id < FirstCount || id > LastCount)) return;
    waiting = false;
    changed();
}

void Match::Start() {
    waiting = false;
    // Go and NotifyBattleGroundInfo both lead here, and the first of them alone sends `began` in a
    // stage.
    if (state.place.IsPvp() && !std::exchange(started, true)) began();
    changed();
}

int Match::GetTeamScore(Team team) const {
    constexpr int Lives = 3;
    int past = 0, lives = 0;
    for (const PlayerData& player : state.objects.All<PlayerData>()) {
        const Fighter& fighter = FindOrEmpty(fighters, player.serial);
        // The past deaths of all others stand in for this team's earlier kills until a standing
        // has been told.
        if (player.team != team) past += fighter.pastDeaths;
        else lives += std::max(Lives - fighter.pastDeaths - fighter.falls, 0);
    }
    // Elsewhere the score is the lives that the team has left. One past death and one fall leave a
    // player 1 of 3, and nobody counts below 0.
    if (!state.place.IsBattleGround()) return lives;
    return (standing ? FindOrEmpty(*standing, uint8_t(team)) : past) + FindOrEmpty(teamKills, uint8_t(team));
}

std::optional<Match::Team> Match::GetWinner(bool success) const {
    // A team other than Red, also none, is treated as Blue.
    const Team own = state.player.team == Red ? Red : Blue, other = own == Red ? Blue : Red;
    if (success && !state.place.spectator) return own;
    const bool blueIsHere = !GetRanking(Blue).empty(), redIsHere = !GetRanking(Red).empty();
    // If only one side still has ranked players, it leads whatever the scores: Blue alone gives 1,
    // Red alone -1.
    const int lead = blueIsHere != redIsHere ? blueIsHere - redIsHere : GetTeamScore(Blue) - GetTeamScore(Red);
    if (!lead) return {};
    // A player who did not succeed has lost even if his team leads, so the sign matters only to a
    // spectator.
    return !state.place.spectator ? other : lead > 0 ? Blue : Red;
}

std::vector<const PlayerData*> Match::GetRanking(Team team) const {
    std::vector<const PlayerData*> players;
    // Players without a record are left out, so `fighters.at` below can't throw.
    for (const PlayerData& player : state.objects.All<PlayerData>())
        if (player.team == team && fighters.contains(player.serial)) players.push_back(&player);
    auto standing = [&](const PlayerData* player) {
        const Fighter& fighter = fighters.at(player->serial);
        // The smallest tuple comes first: more kills, then fewer deaths, then the lower levels. 5
        // kills with 2 deaths stand before 5 with 3, and those before 4 with none.
        return std::tuple(-fighter.kills, fighter.deaths, player->level, player->pvpLevel);
    };
    std::ranges::sort(players, [&](const PlayerData* a, const PlayerData* b) {
        // Equal standings are ordered by name, from the end of the alphabet.
        return standing(a) != standing(b) ? standing(a) < standing(b) : a->name > b->name;
    });
    return players;
}

int Match::GetLocalGoldRewardRate() const {
    const Fighter* local = Find(fighters, state.player.serial);
    // In whole percent, with fractions cut off; 0 if the hero has no record.
    return local ? int((GetDecreasingRate(local->deaths) + GetTwelfthFraction(local->kills)) * 100) : 0;
}

uint32_t Match::GetWatched() const { return state.place.spectator ? spectatorTarget : state.player.serial; }

bool Match::IsWatchedBlow(const Hit& hit) const {
    uint32_t own = GetWatched();
    // `own` is 0 while a spectator has chosen nobody, and then no blow counts. Healing, blows at
    // oneself, misses and hits without a number are left out too.
    return own && hit.attacker == own && hit.target.serial != own && hit.hpChange < 0 &&
           !(hit.flags & (Hit::NoNumber | Hit::Miss));
}

void Match::SetSpectatorTarget(uint32_t serial) {
    // Choosing the same target again must not break its combo. The new serial is stored before the
    // signals, so listeners that ask GetWatched get the new one.
    if (std::exchange(spectatorTarget, serial) == serial) return;
    state.mission.EndCombo();
    spectatorChanged(serial);
    changed();
}

}
