/*
 * Lets a player sell goods out of his bags and buy from the stores of others. Open checks the
 * wanted offers against the bags, keeps copies of them and sets the sign; until Close clears the
 * sign, FindStore shows the store to other players. A purchase runs in the buyer's topic and
 * reaches into the seller's, changing bags, money and offers on both sides. The resident Bram uses
 * the same methods as a keeper in squares, and as a customer of stores that players open.
 */
#include "base/Saturate.h"
#include "net/protocol/stage/PlayerStore.h"
#include "practice/stage/Topic.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

namespace {

namespace Store = FromServer::PlayerStore;

// A player's own store, and his visits to others.
class Stores : public Topic {
public:
    explicit Stores(Player& owner) : Topic(owner) {
        player.uses[L"PlayerStore"] = [&](ItemSlot permit, const Info::Parameters& state, const auto& arguments) {
            Open(permit.Id, state, arguments);
        };
        On<ToServer::PlayerStore::Close>([&](const auto&) { Close(); });
        On<ToServer::PlayerStore::List>([&](const auto& m) {
            if (const Stores* store = FindStore(m.PlayerSerial)) player.Send(store->List());
        });
        On<ToServer::PlayerStore::Buy>([&](const auto& m) { Buy(FindStore(m.PlayerSerial), m.Item); });
    }

private:
    using enum Store::Buy::Outcome;

    struct Offer {
        ItemSlot item;
        uint32_t price;

        StoreSlot Describe() const { return {item.Id, item.Stacked, item.Instance, price}; }
    };

    void Entered() override {
        if (player.resident == &Bram && stage.IsSquare()) OpenBramsStore();
    }

    void Introduce(Player& to) override {
        if (sign) to.Send(*sign);
    }

    void Leaving() override { Close(); }

    // Null for an unknown serial, for a store that is closed and for the player's own, so nobody
    // buys from himself by message.
    Stores* FindStore(uint32_t serial) const {
        Player* keeper = stage.FindPlayer(serial);
        return keeper && keeper != &player && keeper->Get<Stores>().sign ? &keeper->Get<Stores>() : nullptr;
    }

    Store::List List() const {
        Store::List list{player.serial, {}};
        for (const Offer& offer : offers) list.Slots.push_back(offer.Describe());
        return list;
    }

    // The title, then bag, place and price of each offer.
    void Open(uint32_t permit, const Info::Parameters& state, const std::vector<std::wstring>& arguments) {
        // A title and whole triples leave a remainder of 1: 1, 4 or 7 arguments pass. An empty
        // list is refused too, so arguments[0] exists below.
        if (player.occupied || arguments.size() % 3 != 1) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        offers.clear();
        for (size_t at = 1; at < arguments.size(); at += 3) {
            const ItemSlot* item = character.Items.Find(
                MakePosition(StringUtil::ToInt(arguments[at]), StringUtil::ToInt(arguments[at + 1])));
            // Refusing halfway leaves some offers behind, but without a sign FindStore doesn't
            // show them, and the next opening clears them.
            if (!item || item->Position.Bag == Bags::Worn)
                return player.Refuse(Errors::ErrorCode(L"ItemCountMismatched"));
            // A negative price becomes 0; converted as it is, -1 would turn into 4294967295.
            offers.push_back({*item, uint32_t(std::max(StringUtil::ToInt(arguments[at + 2]), 0))});
        }
        terms = state;
        player.occupied = player.seated = true;
        stage.Broadcast(*(sign = {player.serial, permit, arguments[0]}));
        player.timers.After(5, [this] { LetBramBuy(); });
    }

    void Close() {
        // Closing twice does nothing the second time, so it can't free a player who is occupied
        // with something else by then.
        if (!std::exchange(sign, {})) return;
        player.occupied = player.seated = false;
        stage.Broadcast(Store::Close{player.serial});
        player.Report(); // undoes what the client has shown ahead meanwhile
    }

    void Buy(Stores* store, const StoreSlot& wanted) {
        if (!store) return Refuse(Gone);
        Character& seller = store->character;
        // The buyer names what he saw, price included, so an offer that has changed since no
        // longer matches. Holds makes sure that the seller hasn't moved or used up the goods
        // meanwhile.
        auto offer = std::ranges::find_if(store->offers, [&](const Offer& some) {
            const auto& [item, price] = some;
            return item.Id == wanted.ItemHash && item.Stacked == wanted.StackedCount &&
                   item.Instance == wanted.Instance && price == wanted.SellPrice && seller.Items.Holds(item);
        });
        const auto free = character.Items.GetFreePlaces();
        const uint32_t cost = Info::GetPriceAfterRate(wanted.SellPrice, store->terms.num(L"DiscountRate"));
        if (offer == store->offers.end()) return Refuse(Gone);
        if (free.empty()) return Refuse(NoRoom);
        if (character.Money < cost) return player.Refuse(Errors::ErrorCode(L"NotEnoughMoney"));

        // Copied first, because erasing the offer makes the iterator invalid, and the seller still
        // has to be told which place was emptied.
        const ItemPosition source = offer->item.Position;
        store->offers.erase(offer);
        seller.Items.Take(source, wanted.StackedCount);
        if (!player.resident) { // a resident's bags would fill up
            character.Items.Put({wanted.ItemHash, free.front(), wanted.StackedCount, wanted.Instance});
            character.Money -= cost;
        }
        const uint32_t income = Info::GetPriceAfterRate(wanted.SellPrice, store->terms.num(L"CommissionRate"));
        seller.Money = SaturatedSum(seller.Money, income);
        // Both messages carry the buyer's serial, but each side gets its own place and its own
        // money.
        player.Send(Store::Buy{Sold, player.serial, wanted, free.front(), character.Money});
        store->player.Send(Store::Buy{Sold, player.serial, wanted, source, seller.Money});
    }

    void Refuse(Store::Buy::Outcome result) { player.Send(Store::Buy{result, 0, {}, {}}); }

    // The store may have closed or sold out before the timer runs, so both are asked again. Bram's
    // own store is left out, since its keeper is a resident.
    void LetBramBuy() {
        Player* bram = stage.FindPlayer(Bram.name);
        if (bram && !player.resident && sign && !offers.empty())
            bram->Get<Stores>().Buy(this, offers.front().Describe());
    }

    // Bram's goods lie in his last bag, which is filled again in each new square.
    void OpenBramsStore() {
        constexpr struct {
            const wchar_t* item;
            uint8_t count;
            uint32_t price;
        } Goods[] = {{L"HealingPotion", 10, 150}, {L"MagicPotion", 10, 200}, {L"RosyMeltGrit", 5, 160},
            {L"BrassRing", 1, 420}, {L"TideChest", 1, 900}, {L"LanternCuirass", 1, 12000}};
        // Without this, Put would add to what was left: 10 potions on 10 make 20 where the stack
        // size allows it.
        std::erase_if(character.Items.slots, [](const ItemSlot& slot) { return slot.Position.Bag == BagCount; });
        std::vector<std::wstring> arguments{Locale::LocalizeText(L"$Practice.Bram.Store$")};
        // Builds the same arguments that a player's permit brings. The first good gives the bag,
        // "0" and "150", the second the bag, "1" and "200"; six goods and the title make 19, which
        // Open accepts.
        for (uint8_t place = 0; const auto& [item, count, price] : Goods) {
            character.Items.Put({Hash(item), {BagCount, place}, count});
            for (uint32_t number : {uint32_t(BagCount), uint32_t(place++), price})
                arguments.push_back(std::to_wstring(number));
        }
        Open(Hash(L"StallPermit"), {}, arguments);
    }

    // Kept as the whole message, so that Introduce can send it again to a single player.
    std::optional<Store::Open> sign; // while it is open
    Info::Parameters terms;
    // Copies of the slots, not pointers to them: the bags may change while the store is open.
    std::vector<Offer> offers;
};

}

void AddStores(Player& player) { player.Add<Stores>(); }

}
