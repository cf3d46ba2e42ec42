#pragma once

#include "base/Find.h"
#include "gui/slots/ItemRow.h"
#include "gui/slots/Pager.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the heroes of an account leave cash items for each other. A position's bag is its page.
class CashItemStorageDlg : public StageDialog {
public:
    explicit CashItemStorageDlg(StageGUIBase& gui);
    void Hide() override;

private:
    void Refresh() override;
    void ReceiveAnswers();
    void RequestPage(int wanted);
    ItemStack GetEntry(ItemPosition position) const { return FindOrEmpty(entries, position); }
    void Push(const Drag& drag, ItemPosition to);
    void Pop(ItemPosition from, ItemPosition to);

    uint8_t page = 0;
    std::map<ItemPosition, ItemStack> entries; // of all pages that were seen
    std::deque<ItemRow> rows;
    Pager pager{At(L"/Pager"), [this](int wanted) { RequestPage(wanted); }};
};

}
