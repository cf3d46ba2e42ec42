#pragma once

#include "gui/clientlogic/item/TradeState.h"
#include "gui/slots/CMoneyDlg.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The offers of a trade, the partner's above the player's.
class CExchangeDlg : public StageDialog {
public:
    explicit CExchangeDlg(StageGUIBase& gui);

private:
    // One side's name, money and items.
    class TradeSlotTable {
    public:
        TradeSlotTable(View side, const Slot::Handlers& handlers);
        void Set(const std::wstring& title, const TradeState::Offer& offer, const Inventory& inventory,
            std::optional<size_t> lit);

    private:
        View side;
        MoneyField money;
        std::deque<Slot> slots;
    };

    void Refresh() override;
    void FollowTrade();
    void Report(const TradeState::Offer& given, const TradeState::Offer& received);
    void Offer(const Drag& drag);

    TradeState& trade = state.trade;
    TradeSlotTable other{At(L"/AnotherTradeWindow"), {}};
    TradeSlotTable own{At(L"/MyTradeWindow"), {.drop = [this](const Drag& drag) { Offer(drag); }}};
    CMoneyDlg moneyInput;
};

}
