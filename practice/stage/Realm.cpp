/*
 * Finds and opens stages, keeps the tickets to them and drives their time. The realm refers to its
 * stages weakly, so a stage lives as long as a ticket or another holder keeps it, and the searches
 * go through GetStages, which skips those that are gone. Admit stores a ticket under a random key,
 * and TakeTicket gives it out once.
 */
#include "practice/stage/Realm.h"

#include "net/protocol/lobby/Places.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

std::vector<std::shared_ptr<Stage>> Realm::GetStages() const {
    std::vector<std::shared_ptr<Stage>> open;
    for (const auto& known : stages)
        if (auto stage = known.lock()) open.push_back(stage);
    return open;
}

std::shared_ptr<Stage> Realm::FindStage(const std::wstring& password) const {
    std::shared_ptr<Stage> found;
    // A full match gives way to a later one, an open match stays: of A full, B open and C open, B
    // is returned.
    for (const auto& stage : GetStages())
        if (!password.empty() && stage->name == password && !stage->IsSquare() && !stage->over)
            if (!found || found->IsFull()) found = stage;
    return found;
}

int32_t Realm::CheckPassword(const std::wstring& password, const std::wstring& guest) const {
    using enum Net::Protocol::Lobby::FromServer::Join::Refusal;
    auto stage = FindStage(password);
    if (!stage) return WrongName;
    if (stage->banned.contains(guest)) return Locked;
    return stage->IsFull() ? Full : 0;
}

std::shared_ptr<Stage> Realm::FindStage(StageLocation location, const std::wstring& name, const std::wstring& guest) {
    for (const auto& stage : GetStages())
        if (stage->name == name && stage->location == location && !stage->over && !stage->IsFull() &&
            !stage->banned.contains(guest))
            return stage;
    // A guest who is banned from a stage of this name, or finds it full, gets a new one with the
    // same name.
    return OpenStage(location, name);
}

std::shared_ptr<Stage> Realm::OpenStage(StageLocation location, const std::wstring& name) {
    // The constructor of Stage dereferences the group and level without a test, so an unknown
    // location has to stop here.
    if (!GetData().stageGroupManager.FindStage(location)) return nullptr;
    auto stage = std::make_shared<Stage>(*this, location, name);
    std::erase_if(stages, [](const auto& known) { return known.expired(); });
    stages.push_back(stage);
    return stage;
}

Player* Realm::FindPlayer(const std::wstring& name) const {
    for (const auto& stage : GetStages())
        if (Player* player = stage->FindPlayer(name)) return player;
    return nullptr;
}

std::wstring Realm::Admit(Ticket ticket) {
    // Only the latest ticket of a character counts.
    std::erase_if(tickets, [&](const auto& known) { return known.second.character == ticket.character; });
    std::random_device random;
    std::wstring key = Format(L"%08x%08x", random(), random());
    tickets[key] = std::move(ticket);
    return key;
}

Ticket Realm::TakeTicket(const std::wstring& key) {
    auto found = tickets.extract(key);
    return found ? std::move(found.mapped()) : Ticket();
}

void Realm::Step(float seconds) {
    constexpr float LongestStep = 1 / 60.f;
    // Holding these pointers keeps the stages alive through all the steps; a stage opened
    // meanwhile waits for the next call. 0.04 seconds become two steps of 1/60 and one of about
    // 0.0067.
    auto open = GetStages();
    for (; seconds > 0; seconds -= LongestStep) {
        timers.Step(std::min(seconds, LongestStep));
        for (const auto& stage : open) stage->Step(std::min(seconds, LongestStep));
    }
}

}
