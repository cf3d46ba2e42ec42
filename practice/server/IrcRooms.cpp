/*
 * Runs the rooms of one chat server in memory. Handle takes a line from a user, carries it out and
 * sends the answers and news at once through IrcUser::Send. A room exists as long as it has
 * members, and the first of them is its operator. Users are held by plain pointers that belong to
 * others, so Quit has to be called before a user is destroyed.
 */
#include "practice/server/IrcRooms.h"

#include "base/Find.h"
#include "base/StringUtil.h"

namespace Kesk::Vorxen::Practice {

using IRCC::Line;
using Text = const std::string&;

// The form in which others see a user's deeds, such as ":Tova!u@h JOIN :#room".
static std::string From(const IrcUser& user, Text words) { return ':' + user.nick + "!u@h " + words; }

static void Reply(IrcUser& user, Text code, Text words) {
    // A user who hasn't logged in yet has no nick and is addressed as "*".
    user.Send(":practice " + code + ' ' + (user.nick.empty() ? "*" : user.nick) + ' ' + words);
}

static void Tell(const IrcRooms::Room& room, Text line, const IrcUser* but = nullptr) {
    // Walks through the members themselves, not a copy, so no Send may add or remove any.
    for (IrcUser* member : room.members)
        if (member != but) member->Send(line);
}

static bool IsIn(const IrcRooms::Room* room, const IrcUser& user) {
    return room && std::ranges::count(room->members, &user);
}

const IrcRooms::Room* IrcRooms::Find(Text channel) const { return Kesk::Find(rooms, channel); }

IrcUser* IrcRooms::FindUser(IrcUser& asker, Text nick) const {
    if (!IsPresent(nick)) Reply(asker, "401", nick + " :No such nick");
    return FindOrEmpty(users, nick);
}

void IrcRooms::Handle(IrcUser& user, const Line& line) {
    Text command = line[0];
    // Until NICK has succeeded nothing else is heeded; afterwards a further NICK is ignored.
    if (user.nick.empty()) {
        if (command == "NICK") LogIn(user, line[1]);
    } else if (command == "JOIN") Join(user, line[1], line[2]);
    else if (command == "LIST") List(user);
    else if (command == "PRIVMSG" || command == "NOTICE") Say(user, line);
    else if (command == "WHOIS") Whois(user, line.GetParameter(1));
    else if (command == "QUIT") Quit(user);
    else if (command == "TOPIC" || command == "MODE" || command == "INVITE" || command == "KICK") Govern(user, line);
    else if (command == "PART" && IsIn(Find(line[1]), user)) {
        // Told before Leave, so that the one who goes hears it too and the room still exists.
        Tell(*Find(line[1]), From(user, "PART " + line[1]));
        Leave(user, line[1]);
    }
}

void IrcRooms::LogIn(IrcUser& user, Text nick) {
    // These characters separate the parts of a line or mark a channel, so a nick with one of them
    // would be misread.
    if (nick.empty() || nick.find_first_of(":#!@") != nick.npos) return Reply(user, "432", ":Erroneous nickname");
    // Capitals don't count: once "Tova" is present, "tova" is refused.
    if (!users.try_emplace(nick, &user).second) return Reply(user, "433", nick + " :Nickname is already in use");
    user.nick = nick;
    Reply(user, "001", ":Welcome");
}

void IrcRooms::Quit(IrcUser& user) {
    // `next` moves on before the room is handled, because Leave erases a room that becomes empty.
    for (auto next = rooms.begin(); next != rooms.end();)
        if (auto& [channel, room] = *next++; IsIn(&room, user)) {
            Tell(room, From(user, "QUIT :gone"), &user);
            // The copy is needed as the key itself goes away with the room.
            Leave(user, std::string(channel));
        }
    // This empties the nick, so a second Quit for the same user finds nothing to do; LogIn lets no
    // empty nick into `users`.
    users.erase(std::exchange(user.nick, {}));
}

void IrcRooms::Join(IrcUser& user, Text channel, Text key) {
    if (!channel.starts_with('#')) return Reply(user, "476", channel + " :Bad channel mask");
    // Makes the room if there is none. A new one has no bans, key or limit, so the user is sure to
    // get in and no empty room stays behind.
    Room& room = rooms[channel];
    if (IsIn(&room, user)) return;
    // An invitation is used up by the attempt, even if it fails. It opens a closed or locked room,
    // but helps neither against a ban nor when the room is full.
    bool invited = room.invited.erase(user.nick);
    if (room.banned.contains(user.nick)) return Reply(user, "474", channel + " :Banned");
    if (room.closed && !invited) return Reply(user, "473", channel + " :Invited guests only");
    if (!room.key.empty() && key != room.key && !invited) return Reply(user, "475", channel + " :Wrong key");
    // A limit of 0 means none. With a limit of 4 the fifth user is turned away.
    if (room.limit && std::ssize(room.members) >= room.limit) return Reply(user, "471", channel + " :Full");

    room.members.push_back(&user);
    // The newcomer is a member by now and hears of its own arrival.
    Tell(room, From(user, "JOIN :" + channel));
    if (!room.topic.empty()) Reply(user, "332", channel + " :" + room.topic);
    std::string names;
    // The "@" marks the operator, who stands first: "@Tova Bram".
    for (const IrcUser* member : room.members) names += (names.empty() ? '@' : ' ') + member->nick;
    Reply(user, "353", "= " + channel + " :" + names);
}

// The user must be a member of the room. When the operator goes, the next in line takes over and
// the others are told.
void IrcRooms::Leave(IrcUser& user, Text channel) {
    Room& room = rooms[channel];
    bool wasOperator = room.members.front() == &user;
    std::erase(room.members, &user);
    if (room.members.empty()) rooms.erase(channel);
    else if (wasOperator) Tell(room, ":practice MODE " + channel + " +o " + room.members.front()->nick);
}

void IrcRooms::List(IrcUser& user) const {
    Reply(user, "321", "Channel :Users Name");
    // Secret rooms are left out. A locked room for four shows "[+kl 4]" before its topic.
    for (const auto& [channel, room] : rooms)
        if (!room.secret)
            Reply(user, "322",
                Format("%s %d :[+%sl %d] %s", channel, room.members.size(), room.key.empty() ? "" : "k", room.limit,
                    room.topic));
    Reply(user, "323", ":End");
}

// Who isn't in a room may write to it, too: clients ask so for its members.
void IrcRooms::Say(IrcUser& user, const Line& line) const {
    Text target = line[1];
    std::string words = From(user, line[0] + ' ' + target + " :" + line.GetParameter(2));
    // In a room everybody but the speaker gets the words.
    if (const Room* room = Find(target)) return Tell(*room, words, &user);
    // In IRC a notice is never answered with an error.
    if (line[0] == "NOTICE" && !IsPresent(target)) return;
    if (target.starts_with('#')) Reply(user, "403", target + " :No such channel");
    else if (IrcUser* other = FindUser(user, target)) other->Send(words);
}

void IrcRooms::Whois(IrcUser& user, Text nick) const {
    if (!FindUser(user, nick)) return;
    Reply(user, "311", nick + " u h * :r");
    Reply(user, "318", nick + " :End");
}

// What only a room's operator may do.
void IrcRooms::Govern(IrcUser& user, const Line& line) {
    Text command = line[0];
    // INVITE names the guest first and then the channel; the other commands begin with the
    // channel.
    std::string channel = command == "INVITE" ? line.GetParameter(2) : line[1];
    Room* room = Kesk::Find(rooms, channel);
    if (!room || room->members.front() != &user) return Reply(user, "482", channel + " :You are not its operator");
    if (command == "MODE") SetMode(user, *room, line);
    else if (command == "TOPIC") {
        room->topic = line.GetParameter(2);
        Tell(*room, From(user, "TOPIC " + channel + " :" + room->topic));
    } else if (command == "INVITE") {
        IrcUser* guest = FindUser(user, line[1]);
        if (!guest) return;
        room->invited.insert(guest->nick);
        guest->Send(From(user, "INVITE " + guest->nick + " :" + channel));
    } else if (IrcUser* unwanted = FindUser(user, line.GetParameter(2)); unwanted && IsIn(room, *unwanted)) {
        // Told before Leave, so that the one who is thrown out hears it as well.
        Tell(*room, From(user, "KICK " + channel + ' ' + unwanted->nick));
        Leave(*unwanted, channel);
    }
}

// Carries out a mode and tells the room, unless it is unknown or changes nothing that counts. Join
// compares bans with nicks, so of "+b Tova!*@*" only "Tova" is kept.
void IrcRooms::SetMode(IrcUser& user, Room& room, const Line& line) const {
    Text mode = line[2];
    std::string value = line.GetParameter(3);
    bool on = mode.starts_with('+');
    if (mode.ends_with('l')) room.limit = on ? StringUtil::ToInt(value) : 0;
    else if (mode.ends_with('k')) room.key = on ? value : "";
    else if (mode.ends_with('s')) room.secret = on;
    else if (mode == "+o") {
        // FindUser gives null for an unknown nick, and null is never among the members, so this
        // covers both the absent and those outside the room.
        auto heir = std::ranges::find(room.members, FindUser(user, value));
        if (heir == room.members.end()) return;
        // Brings the heir to the front and keeps the order of the others: from A, B, C with C as
        // heir comes C, A, B.
        std::rotate(room.members.begin(), heir, heir + 1);
    } else if (mode.ends_with('i')) {
        if (std::exchange(room.closed, on) == on) return; // clients tell each change in the room's chat
    } else if (mode == "+b") room.banned.insert(value.substr(0, value.find('!')));
    else return;
    Tell(room, From(user, "MODE " + line[1] + ' ' + mode + (value.empty() ? "" : ' ' + value)));
}

}
