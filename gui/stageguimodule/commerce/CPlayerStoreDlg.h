#pragma once

#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/slots/CMoneyDlg.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A player's store, for who lays it out, who keeps it and who looks into it.
class CPlayerStoreDlg : public StageDialog {
public:
    explicit CPlayerStoreDlg(StageGUIBase& gui);

    // Only asks to close: the window goes with the store.
    void Hide() override { store.ClosePlayerStore(); }

private:
    void Update(float seconds) override;
    void Refresh() override;
    void FollowStore();
    void LayOut();
    PlayerStore::Good GetGood(size_t slot) const;
    std::wstring GetOwnersTitle() const;

    void AddSellItem(size_t slot, const Drag& drag);
    void PressMainButton();
    void AskToBuy();
    void CheckGoods();
    void OpenPlayerStore();

    PlayerStore& store = state.store;
    PlayerStore::Role role = PlayerStore::None;
    uint32_t owner = 0;
    Math::Vector3 begunAt;
    std::deque<Slot> slots;
    std::optional<size_t> selected;
    MoneyField price{At(L"/Below/MoneyBack/Price")}, afterRate{At(L"/Below/MoneyBack/SalePrice")};
    CMoneyDlg priceInput;
    size_t awaitsPrice = 0;                      // while that window is open
    std::deque<std::pair<size_t, Drag>> dropped; // while the server was to answer; each has its own question
};

}
