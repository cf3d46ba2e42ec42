#pragma once

#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

// One side of the game for one player in one stage: it binds the requests that belong to it. Each is a file in topics/.
// Residents have all topics too, and play a client there with Hear and Request.
class Topic {
public:
    virtual ~Topic() = default;

    // The player has been shown the stage.
    virtual void Entered() {}

    // Somebody, perhaps he himself, has just been told that the player is there.
    virtual void Introduce(Player& /*to*/) {}

    // He is about to leave the stage.
    virtual void Leaving() {}

    // A monster or crate that has fallen is gone.
    virtual void Destroyed(const Actor&) {}

    // The stage is cleared, and everybody still stands in it.
    virtual void Cleared() {}

    // A state of his action that the fight leaves alone, such as CREATENPC.
    virtual void StateBegan(const Info::ActionInfo::State&) {}

    virtual void Step(float /*seconds*/) {}

protected:
    explicit Topic(Player& player) : player(player) {}

    // Who still loads is heeded only where he asks for what he needs for that.
    template <class Message> void On(auto handler, bool alsoLoading = false) {
        bindings.On<Message>([this, alsoLoading, handler = std::move(handler)](const Message& message) {
            if (player.entered || alsoLoading) handler(message);
        });
    }

    Player& player;
    Character& character = player.character;
    Stage& stage = player.stage;

private:
    Kesk::Net::Bindings bindings{player.GetRequests()};
};

void AddTopics(Player& player);

}
