#pragma once

#include "base/net/TcpChannel.h"
#include "practice/server/IrcRooms.h"

#include <chrono>

namespace Kesk::Vorxen::Practice {

// A connection to the chat server of the parties, or to that of the guilds.
class IrcSession : IrcUser, Kesk::Net::ISocketListener {
public:
    IrcSession(IrcRooms& rooms, int socket) : rooms(rooms) { channel.Attach(socket); }
    ~IrcSession() { rooms.Quit(*this); }

    bool IsConnected() const { return channel.IsConnected(); }
    void Close() { channel.Close(); }
    void Send(const std::string& line) override;

    // Pings once a minute.
    void Update();

private:
    void Connected(bool) override {}
    void Closed() override { rooms.Quit(*this); } // frees the nick for the user's next connection
    int Received(std::span<std::byte> data) override;

    IrcRooms& rooms;
    Kesk::Net::TcpChannel channel{*this, 16384};
    std::chrono::steady_clock::time_point pinged = std::chrono::steady_clock::now();
};

}
