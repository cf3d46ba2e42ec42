#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Kesk::Vorxen::Practice {

class Actor;
class Player;
class Stage;

// What a stage is played for. These are the rules of one where nothing is at stake.
class Rules {
public:
    explicit Rules(Stage& stage) : stage(stage) {}
    virtual ~Rules() = default;

    // A client tells how far it has loaded. At 1 it is answered and let in.
    virtual void Loading(Player& player, float progress);

    // The player has been told everything else.
    virtual void Entered(Player&) {}

    // The player is no longer among the stage's.
    virtual void Left(Player&) {}

    // An awaited player won't come.
    virtual void GaveUp(const std::wstring& /*name*/) {}

    // A player, monster or crate has no health left, and all have been told so.
    virtual void Fell(Actor& /*victim*/, Actor* /*killer*/) {}

    // The player wants to spend a spare life.
    virtual void AskedToRevive(Player&) {}

    // A player's command, before it is carried out; true suppresses it.
    virtual bool Commanded(Player&, int32_t /*command*/) { return false; }

    virtual void Step(float /*seconds*/) {}

    // What the stage that follows is played for, if that depends on this one.
    virtual std::unique_ptr<Rules> Renew(Stage& /*next*/) const { return nullptr; }

protected:
    Stage& stage;
};

}
