#pragma once

#include "gui/clientlogic/item/EnchantSystem.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The visit to a non-player: merchant, banker, smith. Its windows show while `GetType` is theirs.
class Shop : public Feature {
public:
    // Lists 0 to 5 are the parts from weapon to foot.
    enum List { Accessories = 6, Components = 8, Remote = 10 };

    explicit Shop(StageState& state);
    void BeginStage() override;

    Constants::ShopType GetType() const { return type; }
    bool IsMerchant() const; // who buys and sells
    static std::vector<const ItemInfo*> GetGoods(int list);

    void RequestEnterShop(int shopNumber);
    void RequestLeaveShop();
    void CallRemoteShop(const HeldItem& item);

    void SendBuyItem(const ItemInfo& item, uint16_t count = 1);
    bool MaySell(const HeldItem& item); // says why not
    void RequestSell(const HeldItem& item);

    Signal<const HeldItem&> offered; // for sale, before the player is asked
    Signal<> visitChanged;
    EnchantSystem enchant;

private:
    void EnterShop(uint32_t serial, int shopNumber);
    void LeaveShop(uint32_t serial);

    Constants::ShopType type = Constants::NoShop;
    std::optional<uint32_t> requestedAtFee; // while the player waits to be let in
};

}
