#pragma once

#include "gui/clientlogic/item/Shop.h"
#include "gui/slots/ItemRow.h"
#include "gui/slots/Keeper.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/Pager.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A merchant's goods, a mirror to try them on, and a place for what the player sells.
class CShopDlg : public StageDialog {
public:
    explicit CShopDlg(StageGUIBase& gui);

    // Only asks to leave: the window goes when the server agrees.
    void Hide() override { state.shop.RequestLeaveShop(); }

private:
    static constexpr int PageSize = 8;

    void Refresh() override;
    void ShowShop();
    void SelectTab(int key);
    void ShowPage(int wanted);
    const ItemInfo* GetItem(int row) const;
    void SelectItem(int row);
    void Buy(const ItemInfo* item);
    void AskToBuy(const ItemInfo* item);
    void AskToSell(const HeldItem& item);
    void ResetPreviewEquipment();
    void Dress();

    std::vector<const ItemInfo*> goods; // of the tab
    int page = 0, selected = -1;
    std::deque<ItemRow> rows;
    std::deque<MoneyField> prices;
    Pager pager{At(L"/Pager"), [this](int wanted) { ShowPage(wanted); }};
    std::optional<Keeper> preview;
    std::map<int, uint32_t> triedOn; // by part, over what is worn
};

}
