#include "practice/server/Stage.h"

#include "base/StringUtil.h"
#include "net/protocol/Constants.h"
#include "net/protocol/stage/Items.h"

#include <algorithm>

namespace Kesk::Vorxen::Practice {

using namespace Net::Protocol::Stage::FromServer;

constexpr float ArmLength = 30, WeaponLength = 90;
constexpr float ReportInterval = 0.2f, ReturnTime = 10;
constexpr Math::Vector3 Left{-1, 0, 0}, Right{1, 0, 0};

Stage::Stage(const StageInfo& info, std::wstring name)
    : location{StringUtil::Hash(info.group), info.level}, name(std::move(name)), info(info) {
    for (const Spawn& spawn : info.spawns)
        creatures.push_back({&spawn, ++lastSerial, spawn.hits, 0, {spawn.x, 0, spawn.z}});
}

CreateNonPlayer Stage::Creature::Describe() const {
    return {serial, StringUtil::Hash(spawn->name), spawn->level, position, Left, GetHealth(),
        uint16_t(spawn->hits ? 2 : 1)};
}

void Stage::Enter(StageSession& player) {
    player.serial = ++lastSerial;
    player.action = StringUtil::Hash(L"Stand");
    player.position = {info.x, 0, info.z};
    player.Send(player.Describe());
    for (StageSession* other : players) player.Send(other->Describe());
    Broadcast(player.Describe());
    players.push_back(&player);

    for (const Creature& creature : creatures)
        if (!creature.away) player.Send(creature.Describe());
    for (auto& [serial, drop] : drops) player.Send(CreateItem{serial, drop.item, drop.position, Right});
}

void Stage::Leave(StageSession& player) {
    std::erase(players, &player);
    Broadcast(DestroyObject{player.serial, Constants::Player});
}

void Stage::Strike(const StageSession& player) {
    for (Creature& creature : creatures) {
        if (!creature.hits || Math::Length(creature.position - player.position) > WeaponLength) continue;
        --creature.hits;
        Broadcast(ChangeStatus{
            creature.serial, creature.position, Left, creature.GetHealth(), 1, player.serial, player.action});
        if (creature.hits) continue;

        creature.away = ReturnTime;
        Broadcast(DestroyObject{creature.serial, Constants::NonPlayer});
        Drop drop{StringUtil::Hash(creature.spawn->drop), creature.position};
        drops[++lastSerial] = drop;
        Broadcast(CreateItem{lastSerial, drop.item, drop.position, Right});
    }
}

void Stage::Step(float seconds) {
    sinceReport += seconds;
    bool report = sinceReport >= ReportInterval;
    if (report) sinceReport = 0;
    for (StageSession* player : players) {
        Math::Vector3& position = player->position;
        position = position + player->direction * (player->speed * seconds);
        position.x = std::clamp(position.x, info.left, info.right);
        position.z = std::clamp(position.z, info.front, info.back);
        if (report && player->speed) Broadcast(player->DescribeAction());
        PickUp(*player);
    }
    for (Creature& creature : creatures) {
        if (!creature.away) continue;
        creature.away = std::max(0.f, creature.away - seconds);
        if (creature.away) continue;
        creature.hits = creature.spawn->hits;
        creature.serial = ++lastSerial;
        Broadcast(creature.Describe());
    }
}

void Stage::PickUp(StageSession& player) {
    std::erase_if(drops, [&](const auto& entry) {
        auto& [serial, drop] = entry;
        if (Math::Length(drop.position - player.position) > ArmLength || !player.Take(drop.item)) return false;
        Broadcast(DestroyObject{serial, Constants::Item});
        return true;
    });
}

}
