/*
 * Packs messages into frames and unpacks them. The writer puts frames one behind the other in a
 * fixed buffer and returns the bytes of each; Frame looks at the header without decoding the
 * fields, and the reader decodes one message.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Net {

// A frame of the game servers: length, marker, type id, fields; all little-endian.
struct Frame {
    static constexpr Serializer::Key Marker = L"NetStream";
    static constexpr size_t LengthSize = 2, HeaderSize = 6, MaxSize = 40960;

    std::span<const std::byte> bytes;

    uint16_t GetLength() const { return At(0); }
    bool IsValid() const { return At(2) == uint16_t(Marker.hash); }
    uint16_t GetTypeId() const { return At(4); }

private:
    uint16_t At(size_t offset) const {
        uint16_t value = 0;
        // A field that the bytes don't fully cover reads as 0, so a short frame can be asked
        // without a check.
        if (offset + sizeof value <= bytes.size()) std::memcpy(&value, &bytes[offset], sizeof value);
        return value;
    }
};

// The id of a message type on the wire.
template <class Message> constexpr uint16_t TypeId = uint16_t(Serializer::TypeNameOf<Message>.hash);

// Writes frames behind each other.
class StreamWriter : public Stream {
public:
    explicit StreamWriter(std::span<std::byte> buffer) : Stream(false, Layout::Packet, buffer) {}

    template <class Message> std::span<std::byte> Write(const Message& message) {
        std::byte* frame = position;
        // Holds the place of the length, which is known only after the fields are written.
        Stream::Write(L"length", uint16_t());
        Stream::Write(Frame::Marker, message);
        if (position - frame > UINT16_MAX)
            throw Fail<Serializer::Exception>(L"message is too long: %d", int(position - frame));
        // The length counts the header, too: 10 bytes of fields make 16.
        auto length = uint16_t(position - frame);
        std::memcpy(frame, &length, sizeof length);
        return {frame, length};
    }
};

class StreamReader : public Stream {
public:
    explicit StreamReader(std::span<const std::byte> frame)
        : Stream(true, Layout::Packet, {const_cast<std::byte*>(frame.data()), frame.size()}) {}

    template <class Message> Message Read() {
        // Read only to step over it.
        Stream::Read<uint16_t>(L"length");
        return Stream::Read<Message>(Frame::Marker);
    }
};

}
