#include "gui/stageguimodule/commerce/CExchangeDlg.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CExchangeDlg::TradeSlotTable::TradeSlotTable(View side, const Slot::Handlers& handlers)
    : side(side), money(side.At(L"/Money")) {
    for (int number = 0; number < int(TradeState::MaxItems); ++number)
        slots.emplace_back(AddSlotWindow(side.At(L"/Slots"), number, 5), nullptr, handlers);
}

void CExchangeDlg::TradeSlotTable::Set(
    const std::wstring& title, const TradeState::Offer& offer, const Inventory& inventory, std::optional<size_t> lit) {
    side.At(L"/Name").SetText(title);
    side.At(L"/Name").SetPosition(offer.ready ? 28 : 8, 4);
    side.At(L"/Ready").SetVisible(offer.ready);
    money.Set(offer.money, lit == TradeState::Money ? MoneyField::Gain : MoneyField::Plain);
    for (size_t number = 0; number < slots.size(); ++number) {
        ItemStack stack = number < offer.items.size() ? offer.items[number] : ItemStack{};
        slots[number].Show({.stack = stack,
            .usable = inventory.IsUsable(stack),
            .selected = number == lit,
            .note = SlotContent::CountNote});
    }
}

CExchangeDlg::CExchangeDlg(StageGUIBase& stage)
    : StageDialog(stage, L"Trade",
          {{L"/OKButton", On::Click, [this] { trade.RequestReadyToTrade(); }},
              {L"", On::Yes, [this] { trade.RequestReadyToTrade(); }},
              {L"/CancelButton", On::Click, [this] { trade.Cancel(); }}, {L"", On::Cancel, [this] { trade.Cancel(); }},
              {L"/MyTradeWindow/MoneySettingButton", On::Click, [this] {
                   moneyInput.Ask(state.player.money, [this](uint32_t amount) { trade.RequestTradeMoney(amount); });
               }}}) {
    Hear(trade.changed, [this] { FollowTrade(); });
    Hear(trade.done, [this](const auto& given, const auto& received) { Report(given, received); });
}

void CExchangeDlg::FollowTrade() {
    Invalidate();
    if (state.doing.trading && !GetRoot()) return trade.Cancel();
    if (state.doing.trading == IsVisible()) return;
    Toggle();
    moneyInput.Hide();
    gui.scene.ShowTrade(state.doing.trading);
}

void CExchangeDlg::Refresh() {
    other.Set(trade.partnerName + L' ' + LabelText(L"TradeDlg_Another"), trade.other, state.inventory, trade.news);
    own.Set(state.player.name + L' ' + LabelText(L"TradeDlg_Me"), trade.own, state.inventory, {});
    At(L"/OKButton").SetEnabled(trade.MayAgree());
}

static std::wstring Describe(const TradeState::Offer& offer) {
    std::wstring list;
    for (const ItemStack& stack : offer.items) list += ClientLogic::Item::DescribeStack(stack) + L", ";
    if (offer.money) return list + GetMoneyText(offer.money);
    if (list.empty()) return Locale::LocalizeText(L"$Shop.Nothing$");
    return list.substr(0, list.size() - 2);
}

void CExchangeDlg::Report(const TradeState::Offer& given, const TradeState::Offer& received) {
    state.notices.Box(
        L"Stage_Trade_Completed", {{L"Runtime.PlayerName", trade.partnerName},
                                      {L"Runtime.Received", Describe(received)}, {L"Runtime.Given", Describe(given)}});
}

void CExchangeDlg::Offer(const Drag& drag) {
    if (drag.source == Drag::Bag || drag.source == Drag::Equipment)
        trade.RequestAddTradeItem({drag.position, drag.stack});
}

}
