#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace Kesk::GrcoGame {

// The publisher's service library. Requests, replies and events are buffers of bytes.
class IService {
public:
    virtual ~IService() = default;

    // Whether the service carried the request out and left a reply.
    virtual bool CallGRFunc(uint32_t code, std::string_view request, std::string& reply) = 0;

    // The buffer of an event, which a window message announces by its lParam. It can be taken once.
    virtual std::string TakeEvent(int64_t lParam) = 0;
};

// No publisher runs a service for this game, so every call fails.
std::unique_ptr<IService> CreateService();

}
