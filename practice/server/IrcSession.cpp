/*
 * Carries lines between a client's connection and IrcRooms: incoming bytes are split into lines
 * for Handle, and outgoing lines get their line end and are inverted before sending.
 */
#include "practice/server/IrcSession.h"

namespace Kesk::Vorxen::Practice {

void IrcSession::Send(const std::string& line) {
    std::string bytes = IRCC::Invert(line + "\r\n");
    channel.Send(std::as_bytes(std::span(bytes)));
}

void IrcSession::Update() {
    auto now = std::chrono::steady_clock::now();
    if (now - pinged < std::chrono::minutes(1)) return;
    pinged = now;
    Send("PING :practice");
}

int IrcSession::Received(std::span<std::byte> data) {
    return IRCC::ReadLines(data, [&](const std::string& line) {
        rooms.Handle(*this, IRCC::Line(line));
        return true;
    });
}

}
