#pragma once

#include "base/serializer/Stream.h"

#include <list>
#include <optional>

namespace Kesk::Vorxen::MirvoBase {

// The scripted display events of the stage that is being played. Each waits out its own delay.
class EventManager {
public:
    struct EventInfo {
        static constexpr auto TypeName = L"Event";
        int32_t EventId = -1;
        int32_t Type = 0;
        int32_t Serial = 0;
        int32_t DisplayType = 0;
        float DelayTime = 0;
        Math::Vector3 Position;
        std::wstring DataPath;
        int32_t DeletePrevEvent = 0;

        void Fields(auto& f) {
            f(L"Type", Type);
            f.Optional(L"Serial", Serial);
            f.Optional(L"DisplayType", DisplayType);
            f.Optional(L"DelayTime", DelayTime);
            f.Optional(L"Position", Position);
            f.Optional(L"DataPath", DataPath);
            f.Optional(L"DeletePrevEvent", DeletePrevEvent);
        }
    };

    // Takes the events of the stage's event file; a stage without one, or with a bad one, has none.
    void Load(uint32_t stageHash);

    // Queues the events of an id behind those that wait already. False when the stage has none.
    bool PrepareEvents(int32_t eventId);

    // Counts down and gives the first event that is due; those behind it wait for the next call.
    std::optional<EventInfo> Update(float seconds);

    void Reset();

private:
    std::map<int32_t, std::vector<EventInfo>> events;
    std::list<EventInfo> pending;
};

}
