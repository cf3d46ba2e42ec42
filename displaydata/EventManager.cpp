/*
 * Loads one stage's display events, keyed by event id, and plays them out by time. Load fills the
 * table, PrepareEvents copies the events of an id into the waiting list, and Update counts that
 * list down and hands over at most one event per call. Loading again drops both.
 */
#include "displaydata/EventManager.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::MirvoBase {

void EventManager::Load(uint32_t stageHash) {
    Reset();
    auto* stage = DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(stageHash);
    if (!stage) return Log(Level::Info, L"Mirvo EventManager Load (%d) - StageInfo Not Find", stageHash);
    Log(Level::Info, L"Mirvo EventManager Load EventFile - (%s)", stage->EventFile);
    if (stage->EventFile.empty()) return;
    Resource::ResourceInstance().TryRecords(stage->EventFile, [&](Stream& f) { f(L"EventInfo", events); });
}

bool EventManager::PrepareEvents(int32_t eventId) {
    auto* found = Find(events, eventId);
    if (!found) return false;
    // Taken by value, because the stage's own entry must keep its full delay for the next time the
    // id is prepared. Fields does not read the id, so the copy gets it here.
    for (EventInfo event : *found) {
        event.EventId = eventId;
        pending.push_back(std::move(event));
    }
    return !found->empty();
}

std::optional<EventManager::EventInfo> EventManager::Update(float seconds) {
    for (auto event = pending.begin(); event != pending.end(); ++event)
        if ((event->DelayTime -= seconds) <= 0) {
            EventInfo due = std::move(*event);
            pending.erase(event);
            return due;
        }
    return {};
}

void EventManager::Reset() {
    events.clear();
    pending.clear();
}

}
