/*
 * Declares the actors that no player owns; both refer to their records without copying them, so
 * the records must outlive them.
 */
#pragma once

#include "practice/stage/Actor.h"

namespace Kesk::Vorxen::Practice {

// A monster, a townsperson or a familiar.
class NonPlayer : public Actor {
public:
    NonPlayer(Stage& stage, const Info::NonPlayerInfo& info);

    // Wider than the boss that Mission announces, which needs an NpcType of at least 5.
    bool IsBoss() const { return info.NpcType != 0; }
    void Introduce(Player& to) const override;

    const Info::NonPlayerInfo& info;

private:
    Status Calculate() const override;
    bool Flinches() const override { return !IsBoss(); }
    void Rest() override;
    void Step(float seconds) override;

    int partySize = 1; // its health grows with it
};

class Crate : public Actor {
public:
    Crate(Stage& stage, const Info::MiscInfo& info);

    void Introduce(Player& to) const override;

private:
    // A record without health still gives 1.
    Status Calculate() const override { return {.maxHp = std::max(1.f, float(info.Hp))}; }
    void Fall(Actor* killer) override;

    const Info::MiscInfo& info;
};

}
