#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <span>

namespace Kesk::Net {

// Hands received frames to the handlers of their message type, which are bound through Bindings.
class DynamicParser {
public:
    using Handler = std::function<void(std::span<const std::byte> frame)>;

    // The type id of a message and the number of the binding.
    using Place = std::pair<uint16_t, uint32_t>;

    // Handles the frame at the front of the data and returns its length; 0 when it isn't complete yet, less than 0 when
    // the data are no frames.
    int Parse(std::span<const std::byte> data);

    // Handlers of one type are called in the order in which they were bound. They may bind and unbind.
    Place Bind(uint16_t typeId, Handler handler);
    void Unbind(Place place) { handlers.erase(place); }

    // Takes each frame that comes in place of the handlers, and gives it to them by Dispatch when its time has come.
    // Ends with what is returned.
    [[nodiscard]] std::shared_ptr<void> SetGate(Handler newGate);
    void Dispatch(std::span<const std::byte> frame);

private:
    std::map<Place, std::shared_ptr<const Handler>> handlers;
    std::set<uint16_t> known; // the types that ever had a handler
    std::weak_ptr<const Handler> gate;
    uint32_t bound = 0;
};

}
