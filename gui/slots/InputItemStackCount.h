#pragma once

#include "gui/core/Dialog.h"
#include "gui/slots/Cursor.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Asks, next to the mouse, how many items of a stack are wanted, and then lets the player carry them.
class InputItemStackCount : public Dialog {
public:
    InputItemStackCount();
    void Ask(const Drag& drag);

private:
    void Accept();

    Drag drag;
};

}
