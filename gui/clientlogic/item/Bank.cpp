/*
 * Mirrors the banker's bags and moves items between them and the inventory. Exchange and Move only
 * plan and send a request, and the bags change when the server's message comes back. Those
 * handlers end in Booked, which frees the link for the next request and tells the listeners. Both
 * sides of an exchange are booked here, the carried one through the Inventory.
 */
#include "gui/clientlogic/item/Bank.h"

#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Trade.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Bank::Bank(StageState& stage) : Feature(stage) {
    Receive<FromServer::ListBankItem>([this](const auto& message) {
        // The list is complete, so what it doesn't name must be gone. Positions outside the bags
        // are passed over.
        bags.Clear();
        for (const ItemSlot& slot : message.listbankitem)
            if (ItemStack* place = bags.Find(slot.Position)) *place = MakeStack(slot.Id, slot.Stacked, slot.Instance);
        changed();
    });
    Receive<FromServer::BagStates>([this](const auto& message) {
        bags.SetRented(message.BankBags, state.session.clock);
        changed();
    });
    Receive<FromServer::ChangeBagState>([this](const auto& message) {
        // The same message also reports the bags of the inventory, which are not kept here.
        if (!message.IsBank) return;
        bags.Rent(message.Bag, state.session.clock);
        changed();
    });

    Receive<FromServer::Bank>([this](const auto& message) {
        const ItemPosition position = message.invenposition;
        Inventory& inventory = state.inventory;
        if (ItemStack* stored = bags.Find(message.bankposition)) {
            // The two places trade contents: the carried stack goes into the bank and what lay
            // there comes out. Either may be empty, so this one message covers depositing,
            // withdrawing and swapping.
            const ItemStack withdrawn = std::exchange(*stored, inventory.TakeOut(position));
            if (withdrawn) inventory.Set(position, withdrawn);
            inventory.SetTradeState(position, false);
            // Bag 0 holds what is worn. The signal names the piece put on, or the one taken off if
            // nothing replaced it.
            if (!position.Bag && (withdrawn || *stored)) inventory.worn(withdrawn ? withdrawn : *stored);
        }
        // Also reached when the bank position is unknown, as the answer has come in any case and
        // the link must not go on waiting.
        Booked();
    });
    Receive<FromServer::StackBank>([this](const auto& message) {
        Book(MakePosition(message.invenbag, message.invenpos), MakePosition(message.bankbag, message.bankpos),
            [&](ItemStack& carried, ItemStack& stored) {
                // Both stacks are in the hands of Book, so only the direction of pouring is chosen
                // here.
                Pour(message.toBank ? carried : stored, message.toBank ? stored : carried, int(message.count));
            });
    });
    Receive<FromServer::MoveBankItem>([this](const auto& message) {
        ItemStack *from = bags.Find(message.prevposition), *to = bags.Find(message.nextposition);
        // A swap with an empty place is a plain move, so both cases share this line.
        if (from && to) std::swap(*from, *to);
        Booked();
    });
    Receive<FromServer::StackBankItem>([this](const auto& message) {
        ItemStack* from = bags.Find(MakePosition(message.sbag, message.spos));
        ItemStack* to = bags.Find(MakePosition(message.tbag, message.tpos));
        if (!message.count) Log(Level::Warning, L"GUI: Move Bank Item Error have not count %d", message.count);
        else if (from && to && *to && to->info != from->info)
            Log(Level::Data, L"GUI: Move bank stack item to not same");
        if (from && to) Pour(*from, *to, int(message.count));
        Booked();
    });
    Receive<FromServer::DropBankItem>([this](const auto& message) {
        if (ItemStack* place = bags.Find(message.position)) *place = {};
        Booked();
    });
}

void Bank::Exchange(ItemPosition carried, ItemPosition stored, int count, bool toBank) {
    Inventory& inventory = state.inventory;
    if (!state.doing.shopping || !bags.IsOpen(stored) || !inventory.IsAvailable(carried)) return;
    // Whatever the direction, a swap with a worn place would put the banked item on, so the player
    // must be able to equip it there.
    if (carried.Bag == 0 && At(stored) && !inventory.CanEquip(At(stored), carried.Position)) return;
    // The step may run only after other answers have come. It keeps copies of both stacks and
    // gives up if either place has changed by then, since the count was chosen for those stacks.
    WhenFree([=, this, own = inventory.At(carried), banked = At(stored)] {
        if (!state.inventory.IsAvailable(carried) || state.inventory.At(carried) != own || At(stored) != banked) return;
        StackDrop drop = toBank ? PlanDrop(own, banked, count) : PlanDrop(banked, own, count);
        // A swap exchanges the two places whole, so it carries no count. A plan of neither kind
        // sends nothing.
        if (drop.kind == StackDrop::Swap) state.link.Request(ToServer::Bank{carried, stored});
        if (drop.kind == StackDrop::Pour)
            state.link.Request(ToServer::StackBank{.invenbag = carried.Bag,
                .invenpos = carried.Position,
                .bankbag = stored.Bag,
                .bankpos = stored.Position,
                .toBank = toBank,
                .count = uint32_t(drop.count)});
    });
}

void Bank::Move(ItemPosition from, ItemPosition to, int count) {
    if (from == to || !bags.IsOpen(from) || !bags.IsOpen(to)) return;
    // As in Exchange, both places are compared with these copies before anything is sent.
    WhenFree([=, this, moved = At(from), other = At(to)] {
        if (At(from) != moved || At(to) != other) return;
        StackDrop drop = PlanDrop(moved, other, count);
        if (drop.kind == StackDrop::Swap) state.link.Request(ToServer::MoveBankItem{from, to});
        if (drop.kind == StackDrop::Pour)
            state.link.Request(ToServer::StackBankItem{{.sbag = from.Bag,
                .spos = from.Position,
                .tbag = to.Bag,
                .tpos = to.Position,
                .count = uint32_t(drop.count)}});
    });
}

void Bank::DropBankItem(ItemPosition position) {
    if (bags.IsOpen(position) && At(position)) state.link.Request(ToServer::DropBankItem{position});
}

void Bank::Book(ItemPosition carried, ItemPosition stored, const std::function<void(ItemStack&, ItemStack&)>& change) {
    if (ItemStack* place = bags.Find(stored)) {
        // The change works on a copy of the carried stack, which goes back through the Inventory's
        // Set, while the bank's stack is altered in place.
        ItemStack stack = state.inventory.At(carried);
        change(stack, *place);
        state.inventory.Set(carried, stack);
    }
    Booked();
}

void Bank::Booked() {
    // The link is freed before the signal, so that a listener may send its next request at once.
    state.link.Answered();
    changed();
}

}
