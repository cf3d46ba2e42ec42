/*
 * Lets the player trade in shops and move items between his bags and his bank. Entering a shop
 * marks him as occupied and is broadcast, and leaving undoes both. Trades change the money and
 * bags of the character directly, while the bank handlers share one helper that either sends the
 * message back as confirmation or refuses.
 */
#include "base/Saturate.h"
#include "net/protocol/stage/Trade.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The shops and the bank. The client books prices and fees by itself.
class Shops : public Topic {
public:
    explicit Shops(Player& owner) : Topic(owner) {
        On<ToServer::EnterShop>([&](const auto& m) { Enter(m.shopnumber); });
        On<ToServer::LeaveShop>([&](const auto&) {
            // Only a player who was shopping is released, so a stray LeaveShop can't end an
            // occupation that something else has set.
            if (std::exchange(shopping, false)) player.occupied = false;
            stage.Broadcast(FromServer::LeaveShop{player.serial, player.position, player.direction});
        });
        On<ToServer::Buy>([&](const auto& m) { Buy(m.itemid, m.count); });
        On<ToServer::Sell>([&](const auto& m) { Sell(m); });
        player.uses[L"Store"] = [&](ItemSlot bell, const Info::Parameters& state, const auto&) {
            // Pay has already sent the refusal. The bell is taken only after the fee is paid.
            if (!Pay(state.integer(L"Fee"))) return;
            player.Take(bell.Position);
            Enter(Constants::RemoteShop);
        };
        KeepBank();
    }

private:
    void Introduce(Player& to) override {
        // Repeats the broadcast of Enter for one player, who may not have been there to hear it.
        if (shopping) to.Send(FromServer::EnterShop{player.serial, number});
    }

    void Enter(int32_t shop) {
        shopping = player.occupied = true;
        // The number is stored while the message is built, for Introduce to repeat later.
        stage.Broadcast(FromServer::EnterShop{player.serial, number = shop});
    }

    bool Pay(uint64_t price) {
        // Comparing first keeps the unsigned money from wrapping, and a price no greater than the
        // money also fits its 32 bits.
        if (character.Money < price) return player.Refuse(Errors::ErrorCode(L"NotEnoughMoney")), false;
        character.Money -= uint32_t(price);
        return true;
    }

    void Buy(uint32_t hash, uint16_t count) {
        const auto* item = GetData().itemInfoManager.Retrieve(hash);
        auto place = bags.FindRoom(hash, count);
        if (!item) return player.Refuse(Errors::ErrorCode(L"UnableSellItem"));
        if (!place) return player.Refuse(Errors::ErrorCode(L"InventoryFull"));
        // The last check, since it takes the money. The product is computed in 64 bits: 100000
        // times 60000 is 6000000000, which would wrap in 32 bits and look cheap.
        if (!Pay(uint64_t(item->Price) * count)) return;
        bags.Put({hash, *place, uint8_t(count)});
        player.Send(FromServer::Buy{.itemid = hash, .count = count, .bag = place->Bag, .pos = place->Position});
    }

    void Sell(const ToServer::Sell& m) {
        const ItemSlot* slot = bags.Find(MakePosition(m.bag, m.pos));
        // What is worn can't be sold: it ends as a null item, just like an empty slot.
        const auto* item = slot && m.bag != Bags::Worn ? GetData().itemInfoManager.Retrieve(slot->Id) : nullptr;
        if (!item) return player.Refuse(Errors::ErrorCode(L"UnableSellItem"));
        // The whole stack is sold: 5 items at 20 bring 100. It is paid before Take, while the slot
        // still holds its count.
        character.Money = SaturatedSum(character.Money, int64_t(item->SellPrice) * slot->Stacked);
        bags.Take(slot->Position, slot->Stacked);
        player.Send(m);
    }

    void KeepBank() {
        // The handlers below capture this helper by copy, because the local is gone by the time
        // they run.
        auto answer = [this](bool done, const auto& message) {
            if (done) player.Send(message);
            else player.Refuse(Errors::ErrorCode(L"ItemCountMismatched"));
            return done;
        };
        On<ToServer::ListBankItem>([this](const auto&) { player.Send(FromServer::ListBankItem{bank.slots}); });
        // Only the bag's end of the swap can be a worn place, so only that one is shown.
        On<ToServer::Bank>([=, this](const auto& m) {
            if (answer(bags.Swap(m.invenposition, bank, m.bankposition), m)) player.ShowWorn(m.invenposition);
        });
        On<ToServer::MoveBankItem>(
            [=, this](const auto& m) { answer(bank.Swap(m.prevposition, bank, m.nextposition), m); });
        // The message is taken by value, so that its count can be replaced by the number really
        // moved before it goes back. A count of 0 turns into a refusal.
        On<ToServer::StackBank>([=, this](auto m) {
            ItemPosition carried = MakePosition(m.invenbag, m.invenpos), stored = MakePosition(m.bankbag, m.bankpos);
            m.count =
                m.toBank ? bags.Stack(carried, bank, stored, m.count) : bank.Stack(stored, bags, carried, m.count);
            answer(m.count, m);
        });
        On<ToServer::StackBankItem>([=, this](auto m) {
            m.count = bank.Stack(MakePosition(m.sbag, m.spos), bank, MakePosition(m.tbag, m.tpos), m.count);
            answer(m.count, m);
        });
        On<ToServer::DropBankItem>([=, this](const auto& m) {
            // The whole stack is removed. An empty place stops at the null test and is refused.
            const ItemSlot* slot = bank.Find(m.position);
            answer(slot && bank.Take(m.position, slot->Stacked), m);
        });
    }

    Bags &bags = character.Items, &bank = character.Bank;
    bool shopping = false;
    int32_t number = 0;
};

}

void AddShops(Player& player) { player.Add<Shops>(); }

}
