#pragma once

#include "gui/core/Dialog.h"
#include "gui/slots/Cursor.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Asks, next to the mouse, how many items of a stack are wanted, and then lets the player carry them.
class InputItemStackCount : public Dialog {
public:
    InputItemStackCount();

    // A single item needs no question, nor a stack that is wanted whole.
    void Pick(const Drag& drag, bool whole);

private:
    void Accept();

    Drag drag;
};

}
