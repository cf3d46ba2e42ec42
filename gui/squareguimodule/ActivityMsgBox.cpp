/*
 * Lets the player read an item's text page by page. Using the item looks up its message by Id,
 * copies the pages and opens the dialog; the arrows change the page and invalidate the dialog, and
 * Refresh writes what is seen.
 */
#include "gui/squareguimodule/ActivityMsgBox.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/core/Column.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

ActivityMsgBox::ActivityMsgBox(StageGUIBase& gui)
    : StageDialog(gui, L"MsgActivityWindow",
          {
              {L"/Ok.Button", On::Click, [this] { Hide(); }},
              {L"/LeftArrowButton", On::Click, [this] { Turn(-1); }},
              {L"/RightArrowButton", On::Click, [this] { Turn(1); }},
          }) {
    Hear(state.inventory.uses[L"MsgActivity"], [this](const HeldItem& item) { OnShow(item.stack.info->Id.text); });
}

void ActivityMsgBox::OnShow(const std::wstring& key) {
    const auto* message = Find(DisplayDatabase::Instance().MsgActivityItemInfos, key);
    if (!message) return Log(Level::Trace, L"[%s] 해당하는 Key값을 가진 ActivityMsg가 없습니다.", key);
    // A message without pages must not open the dialog, because Refresh reads a page and Turn
    // needs an upper bound of at least 0.
    if (message->MsgList.empty()) return;
    pages = message->MsgList;
    page = 0;
    GetRoot().SetText(LocalizeText(message->MainTitle));
    Show();
}

void ActivityMsgBox::Turn(int step) {
    // With 3 pages the index stays from 0 to 2, so a step past either end changes nothing.
    page = std::clamp(page + step, 0, int(pages.size()) - 1);
    Invalidate();
}

void ActivityMsgBox::Refresh() {
    Column(4).AddText(At(L"/Msg/Text"), LocalizeText(pages[page]), 0);
    At(L"/Msg").SetValue(0);
    At(L"/Count").SetText(Format(L"%d/%d", page + 1, pages.size()));
    At(L"/LeftArrowButton").SetEnabled(page > 0);
    At(L"/RightArrowButton").SetEnabled(page + 1 < int(pages.size()));
}

}
