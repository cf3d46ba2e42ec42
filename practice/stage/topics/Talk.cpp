#include "net/protocol/stage/Party.h"
#include "practice/stage/Topic.h"
#include "practice/stage/Words.h"

namespace Kesk::Vorxen::Practice {

namespace {

// Chat, voices and pings.
class Talk : public Topic {
public:
    explicit Talk(Player& owner) : Topic(owner) {
        On<ToServer::Chat>([&](const auto& m) {
            if (m.message.starts_with(L'.') && SayWord(player, m.message)) return;
            auto type = uint32_t(m.chattype);
            if (player.spectator) Say(type, FromServer::SpectatorChat{player.GetName(), type, m.message});
            else Say(type, FromServer::Chat{player.serial, type, m.message});
        });
        On<ToServer::Voice>([&](const auto& m) {
            Say(m.chattype, FromServer::Voice{player.serial, m.chattype, m.messageid});
        });
        On<ToServer::AddMinimapPing>([&](const auto& m) {
            stage.Broadcast(FromServer::AddMinimapPing{0, m.position, 1});
        });
    }

private:
    void Say(uint32_t type, const auto& message) {
        for (Player* other : stage.players) {
            bool isMate = other->team == player.team && other->spectator == player.spectator;
            if (other->entered && (isMate || type != Constants::TeamChat)) other->Send(message);
        }
    }
};

}

void AddTalk(Player& player) { player.Add<Talk>(); }

}
