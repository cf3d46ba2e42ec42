/*
 * Adds the item features to a stage: the inventory, the drops and three small ones defined here.
 * The gauge reads the shared state at every update, while the popup and the equip sounds wait for
 * signals of the inventory.
 */
#include "gui/stageguimodule/items/AddItems.h"

#include "gui/clientlogic/item/ItemRules.h"
#include "gui/stageguimodule/items/CInventoryDlg.h"
#include "gui/stageguimodule/items/ItemDrops.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace {

// Fills while a box is being opened.
class CoolDownGauge : public StageDialog {
public:
    explicit CoolDownGauge(StageGUIBase& gui) : StageDialog(gui, L"TreasureBoxOpenProgressBar") {}

private:
    void Update(float) override {
        // Toggle only flips the window, so it is called just when the window and the flag
        // disagree.
        if (state.doing.openingBox != IsVisible()) Toggle();
        const CoolDown& opening = state.inventory.GetBoxOpening();
        // The bar takes a share of the whole: 1.5 elapsed of 3 gives 0.5.
        if (IsVisible()) At(L"/GaugeBack/Gauge").SetProgress(opening.elapsed / opening.total);
    }
};

// Shows for a moment that a box was found, or what came out of one.
class GetBoxItemMsgBox : public StageDialog {
public:
    explicit GetBoxItemMsgBox(StageGUIBase& gui)
        : StageDialog(gui, L"MirvoBoxgetMessagePopup", {{L"", On::Escape, [this](const Event& event) {
                                                             Hide();
                                                             // Escape closes the popup but is left untaken, so
                                                             // the key press is not used up here.
                                                             event.taken = false;
                                                         }}}) {
        Hear(state.inventory.boxNews, [this](const ItemStack& stack) {
            At(L"/TopText").SetText(ClientLogic::Item::GetItemDisplayName(*stack.info));
            slot.Show({.stack = stack});
            // The time starts afresh with each piece of news, so a second one replaces the first
            // and gets its full time.
            displayTime = {0, 4};
            Show();
        });
    }

private:
    void Update(float seconds) override {
        displayTime.Update(seconds);
        if (IsVisible() && !displayTime.IsRunning()) Hide();
    }

    Slot slot{At(L"/Slot")};
    CoolDown displayTime;
};

class EquipSounds : public Feature {
public:
    explicit EquipSounds(StageGUIBase& gui) : Feature(gui.state) {
        Hear(state.inventory.worn, [this](const ItemStack& piece) {
            // An empty stack has no info to read a sound from.
            if (piece) state.notices.sound(GetEquipSound(*piece.info));
        });
    }
};

}

void AddItems(StageGUIBase& gui) {
    gui.Add<CInventoryDlg>();
    gui.Add<ItemDrops>();
    gui.Add<CoolDownGauge>();
    gui.Add<GetBoxItemMsgBox>();
    gui.Add<EquipSounds>();
}

}
