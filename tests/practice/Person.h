/*
 * Plays a chat user in memory: Say hands a line to the rooms, and Send gathers their answers until
 * Take or the next Say empties them.
 */
#pragma once

#include "practice/server/IrcRooms.h"

#include <utility>

namespace Kesk::Vorxen::Practice {

// Somebody in a chat without a connection.
struct Person : IrcUser {
    Person(IrcRooms& rooms, const std::string& name) : rooms(rooms) { Say("NICK " + name); }
    // Drops the first character and the line end; the last index kept equals the length, as
    // counting starts at 1.
    void Send(const std::string& line) override { heard += line.substr(1, line.find_last_not_of("\r\n")) + '\n'; }

    void Say(const std::string& line) {
        heard.clear();
        rooms.Handle(*this, IRCC::Line(line));
    }

    std::string Take() { return std::exchange(heard, {}); }

    IrcRooms& rooms;
    std::string heard;
};

}
