#pragma once

#include "base/Signal.h"
#include "gui/clientlogic/item/ItemStack.h"
#include "net/protocol/ItemRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What the player carries with the mouse.
struct Drag {
    enum Source { Bag, Equipment, QuickSlot, Skill, Bank, CashStorage };

    Source source = Bag;
    ItemPosition position = {}; // in the inventory, the bank or the cash storage
    ItemStack stack = {};       // all that lay there when it was picked
    int count = 0;              // how many of them are carried
    bool whole = false;         // the player wants no question how many
    uint32_t id = 0;            // the number of the quick slot, or the hash of the skill's group
    std::wstring image = {};    // empty for the item's own
    bool usable = true;
};

// The one drag that there is. Its picture follows the mouse, and a slot ends it when it takes the drop.
namespace Cursor {

void Begin(const Drag& drag);
void End();

// Null when nothing is carried.
const Drag* Get();

// For the window that a drag came from, when it is over: let go over the scene, or over a place of the inventory. A
// quick slot that is dropped on a bag counts as dropped outside.
inline Signal<const Drag&> droppedOutside;
inline Signal<const Drag&, ItemPosition> droppedInInventory;

}

}
