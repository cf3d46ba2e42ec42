/*
 * Runs the inventory window. Bag slots and worn slots share Describe for their content and
 * MakeHandlers for the mouse, both working on an ItemPosition whose Bag is 0 for a worn place.
 * Pick starts a drag; Drop asks for a count and passes it to Move, which checks everything again
 * before the inventory changes. FollowBusiness reacts to changes of shop, store and trade, and the
 * besideOther flag it keeps decides how Show, Refresh and Use behave.
 */
#include "gui/stageguimodule/items/CInventoryDlg.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

CInventoryDlg::CInventoryDlg(StageGUIBase& stage)
    : StageDialog(stage, L"MirvoInventory",
          {{L"/CashInventoryButton", On::Click, [this] { gui.ProcessCommand(L"CashInventory"); }},
              {L"/CashItemStorageButton", On::Click, [this] { gui.ProcessCommand(L"CashItemStorage"); }}}),
      equipment(
          At(L"/Worn"),
          [this](uint8_t place) {
              return Describe({0, place});
          },
          [this](uint8_t place) { return MakeHandlers([place] {
                                      return ItemPosition{0, place};
                                  }); }) {
    for (uint8_t place = 0; place < BagSize; ++place) {
        // The position is asked of the bag bar at each call instead of being stored, because the
        // slot stays where it is while the bar decides which bag position it stands for.
        auto position = [this, place] { return bagBar.GetPosition(place); };
        slots.emplace_back(
            AddSlotWindow(At(L"/IconSlotGroup"), place, 5), [=, this] { return Describe(position()); },
            MakeHandlers(position));
    }
    Hear(gui.commands[L"Inventory"], [this](const auto&) { ZoomCamera(); });
    Hear(state.shop.visitChanged, [this] { FollowBusiness(); });
    Hear(state.trade.changed, [this] { FollowBusiness(); });
    Hear(state.store.changed, [this] { FollowBusiness(); });
    Hear(gui.windowShown, [this](const std::wstring& window, bool shown) {
        if (!shown || (window != L"ShopWeaponNArmor" && window != L"ShopBank" && window != L"Smithy")) return;
        const Math::Rect shop = gui.GetRoot().At(L'/' + window).GetArea();
        const float width = GetRoot().GetSize().x;
        // The right side is tried first, with a gap of 2. For a shop from 500 to 800, an inventory
        // 400 wide and a screen of 1024, 802 + 400 is too much, so the left edge goes to 500 - 2 -
        // 400 = 98.
        const bool fits = shop.right + 2 + width <= GetScreen().GetSize().x; // the player may have moved the shop
        GetRoot().PlaceOnScreen({fits ? shop.right + 2 : shop.left - 2 - width, shop.top});
        GetRoot().BringToFront();
    });
    Watch(inventory.changed);
    Watch(state.player.changed);
}

void CInventoryDlg::Refresh() {
    bagBar.Refresh();
    money.Set(state.player.money);
    for (auto button : {L"/CashInventoryButton", L"/CashItemStorageButton"}) At(button).SetVisible(!besideOther);
    // Beside a shop or trade the window cannot be closed by its own button.
    GetRoot().SetProperty(L"CloseButtonEnabled", besideOther ? L"false" : L"true");
}

void CInventoryDlg::Show() {
    if (!IsVisible() && !besideOther) state.notices.sound(L"CameraZoomIn");
    GetRoot().SetProperty(L"Position", home);
    StageDialog::Show();
    // The scene switches to its inventory view only when the window stands alone, so besideOther
    // must be set before Show is called.
    gui.scene.ShowInventory(!besideOther);
}

void CInventoryDlg::Hide() {
    if (IsVisible()) state.notices.sound(L"CameraZoomOut");
    StageDialog::Hide();
    gui.scene.ShowInventory(false);
    countInput.Hide();
    CloseQuestions();
    // A drag from a quick slot outlives this window; other item drags end with it.
    if (Cursor::Get() && Cursor::Get()->stack && Cursor::Get()->source != Drag::QuickSlot) Cursor::End();
}

void CInventoryDlg::ZoomCamera() {
    // During a trade the command cancels the trade instead of toggling the window.
    if (state.doing.trading) state.trade.Cancel();
    else if (!state.doing.shopping && !state.place.spectator) Toggle();
}

void CInventoryDlg::FollowBusiness() {
    // The exchange returns the old value and stores the new one, so this hides the window only at
    // the moment when selling begins.
    if (!std::exchange(wasSelling, state.doing.selling) && wasSelling) Hide();
    if (std::exchange(besideOther, state.doing.shopping || state.doing.trading) == besideOther) return;
    Cursor::End();
    countInput.Hide();
    CloseQuestions();
    besideOther ? Show() : Hide();
}

SlotContent CInventoryDlg::Describe(ItemPosition position) const {
    const ItemStack& stack = inventory.At(position);
    // A worn place is marked as selected when the item under the mouse would go there.
    SlotContent content{
        .stack = stack, .selected = !position.Bag && PartOfPosition[position.Position] == GetHoveredPart()};
    content.locked = !inventory.IsAvailable(position);
    // An empty slot must stop here, since the cooldown below reads the info of the stack.
    if (!stack) return content;
    content.usable = inventory.IsUsable(stack);
    content.worn = !position.Bag;
    content.coolDown = inventory.GetCoolDown(*stack.info);
    if (position.Bag) content.note = state.shop.IsMerchant() ? SlotContent::PriceNote : SlotContent::CountNote;
    return content;
}

// The part where the item under the mouse would be worn.
int CInventoryDlg::GetHoveredPart() const {
    auto hovered = std::ranges::find_if(slots, &Slot::IsHovered);
    // While something is being dragged no part is marked. The test against the end also has to
    // come before the iterator is read.
    if (Cursor::Get() || hovered == slots.end()) return -1;
    const ItemStack& stack = hovered->GetContent().stack;
    return stack && IsWearable(*stack.info) && inventory.IsUsable(stack) ? stack.info->EquipParts : -1;
}

Slot::Handlers CInventoryDlg::MakeHandlers(std::function<ItemPosition()> place) {
    return {.pick = [=, this] { Pick(place()); },
        .drop = [=, this](const Drag& drag) { Drop(drag, place()); },
        .use = [=, this] { Use(place()); }};
}

// Pick, Drop and Use all ask this first: selling or opening a box locks every position, otherwise
// only those that the inventory calls unavailable.
bool CInventoryDlg::IsLocked(ItemPosition position) const {
    return state.doing.selling || state.doing.openingBox || !inventory.IsAvailable(position);
}

void CInventoryDlg::Pick(ItemPosition position) {
    const bool shift = gui.IsHeld(L"LShift");
    // Left Ctrl on a bag slot starts no drag unless Shift is held too, and Shift marks the drag as
    // whole.
    if (IsLocked(position) || (position.Bag && !shift && gui.IsHeld(L"LCtrl"))) return;
    const ItemStack& stack = inventory.At(position);
    Cursor::Begin({.source = position.Bag ? Drag::Bag : Drag::Equipment,
        .position = position,
        .stack = stack,
        .count = stack.count,
        .whole = shift,
        .usable = inventory.IsUsable(stack)});
}

void CInventoryDlg::Drop(const Drag& drag, ItemPosition to) {
    if (IsLocked(to)) return;
    if (drag.source == Drag::Bag || drag.source == Drag::Equipment) {
        if (drag.position == to) return;
        // The stack travels along with its position, so that Move can tell whether the slot still
        // holds it once the count is known.
        auto move = [=, this](int count) { Move({drag.position, drag.stack}, to, count); };
        // From here on the drag comes from elsewhere. Most sources are announced with the target
        // position; a quick slot's drag counts as dropped outside over the bags and does nothing
        // over a worn place.
        countInput.Ask(drag, inventory.At(to), move);
    } else if (drag.source != Drag::QuickSlot) Cursor::droppedInInventory(drag, to);
    else if (to.Bag) Cursor::droppedOutside(drag);
}

// A swap with a worn piece puts the other one on.
void CInventoryDlg::Move(const HeldItem& item, ItemPosition to, int count) {
    if (item.position == to || !inventory.IsStillThere(item) || !inventory.CanMoveInventoryItem()) return;
    const HeldItem other = inventory.Hold(to);
    // This is the piece that would be worn afterwards: the moved one if the target is a worn
    // place, the one swapped out if a worn piece goes to a bag, otherwise none. Dragging a worn
    // piece from {0, 3} onto one in {1, 5} checks the latter against place 3.
    const ItemStack putOn = !to.Bag ? item.stack : !item.position.Bag ? other.stack : ItemStack{};
    if (putOn && !inventory.CanEquip(putOn, to.Bag ? item.position.Position : to.Position)) return;
    AskBeforeBinding(*this, putOn, [=, this] {
        // The answer may come later, so both ends are compared again with what they held when the
        // question was put.
        if (inventory.IsStillThere(item) && inventory.At(to) == other.stack) inventory.Move(item.position, to, count);
    });
}

void CInventoryDlg::Use(ItemPosition position) {
    const HeldItem item = inventory.Hold(position);
    if (IsLocked(position) || !item.stack) return;
    const ItemInfo& info = *item.stack.info;
    // Beside a shop or trade, using an item offers it there instead of wearing or consuming it.
    if (besideOther) state.shop.offered(item);
    else if (position.Bag && info.ItemType == ItemInfo::Equipment) {
        // Wearing goes through Move, so it gets the same checks as a drag. If no place is found
        // for the part, nothing happens.
        if (auto place = inventory.FindEquipSlotByPart(info.EquipParts)) Move(item, *place, 1);
    } else if (CheckItemSlotFlag(info) || info.ItemType == ItemInfo::Unidentified) inventory.Use(position);
}

}
