/*
 * Puts the server's optional spoil hook in front of both directions: where it returns true,
 * received data is answered with -1 instead of being parsed, and a frame closes the connection
 * instead of being sent.
 */
#include "practice/server/Session.h"

#include "practice/server/PracticeServer.h"

namespace Kesk::Vorxen::Practice {

int Session::Received(std::span<std::byte> data) {
    return server.spoil && server.spoil(data) ? -1 : ServerClient::Received(data);
}

void Session::SendFrame(std::span<std::byte> frame) {
    if (server.spoil && server.spoil(frame)) Close();
    else ServerClient::SendFrame(frame);
}

}
