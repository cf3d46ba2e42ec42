/*
 * Serves what an account has bought, been given and stored, and carries out the items that act on
 * the bags, the account or the whole realm. The constructor binds each request to a private method
 * and enters the items by name in player.uses. Goods pass from Purchases or Presents into the
 * character's bags through Collect, and between those bags and CashStorage through Move. Meanwhile
 * Step watches the open bags for terms that run out.
 */
#include "net/protocol/stage/CashItems.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Topic.h"
#include "runtime/locale/Locale.h"

#include <ranges>

namespace Kesk::Vorxen::Practice {

namespace {

// An account's purchases, presents and storage, and what the cash items do.
class Cash : public Topic {
public:
    explicit Cash(Player& owner) : Topic(owner) {
        On<ToServer::ListCashItems>([&](const auto& m) { List(m.IsPresent, m.PageNumber); });
        On<ToServer::CashItemMove>([&](const auto& m) { Collect(m.OrderNumber); });
        On<ToServer::CashItemStorage::List>([&](const auto& m) { ListStorage(m.PageIndex); });
        On<ToServer::CashItemStorage::Push>(
            [&](const auto& m) { Move(character.Items, m.SourceInventory, GetStorage(), m.TargetStorage, m); });
        On<ToServer::CashItemStorage::Pop>(
            [&](const auto& m) { Move(GetStorage(), m.SourceStorage, character.Items, m.TargetInventory, m); });

        player.uses[L"InventoryBag"] = [&](ItemSlot item, const auto&, const auto& arguments) {
            Rent(item, false, arguments);
        };
        player.uses[L"BankBag"] = [&](ItemSlot item, const auto&, const auto& arguments) {
            Rent(item, true, arguments);
        };
        player.uses[L"CharacterSlot"] = [&](ItemSlot item, const auto&, const auto&) {
            player.Take(item.Position);
            player.Send(FromServer::CharacterSlot{uint32_t(++player.GetAccount().CharacterSlots)});
        };
        player.uses[L"Megaphone"] = [&](ItemSlot item, const auto&, const auto& arguments) {
            // Refused before Take, so a use without text doesn't cost the item.
            if (arguments.empty()) return player.Refuse(Errors::ErrorCode(L"NotEnoughParameters"));
            player.Take(item.Position);
            for (const auto& everywhere : stage.realm.GetStages())
                everywhere->Broadcast(
                    FromServer::Chat{0, Constants::GlobalShoutChat, player.GetName() + L" : " + arguments[0]});
        };
    }

private:
    // Shuts a bag whose term ends while he plays.
    void Step(float) override {
        const DateTime now = DateTime::Now();
        for (bool isBank : {false, true})
            for (const BagState& bag : (isBank ? character.Bank : character.Items).open) {
                const bool isOver = !(now < bag.ExpireDate);
                // False < true holds only when a term has just ended; later steps compare true
                // with true and send nothing. A bag not seen before starts as false, so one that
                // is already over is reported once too. A new term sets the entry back to false,
                // and its end is sent again.
                if (std::exchange(over[{isBank, bag.BagNumber}], isOver) < isOver)
                    player.Send(FromServer::ChangeBagState{isBank, bag});
            }
    }

    Bags& GetStorage() const { return player.GetAccount().CashStorage; }

    // Pages count from 1, and anything lower is taken as the first: page 3 skips two pages' worth.
    // The list also carries the number of all entries, not just of those on the page.
    void List(bool presents, int64_t page) {
        constexpr int PageSize = ToServer::ListCashItems::PageSize;
        const auto& all = presents ? player.GetAccount().Presents : player.GetAccount().Purchases;
        FromServer::ListCashItems list{int32_t(all.size()), {}};
        // The entry is a copy, so the text put into Name doesn't get into the account.
        for (CashItem entry :
            all | std::views::drop(std::max<int64_t>(page - 1, 0) * PageSize) | std::views::take(PageSize)) {
            const auto* item = GetData().itemInfoManager.Retrieve(entry.RepresentativeItemHash);
            if (item) entry.Name = StringUtil::ToNarrow(Locale::LocalizeText(item->DisplayName));
            if (entry.Packages.size() > 1)
                entry.Name += StringUtil::ToNarrow(Locale::LocalizeText(
                    L" $Practice.AndMore$", {{L"Runtime.Others", std::to_wstring(entry.Packages.size() - 1)}}));
            list.Items.push_back(entry);
        }
        player.Send(list);
    }

    void Collect(int32_t order) {
        using enum FromServer::CashItemMove::Outcome;
        for (auto* list : {&player.GetAccount().Purchases, &player.GetAccount().Presents}) {
            auto entry = std::ranges::find(*list, order, &CashItem::OrderNumber);
            if (entry == list->end()) continue;
            // Places for all packages are checked before the first is put, so an order is either
            // collected whole or left on its list.
            const auto free = character.Items.GetFreePlaces();
            if (free.size() < entry->Packages.size()) return player.Send(FromServer::CashItemMove{BagsFull, {}});
            std::vector<ItemSlot> filled;
            for (const ItemPackage& package : entry->Packages) {
                // filled.size() is still this package's index when the place is chosen, so the
                // third package goes to free[2]. The term is in minutes: 30 days give 43200.
                filled.push_back({package.ItemHash, free[filled.size()], uint8_t(package.Count),
                    MakeTerm(package.ExpireDay * 24 * 60)});
                character.Items.Put(filled.back());
            }
            list->erase(entry);
            return player.Send(FromServer::CashItemMove{Collected, filled});
        }
        player.Send(FromServer::CashItemMove{NotYours, {}});
    }

    void ListStorage(uint8_t page) {
        FromServer::CashItemStorage::List list{page, {}};
        for (const ItemSlot& slot : GetStorage().slots)
            if (slot.Position.Bag == page)
                list.Items.push_back({slot.Position.Position, {0, uint64_t(slot.Instance), slot.Id, slot.Stacked}});
        player.Send(list);
    }

    // Moves only onto an empty place, so two items are never exchanged, and sends the request
    // itself back as the answer.
    void Move(Bags& source, ItemPosition from, Bags& target, ItemPosition to, const auto& answer) {
        if (!target.Find(to) && source.Swap(from, target, to)) player.Send(answer);
        else player.Refuse(Errors::ErrorCode(L"CashItemMoveFailed"));
    }

    void Rent(const ItemSlot& item, bool isBank, const std::vector<std::wstring>& arguments) {
        constexpr int Days = 30;
        // Without an argument the bag is 0, which is below both lower bounds and so refused. The
        // bank's bags run from 1 to BagCount - 1, the character's from 2 to BagCount. The item is
        // taken only after this check.
        const int bag = arguments.empty() ? 0 : StringUtil::ToInt(arguments[0]), first = isBank ? 1 : 2;
        if (bag < first || bag > first + BagCount - 2) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        player.Take(item.Position);
        player.Send(FromServer::ChangeBagState{isBank, (isBank ? character.Bank : character.Items).Rent(bag, Days)});
    }

    std::map<std::pair<bool, int32_t>, bool> over; // by bank and bag, whether its term is
};

}

void AddCash(Player& player) { player.Add<Cash>(); }

}
