#include "gui/stageguimodule/commerce/CPlayerStoreDlg.h"

#include "displaydata/ForbiddenWords.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr auto TitleEdit = L"/ShopNameEdit";

CPlayerStoreDlg::CPlayerStoreDlg(StageGUIBase& stage)
    : StageDialog(stage, L"PlayerStore",
          {{L"/Below/BuyButton", On::Click, [this] { PressMainButton(); }},
              {L"/Below/ItemDeleteButton", On::Click, [this] { store.DropItem(selected.value_or(SIZE_MAX)); }},
              {L"", On::Escape, [] {}}}) { // Esc doesn't close it
    Hear(store.changed, [this] { FollowStore(); });
    Hear(store.sold, [this](const std::wstring& customer, const ItemStack& stack, uint32_t sum) {
        state.notices.Info(SystemChatText(L"Store_Notice_BuyItem",
            {{L"Runtime.PlayerName", customer}, {L"Runtime.ItemName", ClientLogic::Item::DescribeStack(stack)},
                {L"Runtime.Price", GetMoneyText(sum)}}));
    });
    Hear(store.soldOut, [this] {
        auto question = Question(
            Locale::LocalizeText(L"$UI.Global.Vote.Vote_Store_ItemEmpty_Title$\n$UI.Global.Vote.Vote_Ask_StoreQuit$"),
            [this] { Hide(); });
        question.seconds = 15;
        question.expired = [this] { Hide(); };
        Ask(question);
    });
}

void CPlayerStoreDlg::Update(float) {
    if (!dropped.empty() && !state.link.IsWaiting() && !priceInput.IsVisible()) {
        const auto [slot, drag] = dropped.front();
        dropped.pop_front();
        AddSellItem(slot, drag);
    }
    if (role != PlayerStore::Preparing || Math::Length(gui.scene.GetObjectPosition(owner) - begunAt) < 1) return;
    Hide();
    state.notices.Box(L"Store_CreateStore_Failed");
}

void CPlayerStoreDlg::FollowStore() {
    Invalidate();
    const auto former = std::exchange(role, store.GetRole());
    if (role == former) return;
    dropped.clear();
    priceInput.Hide();
    CloseQuestions();
    if (role == PlayerStore::None) return StageDialog::Hide();
    if (former == PlayerStore::None) LayOut();
    if (const auto* sign = Find(store.GetSigns(), owner)) At(TitleEdit).SetText(sign->title);
    At(TitleEdit).Blur();
    At(TitleEdit).SetEnabled(role == PlayerStore::Preparing);
}

void CPlayerStoreDlg::LayOut() {
    constexpr int Columns = 4;
    constexpr float Step = 43;
    const StoreTerms& terms = store.GetTerms();
    owner = store.GetOwner();
    begunAt = gui.scene.GetObjectPosition(owner);
    selected.reset();

    for (size_t slot = slots.size(); slot < terms.SlotCount; ++slot)
        slots.emplace_back(AddSlotWindow(At(L"/SellItemSlotBack/Slots"), int(slot), Columns, 34, Step), nullptr,
            Slot::Handlers{.drop = [=, this](const Drag& drag) { AddSellItem(slot, drag); },
                .click = [=, this] { selected = slot, Invalidate(); }});
    GetRoot().SetSize(GetRoot().GetSize().x, float((terms.SlotCount + Columns - 1) / Columns) * Step + 321);
    GetRoot().SetText(GetOwnersTitle());
    At(TitleEdit).SetText({});
    At(TitleEdit).SetMaxLength(terms.TitleLength);
    At(L"/Below/MoneyBack")
        .SetTooltip(ClientLogic::Item::GetLabel(Format(L"PlayerStore_SlotCount_10%s_%s_MoneyToolTip",
            terms.IsSpecial() ? L"UP" : L"DOWN", store.IsOwn() ? L"Seller" : L"Buyer")));
    state.notices.sound(L"PlayerStoreOpen");
    Show();
}

std::wstring CPlayerStoreDlg::GetOwnersTitle() const {
    const PlayerData* keeper = state.objects.FindPlayer(owner);
    return keeper ? Format(L"[%s] %s", keeper->name, LabelText(L"Store_User_Title"))
                  : LabelText(L"Store_Default_Title");
}

PlayerStore::Good CPlayerStoreDlg::GetGood(size_t slot) const {
    return slot < store.GetGoods().size() ? store.GetGoods()[slot] : PlayerStore::Good{};
}

void CPlayerStoreDlg::Refresh() {
    const bool isOwn = store.IsOwn();
    for (size_t slot = 0; slot < slots.size(); ++slot) {
        ItemStack stack = GetGood(slot).stack;
        slots[slot].GetView().SetVisible(slot < store.GetGoods().size());
        slots[slot].Show({.stack = stack,
            .usable = state.inventory.IsUsable(stack),
            .selected = slot == selected,
            .note = SlotContent::CountNote});
    }
    const uint32_t asked = selected ? GetGood(*selected).price : 0;
    const float rate = isOwn ? store.GetTerms().CommissionRate : store.GetTerms().DiscountRate;
    price.Set(asked);
    afterRate.Set(GetPriceAfterRate(asked, rate), MoneyField::Gain);
    At(L"/Below/MoneyBack/SaleAmountText")
        .SetText(Format(
            L"%s(%.2f%%)", LabelText(isOwn ? L"Store_TexCutPrice_Label" : L"Store_SalePrice_Label"), rate * 100));

    const wchar_t* button = !isOwn ? L"BuyItem" : role == PlayerStore::Selling ? L"CloseStore" : L"CreateStore";
    At(L"/Below/BuyButton").SetText(Locale::LocalizeText(Format(L"$UI.Global.Button.Store_%s$", button)));
    At(L"/Caption")
        .SetText(Locale::LocalizeText(role == PlayerStore::Preparing ? L"$Shop.Store.Drag$" : L"$Shop.Store.Goods$"));
    At(L"/Below/InfoText").SetText(Locale::LocalizeText(isOwn ? L"$Shop.Store.Stay$" : L"$Shop.Store.Whole$"));
    At(L"/Below/ItemDeleteButton").SetVisible(isOwn);
}

// An item that is given no price goes back.
void CPlayerStoreDlg::AddSellItem(size_t slot, const Drag& drag) {
    if (state.link.IsWaiting()) return void(dropped.emplace_back(slot, drag));
    bool isItem = drag.source == Drag::Bag || drag.source == Drag::Equipment;
    if (!isItem || !store.AddSellItem(slot, {drag.position, drag.stack}, drag.count)) return;
    if (priceInput.IsVisible() && awaitsPrice != slot) store.DropItem(awaitsPrice);
    selected = awaitsPrice = slot;
    priceInput.Ask(
        PlayerStore::MaxPrice, [=, this](uint32_t amount) { store.SetPrice(slot, amount); },
        [=, this] { store.DropItem(slot); });
}

void CPlayerStoreDlg::PressMainButton() {
    if (role == PlayerStore::Visiting) AskToBuy();
    else if (role == PlayerStore::Selling) Hide();
    else CheckGoods();
}

void CPlayerStoreDlg::AskToBuy() {
    const PlayerStore::Good good = GetGood(selected.value_or(SIZE_MAX));
    if (!store.MayBuy(good)) return;
    Ask(Message(L"Stage_Ask_BuyItem",
            {{L"Runtime.BuyItemName", ClientLogic::Item::DescribeStack(good.stack)},
                {L"Runtime.Price", GetMoneyText(GetPriceAfterRate(good.price, store.GetTerms().DiscountRate))}}),
        [=, this] { store.Buy(good); });
}

void CPlayerStoreDlg::CheckGoods() {
    const auto& goods = store.GetGoods();
    if (priceInput.IsVisible()) state.notices.Box(L"Store_CreateStore_Error_NonSettingSellPrice");
    else if (std::ranges::none_of(goods, [](const auto& good) { return bool(good.stack); }))
        state.notices.Box(L"Store_CreateStore_Error_HaveNotSellItem");
    else if (std::ranges::none_of(goods, [](const auto& good) { return good.stack && !good.price; })) OpenPlayerStore();
    else Ask(Message(L"Store_CreaetStore_Warning_HaveNonSettingSellPriceItem"), [this] { OpenPlayerStore(); });
}

void CPlayerStoreDlg::OpenPlayerStore() {
    std::wstring title = At(TitleEdit).GetText();
    title.erase(title.find_last_not_of(L" \t\r\n") + 1);
    if (title.empty()) {
        title = GetOwnersTitle();
        while (StringUtil::ToNarrow(title).size() > store.GetTerms().TitleLength) title.pop_back();
        At(TitleEdit).SetText(title);
    }
    if (!MirvoBase::IsAllowedName(title)) return state.notices.Box(L"Store_CreateStore_Failed_WrongStoreName");
    for (const auto& [keeper, sign] : store.GetSigns()) {
        Math::Vector3 way = gui.scene.GetObjectPosition(keeper) - begunAt;
        if (std::hypot(way.x, way.z) < sign.terms.EffectiveRange)
            return state.notices.Box(L"Store_OpenStore_Error_NearToStore");
    }
    store.OpenPlayerStore(title);
}

}
