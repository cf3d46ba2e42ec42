/*
 * Answers a player's requests to list, move, stack, drop and use what is in his bags. The handlers
 * set up in the constructor work straight on the character's bags and reply once a change has been
 * made, or refuse. Using an item takes one of two paths: Use deals with instant items by itself,
 * while UseSpecial looks up a handler in player.uses, where other topics register theirs under a
 * type name.
 */
#include "net/protocol/stage/Items.h"
#include "Info/Enchant/Enchant.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// What a player does with the things in his bags.
class Items : public Topic {
public:
    explicit Items(Player& owner) : Topic(owner) {
        On<ToServer::ListItem>([&](const auto&) { player.Send(FromServer::ListItem{bags.slots}); }, true);
        On<ToServer::MoveItem>([&](const auto& m) {
            // A failed swap ends here, so the client hears of a move only after the bags have made
            // it. ShowWorn then runs for both ends, since either may be a worn place.
            if (!bags.Swap({m.pbag, m.ppos}, bags, {m.nbag, m.npos}))
                return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
            player.Send(FromServer::MoveItem{.pbag = m.pbag, .ppos = m.ppos, .nbag = m.nbag, .npos = m.npos});
            player.ShowWorn({m.pbag, m.ppos});
            player.ShowWorn({m.nbag, m.npos});
        });
        On<ToServer::StackItem>([&](const auto& m) {
            // The reply carries the number Stack returns, not the number asked for, and zero
            // counts as a refusal.
            uint32_t moved = bags.Stack(MakePosition(m.pbag, m.ppos), bags, MakePosition(m.nbag, m.npos), m.count);
            if (moved)
                player.Send(FromServer::StackItem{
                    {.sbag = m.pbag, .spos = m.ppos, .tbag = m.nbag, .tpos = m.npos, .count = moved}});
            else player.Refuse(Errors::ErrorCode(L"ItemCountMismatched"));
        });
        On<ToServer::DropItem>([&](const auto& m) { Drop(m.position, m.count); });
        On<ToServer::Use>([&](const auto& m) { Use(m.itemposotion); });
        On<ToServer::UseItemEx>([&](const auto& m) { UseSpecial(m.Position, m.Parameters); });
    }

private:
    const Info::ItemInfo* FindInfo(ItemPosition place) {
        const ItemSlot* slot = bags.Find(place);
        return slot ? GetData().itemInfoManager.Retrieve(slot->Id) : nullptr;
    }

    // What is thrown away in a square is gone.
    void Drop(ItemPosition place, uint32_t count) {
        const ItemSlot* held = bags.Find(place);
        // With 5 in the stack, a request for 5 passes, while 0 and 6 are refused.
        if (!held || !count || held->Stacked < count) return player.Refuse(Errors::ErrorCode(L"ItemCountMismatched"));
        // The drop is filled from held before Take below changes the slot it points to.
        if (!stage.IsSquare())
            stage.drops.Add({held->Id, {}, uint8_t(count), held->Instance}, player.position, &player);
        player.Take(place, count);
        player.ShowWorn(place);
    }

    void Use(ItemPosition place) {
        const auto* info = FindInfo(place);
        if (!info || info->ItemType != Info::ItemInfo::Instant)
            return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        bool revives = FindState(info->States, Info::StateInfo::REVIVE);
        // Refuses a reviving item to the living and any other instant item to the dead.
        if (revives == player.IsAlive()) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        stage.Broadcast(FromServer::UseItem{{player.serial, info->Id.hash}});
        player.Take(place);
        if (revives) player.Revive(0);
        else player.Consume(*info);
    }

    static bool HasExpired(const ItemSlot& slot) {
        DateTime end = Database::Enchant::EnchantBitfields(slot.Instance).GetExpireTime();
        // A year of 0 means that the item has no end; without this test its date would compare as
        // long past.
        return end.date.Year && end < DateTime::Now();
    }

    // An item without a NOLOGIC state has the type "".
    void UseSpecial(ItemPosition place, const std::vector<std::wstring>& arguments) {
        const auto* info = FindInfo(place);
        // A non-null info proves that the slot exists, so Find can be dereferenced after the ||.
        if (!info || HasExpired(*bags.Find(place))) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        Info::Parameters special;
        // If several states match, the last one wins.
        for (const auto& state : info->States)
            if (state.type == Info::StateInfo::NOLOGIC) special = state.params;
        // Nothing is taken here: the handler gets the slot and decides when the item is used up.
        if (auto* use = Find(player.uses, special.text(L"Type"))) (*use)(*bags.Find(place), special, arguments);
        else player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
    }

    Bags& bags = character.Items;
};

}

void AddItems(Player& player) { player.Add<Items>(); }

}
