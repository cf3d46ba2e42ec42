/*
 * Cuts single frames off received data and passes them to the handlers of their type, or first to
 * a gate, if one is set.
 */
#include "net/protocol/DynamicParser.h"

#include "base/net/PacketStream.h"

namespace Kesk::Net {

int DynamicParser::Parse(std::span<const std::byte> data) {
    if (data.size() < Frame::LengthSize + sizeof(uint16_t)) return 0;
    Frame frame{data};
    uint16_t length = frame.GetLength();
    // A length below the header's is refused, as a caller that moves on by it could get stuck.
    if (!frame.IsValid() || length < Frame::HeaderSize) {
        Log(Level::Warning, L"received no packet (length %d)", length);
        return -1;
    }
    if (length > data.size()) return 0;
    if (auto first = gate.lock()) (*first)(data.first(length));
    else Dispatch(data.first(length));
    return length;
}

DynamicParser::Place DynamicParser::Bind(uint16_t typeId, Handler handler) {
    known.insert(typeId);
    // Numbers start at 1, so {typeId, 0} comes before all bindings of a type.
    Place place{typeId, ++bound};
    handlers.emplace(place, std::make_shared<const Handler>(std::move(handler)));
    return place;
}

// The parser keeps only a weak pointer, so the gate ends when the caller drops the returned one.
std::shared_ptr<void> DynamicParser::SetGate(Handler newGate) {
    auto kept = std::make_shared<const Handler>(std::move(newGate));
    gate = kept;
    return std::const_pointer_cast<Handler>(kept);
}

void DynamicParser::Dispatch(std::span<const std::byte> frame) {
    const uint16_t typeId = Frame{frame}.GetTypeId();
    auto next = handlers.lower_bound({typeId, 0});
    // A type whose handlers are all unbound again is passed over without this message.
    if (!known.contains(typeId)) return Log(Level::Trace, L"Unbound message packet(0x%04x) - ignored", typeId);
    try {
        while (next != handlers.end() && next->first.first == typeId) {
            // A copy, which keeps the handler alive even if it unbinds itself while it runs.
            auto [place, handler] = *next;
            (*handler)(frame);
            // Searched anew, since the handler may have erased its own entry or the next.
            next = handlers.upper_bound(place);
        }
    } catch (const std::exception& error) {
        // An exception also skips the remaining handlers of this frame.
        Log(Level::Warning, L"message packet(0x%04x) dropped: %s", typeId, StringUtil::FromUtf8(error.what()));
    }
}

}
