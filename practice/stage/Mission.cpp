/*
 * Runs an island from the first arrival to the result. Entered starts the clocks, and from then on
 * Step looks at the boss, the fallen, a defeat and the gate, in that order. Fell gathers the
 * bounty, the broken crates and the gravestones. When no monster is left the gate opens, and one
 * living person standing in it wins for the whole team; when all people present are out, the
 * island is lost. Both ways lead to End, which pays, reports and saves, and whose stage.over stops
 * further steps.
 */
#include "practice/stage/Mission.h"

#include "base/Find.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Mind.h"
#include "practice/stage/NonPlayer.h"
#include "practice/stage/Stage.h"
#include "practice/stage/Topic.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The numbers are sent as they are in PlayEvent: GateOpens is 2 and BossAppears 3. A new name in
// between would shift those after it.
enum Event { Begin = 1, GateOpens, BossAppears }; // in the island's event file
using FromServer::AddMinimapPing, FromServer::DisplayText, FromServer::DisplayTimer;
constexpr uint32_t GatePing = 1, StonePing = 2;
constexpr int32_t Lord = 5; // the kind of boss whose health stands above the field
constexpr float LongestTime = 3600, ContinueTime = 10;
constexpr float GateTime = 8;    // for the boss's drops and the glance at the open gate
constexpr float ResultTime = 12; // after which nothing stands before the scene

// Also one that is still falling.
bool IsMonster(const Actor* actor) { return actor->type == Constants::NonPlayer && actor->team == Seat::Monsters; }

bool IsPerson(const Player* player) { return !player->resident && player->IsPresent(); }

void ExplainSecrets(Player& player) {
    if (!std::exchange(player.character.KnowsSecrets, true))
        player.Send(DisplayText{DisplayText::Mission, Locale::LocalizeText(L"$Practice.Secrets$")});
}

// The licence beyond the last island opens no stage, so it isn't announced. It lets the player watch the ending again.
void FinishStory(Player& player, StageLocation beyond) {
    player.character.AddLicense(beyond);
    auto& classes = player.GetAccount().CharacterLicenses;
    // Only an account without any class licence gets the new class, so finishing the story again
    // adds nothing.
    if (!classes.empty()) return;
    classes.push_back(Constants::SlimeCharacter);
    player.Send(FromServer::AcquireCharacterLicense{Constants::SlimeCharacter});
    player.Send(DisplayText{DisplayText::Mission, Locale::LocalizeText(L"$Practice.NewHero$")});
}

}

// Fallen monsters count until they are removed from the stage, so the gate stays shut while the
// last one is still falling.
int Mission::CountMonsters() const { return int(std::ranges::count_if(stage.GetActors(), IsMonster)); }

void Mission::Entered(Player& player) {
    if (player.resident) return;
    player.Send(FromServer::PlayEvent{Begin});
    if (stage.over) return player.Send(FromServer::MissionClear{won, 0, cratesBroken});
    for (Player* other : stage.players) {
        // While the bounty is 0, each newcomer restarts the clock of all people present. Later
        // only the newcomer's own clock starts.
        const bool setOutTogether = IsPerson(other) && !bounty;
        if (other != &player && !setOutTogether) continue;
        arrivals[other->serial] = stage.timers.GetTime();
        other->Send(DisplayTimer{DisplayTimer::CountUp, LongestTime});
    }
    if (gateOpen) ShowGate(player);
    else player.Send(FromServer::DisplayTextEvent{DisplayText::Mission, 1, float(CountMonsters())});
    if (bossMet && !gateOpen) player.Send(FromServer::PlayEvent{BossAppears});
}

void Mission::ShowGate(Player& player) const {
    player.Send(FromServer::PlayEvent{GateOpens});
    ShowWay(player);
}

// A player who has fallen must find back to his gravestone first.
void Mission::ShowWay(Player& player) const {
    // Both pings are cleared first, so this can be called after any change. A gravestone goes
    // before the gate, and with neither no ping remains.
    for (int32_t ping : {GatePing, StonePing}) player.Send(FromServer::RemoveMinimapPing{ping});
    if (const auto* stone = Find(gravestones, player.serial))
        for (uint32_t type : {AddMinimapPing::Standing, AddMinimapPing::Arrow})
            player.Send(AddMinimapPing{StonePing, *stone, type});
    else if (gateOpen) player.Send(AddMinimapPing{GatePing, stage.info.LocationCenters.at(0), AddMinimapPing::Arrow});
}

void Mission::WatchFallen() {
    // The erase succeeds once for each gravestone, so the way is shown anew only in the first step
    // after a revival.
    for (Player* player : stage.players)
        if (player->IsAlive() && gravestones.erase(player->serial)) ShowWay(*player);
}

void Mission::Fell(Actor& victim, Actor* killer) {
    if (Player* player = stage.FindPlayer(victim.serial)) {
        stage.Broadcast(FromServer::PlayerDied{victim.serial, killer ? killer->serial : 0});
        player->LeaveTombstone();
        gravestones[victim.serial] = victim.position;
        ShowWay(*player);
    } else if (victim.type == Constants::Misc) // empty crates don't count
        cratesBroken += !GetData().miscInfoManager.Retrieve(victim.kind)->Items.empty();
    else if (victim.team == Seat::Monsters) {
        // The cast relies on players and crates having been sorted out above. Each person present
        // gains the full experience and half goes to the bounty, rounded down: 25 adds 12.
        uint32_t experience = static_cast<NonPlayer&>(victim).info.Exp;
        bounty += experience / 2;
        for (Player* hero : stage.players)
            if (IsPerson(hero)) hero->Gain(experience);
    }
}

void Mission::AskedToRevive(Player& player) {
    // Without lives the request is ignored; 0 - 1 would arrive in Revive as 65535.
    if (player.lives) player.Revive(player.lives - 1);
}

void Mission::Step(float seconds) {
    if (arrivals.empty() || stage.over) return;
    WatchBoss();
    WatchFallen();
    WatchDefeat(seconds);
    // WatchDefeat may just have ended the island, and a win must not follow a loss in the same
    // step.
    if (!stage.over) WatchGate();
}

void Mission::WatchBoss() {
    for (const Actor* actor : stage.GetActors()) {
        if (bossMet || !IsMonster(actor) || static_cast<const NonPlayer*>(actor)->info.NpcType < Lord) continue;
        // A boss counts as met when its mind first has an enemy, not when it merely stands on the
        // island.
        bossMet = actor->mind && actor->mind->HasEnemy();
        if (bossMet) stage.Broadcast(FromServer::PlayEvent{BossAppears});
    }
}

void Mission::WatchGate() {
    // Once open, the gate stays open, even if monsters appear afterwards. The exchange below is
    // true in one step only.
    const int left = gateOpen ? 0 : CountMonsters();
    const bool opens = !left && !std::exchange(gateOpen, true);
    const Math::Vector4& gate = stage.info.Locations.at(0);
    for (Player* player : stage.players) {
        if (!IsPerson(player)) continue;
        if (opens) ShowGate(*player);
        auto [x, y, z] = player->position;
        // The vector holds the gate's least x and z, then its greatest x and z.
        const bool isThere = player->IsAlive() && x >= gate.x && z >= gate.y && x <= gate.z && z <= gate.w;
        double& sparedUntil = sparedAtGate[player->serial];
        // If the gate opens at 100 s, a person standing in it is taken at 108. Stepping out clears
        // the wait, so coming back at 104 ends the island at once. The time of a fallen player is
        // pushed on until the revival.
        if (opens || !player->IsAlive()) sparedUntil = stage.timers.GetTime() + GateTime;
        else if (!isThere) sparedUntil = 0;
        if (isThere && !left && stage.timers.GetTime() >= sparedUntil) return End(true);
        if (!std::exchange(waitsAtGate[player->serial], isThere) && isThere && left)
            player->Send(DisplayText{DisplayText::Mission,
                Locale::LocalizeText(L"$Practice.GateShut$", {{L"Runtime.Count", std::to_wstring(left)}})});
    }
}

// Ends the island when all people are out. Residents don't count: nobody wants to watch them fight on.
void Mission::WatchDefeat(float seconds) {
    auto people = stage.players | std::views::filter(IsPerson);
    auto isOut = [](const Player* player) { return !player->IsAlive() && (!player->lives || player->gaveUp); };
    // With nobody present, all_of would be true and lose the island. Ending the wait here also
    // gives the next defeat its full 10 seconds.
    if (people.empty() || !std::ranges::all_of(people, isOut)) return untilDefeat.End();
    if (std::ranges::all_of(people, &Player::gaveUp)) return End(false);
    if (!untilDefeat.IsOn()) {
        untilDefeat.Begin(ContinueTime);
        stage.Broadcast(FromServer::AskContinueStage{});
    }
    if (untilDefeat.Update(seconds)) End(false);
}

void Mission::End(bool success) {
    // Being peaceful also takes the targets from all minds, so nobody strikes on during the
    // result.
    stage.over = stage.peaceful = true;
    won = success;
    for (int32_t ping : {GatePing, StonePing}) stage.Broadcast(FromServer::RemoveMinimapPing{ping});
    stage.Broadcast(DisplayTimer{});
    StageLocation next{stage.location.StageGroupHash, uint16_t(stage.location.Level + 1)};
    for (Player* player : stage.players) {
        if (!success || !IsPerson(player)) continue;
        player->Pay(bounty);
        for (const auto& topic : player->topics) topic->Cleared();
        if (cratesBroken < FindOrEmpty(stage.info.values, L"secretFound"))
            player->timers.After(ResultTime, [player] { ExplainSecrets(*player); });
        // Levels count from 0: in a group of five stages, level 3 gives the licence for 4, and
        // level 4 leads beyond the last.
        if (next.Level < stage.group.Stages.size()) player->AddLicense(next);
        else if (stage.group.GameType == Islands) FinishStory(*player, next);
    }
    for (Player* player : stage.players)
        if (const double* arrival = Find(arrivals, player->serial))
            player->Send(FromServer::MissionClear{success, float(stage.timers.GetTime() - *arrival), cratesBroken});
    // After MissionClear, or the clients would show a revival by coin.
    for (Player* player : stage.players) player->Revive(player->lives);
    for (Actor* actor : stage.GetActors())
        if (IsMonster(actor)) stage.Remove(*actor, true);
    // Comes last, so that the pay and the licences given above are saved too.
    stage.realm.characters.Save();
}

}
