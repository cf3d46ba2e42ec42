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

    // `to` has just been told that the player is there. It may be the player himself.
    virtual void Introduce(Player& /*to*/) {}

    // The player is about to leave the stage.
    virtual void Leaving() {}

    // A monster or crate that has fallen is gone.
    virtual void Destroyed(const Actor&) {}

    // The stage is cleared, and everybody still stands in it.
    virtual void Cleared() {}

    // The player's action has come to a state that Actor doesn't handle, such as CREATENPC.
    virtual void StateBegan(const Info::ActionInfo::State&) {}

    virtual void Step(float /*seconds*/) {}

protected:
    explicit Topic(Player& player) : player(player) {}

    // Binds a request. While the player loads it is ignored, unless it is one that loading needs.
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
