#include "practice/server/PracticeServer.h"

#include "base/net/NetworkSystem.h"
#include "practice/server/Stage.h"

#include <random>

namespace Kesk::Vorxen::Practice {

PracticeServer::PracticeServer(uint16_t port, std::wstring file)
    : characters(std::move(file)), lobby(port), stage(port ? port + 1 : 0), pvp(port ? port + 2 : 0),
      web(port ? port + 30 : 0) {}

void PracticeServer::Poll(float seconds) {
    Kesk::Net::NetworkSystem::Instance().Update(seconds);
    lobby.Poll(*this);
    stage.Poll(*this);
    pvp.Poll(*this);
    web.Poll(*this);

    auto before = std::exchange(now, std::chrono::steady_clock::now());
    std::erase_if(stages, [](const auto& stage) { return stage.expired(); });
    for (const auto& stage : stages) stage.lock()->Step(std::chrono::duration<float>(now - before).count());
}

std::shared_ptr<Stage> PracticeServer::FindStage(const std::wstring& name) const {
    for (const auto& known : stages)
        if (auto stage = known.lock(); stage && stage->name == name) return stage;
    return nullptr;
}

std::shared_ptr<Stage> PracticeServer::FindStage(StageLocation location, const std::wstring& name) {
    for (const auto& known : stages)
        if (auto stage = known.lock(); stage && stage->name == name && stage->location == location) return stage;
    const auto* group = GetData().stageGroupManager.Retrieve(location.StageGroupHash);
    if (!group || location.Level >= group->Stages.size() || !group->Stages[location.Level]) return nullptr;
    auto stage = std::make_shared<Stage>(location, name);
    stages.push_back(stage);
    return stage;
}

std::wstring PracticeServer::Admit(Ticket ticket) {
    // Only the latest ticket of a character counts.
    std::erase_if(tickets, [&](const auto& known) { return known.second.character == ticket.character; });
    std::random_device random;
    std::wstring key = Format(L"%08x%08x", random(), random());
    tickets[key] = std::move(ticket);
    return key;
}

Ticket PracticeServer::TakeTicket(const std::wstring& key) {
    auto found = tickets.extract(key);
    return found ? std::move(found.mapped()) : Ticket();
}

}
