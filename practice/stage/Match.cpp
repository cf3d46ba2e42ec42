/*
 * Leads a match between two teams from loading to its result. Loading strikes names off `awaited`;
 * when none is left, or after the longest wait, Gather lets the loaded players in and sets `start`
 * a little later, which opens the fight. From then on Fell keeps the scores and plans revivals,
 * while Step looks for a winner and calls End. `gathered`, `start` and `stage.over` mark these
 * phases, and most methods ask them first.
 */
#include "practice/stage/Match.h"

#include "base/Saturate.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Match.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

using enum FromServer::PlayEvent::Event;
using enum FromServer::Pvp::Team;
constexpr float LongestLoad = 30, ReadyTime = 3;

Match::Match(Stage& stage, Limits limits, std::set<std::wstring> awaited)
    : Rules(stage), limits(limits), awaited(std::move(awaited)) {
    // CanHurt refuses all blows while this is set; Gather's timer lifts it when the fight begins.
    stage.peaceful = true;
}

bool Match::IsBattleGround() const { return stage.group.GameType == BattleGround; }
float Match::GetTime() const { return start ? float(stage.timers.GetTime() - *start) : 0; }

void Match::Loading(Player& player, float progress) {
    if (gathered && !player.spectator) return Rules::Loading(player, progress);
    for (Player* other : stage.players) {
        if (player.spectator) break; // the loading page shows no spectators
        other->Send(FromServer::LoadEnd{player.GetName(), progress});
        if (other->resident) player.Send(FromServer::LoadEnd{other->GetName(), 1});
    }
    if (progress < 1) return;
    // A client may report full progress more than once, but only the first report counts. Before
    // the gathering it is just noted, as Gather enters everybody together; a spectator who comes
    // later enters at once.
    if (loaded.insert(player.serial).second && gathered) stage.Enter(player);
    awaited.erase(player.GetName());
}

void Match::Gather() {
    for (Player* player : stage.players)
        if (loaded.contains(player->serial)) stage.Enter(*player);
    gathered = true;
    stage.Broadcast(FromServer::PlayEvent{GetReady});
    stage.timers.After(ReadyTime, [this] {
        start = stage.timers.GetTime();
        stage.peaceful = false;
        if (IsBattleGround()) stage.Broadcast(FromServer::Pvp::BattleGroundInfo{limits}); // sets the clocks anew
        stage.Broadcast(FromServer::PlayEvent{Fight});
    });
}

void Match::Entered(Player& player) {
    FromServer::Pvp::NotifySpectators watching;
    for (Player* other : stage.players) {
        if (other->entered && other->spectator) watching.Spectators.push_back(other->GetName());
        if (other->entered && other != &player && player.spectator)
            other->Send(FromServer::Pvp::NotifySpectatorInOut{player.GetName(), true});
    }
    player.Send(watching);
    if (IsBattleGround()) player.Send(FromServer::Pvp::BattleGroundInfo{limits});
    items.Introduce(player);
    if (start) CatchUp(player);
    if (stage.over) player.Send(FromServer::MissionClear{false, GetTime()});
}

void Match::CatchUp(Player& latecomer) const {
    latecomer.Send(FromServer::Pvp::MatchResultInfo{deaths, kills});
    if (IsBattleGround()) {
        // The time left doesn't fall below -1: 650 seconds into a match of 600 it is sent as -1,
        // not -50.
        FromServer::Pvp::NotifyBattleGroundInfo standing{{}, std::max(limits.LimitPlayTime - GetTime(), -1.f)};
        // The message has one byte for each team, so a score stops at 255, where 256 would show as
        // 0.
        for (auto [team, score] : scores) standing.TeamlKillInfo[uint8_t(team)] = uint8_t(std::min(score, 255));
        latecomer.Send(standing);
    }
    latecomer.Send(FromServer::PlayEvent{Fight});
}

void Match::Left(Player& player) {
    // Otherwise the start would wait for somebody who is gone, until LongestLoad has passed.
    awaited.erase(player.GetName());
    kills.erase(player.serial);
    deaths.erase(player.serial);
    items.Drop(player);
    if (player.spectator && player.entered)
        stage.Broadcast(FromServer::Pvp::NotifySpectatorInOut{player.GetName(), false});
}

void Match::Fell(Actor& victim, Actor* killer) {
    Player* fallen = stage.FindPlayer(victim.serial);
    if (!fallen) return;
    // A death by one's own hand or team has no victor, yet it still counts as a death and as a
    // point for the other team.
    Player* victor = killer && killer->team != victim.team ? stage.FindPlayer(killer->serial) : nullptr;
    // A client would count the kill twice if both messages named the killer.
    stage.Broadcast(FromServer::PlayerDied{victim.serial, 0});
    stage.Broadcast(FromServer::Pvp::PlayerDie{victim.serial, victor ? victor->serial : 0});
    ++deaths[victim.serial];
    ++scores[victim.team == Blue ? Red : Blue];
    items.Drop(*fallen);
    if (victor) {
        ++kills[victor->serial];
        Reward(*victor, 10, true);
    }
    if (!fallen->lives) return;
    // The number of this death goes along with the timer. Who revives early after death 1 and soon
    // falls again has 2 deaths when the first timer ends, so that one does nothing and the second
    // keeps its full wait.
    stage.timers.After(IsBattleGround() ? 10 : 3, [this, serial = victim.serial, death = deaths[victim.serial]] {
        if (FindOrEmpty(deaths, serial) == death) BringBack(serial);
    });
}

// In a death match a spare life can be used at once; in a battleground the wait is the price of a death.
void Match::AskedToRevive(Player& player) {
    if (player.lives && !IsBattleGround()) BringBack(player.serial);
}

void Match::BringBack(uint32_t serial) {
    Player* player = stage.FindPlayer(serial);
    if (!player || player->IsAlive() || stage.over) return;
    // A death match takes one life for each return, so 3 become 2; a battleground leaves the
    // number as it is.
    player->Revive(player->lives - !IsBattleGround());
    stage.Broadcast(FromServer::Pvp::PlayerSave{serial, serial});
}

// There is no message for coins: an XpGain gives them when the player's serial stands for the experience.
void Match::Reward(Player& player, int points, bool withCoins) {
    if (player.resident) return;
    TeamMember& info = player.character.Info;
    player.Send(FromServer::XpGain{0, 0, points});
    if (withCoins) stage.Broadcast(FromServer::XpGain{0, int32_t(player.serial), points}); // all see the result
    info.PvpExp += points;
    if (withCoins) player.character.Money = SaturatedSum(player.character.Money, points);
    const auto& table = GetData().statusInfoManager.ExpTable.at(0);
    // The bounds keep the table index valid, and at the last level experience just goes on
    // growing.
    if (info.PvpLevel < 1 || info.PvpLevel >= table.size() || info.PvpExp < table[info.PvpLevel - 1]) return;
    // The price is that of the old level, and the rest is kept: 105 experience at a price of 100
    // leaves 5 on the next level. One reward raises the level once at most.
    info.PvpExp -= table[info.PvpLevel++ - 1];
    stage.Broadcast(FromServer::LevelUp{player.serial, info.PvpLevel, false}, &player); // who gets it works it out
}

bool Match::Commanded(Player& player, int32_t command) {
    // Before the start the answer is true for every command; afterwards only for an AttackB that
    // uses an item.
    return !start || (command == ToServer::Command::AttackB && items.Use(player));
}

void Match::Step(float seconds) {
    // After LongestLoad the match gathers without those still loading.
    if (!gathered && (awaited.empty() || stage.timers.GetTime() > LongestLoad)) Gather();
    if (!start || stage.over) return;
    items.Step(seconds);
    // A fallen player with a life left still counts, so a team isn't beaten while somebody waits
    // to return.
    auto fightsOn = [this](uint16_t team) {
        return std::ranges::any_of(stage.players, [team](const Player* player) {
            return player->team == team && !player->spectator && (player->IsAlive() || player->lives);
        });
    };
    // This stays true once both teams have had a fighter. End counts and rewards nothing without
    // it, so an empty opposing team brings no win.
    contested |= fightsOn(Blue) && fightsOn(Red);
    for (auto [team, other] : {std::pair{Blue, Red}, {Red, Blue}}) {
        // A GoalKillCount of 0 means that there is no goal; without that test a score of 0 would
        // win at once.
        bool hasGoal = IsBattleGround() && limits.GoalKillCount && scores[team] >= limits.GoalKillCount;
        if (hasGoal || !fightsOn(other)) return End(team);
    }
    // Equal scores give winner 0, for which End counts neither wins nor losses.
    if (IsBattleGround() && limits.LimitPlayTime > 0 && GetTime() >= limits.LimitPlayTime)
        End(scores[Blue] == scores[Red] ? 0 : scores[Blue] > scores[Red] ? Blue : Red);
}

// A rematch begins when all who are still here have loaded.
std::unique_ptr<Rules> Match::Renew(Stage& next) const {
    std::set<std::wstring> names;
    for (const Player* player : stage.players)
        if (!player->resident && !player->dismissed) names.insert(player->GetName());
    // Only these names hold up the next gathering, so residents and dismissed players must not be
    // among them.
    return std::make_unique<Match>(next, limits, names);
}

void Match::End(uint16_t winner) {
    // `over` keeps Step from ending the match twice and stops timed revivals; `peaceful` stops
    // further blows.
    stage.over = stage.peaceful = true;
    stage.Broadcast(FromServer::DisplayTimer{});
    for (Player* player : stage.players) {
        if (!player->entered) continue;
        bool won = player->team == winner;
        if (!player->spectator && contested) {
            if (winner) ++(won ? player->character.Wins : player->character.Losses);
            Reward(*player, won ? 30 : 10, false);
        }
        player->Send(FromServer::MissionClear{won, GetTime()});
        player->Send(FromServer::PvpMissionCleared{});
    }
    // BringBack does nothing once the stage is over, so Revive is called directly, and with the
    // same number of lives, so that none is spent.
    for (Player* player : stage.players)
        if (player->lives) player->Revive(player->lives); // revives who still waits for it
    stage.realm.characters.Save();
}

}
