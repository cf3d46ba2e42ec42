/*
 * Shows a page number and reports where the player wants to go; shown changes only when the owner
 * answers with Set.
 */
#include "gui/slots/Pager.h"

#include "base/StringUtil.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

Pager::Pager(View parent, std::function<void(int)> turn)
    : arrows(L"Pager",
          {{L"/LeftArrowButton", On::Click, [=, this] { turn(shown - 1); }},
              {L"/RightArrowButton", On::Click, [=, this] { turn(shown + 1); }}},
          parent) {
    arrows.Show();
}

void Pager::Set(int page, int entries, int entriesPerPage) {
    // Rounds up: with 10 a page, 20 entries give 19 / 10 + 1 = 2 pages and 21 give 3.
    int pages = std::max(entries - 1, 0) / entriesPerPage + 1;
    shown = page;
    arrows.At(L"/Page").SetText(Format(L"%d / %d", page + 1, pages));
    arrows.At(L"/LeftArrowButton").SetEnabled(page > 0);
    arrows.At(L"/RightArrowButton").SetEnabled(page + 1 < pages);
}

}
