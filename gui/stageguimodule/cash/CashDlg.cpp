/*
 * Lists the player's bought and presented cash items page by page and moves a chosen one into his
 * bags. Requests go out through the shared link, one at a time, and the answers come back to
 * SetCashItems() and CashItemMoved(). The current tab, its page and the selected row are the
 * shared state from which Refresh() draws. Update() shows a waiting box when an answer is slow and
 * removes it once the link is free.
 */
#include "gui/stageguimodule/cash/CashDlg.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/CashItems.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

// Counts the slots a purchase fills, taking each package as one piece. A new slot starts whenever
// the pieces so far fill whole stacks: with a limit of 10, eleven packages of one item need two
// slots, at the first and the eleventh. A limit below 1 is taken as 1, which avoids dividing by
// zero, and unknown items need no slot.
int CountNeededSlots(const CashItem& purchase) {
    std::map<uint32_t, int> packages;
    int slots = 0;
    for (const ItemPackage& package : purchase.Packages)
        if (const ItemInfo* item = Database::DatabaseInstance().itemInfoManager.Retrieve(package.ItemHash))
            slots += packages[package.ItemHash]++ % std::max(item->MaxCnt, 1) == 0;
    return slots;
}

std::wstring Explain(const CashItem& purchase, const ItemInfo& item) {
    constexpr int TopLevel = 65;
    std::wstring text;
    // Puts a comma only between two non-empty parts, so an empty description leaves no trailing
    // one.
    auto add = [&](const std::wstring& part) { text += text.empty() || part.empty() ? part : L", " + part; };
    const int low = item.Limits.Level, high = std::min(item.Limits.MaxLevel, TopLevel);
    // Equipment names just its lowest level. Other items name a range if it is narrower than 1 to
    // 65: limits of 10 and 99 read as 10 to 65, while 1 and 99 add nothing.
    if (item.ItemType == ItemInfo::Equipment) {
        if (low > 1) add(LabelText(L"CashItemNeedLevel_Label") + std::to_wstring(low));
    } else if (low > 1 || high < TopLevel)
        add(LabelText(L"CashItemNeedLevel_Label") +
            LabelText(L"CashItemNeedLevelExplain_Label",
                {{L"Runtime.LowLevel", std::to_wstring(low)}, {L"Runtime.HighLevel", std::to_wstring(high)}}));

    // The longest term stands for the whole purchase: packages of 7 and 30 days give 30. Zero
    // means that none expires.
    uint16_t days = 0;
    for (const ItemPackage& package : purchase.Packages) days = std::max(days, package.ExpireDay);
    if (days) add(LabelText(L"CashItemExpireDay_Label", {{L"Runtime.ExpireDay", std::to_wstring(days)}}));
    // Amount and description belong to a single package, so a purchase of several, or of none,
    // ends here.
    if (purchase.Packages.size() != 1) return text;
    const ItemPackage& only = purchase.Packages.front();
    if (only.Count > 1) add(LabelText(L"CashItemCount_Label", {{L"Runtime.ItemCount", std::to_wstring(only.Count)}}));
    add(StringUtil::ToWide(only.Description));
    return text;
}

CashDlg::CashDlg(StageGUIBase& stage)
    : StageDialog(stage, L"CashInventory",
          {{L"/MoveItem", On::Click, [this] { AskToMove(); }},
              {L"/Refresh", On::Click, [this] { RequestCashItemList(tab, pages[tab]); }},
              {L"/Tabs", On::Change, [this] {
                   // Refresh() also sets the tab, and the comparison keeps that from starting
                   // another request.
                   if (int chosen = At(L"/Tabs").GetChoice(); chosen != tab) RequestCashItemList(chosen, pages[chosen]);
               }}}) {
    for (size_t row = 0; row < ToServer::ListCashItems::PageSize; ++row)
        rows.emplace_back(At(L"/Goods/Rows"), L"ItemRow", row, 244, Slot::Handlers{.click = [=, this] {
            constexpr float DoubleClickTime = 0.4f;
            bool again = std::exchange(selected, row) == row;
            // The timer is reset by every click, also one on another row. Two clicks on the same
            // row 0.3 seconds apart ask to move the item; at 0.5 seconds the second one just
            // selects it again.
            if (std::exchange(sinceClick, 0) < DoubleClickTime && again) AskToMove();
            Invalidate();
        }});
    Receive<FromServer::ListCashItems>([this](const auto& message) { SetCashItems(message.Items, message.Total); });
    Receive<FromServer::CashItemMove>([this](const auto& message) { CashItemMoved(message.Result, message.Items); });
    Hear(gui.commands[L"CashInventory"], [this](const auto&) { IsVisible() ? Hide() : WhenFree([this] { Open(); }); });
    Hear(state.shop.visitChanged, [this] { Hide(); });
    // Reports busy while the question about moving is open, and keeps a yes that another listener
    // has already given.
    Hear(state.trade.starting, [this](bool& busy) { busy |= Boxes().IsShown(moveBox); });
}

void CashDlg::Hide() {
    StageDialog::Hide();
    CloseQuestions();
    entries.clear();
    // An answer that arrives after this no longer brings the window up.
    opening = false;
    pages[Bought] = pages[Presents] = 0;
}

// A negative count means the number of presents isn't known yet. The presents are then requested
// first, and the window appears with their answer; otherwise it shows at once and loads the
// current tab.
void CashDlg::Open() {
    if (state.doing.shopping || IsVisible()) return;
    totals[Presents] = state.session.presentCount;
    opening = totals[Presents] < 0;
    RequestCashItemList(opening ? Presents : tab, 0);
    if (!opening) Show();
}

void CashDlg::RequestCashItemList(int wantedTab, int wantedPage) {
    Invalidate();
    // While another request is pending the whole call is put off, so tab and page change only
    // together with a request that is really sent.
    if (state.link.IsWaiting()) return WhenFree([=, this] { RequestCashItemList(wantedTab, wantedPage); });
    // Pages count from 0 here and from 1 in the message, so page 0 is asked for as 1.
    state.link.Request(ToServer::ListCashItems{wantedPage + 1, wantedTab == Presents}, StageLink::Cash);
    // Rows of the other tab go at once; when only the page changes, the old rows stay until the
    // answer.
    if (std::exchange(tab, wantedTab) != wantedTab) entries.clear();
    pages[tab] = wantedPage;
    // No row has this index, so the checks against the number of entries treat it as nothing
    // selected.
    selected = SIZE_MAX;
    Await(L"$UI.Global.Vote.Vote_Wait_CashItemList$");
}

// The answer carries no tab, so it is credited to the one last requested.
void CashDlg::SetCashItems(const std::vector<CashItem>& items, int total) {
    state.link.Answered();
    totals[tab] = std::max(total, 0);
    if (tab == Presents) state.session.presentCount = totals[tab];
    // The answer to the request from Open() only supplies the count of presents; the bought items
    // are loaded next.
    if (std::exchange(opening, false)) {
        Show();
        return RequestCashItemList(Bought, 0);
    }
    // If the last item of page 3 was moved away, page 2 is asked for, and so on down to page 0.
    if (items.empty() && pages[tab] > 0) return RequestCashItemList(tab, pages[tab] - 1); // the page is gone
    entries = items;
    // Entries without item data are dropped because Refresh() and AskToMove() use that data
    // without asking again.
    std::erase_if(entries, [](const CashItem& entry) {
        if (GetItemInfo(entry.RepresentativeItemHash)) return false;
        Log(Level::Warning, L"can not found iteminfo itemhash = %d", entry.RepresentativeItemHash);
        return true;
    });
    Invalidate();
}

// An answer that comes at once needs no box.
void CashDlg::Await(const wchar_t* text) {
    // Only the pointer is kept, so the text must outlive the wait; the callers pass literals.
    waitText = text;
    patience.Begin(0.5f);
}

void CashDlg::Update(float seconds) {
    sinceClick += seconds;
    if (!waitText) return;
    // Any end of the wait counts, whichever answer brought it. The box's id is cleared so that the
    // next wait can open a new one.
    if (!state.link.IsWaiting()) {
        waitText = nullptr;
        Boxes().Hide(std::exchange(waitBox, 0));
    } else if (patience.Update(seconds) && !waitBox)
        waitBox = Ask(MirvoCEGUI::MessageBox{.text = Locale::LocalizeText(waitText), .busy = true});
}

void CashDlg::Refresh() {
    At(L"/Tabs").Choose(tab);
    At(L"/Tabs/BuyItem").SetText(Format(L"%s(%d)", LabelText(L"ButCashItem_Tab"), totals[Bought]));
    At(L"/Tabs/PresentItem").SetText(Format(L"%s(%d)", LabelText(L"PresentCashItem_Tab"), totals[Presents]));
    for (size_t row = 0; row < rows.size(); ++row) {
        // The rows are made once, for a full page; those beyond the entries are hidden.
        rows[row].GetRoot().SetVisible(row < entries.size());
        if (row >= entries.size()) continue;
        const CashItem& entry = entries[row];
        const ItemStack stack = MakeStack(entry.RepresentativeItemHash, 1, 0);
        const std::wstring name = StringUtil::ToWide(entry.Name), explanation = Explain(entry, *stack.info);
        rows[row].Set({.image = GetItemImage(*stack.info), .usable = state.inventory.IsUsable(stack)}, row == selected);
        rows[row].SetName(name);
        rows[row].At(L"/Amount").SetText(Format(L"× %d", entry.Quantity));
        rows[row].At(L"/Note").SetText(explanation);
        rows[row].GetRoot().SetTooltip(name + L'\n' + explanation);
    }
    // Goes by the total on the server, not by the rows shown.
    At(L"/Goods/Empty").SetVisible(!totals[tab]);
    At(L"/MoveItem").SetEnabled(selected < entries.size());
    pager.Set(pages[tab], totals[tab], ToServer::ListCashItems::PageSize);
}

void CashDlg::AskToMove() {
    if (selected >= entries.size()) return;
    // A copy, since the list may be replaced while the question is open.
    const CashItem entry = entries[selected];
    const ItemInfo& item = *GetItemInfo(entry.RepresentativeItemHash);
    auto isLocked = [this] { return state.doing.trading || state.doing.selling; };
    if (isLocked()) return state.notices.Box(L"CashBag_MoveItem_Failed");
    if (IsCashItem(item) && !IsItemUsableBy(item, state.player))
        return state.notices.Box(L"Stage_Error_NotUse_MoveCashItem");
    // Checked before asking, so that a purchase needing three slots is refused when two are free.
    if (state.inventory.GetEmptySlotCount() < CountNeededSlots(entry))
        return state.notices.Box(L"Stage_MoveCashItem_Failed_HaveNotInventorySlot");

    auto question = Question(
        StringUtil::ToWide(entry.Name) + Locale::LocalizeText(L"\n$UI.Global.Vote.Vote_Ask_MoveCashItem$"), [=, this] {
            // Asked again at the answer, because a trade or sale may have begun in the meantime.
            if (isLocked()) return state.notices.Box(L"CashBag_MoveItem_Failed");
            state.link.Request(ToServer::CashItemMove{entry.OrderNumber, entry.ProductNumber, 1}, StageLink::Cash);
            Await(L"$UI.Global.Vote.Vote_Wait_MoveCashItem$");
        });
    question.seconds = 15;
    // The id is remembered for the handler that tells a starting trade whether this question is
    // open.
    moveBox = Ask(question);
}

// A result of 0 is success. Full bags give a line of information, other failures a box.
void CashDlg::CashItemMoved(uint32_t result, const std::vector<ItemSlot>& items) {
    state.link.Answered();
    if (result == FromServer::CashItemMove::BagsFull) return state.notices.Info(Message(L"InventoryFull"));
    if (result)
        return state.notices.Box(result == FromServer::CashItemMove::NotYours ? L"ItemNoPermissions" : L"NoResponse");
    // The server has chosen the positions, and each known item is entered at its own. An unknown
    // one is only logged and doesn't stop the rest.
    for (const ItemSlot& slot : items)
        if (ItemStack stack = MakeStack(slot.Id, slot.Stacked, slot.Instance))
            state.inventory.ItemAcquired(slot.Position, stack);
        else Log(Level::Warning, L"can not found iteminfo to ItemID %d", slot.Id);
    // Loads the same page again, now without what was moved; SetCashItems() steps back if that
    // leaves it empty.
    if (IsVisible()) RequestCashItemList(tab, pages[tab]);
}

}
