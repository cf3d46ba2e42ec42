#pragma once

#include "community/Line.h"

#include <map>
#include <set>

#include <strings.h>

namespace Kesk::Vorxen::Practice {

// A person's connection to a chat server, or a resident.
class IrcUser {
public:
    // Must not call IrcRooms in turn.
    virtual void Send(const std::string& line) = 0;

    std::string nick; // empty until the user has logged in

protected:
    ~IrcUser() = default;
};

// The nicks and channels of one chat server. It speaks as much IRC as the client does, in the forms that it reads.
class IrcRooms {
public:
    struct Room {
        std::vector<IrcUser*> members; // the first one is its operator
        std::string topic, key;
        int limit = 0;
        bool secret = false, closed = false;
        std::set<std::string> invited, banned;
    };

    void Handle(IrcUser& user, const IRCC::Line& line);
    void Quit(IrcUser& user);

    const Room* Find(const std::string& channel) const;
    bool IsPresent(const std::string& nick) const { return users.contains(nick); }

private:
    using Text = const std::string&;

    void LogIn(IrcUser& user, Text nick);
    void Join(IrcUser& user, Text channel, Text key);
    void Leave(IrcUser& user, Text channel);
    void List(IrcUser& user) const;
    void Say(IrcUser& user, const IRCC::Line& line) const;
    void Whois(IrcUser& user, Text nick) const;
    void Govern(IrcUser& user, const IRCC::Line& line);
    void SetMode(IrcUser& user, Room& room, const IRCC::Line& line) const;

    // Null, and `asker` is told so, when nobody has that nick.
    IrcUser* FindUser(IrcUser& asker, Text nick) const;

    struct NickOrder { // whatever the capitals
        bool operator()(Text a, Text b) const { return strcasecmp(a.c_str(), b.c_str()) < 0; }
    };
    std::map<std::string, IrcUser*, NickOrder> users;
    std::map<std::string, Room> rooms;
};

}
