/*
 * Holds the actors of one stage and leads players through it: Join adds one, Enter shows him and
 * the stage to each other once he has loaded, and Remove takes him out. The actors list owns the
 * objects, while players points to some of them. Remove merely marks an actor and takes a player
 * off that second list; Sweep, which ends each Step, destroys the marked ones, and pointers to
 * them are invalid from then on. MoveOn opens the stage that follows and prepares the passage to
 * it.
 */
#include "practice/stage/Stage.h"

#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Mission.h"
#include "practice/stage/NonPlayer.h"
#include "practice/stage/Topic.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Practice {

namespace {

// Who stands where, in the script of a stage: a non-player, a crate or a resident.
struct Spawning {
    static constexpr auto TypeName = L"Spawn";
    std::wstring Name;
    Math::Vector3 Position;
    uint16_t Team = 0; // where it isn't the usual one

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Position", Position);
        f.Optional(L"Team", Team);
    }
};

}

void Rules::Loading(Player& player, float progress) {
    // Progress below 1 gets no answer. A repeated report of 1 is answered again, but Enter ignores
    // a player who is in already.
    if (progress < 1) return;
    player.Send(FromServer::LoadEnd{player.GetName(), 1});
    stage.Enter(player);
}

Stage::Stage(Realm& realm, StageLocation location, std::wstring name)
    : realm(realm), location(location), name(std::move(name)),
      group(*GetData().stageGroupManager.Retrieve(location.StageGroupHash)), info(*group.Stages.at(location.Level)),
      rules(std::make_unique<Rules>(*this)), peaceful(IsSquare()), map{.Name = info.MoveMapName} {
    map.Load();
    auto script = Resource::ResourceInstance().OpenReader(info.ScriptName);
    for (const auto& [who, position, team] : script->Read<std::vector<Spawning>>(L"Spawns"))
        if (const Resident* resident = FindResident(who)) {
            Player& player = Join(*realm.characters.Find(resident->name));
            player.position = position;
            // A script without a team leaves 0, which becomes Heroes in a square and Monsters
            // elsewhere.
            Enter(player);
        } else if (!Spawn(who, position, team ? team : IsSquare() ? Seat::Heroes : Seat::Monsters))
            Log(Level::Data, L"%s stands in stage %s but is unknown", who, info.Id.text);
    // Replaced last, so a Mission starts with the stage filled and isn't told of the residents who
    // entered above.
    if (IsIsland()) rules = std::make_unique<Mission>(*this);
}

Stage::~Stage() = default;

Player& Stage::Join(Character& character, Seat seat, Net::ServerClient* connection) {
    auto owned = std::make_unique<Player>(*this, character, seat, connection);
    Player& player = *owned;
    const auto& sides = info.PlayerStartingPoints;
    // Teams count from 1: team 2 takes the second of two sides, or the first where there is just
    // one.
    const auto& starts = sides.at((seat.team - 1) % sides.size());
    auto isAhead = [&](const Player* other) { return other->team == seat.team && !(IsSquare() && other->resident); };
    const auto* start = seat.arrival ? Kesk::Find(info.SquareStartingPoints, seat.arrival) : nullptr;
    // Teammates ahead choose the point: with 4 points the third player gets index 2 and the fifth
    // index 0 again. A square's residents don't count, and an unknown arrival ends up here too.
    if (!start) start = &starts.at(std::ranges::count_if(players, isAhead) % starts.size());
    player.position = start->Position;
    player.direction = start->Direction;
    // In a square people stay where they arrived: the next one stands beside them, but in no gate or shop.
    auto opensWindow = [&](Math::Vector3 at) {
        return std::ranges::any_of(info.Events, [&](const auto& row) {
            // The area holds the least x and z in its x and y, and the greatest in its z and w.
            const Math::Vector4& area = row.second.Area;
            return at.x >= area.x && at.z >= area.y && at.x <= area.z && at.z <= area.w;
        });
    };
    auto isFree = [&](Math::Vector3 at) {
        return IsWalkable(at, player.radius) && !opensWindow(at) &&
               std::ranges::none_of(
                   players, [&](const Player* other) { return Math::Length(other->position - at) < 45; });
    };
    // Tries 50 to one side, 50 to the other, then 100 and 100, up to 500. The last place is kept
    // even if it isn't free. The newcomer isn't in players yet, so he can't be in his own way.
    for (int step = 1; IsSquare() && step < 20 && !isFree(player.position); ++step)
        player.position = start->Position + Math::Vector3{float(step % 2 ? step + 1 : -step) * 25, 0, 0};

    actors.push_back(std::move(owned));
    players.push_back(&player);
    AddTopics(player);
    return player;
}

void Stage::Enter(Player& player) {
    if (player.entered) return;
    player.Send(FromServer::BagStates{player.character.Items.open, player.character.Bank.open});

    // Taken before entered is set, while the player doesn't count as present; otherwise he would
    // be introduced to himself twice.
    std::vector<Actor*> others = GetActors();
    player.entered = true;
    // The others never hear of a spectator, though he is shown all of them below.
    if (!player.spectator) {
        player.Introduce(player);
        for (Player* other : players)
            if (other->entered && other != &player) player.Introduce(*other);
    }
    for (Actor* other : others) other->Introduce(player);
    drops.Introduce(player);
    for (const auto& topic : player.topics) topic->Entered();
    rules->Entered(player);
}

Player& Stage::Bring(const Resident& resident, Seat seat, const Player* leader) {
    if (Player* present = FindPlayer(resident.name)) return *present;
    Player& player = Join(*realm.characters.Find(resident.name), seat);
    if (!IsSquare()) {
        player.mind = std::make_unique<Mind>(player);
        // 0 means nobody to follow, as no actor has that serial.
        player.mind->leader = leader ? leader->serial : 0;
    }
    Enter(player);
    return player;
}

Actor* Stage::Spawn(const std::wstring& name, Math::Vector3 position, uint16_t team) {
    if (const auto* npc = GetData().npcInfoManager.Retrieve(name))
        actors.push_back(std::make_unique<NonPlayer>(*this, *npc));
    else if (const auto* thing = GetData().miscInfoManager.Retrieve(name))
        actors.push_back(std::make_unique<Crate>(*this, *thing));
    else return nullptr;
    Actor& actor = *actors.back();
    // Place and team have to be set before the introductions, which tell the clients about the
    // actor.
    actor.position = position;
    actor.team = team;
    for (Player* player : players)
        if (player->entered) actor.Introduce(*player);
    return &actor;
}

void Stage::Remove(Actor& actor, bool silent) {
    if (actor.removed) return;
    Player* leaver = FindPlayer(actor.serial);
    // The topics hear of it while the player is still on the list and counts as he did before.
    if (leaver)
        for (const auto& topic : leaver->topics) topic->Leaving();
    // Asked before the mark is set, since a removed player no longer counts as present. Somebody
    // still loading was never shown, so his removal isn't announced.
    bool seen = actor.IsPresent();
    actor.removed = true;
    std::erase(players, leaver);
    if (seen && !(leaver && leaver->onward)) // the others move on, too
        Broadcast(FromServer::DestroyObject{actor.serial, uint32_t(actor.type), silent});

    if (leaver) {
        leaver->RemoveTombstone();
        rules->Left(*leaver);
    } else if (!silent)
        for (Player* player : std::vector(players))
            for (const auto& topic : player->topics) topic->Destroyed(actor);
}

void Stage::Sweep() {
    actors.remove_if([](const auto& actor) { return actor->removed; });
}

bool Stage::MoveOn(StageLocation target) {
    auto next = realm.OpenStage(target, name);
    if (!next) return false;
    // The rules have to be in place before Bring lets residents enter, so that the new ones are
    // told of them.
    if (auto renewed = rules->Renew(*next)) next->rules = std::move(renewed);
    successor = next;
    next->banned = banned;
    over = peaceful = true;
    for (Player* player : players) {
        if (player->dismissed) continue;
        Seat seat{player->team, player->spectator};
        // Spare lives carry over only upwards within a group that shares them, as from level 1 to
        // 2. Otherwise they stay unset and the stage group decides.
        if (group.SharedLife && target.StageGroupHash == location.StageGroupHash && target.Level > location.Level)
            seat.lives = player->lives;
        // The ticket shares ownership of the next stage, which keeps it open until the player
        // connects; successor alone wouldn't.
        if (!player->resident) player->onward = {player->character.Account, player->GetName(), next, seat};
        else if (!IsSquare()) next->Bring(*player->resident, seat);
    }
    return true;
}

std::vector<Actor*> Stage::GetActors() const {
    std::vector<Actor*> present;
    for (const auto& actor : actors)
        if (actor->IsPresent()) present.push_back(actor.get());
    return present;
}

int Stage::GetPartySize() const {
    auto isHero = [](const Player* player) { return player->team == Seat::Heroes && player->IsPresent(); };
    // Spectators and those still loading don't count, and the result is at least 1 even when no
    // hero is present.
    return IsSquare() ? 1 : std::max(int(std::ranges::count_if(players, isHero)), 1);
}

Actor* Stage::Find(uint32_t serial) const {
    for (const auto& actor : actors)
        if (actor->serial == serial && actor->IsPresent()) return actor.get();
    // Unlike FindPlayer, this doesn't find a player who is still loading or a spectator.
    return nullptr;
}

Player* Stage::FindPlayer(uint32_t serial) const {
    auto found = std::ranges::find(players, serial, &Player::serial);
    return found == players.end() ? nullptr : *found;
}

Player* Stage::FindPlayer(const std::wstring& name) const {
    auto found = std::ranges::find_if(
        players, [&](const Player* player) { return StringUtil::EqualNoCase(player->GetName(), name); });
    return found == players.end() ? nullptr : *found;
}

bool Stage::IsWalkable(Math::Vector3 position, float radius) const {
    auto isFloor = [&](float x, float z) {
        const auto* cell = map.FindCell(position.x + x, position.z + z, 1);
        return cell && cell->WalkLevel == 1;
    };
    // Tests four points on the rim, not the centre: at radius 10 a wall 8 away along an axis
    // blocks the place. A point without a cell counts as a wall.
    return isFloor(0, radius) && isFloor(radius, 0) && isFloor(0, -radius) && isFloor(-radius, 0);
}

void Stage::Step(float seconds) {
    timers.Step(seconds);
    // Actors may spawn others meanwhile: adding to a std::list leaves the iteration valid, and the
    // new ones still get this step. Removed ones stay in the list until Sweep.
    for (const auto& actor : actors)
        if (!actor->removed) actor->Step(seconds);
    shots.Step(seconds);
    drops.Step(seconds);
    rules->Step(seconds);
    Sweep();
}

}
