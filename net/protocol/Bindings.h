/*
 * Turns typed handlers into the parser's handlers of raw frames, and remembers their places so
 * that the destructor can unbind them.
 */
#pragma once

#include "base/net/PacketStream.h"
#include "net/protocol/DynamicParser.h"

namespace Kesk::Net {

// Handlers of messages, bound as long as this object lives:
//     bindings.On<FromServer::Way>([&](const auto& m) { SetKey(m.EncryptKey); });
class Bindings {
public:
    explicit Bindings(DynamicParser& parser) : parser(parser) {}
    // A copy would unbind the same places a second time. This also rules out moving.
    Bindings(const Bindings&) = delete;

    ~Bindings() {
        for (DynamicParser::Place place : places) parser.Unbind(place);
    }

    template <class Message, class Handler> void On(Handler handler) {
        places.push_back(parser.Bind(TypeId<Message>, [handler = std::move(handler)](std::span<const std::byte> frame) {
            // Each handler decodes the frame for itself. The message is a temporary, so a handler
            // must copy what it wants to keep.
            handler(StreamReader(frame).Read<Message>());
        }));
    }

private:
    // Must outlive this object, whose destructor still calls it.
    DynamicParser& parser;
    std::vector<DynamicParser::Place> places;
};

}
