/*
 * Runs one stage: its players, the targets that they strike, and the items that these leave. The
 * constructor loads the map and places the targets from the stage's script; from then on Step
 * moves time on, while Enter, Leave and Strike bring in what players do. Changes are broadcast as
 * they happen, and a newcomer gets the present state from Enter. Players, targets and drops take
 * their serials from one counter, so that a serial stands for one object whatever its kind.
 */
#include "practice/server/Stage.h"

#include "net/protocol/stage/Items.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Practice {

using namespace Net::Protocol::Stage::FromServer;
using Database::Info::MoveMap;

namespace {

constexpr float ArmLength = 30, ReportInterval = 0.2f, ReturnTime = 10;
constexpr Math::Vector3 Left{-1, 0, 0}, Right{1, 0, 0};
// A single bit of GameType, so it is tested with & and other bits may be set beside it.
constexpr int SquareType = 0x10000;
constexpr uint16_t PlayerTeam = 1, MonsterTeam = 2;

// Who stands where, in the script of a stage.
struct Spawn {
    static constexpr auto TypeName = L"Spawn";
    std::wstring Name;
    Math::Vector3 Position;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Position", Position);
    }
};

// A cell is 3.2 wide and 4.525 deep: x = 10, z = 10 lies in column 3, row 2, at index 2 * Width +
// 3. The sign is tested on the position itself, because int() rounds towards zero and would put x
// = -1 into column 0. The limits have to come before the cell is read.
bool IsWalkable(const MoveMap& map, Math::Vector3 position) {
    int column = int(position.x / 3.2f), row = int(position.z / 4.525f);
    return position.x >= 0 && position.z >= 0 && column < map.Width && row < map.Height &&
           map.Cells[size_t(row) * map.Width + column].WalkLevel;
}

}

// Members are initialised in the order of their declaration: info is looked up in group, and map
// and isSquare need those two. The references point into the data of GetData, which lasts as long
// as the program.
Stage::Stage(StageLocation location, std::wstring name)
    : location(location), name(std::move(name)), group(*GetData().stageGroupManager.Retrieve(location.StageGroupHash)),
      info(*group.Stages.at(location.Level)), map{.Name = info.MoveMapName}, isSquare(group.GameType & SquareType) {
    map.Load();
    auto script = Resource::ResourceInstance().OpenReader(info.ScriptName);
    for (const Spawn& spawn : script->Read<std::vector<Spawn>>(L"Spawns")) Place(spawn.Name, spawn.Position);
}

void Stage::Place(const std::wstring& name, Math::Vector3 position) {
    // The name is looked up among the characters first, so a thing of the same name would not be
    // found.
    if (const auto* npc = GetData().npcInfoManager.Retrieve(name)) {
        const auto* stat = GetData().statusInfoManager.GetStat(int(npc->Lv), npc->BasicStat);
        // At least 1, because Show and Strike divide by the maximum, and 0 points mean that the
        // target is destroyed.
        int hp = stat ? std::max(1, stat->Hp) : 1;
        targets.push_back(
            {Constants::NonPlayer, npc->Name.hash, uint16_t(npc->Lv), npc->Radius, &npc->Items, hp, hp, position});
    } else if (const auto* thing = GetData().miscInfoManager.Retrieve(name)) {
        int hp = std::max(1, int(thing->Hp));
        targets.push_back({Constants::Misc, thing->Name.hash, 0, thing->Radius, &thing->Items, hp, hp, position});
    } else return Log(Level::Data, L"%s stands in stage %s but is unknown", name, info.Id.text);
    // Reached only when a target was added; for an unknown name, back() would be an earlier target
    // or none at all.
    targets.back().serial = ++lastSerial;
}

void Stage::Show(const Target& target, StageSession& player) const {
    // What is away is left out for a newcomer too; Step shows it to everybody when it returns.
    if (target.away) return;
    if (target.type == Constants::Misc)
        player.Send(CreateStaticObject{target.serial, target.name, uint32_t(target.type), target.position, Left});
    else
        player.Send(CreateNonPlayer{target.serial, target.name, target.level, target.position, Left,
            float(target.hp) / target.maxHp, isSquare ? PlayerTeam : MonsterTeam});
}

void Stage::Enter(StageSession& player) {
    const auto& starts = info.PlayerStartingPoints.at(0);
    // The newcomer isn't among the players yet, so the first gets the first point. With 4 points,
    // the fifth player starts at index 0 again.
    const auto& start = starts.at(players.size() % starts.size());
    player.serial = ++lastSerial;
    player.position = start.Position;
    player.direction = start.Direction;

    player.Send(player.Describe());
    for (StageSession* other : players) player.Send(other->Describe());
    // Before push_back, since the newcomer has already been sent his own description.
    Broadcast(player.Describe());
    players.push_back(&player);

    for (const Target& target : targets) Show(target, player);
    for (auto& [serial, drop] : drops) player.Send(CreateItem{serial, drop.item, drop.position, Right});
}

void Stage::Leave(StageSession& player) {
    std::erase(players, &player);
    Broadcast(DestroyObject{player.serial, Constants::Player});
}

void Stage::Strike(const StageSession& player, float range, int damage) {
    if (isSquare) return;
    for (Target& target : targets) {
        Math::Vector3 way = target.position - player.position;
        // The target's radius adds to the range: with range 50 and radius 10, a target 60 away is
        // still hit. The dot product is negative for what lies behind the player; exactly beside
        // him is 0 and counts as in front.
        if (target.away || Math::Length(way) > range + target.radius || Math::Dot(way, player.direction) < 0) continue;
        target.hp = std::max(0, target.hp - damage);
        // Things have no status to tell; clients hear of them only when they are destroyed.
        if (target.type == Constants::NonPlayer)
            Broadcast(ChangeStatus{target.serial, target.position, Left, float(target.hp) / target.maxHp, 1,
                player.serial, player.action});
        if (!target.hp) Destroy(target);
    }
}

void Stage::Destroy(Target& target) {
    // From here on Strike and Show pass over the target, until Step has counted this down to 0.
    target.away = ReturnTime;
    Broadcast(DestroyObject{target.serial, uint32_t(target.type)});
    for (const auto& item : *target.items) {
        // Each item is drawn on its own, so one target may leave several or none.
        if (!std::bernoulli_distribution(item.Probability)(random)) continue;
        drops[++lastSerial] = {item.Name.hash, target.position};
        Broadcast(CreateItem{lastSerial, item.Name.hash, target.position, Right});
    }
}

void Stage::Step(float seconds) {
    sinceReport += seconds;
    bool report = sinceReport >= ReportInterval;
    // Starts again from 0 without keeping the surplus: steps of 0.15 s give a report at every
    // second step.
    if (report) sinceReport = 0;
    for (StageSession* player : players) {
        Move(*player, seconds);
        if (report && player->speed) Broadcast(player->DescribeAction());
        PickUp(*player);
    }
    for (Target& target : targets) {
        if (!target.away) continue;
        // Stops at exactly 0, which is the mark for being present: 0.5 s left and a step of 0.7 s
        // bring the target back now.
        target.away = std::max(0.f, target.away - seconds);
        if (target.away) continue;
        target.hp = target.maxHp;
        // Clients were told that the old serial is destroyed, so the target returns as a new
        // object.
        target.serial = ++lastSerial;
        for (StageSession* player : players) Show(target, *player);
    }
}

void Stage::Move(StageSession& player, float seconds) const {
    Math::Vector3 way = player.direction * (player.speed * seconds);
    // Along a wall one goes on in the other direction.
    for (Math::Vector3 part : {Math::Vector3{way.x, 0, 0}, Math::Vector3{0, 0, way.z}})
        if (IsWalkable(map, player.position + part)) player.position = player.position + part;
}

void Stage::PickUp(StageSession& player) {
    std::erase_if(drops, [&](const auto& entry) {
        auto& [serial, drop] = entry;
        // Take is asked only for what is within reach, and what it refuses stays on the ground.
        // Step goes through the players in the order of their arrival, so the earlier of two gets
        // the item.
        if (Math::Length(drop.position - player.position) > ArmLength || !player.Take(drop.item)) return false;
        Broadcast(DestroyObject{serial, Constants::Item});
        return true;
    });
}

}
