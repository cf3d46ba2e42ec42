#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/slots/BagBar.h"
#include "gui/slots/EquipmentSlotTable.h"
#include "gui/slots/InputItemStackCount.h"
#include "gui/slots/MoneyField.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the player wears, carries and owns. It opens by itself beside a shop and a trade.
class CInventoryDlg : public StageDialog {
public:
    explicit CInventoryDlg(StageGUIBase& gui);
    void Show() override;
    void Hide() override;

private:
    void Refresh() override;
    void ZoomCamera();
    void FollowBusiness();

    SlotContent Describe(ItemPosition position) const;
    Slot::Handlers MakeHandlers(std::function<ItemPosition()> place);
    bool IsLocked(ItemPosition position) const;
    void Pick(ItemPosition position);
    void Drop(const Drag& drag, ItemPosition to);
    void Use(ItemPosition position);
    void Move(const HeldItem& item, ItemPosition to, int count);
    int GetHoveredPart() const;

    const std::wstring home = GetRoot().GetProperty(L"Position"); // where each Show puts it
    Inventory& inventory = state.inventory;
    BagBar bagBar{At(L"/Bags"), inventory.GetBags(), L"InventoryBag_Disable"};
    MoneyField money{At(L"/Money/Coins")};
    std::deque<Slot> slots;
    EquipmentSlotTable equipment;
    InputItemStackCount countInput;
    bool besideOther = false; // a shop, the bank or a trade
    bool wasSelling = false;
};

}
