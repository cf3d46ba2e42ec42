/*
 * Keeps up to three creatures at the player's side. An action that reaches the state CREATENPC
 * spawns one and enters it in `familiars`, and requests change the formation or the order of a
 * single creature. Step passes both on to each creature's Mind, as its offset and whether it
 * fights. Creatures are held by serial and looked up at each use, because the actor may be gone by
 * then.
 */
#include "net/protocol/stage/Familiars.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

constexpr size_t MostFamiliars = 3;
constexpr float GuardedDistance = 130;

// Their places around the owner: behind him, before him, in a line, on all sides.
constexpr Math::Vector3 Formations[][MostFamiliars] = {
    {{-60, 0, 0}, {-50, 0, 50}, {-50, 0, -50}},
    {{70, 0, 0}, {55, 0, 50}, {55, 0, -50}},
    {{-55, 0, 0}, {-110, 0, 0}, {-165, 0, 0}},
    {{70, 0, 0}, {-40, 0, 60}, {-40, 0, -60}},
};

// The creatures that a skill calls, and their orders.
class Familiars : public Topic {
public:
    explicit Familiars(Player& owner) : Topic(owner) {
        // The remainder keeps the index within the four rows: 6 becomes 2.
        On<ToServer::Familiar::ChangeFormation>(
            [&](const auto& m) { formation = m.FormationTo % std::size(Formations); });
        On<ToServer::Familiar::Command>([&](const auto& m) { Command(m.TargetIndex, m.Sign); });
    }

private:
    using enum ToServer::Familiar::Command::Order;

    struct Familiar {
        uint32_t serial, order = Attack;
    };

    void StateBegan(const Info::ActionInfo::State& state) override {
        if (state.type != Info::StateInfo::CREATENPC || stage.IsSquare()) return;
        Actor* called = stage.Spawn(state.params.text(L"name"), player.position, player.team);
        if (!called || !called->mind) return;
        // With three already there, the one called first is dismissed, so Step never reads past a
        // row of Formations.
        if (familiars.size() == MostFamiliars) Command(0, Vanish);
        called->mind->leader = player.serial;
        familiars.push_back({called->serial});
        stage.Broadcast(
            FromServer::Tame{.OwnerSerial = player.serial, .TamedSerial = called->serial, .FamiliarType = 1});
    }

    void Introduce(Player& to) override {
        // Later: the newcomer must first be shown all actors.
        stage.timers.After(0, [&stage = stage, owner = player.serial, listener = to.serial, tamed = familiars] {
            if (Player* newcomer = stage.FindPlayer(listener))
                for (const Familiar& familiar : tamed)
                    newcomer->Send(
                        FromServer::Tame{.OwnerSerial = owner, .TamedSerial = familiar.serial, .FamiliarType = 1});
        });
    }

    void Leaving() override {
        while (!familiars.empty()) Command(0, Vanish);
    }

    // Signs up to Guard are lasting orders, which Step carries out; Praise and Vanish act at once.
    // Vanish drops the entry even if the actor is gone already, so the loop in Leaving comes to an
    // end.
    void Command(size_t index, uint32_t sign) {
        if (index >= familiars.size()) return;
        Actor* familiar = stage.Find(familiars[index].serial);
        if (sign <= Guard) familiars[index].order = sign;
        else if (sign == Praise && familiar) familiar->Change(familiar->status.maxHp / 2, 0, &player);
        else if (sign == Vanish) {
            familiars.erase(familiars.begin() + index);
            if (familiar) stage.Remove(*familiar, true);
        }
    }

    void Step(float) override {
        // Has to come first, because the loop below follows Find(serial) without testing for null.
        std::erase_if(familiars, [&](const Familiar& familiar) { return !stage.Find(familiar.serial); });
        if (stage.over) Leaving();
        if (familiars.empty()) return;
        bool threatened = std::ranges::any_of(stage.GetActors(), [&](const Actor* other) {
            return other->CanHurt(player) && other->mind &&
                   Math::Length(other->position - player.position) < GuardedDistance;
        });
        // Offsets go by rank in the list, so when the first creature goes the others move up.
        // Attack always fights, Guard only while an enemy with a mind is within 130 of the owner,
        // and other orders not at all.
        for (size_t place = 0; const auto& [serial, order] : familiars) {
            Mind& mind = *stage.Find(serial)->mind;
            mind.offset = Formations[formation][place++];
            mind.fights = order == Attack || (order == Guard && threatened);
        }
    }

    std::vector<Familiar> familiars; // in the order of their taming
    size_t formation = 0;
};

}

void AddFamiliars(Player& player) { player.Add<Familiars>(); }

}
