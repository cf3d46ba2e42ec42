/*
 * Brings fallen players back to life by request, by a purchase or by an item used on a companion.
 * The plain request is left to the stage's rules; the other ways, and giving up, are registered
 * only on an island.
 */
#include "net/protocol/stage/Combat.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The ways back to life. The player's own coin isn't here: it is an item like others.
class Revival : public Topic {
public:
    explicit Revival(Player& owner) : Topic(owner) {
        On<ToServer::Revive>([&](const auto&) { stage.rules->AskedToRevive(player); });
        if (!stage.IsIsland()) return;

        On<ToServer::GiveUpRevive>([&](const auto&) { player.gaveUp = !player.IsAlive(); });
        On<ToServer::InstantCoinRevive>([&](const auto&) {
            // The order matters: a living player is refused before the exchange runs, so a request
            // made too early doesn't use up his one purchase.
            bool refused = player.IsAlive() || std::exchange(bought, true);
            player.Send(FromServer::InstantCoinRevive{refused});
            if (!refused) player.Revive(0);
        });
        player.uses[L""] = [&](ItemSlot slot, const auto&, const auto& arguments) { ReviveCompanion(slot, arguments); };
    }

private:
    void ReviveCompanion(const ItemSlot& slot, const std::vector<std::wstring>& arguments) {
        Player* fallen = arguments.empty() ? nullptr : stage.FindPlayer(StringUtil::ToUInt(arguments[0]));
        // UseSpecial has already found this item's record before it calls the handler.
        bool revives = FindState(GetData().itemInfoManager.Retrieve(slot.Id)->States, Info::StateInfo::REVIVE);
        if (!revives || !fallen || fallen->IsAlive()) return player.Refuse(Errors::ErrorCode(L"UnableToUseItem"));
        // The item is spent only once the companion is known to be present and fallen.
        player.Take(slot.Position);
        fallen->Revive(fallen->lives);
    }

    bool bought = false; // once in a stage
};

}

void AddRevival(Player& player) { player.Add<Revival>(); }

}
