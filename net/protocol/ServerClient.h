#pragma once

#include "base/net/PacketStream.h"
#include "base/net/TcpClient.h"
#include "net/protocol/DynamicParser.h"

#include <mutex>

namespace Kesk::Vorxen::Net {

constexpr uint16_t ProtocolVersion = 18;

// One end of a connection that carries messages.
class ServerClient : protected Kesk::Net::ISocketListener {
public:
    bool IsConnected() const { return channel.IsConnected(); }

    // Where handlers are bound, with Bindings.
    Kesk::Net::DynamicParser& GetParser() { return parser; }

    // Any thread may send. Nothing leaves while there is no connection, or when the message is too long for a frame.
    template <class Message> void Send(const Message& message) {
        std::lock_guard guard(sending);
        try {
            SendFrame(Kesk::Net::StreamWriter(buffer).Write(message));
        } catch (const Serializer::Exception&) {} // logged already
    }

protected:
    using Delivery = Kesk::Net::TcpChannel::Delivery;

    explicit ServerClient(size_t bufferSize, Delivery delivery = Delivery::Polled)
        : channel(*this, bufferSize, delivery) {}
    ~ServerClient() = default;

    virtual void SendFrame(std::span<std::byte> frame) { channel.Send(frame); }
    int Received(std::span<std::byte> data) override;

    Kesk::Net::TcpClient channel;
    Kesk::Net::DynamicParser parser;
    std::recursive_mutex sending; // one message leaves after the other

private:
    std::byte buffer[Kesk::Net::Frame::MaxSize];
};

}
