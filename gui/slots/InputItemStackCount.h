#pragma once

#include "gui/slots/Cursor.h"
#include "gui/slots/NumberDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Asks, next to the mouse, how many items of a stack shall stay where they were dropped.
class InputItemStackCount : public NumberDialog {
public:
    InputItemStackCount();

    // A single item needs no question, nor a stack that was taken whole or changes places with what lies there.
    void Ask(const Drag& drag, const ItemStack& there, std::function<void(int count)> answer);

private:
    void Accept();

    int most = 0;
    std::function<void(int)> answer;
};

}
