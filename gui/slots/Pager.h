#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Two arrows with the number of the page between them; it fills the width of its parent.
class Pager {
public:
    // The command hears which page the player wants, counted from 0.
    Pager(View parent, std::function<void(int page)> turn);

    // An empty list has one page.
    void Set(int page, int entries, int entriesPerPage);

private:
    Dialog arrows;
    int shown = 0;
};

}
