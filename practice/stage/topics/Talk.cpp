/*
 * Passes chat, voices and pings on to the players of the stage, and makes residents speak in
 * squares. Messages go through Say, which picks the listeners, while pings are broadcast. Step
 * counts down a resident's silence and then requests a chat line for him.
 */
#include "net/protocol/stage/Party.h"
#include "practice/stage/Topic.h"
#include "practice/stage/Words.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

namespace {

// Chat, voices and pings.
class Talk : public Topic {
public:
    explicit Talk(Player& owner) : Topic(owner) {
        On<ToServer::Chat>([&](const auto& m) {
            // A word that SayWord takes is not passed on; other text with a dot in front goes out
            // as chat.
            if (m.message.starts_with(L'.') && SayWord(player, m.message)) return;
            auto type = uint32_t(m.chattype);
            if (player.spectator) Say(type, FromServer::SpectatorChat{player.GetName(), type, m.message});
            else Say(type, FromServer::Chat{player.serial, type, m.message});
        });
        On<ToServer::Voice>([&](const auto& m) {
            Say(m.chattype, FromServer::Voice{player.serial, m.chattype, m.messageid});
        });
        On<ToServer::AddMinimapPing>([&](const auto& m) {
            stage.Broadcast(FromServer::AddMinimapPing{0, m.position, FromServer::AddMinimapPing::Timed});
        });
    }

private:
    // In a square a resident speaks to people who come near.
    void Step(float seconds) override {
        constexpr float Earshot = 90, Pause = 20, LongPause = 180;
        constexpr int Lines = 2;
        if (!player.resident || !stage.IsSquare() || (silence -= seconds) > 0) return;
        for (const Player* other : stage.players) {
            if (other->resident || !other->IsPresent() || Math::Length(other->position - player.position) > Earshot)
                continue;
            // With two lines, the first (said is 0) is followed by 20 seconds and the second by
            // 180. This must come before said is raised below.
            silence = (said + 1) % Lines ? Pause : LongPause;
            player.direction = {other->position.x < player.position.x ? -1.f : 1.f, 0, 0};
            player.Report();
            std::wstring key = Format(L"$Practice.%s.Line%d$", player.GetName(), said++ % Lines + 1);
            return player.Request(ToServer::Chat{Constants::NormalChat, Locale::LocalizeText(key)});
        }
    }

    void Say(uint32_t type, const auto& message) {
        for (Player* other : stage.players) {
            // The sender counts as his own mate and so hears himself. Spectators and players of
            // one team don't read each other's team chat.
            bool isMate = other->team == player.team && other->spectator == player.spectator;
            if (other->entered && (isMate || type != Constants::TeamChat)) other->Send(message);
        }
    }

    float silence = 0;
    int said = 0;
};

}

void AddTalk(Player& player) { player.Add<Talk>(); }

}
