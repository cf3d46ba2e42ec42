#pragma once

#include "net/protocol/PvpRecords.h"
#include "practice/stage/PvpItems.h"
#include "practice/stage/Rules.h"

#include <set>

namespace Kesk::Vorxen::Practice {

// Two teams against each other: until one has no lives left, or in a battleground to its goal or the end of its time.
class Match : public Rules {
public:
    using Limits = PvpRoomInfo::BattleGroundInfoType;

    // The match begins when the awaited players have loaded.
    Match(Stage& stage, Limits limits, std::set<std::wstring> awaited);

private:
    void Loading(Player& player, float progress) override;
    void Entered(Player& player) override;
    void Left(Player& player) override;
    void GaveUp(const std::wstring& name) override { awaited.erase(name); }
    void Fell(Actor& victim, Actor* killer) override;
    void AskedToRevive(Player& player) override;
    bool Commanded(Player& player, int32_t command) override;
    void Step(float seconds) override;
    std::unique_ptr<Rules> Renew(Stage& next) const override;

    bool IsBattleGround() const;
    float GetTime() const;
    void Gather();
    void CatchUp(Player& latecomer) const;
    void BringBack(uint32_t serial);
    void Reward(Player& player, int points, bool withCoins);
    void End(uint16_t winner); // 0 for none

    const Limits limits;
    std::set<std::wstring> awaited;
    std::set<uint32_t> loaded;
    bool gathered = false, contested = false; // a victory over nobody pays nothing
    std::optional<double> start;
    std::map<uint32_t, int32_t> kills, deaths; // by serial
    std::map<uint16_t, int> scores;            // by team
    PvpItems items{stage};
};

}
