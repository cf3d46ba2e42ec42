#pragma once

#include "Info/ItemInfo.h"

#include <optional>

namespace Kesk::Vorxen::Practice {

class Player;
class Stage;

// The items that a battleground offers now and then. A player carries one at a time, outside his bags.
class PvpItems {
public:
    explicit PvpItems(Stage& stage) : stage(stage) {}

    void Introduce(Player& to) const;
    void Step(float seconds);

    // False when the player carries none.
    bool Use(Player& player);
    void Drop(const Player& player);

private:
    struct Lying {
        uint32_t serial, item;
        Math::Vector3 position;
    };
    struct Carried {
        const Database::Info::ItemInfo* item;
        int uses;
    };

    void WashUp();
    void PickUp(Player& player);

    Stage& stage;
    float untilNext = 5;
    std::optional<Lying> lying;
    std::map<uint32_t, Carried> carried; // by player
};

}
