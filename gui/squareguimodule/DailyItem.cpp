/*
 * Offers two presents for a due coupon and trades it for the chosen one. Several events look for a
 * due coupon; UseDailyItem then loads the weekday's presents, holds the coupon and opens the
 * dialog. Accept checks the choice and the room in the bags, and Take sends the request. The held
 * coupon marks an offer as open, and Take and Hide both empty it and release its place in the
 * inventory.
 */
#include "gui/squareguimodule/DailyItem.h"

#include "Info/Enchant/Enchant.h"
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using Locale::LocalizeText;

DailyItem::DailyItem(StageGUIBase& gui)
    : StageDialog(gui, L"DailyItemPresent",
          {
              {L"/SelectButton", On::Click, [this] { Accept(); }},
              {L"/ExitButton", On::Click, [this] { Hide(); }},
          }) {
    for (size_t i = 0; i < presents.size(); ++i)
        slots.emplace_back(
            At(Format(L"/SlotBack/Slot%d", i + 1)),
            [this, i] { return SlotContent{.stack = presents[i], .selected = selected == i}; },
            Slot::Handlers{.click = [this, i] { selected = i; }});

    Hear(state.inventory.uses[L"DailyItem"], [this](const HeldItem& item) {
        if (!IsDue(item.stack)) state.notices.Box(L"DailyItem_Error_TodayAcquired");
        else if (!coupon) UseDailyItem(item);
    });
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial) && state.place.IsSquare()) CheckDailyItem();
    });
    auto look = [this] {
        if (state.player.IsCreated() && state.place.IsSquare()) CheckDailyItem();
    };
    Hear(state.player.dayBegan, look);
    Receive<FromServer::BagStates>([=](const auto&) { look(); }); // the coupon may lie in a rented bag
    // Unlike the looks above, this one doesn't ask for a square, so the offer can also open in a
    // stage.
    Hear(state.mission.resultClosed, [this](bool) { CheckDailyItem(); });
    Hear(state.inventory.acquired, [this](const HeldItem& item) {
        // Only an item arriving at the remembered place counts, and without one nothing matches.
        // While it is still due the place stays remembered; once renewed, the search goes on for
        // another coupon.
        if (item.position != stamped || IsDue(item.stack)) return;
        stamped.reset();
        CheckDailyItem();
    });
}

// Nothing is due until the current day is known. After that a daily coupon is due when its own
// date has expired.
bool DailyItem::IsDue(const ItemStack& stack) const {
    const DateTime::Date today = state.player.today;
    return today != DateTime::Date() && today.IsValid() && GetItemPropertyText(*stack.info, L"Type") == L"DailyItem" &&
           Database::Enchant::IsExpired(today, stack.instance);
}

// True when an offer is open, be it an earlier one or a new one. Only the first due coupon is
// tried.
bool DailyItem::CheckDailyItem() {
    if (coupon) return true;
    for (const HeldItem& item : state.inventory.GetItemSlots())
        if (IsDue(item.stack)) return UseDailyItem(item);
    return false;
}

bool DailyItem::UseDailyItem(const HeldItem& item) {
    const auto& days = Database::DatabaseInstance().dailyItems;
    const uint32_t week = state.player.weekday;
    // Cleared first, so that a missing or short list leaves empty stacks for the check below and
    // not those of an earlier day.
    presents = {};
    for (size_t i = 0; week < days.size() && i < std::min(days[week].size(), presents.size()); ++i)
        presents[i] = MakeStack(days[week][i].ItemHash, days[week][i].SlotCount, 0);
    // Both must exist before the dialog opens, as Refresh reads the info of each.
    if (!presents[0] || !presents[1]) {
        Log(Level::Error, L"wrong daily item info, week : %d", week);
        return false;
    }
    coupon = item;
    selected.reset();
    // The mark stays on the coupon's place until Take or Hide removes it.
    state.inventory.SetTradeState(item.position, true);
    Show();
    return true;
}

void DailyItem::Refresh() {
    constexpr const wchar_t* Days[] = {
        L"Sunday", L"Monday", L"Tuesday", L"Wednesday", L"Thursday", L"Friday", L"Saturday"};
    At(L"/Text1").SetText(LocalizeText(
        Format(L"$UI.Global.Label.Week_%s$$UI.Stage.Label.DailyItem_Description$", Days[state.player.weekday % 7])));
    for (size_t i = 0; i < presents.size(); ++i)
        At(Format(L"/SlotBack/Name%d", i + 1)).SetText(GetItemDisplayName(*presents[i].info));
}

void DailyItem::Accept() {
    if (!selected) return state.notices.Box(L"DailyItem_Error_NotSelectedItem");
    const ItemStack& present = presents[*selected];
    // Rounds up to whole stacks: 25 pieces at 10 a stack need (25 + 9) / 10 = 3 places. The
    // minimum of 1 prevents a division by zero.
    int stack = std::max(present.info->MaxCnt, 1), places = (present.count + stack - 1) / stack;
    // Only empty places count, not room on stacks already begun. With 3 needed and 1 empty, the
    // notice says 2.
    if (int lacking = places - state.inventory.GetEmptySlotCount(); lacking > 0)
        return state.notices.Box(
            L"DailyItem_Error_NeedMoreInventorySlot", {{L"Runtime.NeedSlot", std::to_wstring(lacking)}});
    Ask(Message(L"DailyItem_Ask_SelectedItem_Acquire", {{L"Runtime.ItemName", GetItemDisplayName(*present.info)}}),
        [this] { WhenFree([this] { Take(); }); });
}

void DailyItem::Take() {
    // The offer may have been closed between the question and this call.
    if (!coupon) return;
    // The coupon is taken out before Hide, which would otherwise report that the present was not
    // acquired.
    HeldItem item = *std::exchange(coupon, {});
    auto [bag, place] = item.position;
    state.inventory.SetTradeState(item.position, false);
    Hide();
    uint32_t present = presents[*selected].GetHash();
    // Once the request is out, the place is remembered for the acquired event. On failure the gui
    // asks, not this dialog, which is already hidden.
    if (state.inventory.UseItemEx(item, {std::to_wstring(bag), std::to_wstring(place), std::to_wstring(present)}))
        stamped = item.position;
    else gui.Ask(Message(L"DailyItem_Error_CanNotFoundDailyItem_AskRetry"), [this] { Retry(); });
}

void DailyItem::Retry() {
    if (CheckDailyItem()) return;
    state.notices.Box(L"DailyItem_Error_AutoDailyItemSystem");
    state.notices.SystemMessage(SystemChatText(L"DailyItem_Error_AutoDailyItemSystem"));
}

// Closing with a coupon still held gives up the offer: its place is released and the player is
// told. A second call finds no coupon and stays silent.
void DailyItem::Hide() {
    StageDialog::Hide();
    CloseQuestions();
    auto left = std::exchange(coupon, {});
    if (!left) return;
    state.inventory.SetTradeState(left->position, false);
    state.notices.Box(L"DailyItem_NotAcquiredItem", {{L"Runtime.ItemName", GetItemDisplayName(*left->stack.info)}});
}

}
