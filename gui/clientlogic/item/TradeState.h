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
    void Update(float seconds) override;

    void RequestTrade(uint32_t serial);
    void RequestAddTradeItem(const HeldItem& item);
    void RequestTradeMoney(uint32_t money);
    void RequestReadyToTrade();
    void Cancel();

    // Not within a second after the partner changed his offer: the player shall see what he agrees to.
    bool MayAgree() const;

    static constexpr size_t Money = MaxItems;

    Offer own, other;
    std::optional<size_t> news; // what the other has changed last: the number of an item, or Money
    std::wstring partnerName;

    Signal<> changed;
    Signal<const Offer& /*given*/, const Offer& /*received*/> done;
    Signal<bool& /*busy*/> starting; // set it to refuse the trade

private:
    void StartTrade(uint32_t serial);
    void AddTradeItem(uint32_t serial, const ItemStack& stack);
    void CompleteTrade(uint32_t result);
    bool IsReceived(const ItemStack& stack) const;
    void Agreed(uint32_t serial);
    Offer& ChangeOffer(uint32_t serial);
    void Clear();

    uint32_t partnerSerial = 0, offerFrom = 0; // offerFrom: whose offer came before the trade began
    std::vector<HeldItem> offered;
    std::vector<ItemPosition> asked; // places that the server hasn't confirmed as offered yet
    CoolDown look;
    int otherChanges = 0, agreedTo = 0; // agreedTo: the otherChanges that the player had seen
};

}
