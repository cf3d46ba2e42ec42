/*
 * Lays one item at a time on the floor of a stage whose group has UseItem set, for players who
 * carry none. Step counts down to WashUp, which puts out the item, and calls PickUp for a player
 * within reach, which moves it from lying to carried. Use spends what is carried and Drop loses
 * it, both by the player's serial. Introduce repeats both states to a newcomer.
 */
#include "practice/stage/PvpItems.h"

#include "net/protocol/stage/Items.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

constexpr float Period = 20, Reach = 36;

void PvpItems::Introduce(Player& to) const {
    if (lying)
        to.Send(FromServer::CreateItem{.objectserial = lying->serial,
            .itemname = lying->item,
            .position = lying->position,
            .direction = {1, 0, 0}});
    for (const auto& [serial, held] : carried) to.Send(FromServer::AcquirePvPItem{{serial, held.item->Id.hash}});
}

void PvpItems::Step(float seconds) {
    if (!stage.group.UseItem) return;
    if ((untilNext -= seconds) <= 0) WashUp();
    // PickUp empties lying, so it is tested anew for each player: the first in the list's order
    // gets the item, not the nearest.
    for (Player* player : stage.players)
        if (lying && player->IsPresent() && player->IsAlive() && !player->resident &&
            !carried.contains(player->serial) && Math::Length(player->position - lying->position) <= Reach)
            PickUp(*player);
}

void PvpItems::WashUp() {
    untilNext = Period;
    auto drawFrom = [&](const auto& list) { return list.at(stage.random() % list.size()); };
    for (const auto& [info, table, chances] : GetData().stageInfoManager.itemStageInfoContainer.Index) {
        if (info->Name.hash != stage.info.Id.hash || !table) continue;
        if (lying) stage.Broadcast(FromServer::DestroyObject{lying->serial, Constants::Item, true});
        // Draws a row first, then an item from it: with rows of 1 and 4 items, the lone one comes
        // up about half the time and each of the others one time in eight.
        lying = {stage.MakeSerial(), drawFrom(drawFrom(table->Table)), drawFrom(info->DropPosition)};
        stage.Broadcast(FromServer::CreateItem{.objectserial = lying->serial,
            .itemname = lying->item,
            .position = lying->position,
            .direction = {1, 0, 0}});
    }
}

void PvpItems::PickUp(Player& player) {
    const auto* item = GetData().itemInfoManager.Retrieve(lying->item);
    carried[player.serial] = {item, int(item->MaxUse)};
    stage.Broadcast(FromServer::DestroyObject{lying->serial, Constants::Item});
    stage.Broadcast(FromServer::AcquirePvPItem{{player.serial, lying->item}});
    // A client ignores the first use of an item that has several.
    if (item->MaxUse > 1) stage.Broadcast(FromServer::UsePvPItem{{player.serial, lying->item}});
    lying.reset();
}

bool PvpItems::Use(Player& player) {
    Carried* held = Find(carried, player.serial);
    if (!held) return false;
    stage.Broadcast(FromServer::UsePvPItem{{player.serial, held->item->Id.hash}});
    player.Consume(*held->item);
    // Two uses go to 1 and then to 0, where the entry is erased. held points into the map, so this
    // has to come last.
    if (--held->uses <= 0) carried.erase(player.serial);
    return true;
}

void PvpItems::Drop(const Player& player) {
    if (carried.erase(player.serial)) stage.Broadcast(FromServer::DropPvPItem{player.serial});
}

}
