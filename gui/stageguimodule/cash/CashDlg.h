#pragma once

#include "base/Wait.h"
#include "gui/slots/ItemRow.h"
#include "gui/slots/Pager.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The bags that a purchase fills: packages of one item share a place as far as they stack.
int CountNeededSlots(const CashItem& purchase);

// Who can use it, how long it lasts and how many it holds.
std::wstring Explain(const CashItem& purchase, const ItemInfo& item);

// What was bought in the web shop, or came as a present, and waits to be taken into the bags.
class CashDlg : public StageDialog {
public:
    explicit CashDlg(StageGUIBase& gui);
    void Hide() override;

private:
    enum Tab { Bought, Presents };

    void Update(float seconds) override;
    void Refresh() override;
    void Open();
    void RequestCashItemList(int wantedTab, int wantedPage);
    void SetCashItems(const std::vector<CashItem>& items, int total);
    void AskToMove();
    void CashItemMoved(uint32_t result, const std::vector<ItemSlot>& items);
    void Await(const wchar_t* text);

    int tab = Bought, pages[2] = {}, totals[2] = {};
    std::vector<CashItem> entries;
    size_t selected = SIZE_MAX;
    bool opening = false; // the presents are counted first
    std::deque<ItemRow> rows;
    Pager pager{At(L"/Pager"), [this](int page) { RequestCashItemList(tab, page); }};

    const wchar_t* waitText = nullptr;
    Wait patience;
    float sinceClick = 0;
    int waitBox = 0, moveBox = 0;
};

}
