#pragma once

#include <cstddef>
#include <mutex>
#include <span>
#include <vector>

namespace Kesk::Net {

// The owner of a connection. Its operations are called while the socket service polls.
class ISocketListener {
public:
    // An outgoing connection stands, or could not be made.
    virtual void Connected(bool ok) = 0;

    // Returns how many bytes it has taken from the front; the others are offered again. Less than 0 gives the
    // connection up.
    virtual int Received(std::span<std::byte> data) = 0;

    // The other side ended the connection, or it broke. All that arrived was offered before.
    virtual void Closed() = 0;

protected:
    ~ISocketListener() = default;
};

// One TCP connection. The listener may close and reopen it at any time, and destroy it in Connected and Closed.
class TcpChannel {
public:
    // When the listener is told of bytes and of the end: as soon as they are polled, or when the owner calls Deliver.
    enum class Delivery { Polled, Called };

    TcpChannel(ISocketListener& listener, size_t bufferSize, Delivery delivery = Delivery::Polled);
    virtual ~TcpChannel();
    TcpChannel(const TcpChannel&) = delete;

    bool IsConnected() const { return connected; }

    // Takes over an accepted connection.
    void Attach(int accepted);

    // The listener isn't called.
    virtual void Close();

    // Any thread may send. What the socket can't take yet waits; a failure arrives as Closed.
    void Send(std::span<const std::byte> data);

    // The socket service's step.
    virtual void Poll();

    void Deliver();

protected:
    ISocketListener& listener;
    int socket = -1;

private:
    void Receive();
    void Flush();

    const size_t bufferSize;
    const Delivery delivery;
    bool connected = false;
    bool ended = false;      // nothing more will arrive
    bool delivering = false; // the listener is looking at the bytes of this connection
    std::vector<std::byte> received;
    std::mutex lock; // guards what follows, and the end of the socket
    std::vector<std::byte> pending;
};

}
