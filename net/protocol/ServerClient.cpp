/*
 * Feeds received bytes to the parser message by message and returns how many were taken, or the
 * parser's negative result.
 */
#include "net/protocol/ServerClient.h"

namespace Kesk::Vorxen::Net {

int ServerClient::Received(std::span<std::byte> data) {
    int taken = 0;
    // A handler may close the connection.
    while (IsConnected()) {
        int length = parser.Parse(data.subspan(taken));
        if (length < 0) return length;
        if (length == 0) break;
        taken += length;
    }
    return taken;
}

}
