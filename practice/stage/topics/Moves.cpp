#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Combat.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The keys of a player: walking and attacks.
class Moves : public Topic {
public:
    explicit Moves(Player& owner) : Topic(owner) {
        On<ToServer::Command>([&](const auto& m) { Command(m.command, m.direction); });
    }

private:
    using enum ToServer::Command::Code;

    void Command(int command, int digit) {
        if (!player.IsPresent() || player.seated) return;
        // The report undoes what the client has shown ahead of the server.
        if (stage.rules->Commanded(player, command) || player.occupied) return player.Report();
        switch (command) {
        case Move:
        case Dash: return player.Steer(GetDirection(digit) * (player.IsDazed() ? -1 : 1), command == Dash);
        case Stop: return digit ? void() : player.Steer({}); // with a direction it tells of an active point
        case AttackA: return player.Press(Actor::AttackA);
        case AttackB: return player.Press(Actor::AttackB);
        case DownAttack: return player.Press(Actor::DownAttack);
        }
    }
};

}

void AddMoves(Player& player) { player.Add<Moves>(); }

}
