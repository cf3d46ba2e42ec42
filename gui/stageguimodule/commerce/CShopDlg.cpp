/*
 * Puts a merchant's goods on show in pages of eight, dresses a figure in what the player tries on,
 * and passes purchases and sales to state.shop. Every change of the visit runs ShowShop, which
 * sets the window up and picks a tab; SelectTab fetches the goods, ShowPage clears the selection,
 * and Refresh fills the rows at the end of the frame. The rows hold no items of their own: GetItem
 * finds the item from goods, page and row number. What is tried on lives in triedOn alone, which
 * Dress lays over the worn gear.
 */
#include "gui/stageguimodule/commerce/CShopDlg.h"

#include "base/Find.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/ItemRules.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using namespace Constants;

// What shops are called that no merchant stands at.
static const std::map<ShopType, const wchar_t*> Stalls = {
    {WeaponShop, L"$Shop.WeaponStall$"}, {ArmorShop, L"$Shop.ArmourStall$"}, {AccessoryShop, L"$Shop.JewelleryStall$"}};

CShopDlg::CShopDlg(StageGUIBase& stage)
    : StageDialog(stage, L"ShopWeaponNArmor",
          {{L"/ExitButton", On::Click, [this] { Hide(); }},
              {L"/BuyButton", On::Click, [this] { Buy(GetItem(selected)); }},
              {L"", On::KeyDown,
                  [this](const Event& event) {
                      // The key after F2 buys the selected row at once, like the button and
                      // without the question asked when a row is used. Other keys are not taken.
                      if (event.key != Event::F2 + 1) return;
                      event.Take();
                      Buy(GetItem(selected));
                  }},
              {L"/Tabs", On::Change, [this] { SelectTab(At(L"/Tabs").GetChoice()); }},
              {L"/ReroadButton", On::Click, [this] { ResetPreviewEquipment(); }}}) {
    // The handlers keep a row number and look the item up when they run, so the same rows serve
    // each page and tab.
    for (int row = 0; row < PageSize; ++row) {
        rows.emplace_back(At(L"/Goods/Rows"), L"ItemRow", row, 250,
            Slot::Handlers{.use = [=, this] { AskToBuy(GetItem(row)); }, .click = [=, this] { SelectItem(row); }});
        prices.emplace_back(rows.back().At(L"/Price"));
    }
    // The figure turns while a button is held: the press sets the speed, the release sets it to 0.
    // These handlers outlast the figure, which ShowShop destroys and rebuilds, so they ask whether
    // there is one.
    for (auto [path, speed] : {std::pair{L"/LeftRotButton", -4.f}, {L"/RightRotButton", 4.f}})
        for (auto [event, turn] : {std::pair{On::ButtonDown, speed}, {On::ButtonUp, 0.f}})
            At(path).Bind(event, [this, turn] {
                if (preview) preview->figure.SetTurnSpeed(turn);
            });
    AcceptDrops(At(L"/Sell"), [this](const Drag& drag) {
        if (drag.source == Drag::Bag || drag.source == Drag::Equipment) AskToSell({drag.position, drag.stack});
    });
    Hear(state.shop.offered, [this](const HeldItem& item) { AskToSell(item); });
    Hear(state.shop.visitChanged, [this] { ShowShop(); });
    // New gear also takes off whatever was being tried on.
    Hear(state.inventory.worn, [this](const auto&) { ResetPreviewEquipment(); });
    Watch(state.player.changed);
}

// Runs at the end of a visit too. The old figure and the open questions go first, lest a question
// from one visit be answered in the next. To close, it must call StageDialog::Hide, since this
// class's own Hide only asks to leave; that one serves when there is a merchant but no window to
// show him in.
void CShopDlg::ShowShop() {
    preview.reset();
    CloseQuestions();
    if (!state.shop.IsMerchant()) return StageDialog::Hide();
    if (!GetRoot()) return Hide();

    const ShopType type = state.shop.GetType();
    const bool hasTabs = type == WeaponShop || type == ArmorShop;
    preview.emplace(At(L"/Preview"), L"",
        type == ComponentShop   ? L"ComponentShop"
        : type == AccessoryShop ? L"AccShop"
                                : L"WeaponShop");
    preview->figure.SetCharacter(state.player.classType);
    preview->figure.SetCamera({0, 27, 0}, 0.25f, 0.27f);
    ResetPreviewEquipment();

    const auto* stall = Find(Stalls, type);
    GetRoot().SetText(Locale::LocalizeText(stall ? *stall : L"$Npc.Merchant$"));
    At(L"/Tabs").SetVisible(hasTabs);
    At(L"/OnlyTab").SetVisible(!hasTabs);
    At(L"/OnlyTab/Tab")
        .SetText(Locale::LocalizeText(type == AccessoryShop ? L"$Shop.Accessories$" : L"$Shop.Supplies$"));
    At(L"/Tabs").Choose(0);
    // Comes after Choose, so that this key decides the goods: 0 for the first tab, or the one
    // fixed key of a shop without tabs.
    SelectTab(hasTabs                 ? 0
              : type == ComponentShop ? Shop::Components
              : type == RemoteShop    ? Shop::Remote
                                      : Shop::Accessories);
    Show();
}

void CShopDlg::SelectTab(int key) {
    goods = Shop::GetGoods(key);
    ShowPage(0);
}

void CShopDlg::ShowPage(int wanted) {
    page = wanted;
    selected = -1;
    Invalidate();
}

// With eight rows, row 3 of page 2 is index 19, and null if there are only 18 goods. The test of
// the row matters beyond page 0: on page 1 a selection of -1 would otherwise give index 7, an item
// of the page before.
const ItemInfo* CShopDlg::GetItem(int row) const {
    size_t index = page * PageSize + row;
    return row >= 0 && index < goods.size() ? goods[index] : nullptr;
}

void CShopDlg::Refresh() {
    for (int row = 0; row < PageSize; ++row) {
        const ItemInfo* item = GetItem(row);
        rows[row].GetRoot().SetVisible(item);
        if (!item) continue;
        rows[row].Set({.stack = {item, 1}, .usable = IsItemUsableBy(*item, state.player)}, row == selected);
        rows[row].SetName(GetItemDisplayName(*item));
        prices[row].Set(item->Price, item->Price > state.player.money ? MoneyField::Lack : MoneyField::Plain);
    }
    pager.Set(page, int(goods.size()), PageSize);
    At(L"/BuyButton").SetEnabled(GetItem(selected));
}

void CShopDlg::SelectItem(int row) {
    selected = row;
    Invalidate();
    const ItemInfo* item = GetItem(row);
    if (!item || item->ItemType != ItemInfo::Equipment || !IsClassAllowed(*item, state.player.classType)) return;
    // A second item for the same part replaces the first, while items for other parts stay on.
    triedOn[item->EquipParts] = item->Id.hash;
    Dress();
}

void CShopDlg::ResetPreviewEquipment() {
    triedOn.clear();
    Dress();
}

// Of two items for one part the figure wears the first.
void CShopDlg::Dress() {
    std::vector<uint32_t> items;
    for (auto [part, hash] : triedOn) items.push_back(hash);
    // A worn piece is left out when its part less CashWeapon is being tried on: a try of part 3
    // drops a worn CashWeapon + 3. A worn piece of part 3 itself may stay in the list, as it comes
    // after the tried one.
    for (const HeldItem& worn : state.inventory.GetEquipment())
        if (!triedOn.contains(worn.stack.info->EquipParts - CashWeapon)) items.push_back(worn.stack.GetHash());
    if (preview) preview->figure.Equip(items);
}

void CShopDlg::Buy(const ItemInfo* item) {
    if (item) state.shop.SendBuyItem(*item);
}

void CShopDlg::AskToBuy(const ItemInfo* item) {
    if (!item) return;
    Ask(Message(L"Stage_Ask_BuyItem",
            {{L"Runtime.BuyItemName", GetItemDisplayName(*item)}, {L"Runtime.Price", GetMoneyText(item->Price)}}),
        [=, this] { Buy(item); });
}

void CShopDlg::AskToSell(const HeldItem& item) {
    if (!state.shop.MaySell(item)) return;
    // Widened before the product, so that 50,000 pieces at 100,000 each give 5,000,000,000, which
    // 32 bits can't hold.
    uint64_t price = uint64_t(item.stack.info->SellPrice) * item.stack.count;
    Ask(Message(L"Stage_Ask_SellItem",
            {{L"Runtime.SellItemName", DescribeStack(item.stack)}, {L"Runtime.Price", GetMoneyText(price)}}),
        [=, this] { state.shop.RequestSell(item); });
}

}
