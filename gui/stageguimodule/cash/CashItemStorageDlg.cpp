#include "gui/stageguimodule/cash/CashItemStorageDlg.h"

#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/CashItems.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CashItemStorageDlg::CashItemStorageDlg(StageGUIBase& stage)
    : StageDialog(stage, L"CashItemStorage", {{L"/CloseButton", On::Click, [this] { Hide(); }}}) {
    for (uint8_t place = 0; place < StoragePageSize; ++place) {
        auto pick = [=, this] {
            ItemStack stack = GetEntry({page, place});
            Cursor::Begin(
                {.source = Drag::CashStorage, .position = {page, place}, .stack = stack, .count = stack.count});
        };
        auto drop = [=, this](const Drag& drag) { Push(drag, {page, place}); };
        rows.emplace_back(At(L"/Goods/Rows"), L"ItemRow", place, 238, Slot::Handlers{.pick = pick, .drop = drop});
        rows.back().At(L"/Name").SetPosition(58, 13);
    }
    ReceiveAnswers();
    Hear(Cursor::droppedInInventory, [this](const Drag& drag, ItemPosition to) {
        if (drag.source == Drag::CashStorage && GetEntry(drag.position) == drag.stack) Pop(drag.position, to);
    });
    Hear(gui.commands[L"CashItemStorage"], [this](const auto&) {
        if (IsVisible()) return Hide();
        if (state.doing.shopping || state.doing.trading) return;
        RequestPage(0);
        Show();
    });
    Hear(gui.windowShown, [this](const std::wstring& window, bool shown) {
        if (window == L"MirvoInventory" && !shown) Hide();
    });
    Hear(state.shop.visitChanged, [this] { Hide(); });
    Hear(state.trade.changed, [this] {
        if (state.doing.trading) Hide();
    });
}

void CashItemStorageDlg::ReceiveAnswers() {
    namespace Storage = FromServer::CashItemStorage;
    Receive<Storage::List>([this](const auto& message) {
        state.link.Answered();
        std::erase_if(entries, [&](const auto& entry) { return entry.first.Bag == message.PageIndex; });
        for (const auto& [place, item] : message.Items)
            entries[{message.PageIndex, place}] = MakeStack(item.ItemHash, item.StackedCount, int64_t(item.Instance));
        Invalidate();
    });
    Receive<Storage::Push>([this](const auto& message) {
        state.link.Answered();
        state.inventory.Set(message.SourceInventory, {});
        RequestPage(page);
    });
    Receive<Storage::Pop>([this](const auto& message) {
        state.link.Answered();
        if (auto entry = entries.extract(message.SourceStorage))
            state.inventory.ItemAcquired(message.TargetInventory, entry.mapped());
        RequestPage(page);
    });
}

void CashItemStorageDlg::Hide() {
    StageDialog::Hide();
    if (Cursor::Get() && Cursor::Get()->source == Drag::CashStorage) Cursor::End();
}

void CashItemStorageDlg::RequestPage(int wanted) {
    Invalidate();
    page = uint8_t(wanted);
    state.link.Request(ToServer::CashItemStorage::List{page}, StageLink::Cash);
}

void CashItemStorageDlg::Refresh() {
    for (uint8_t place = 0; place < StoragePageSize; ++place) {
        ItemStack stack = GetEntry({page, place});
        rows[place].Set({.stack = stack, .usable = state.inventory.IsUsable(stack), .note = SlotContent::CountNote});
    }
    pager.Set(page, StoragePages * StoragePageSize, StoragePageSize);
}

void CashItemStorageDlg::Push(const Drag& drag, ItemPosition to) {
    if (state.link.IsWaiting()) return WhenFree([=, this] { Push(drag, to); });
    Inventory& inventory = state.inventory;
    if (drag.source == Drag::CashStorage) {
        if (drag.position != to)
            state.notices.Box(L"Stage_CashItemStorage_Failed_NotMoveFromCashItemStorageToCashItemStorage");
    } else if (GetEntry(to)) state.notices.Box(L"CashItemStorage_Fail_AlreadyExistItem");
    else if (drag.source != Drag::Bag) state.notices.Box(L"Stage_CashItemStorage_Failed_NotMoveToCashItemStorage");
    else if (!ClientLogic::Item::IsCashItem(*drag.stack.info)) state.notices.Box(L"CashItemStorage_Fail_NotCashItem");
    else if (inventory.IsStillThere({drag.position, drag.stack}) && inventory.CanMoveInventoryItem())
        state.link.Request(ToServer::CashItemStorage::Push{drag.position, to}, StageLink::Cash);
}

void CashItemStorageDlg::Pop(ItemPosition from, ItemPosition to) {
    if (state.link.IsWaiting())
        return WhenFree([=, this, wanted = GetEntry(from)] {
            if (wanted && GetEntry(from) == wanted) Pop(from, to);
        });
    if (!to.Bag) state.notices.Box(L"Stage_CashItemStorage_Failed_NotMoveFromCashItemStorage");
    else if (state.inventory.At(to)) state.notices.Box(L"CashItemStorage_Fail_AlreadyExistItem");
    else if (state.inventory.CanMoveInventoryItem())
        state.link.Request(ToServer::CashItemStorage::Pop{from, to}, StageLink::Cash);
}

}
