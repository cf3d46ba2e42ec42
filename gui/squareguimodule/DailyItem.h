#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The two presents of the weekday, of which a coupon buys one each day. A due coupon opens it by itself,
// in a square and after a result.
class DailyItem : public StageDialog {
public:
    explicit DailyItem(StageGUIBase& gui);
    void Hide() override;

private:
    bool IsDue(const ItemStack& stack) const;
    bool CheckDailyItem();
    bool UseDailyItem(const HeldItem& item);
    void Refresh() override;
    void Accept();
    void Take();
    void Retry();

    std::optional<HeldItem> coupon;
    std::optional<ItemPosition> stamped; // the coupon that the server is about to renew
    std::array<ItemStack, 2> presents;
    std::optional<size_t> selected;
    std::deque<Slot> slots;
};

}
