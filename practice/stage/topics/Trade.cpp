/*
 * Runs a trade between two players, each with a Trade of his own that points to the other's. Begin
 * links the two, offers and sums are added on either side, and each change takes back both
 * agreements. When the second side agrees, the offers are checked once more and Settle exchanges
 * them. End unlinks and empties both sides, whatever the outcome. Residents take part through the
 * same methods, driven by the messages they hear.
 */
#include "net/protocol/stage/Trade.h"
#include "base/Saturate.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// One side of a trade. The clients take their own offers away and book both sums.
class Trade : public Topic {
public:
    explicit Trade(Player& owner) : Topic(owner) {
        On<ToServer::RequestTrade>([&](const auto& m) { Begin(stage.FindPlayer(m.serial)); });
        On<ToServer::AddTradeItem>([&](const auto& m) { Offer(m.itemposition); });
        On<ToServer::AddTradeMoeny>([&](const auto& m) {
            if (!partner || m.money > character.Money) return player.Refuse(Errors::ErrorCode(L"NotEnoughMoney"));
            money = m.money;
            Change(FromServer::AddTradeMoeny{player.serial, money});
        });
        // Who agrees so soon has meant the offer as it was before: changing the sum takes the agreement back.
        On<ToServer::ReadyToTrade>([&](const auto&) {
            // The time that counts is that of the partner's last change: agreeing 0.5 seconds
            // after it sends the own sum again, which clears both agreements, while after 0.8
            // seconds it holds.
            if (partner && partner->sinceChange < ToRead) Change(FromServer::AddTradeMoeny{player.serial, money});
            else Agree();
        });
        On<ToServer::CancelTrade>([&](const auto&) { End(); });
        player.words[L"ask trade"] = [&] { stage.Bring(Tova, {player.team}, &player).Get<Trade>().Begin(&player); };
        if (player.resident) PlayResident();
    }

private:
    using enum FromServer::Trade::Outcome;
    static constexpr size_t MostItems = 10;
    static constexpr float ToRead = 0.8f; // seconds; the player's own client waits for one

    void Step(float seconds) override { sinceChange += seconds; }

    void Leaving() override {
        if (partner) End();
    }

    void Begin(Player* other) {
        if (partner && &partner->player == other) return;                    // both have asked
        if (partner) return player.Refuse(Errors::ErrorCode(L"Unexpected")); // a result would end the one that runs
        // Without a partner, End tells the outcome to this player alone.
        if (!other || other == &player || !other->IsPresent()) return End(NoSuchPlayer);
        if (other->occupied || other->Get<Trade>().partner) return End(OtherIsBusy);
        // Both pointers are set here and cleared together in End, so a partner always points back.
        // They are set before the requests go out, because a resident who hears one looks for his
        // partner.
        partner = &other->Get<Trade>();
        partner->partner = this;
        player.Send(FromServer::RequestTrade{other->serial});
        other->Send(FromServer::RequestTrade{player.serial});
    }

    void Offer(ItemPosition place) {
        const ItemSlot* slot = character.Items.Find(place);
        // Offers a whole slot. The same place can't be offered twice, or one stack would count as
        // two.
        if (!partner || !slot || place.Bag == Bags::Worn || items.size() == MostItems ||
            std::ranges::count(items, place, &ItemSlot::Position))
            return player.Refuse(Errors::ErrorCode(L"ItemCountMismatched"));
        items.push_back(*slot);
        Change(FromServer::AddTradeItem{
            .serial = player.serial, .itemid = slot->Id, .count = slot->Stacked, .Instance = slot->Instance});
    }

    void Change(const auto& message) {
        // Nobody stays bound to an offer that has changed after he agreed, whichever side changed
        // it.
        ready = partner->ready = false;
        sinceChange = 0;
        player.Send(message);
        partner->player.Send(message);
    }

    void Agree() {
        if (!partner) return End();
        ready = true;
        for (Trade* side : {this, partner}) side->player.Send(FromServer::ReadyToTrade{player.serial});
        if (!partner->ready) return;
        // Goods and money stay in the bags during the trade and may have been used since they were
        // offered, so both sides are checked again before anything moves.
        if (!HasOffer() || !partner->HasOffer()) End();
        else if (!HasRoom() || !partner->HasRoom()) End(NoRoom);
        else Settle();
    }

    bool HasOffer() {
        return money <= character.Money &&
               std::ranges::all_of(items, [&](const ItemSlot& item) { return character.Items.Holds(item); });
    }

    bool HasRoom() const {
        // Tried out on a copy. The own goods leave first, so that even full bags can exchange one
        // stack for another, and each Add uses up room that the next one no longer finds.
        Bags bags = character.Items;
        for (const ItemSlot& item : items) bags.Take(item.Position, item.Stacked);
        return std::ranges::all_of(partner->items,
            [&](const ItemSlot& item) { return !bags.Add(item.Id, item.Stacked, item.Instance).empty(); });
    }

    void Settle() {
        // These are copies, because End empties both lists before the goods are handed out.
        const std::pair<Player&, std::vector<ItemSlot>> received[] = {
            {player, partner->items}, {partner->player, items}};
        for (Trade* side : {this, partner}) {
            for (const ItemSlot& item : side->items) side->character.Items.Take(item.Position, item.Stacked);
            // Signed and wider than the sums: whoever gives 250 for 100 gains -150, which would
            // wrap around in uint32_t.
            int64_t gain = int64_t(side->partner->money) - side->money;
            if (!side->player.resident) side->character.Money = SaturatedSum(side->character.Money, gain);
        }
        End(Done);
        for (const auto& [receiver, goods] : received)
            for (const ItemSlot& item : goods)
                if (!receiver.resident) receiver.Give(item.Id, item.Stacked, item.Instance); // else its bags would fill
    }

    void End(FromServer::Trade::Outcome result = CalledOff) {
        // The list holds both pointers from the start, so the partner is still reached after
        // side->partner has been cleared.
        for (Trade* side : {this, partner}) {
            if (!side) continue;
            if (side->player.resident && result != Done) // a resident's goods are made for one trade
                for (const ItemSlot& item : side->items) side->character.Items.Take(item.Position, item.Stacked);
            side->partner = nullptr;
            side->items.clear();
            side->money = 0;
            side->ready = false;
            side->player.Send(FromServer::Trade{result});
        }
    }

    // A resident who agrees to trade offers a potion and a silver coin, and is ready when the player is.
    void PlayResident() {
        player.Hear<FromServer::RequestTrade>([&](const auto&) {
            // With items on offer he has answered already, so a request heard again adds nothing.
            if (!partner || !items.empty()) return;
            auto free = character.Items.GetFreePlaces();
            if (!player.resident->agrees || free.empty()) return End();
            character.Items.Put({Hash(Potion), free.front()});
            Offer(free.front());
            player.Request(ToServer::AddTradeMoeny{100});
        });
        player.Hear<FromServer::ReadyToTrade>([&](const auto&) {
            // Agree sends this message to both sides, so he hears his own agreement too and has to
            // look whether it is the partner who is ready.
            if (partner && partner->ready) Agree();
        });
    }

    Trade* partner = nullptr;
    std::vector<ItemSlot> items;
    uint32_t money = 0;
    // Starts as if there had been time enough to read, so that an offer without changes can be
    // agreed to at once.
    float sinceChange = ToRead;
    bool ready = false;
};

}

void AddTrade(Player& player) { player.Add<Trade>(); }

}
