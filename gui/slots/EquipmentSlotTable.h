#pragma once

#include "gui/core/Dialog.h"
#include "gui/slots/Slot.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What somebody wears, around an armour stand: a tab for equipment and one for costumes. It takes 236 x 268 pixels
// at the left top of its parent. Without handlers it can only be looked at.
class EquipmentSlotTable {
public:
    EquipmentSlotTable(View parent, std::function<SlotContent(uint8_t position)> source,
        std::function<Slot::Handlers(uint8_t position)> handlers = {});

private:
    Dialog tabs;
    std::deque<Slot> slots;
};

}
