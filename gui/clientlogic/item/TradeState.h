#pragma once

#include "gui/clientlogic/item/Inventory.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The trade with another player, while `doing.trading`.
class TradeState : public Feature {
public:
    static constexpr size_t MaxItems = 10;

    struct Offer {
        std::vector<ItemStack> items;
        uint32_t money = 0;
        bool ready = false;
    };

    explicit TradeState(StageState& state);
    void BeginStage() override { Clear(); }

    void RequestTrade(uint32_t serial);
    void RequestAddTradeItem(const HeldItem& item);
    void RequestTradeMoney(uint32_t money);
    void RequestReadyToTrade();
    void Cancel();

    Offer own, other;
    std::wstring partnerName;

    Signal<> changed;
    Signal<bool& /*busy*/> starting; // set it to refuse the trade

private:
    void StartTrade(uint32_t serial);
    void AddTradeItem(uint32_t serial, const ItemStack& stack);
    void CompleteTrade(uint32_t result);
    Offer& ChangeOffer(uint32_t serial);
    void Clear();

    uint32_t partnerSerial = 0;
    std::vector<HeldItem> offered;
    std::optional<ItemPosition> pending;
};

}
