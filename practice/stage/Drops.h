#pragma once

#include "base/Math.h"
#include "net/protocol/ItemRecords.h"

#include <set>

namespace Kesk::Vorxen::Practice {

class Player;
class Stage;

// The items that lie in a stage until a player comes near.
class Drops {
public:
    struct Drop {
        uint32_t serial;
        ItemSlot item;
        Math::Vector3 position;
        uint32_t dropper; // a player who must walk away before taking it again
        float age = 0;
        std::set<uint32_t> refused = {}; // players who were told that their bags are full
    };

    explicit Drops(Stage& stage) : stage(stage) {}

    // Ignores the item's Position.
    void Add(const ItemSlot& item, Math::Vector3 position, const Player* dropper = nullptr);
    void Introduce(Player& to) const;
    void Step(float seconds);

    const std::vector<Drop>& GetAll() const { return lying; }

private:
    bool PickUp(Drop& drop);

    Stage& stage;
    std::vector<Drop> lying;
};

}
