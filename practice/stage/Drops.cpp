/*
 * Keeps the items lying on a stage and gives each to the first player near enough who has room for
 * it. Step ages the drops and takes off the list those that PickUp has given away.
 */
#include "practice/stage/Drops.h"

#include "net/protocol/stage/Items.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

constexpr float ArmLength = 48, ShowTime = 0.6f; // so that a drop is seen before it is taken

static FromServer::CreateItem Describe(const Drops::Drop& drop) {
    return {drop.serial, drop.item.Id, drop.position, {1, 0, 0}};
}

void Drops::Add(const ItemSlot& item, Math::Vector3 position, const Player* dropper) {
    lying.push_back({stage.MakeSerial(), item, {position.x, 0, position.z}, dropper ? dropper->serial : 0});
    stage.Broadcast(Describe(lying.back()));
}

void Drops::Introduce(Player& to) const {
    for (const Drop& drop : lying) to.Send(Describe(drop));
}

void Drops::Step(float seconds) {
    for (auto drop = lying.begin(); drop != lying.end();)
        drop = (drop->age += seconds) > ShowTime && PickUp(*drop) ? lying.erase(drop) : drop + 1;
}

bool Drops::PickUp(Drop& drop) {
    for (Player* player : stage.players) {
        if (player->resident || !player->IsPresent() || !player->IsAlive()) continue;
        if (Math::Length(drop.position - player->position) > ArmLength) {
            // Once the dropper has been farther away than ArmLength the mark is cleared, and from
            // then on he can take the item like anybody else.
            if (drop.dropper == player->serial) drop.dropper = 0;
        } else if (drop.dropper != player->serial) {
            if (player->Give(drop.item.Id, drop.item.Stacked, drop.item.Instance)) {
                stage.Broadcast(FromServer::DestroyObject{drop.serial, Constants::Item});
                return true;
            }
            // The set remembers who was told, or a player with full bags would get the message at
            // each step beside the drop.
            if (drop.refused.insert(player->serial).second) player->Refuse(Errors::ErrorCode(L"InventoryFull"));
        }
    }
    return false;
}

}
