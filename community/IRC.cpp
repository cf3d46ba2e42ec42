/*
 * Turns calls into IRC command lines and feeds received lines to the parser. The server and the
 * user must be set before Connect, because the login goes out as soon as the connection stands.
 * Every command passes through Send, which cleans, limits and logs it. Answers come back later
 * through Received, which calls Parse for each line, and Parse calls the listener.
 */
#include "community/IRC.h"

#include "base/Log.h"
#include "base/net/NetworkSystem.h"

namespace Kesk::IRCC {

using StringUtil::ToNarrow, StringUtil::ToUtf8;

constexpr size_t MaxLineLength = 10240;

void IRC::SetServer(const std::string& newHost, int newPort) {
    host = newHost;
    port = newPort;
}

void IRC::SetUserInfo(Text nick, Text newUser, Text newRealname) {
    // Kept in UTF-8 because the parser compares it with the raw bytes of a sender's nick to
    // recognise the user's own JOIN and PART.
    ownNick = ToUtf8(nick);
    user = ToNarrow(newUser);
    realname = ToNarrow(newRealname);
}

void IRC::Connect() { connection.Connect(host, port); }

void IRC::Connected(bool ok) {
    Log(Level::Trace, L"IRC::Connected( %s )", ok ? L"true" : L"false");
    if (ok) {
        // The login is sent before the listener hears of the connection, so commands it sends from
        // Connected come after NICK and USER.
        Send("NICK " + ownNick);
        Send("USER " + user + ' ' + ToNarrow(Net::NetworkSystem::Instance().GetHostName()) + " Server " + realname);
    }
    listener.Connected(ok);
}

void IRC::Closed() {
    Log(Level::Trace, L"IRC::Closed()");
    listener.Closed();
}

int IRC::Received(std::span<std::byte> data) {
    return ReadLines(data, [&](const std::string& line) {
        Parse(Line(line));
        return connection.IsConnected(); // the listener may have ended it
    });
}

void IRC::Send(std::string line, std::string_view end) {
    // No text may end the line and begin another command.
    std::ranges::replace_if(
        line, [](char byte) { return byte == '\r' || byte == '\n' || !byte; }, ' ');
    // Only the command word is logged, so chat and channel keys stay out of the log.
    std::wstring command = StringUtil::ToWide(line.substr(0, line.find(' ')));
    line += end;
    // The limit includes the line end: with "\r\n", 10238 bytes still go out. A longer line is
    // dropped whole, not cut, and the caller isn't told.
    if (line.size() > MaxLineLength) return Log(Level::Data, L"[IRC::Send] %s is too long. [%d]", command, line.size());
    Log(Level::Trace, L"[IRC::Send] %s [%d]", command, line.size());
    std::string bytes = Invert(line);
    connection.Send(std::as_bytes(std::span(bytes)));
}

void IRC::ListChannels() {
    Send("LIST");
    // ParseList looks at this when the list ends, to choose between MSG_ChannelList and
    // MSG_ChannelInfo.
    fullList = true;
}

void IRC::ListChannel(Text channel) {
    Send("LIST " + ToUtf8(channel));
    fullList = false;
}

void IRC::Join(Text channel) { Send("JOIN " + ToNarrow(channel)); }
void IRC::Join(Text channel, Text key) { Send("JOIN " + ToNarrow(channel + L' ' + key)); }
void IRC::Part(Text channel) { Send("PART " + ToNarrow(channel)); }
void IRC::SetTopic(Text channel, Text topic) { Send("TOPIC " + ToNarrow(channel + L" :" + topic)); }

void IRC::SendMessage(Text target, Text text) {
    // A leading '#' marks a channel, whose name travels in the code page; a nick goes in UTF-8.
    Send("PRIVMSG " + (target.starts_with(L'#') ? ToNarrow(target) : ToUtf8(target)) + " :" + ToUtf8(text));
}

void IRC::SendNotice(Text target, Text text) { Send("NOTICE " + ToUtf8(target + L" :" + text)); }

void IRC::Kick(Text channel, Text nick, bool ban) {
    Send("KICK " + ToNarrow(channel) + " :" + ToUtf8(nick), "\n");
    // Banning Ann from #room sends "MODE #room +b :Ann!*@*", which matches the nick with whatever
    // user and host.
    if (ban) Send("MODE " + ToNarrow(channel) + " +b :" + ToUtf8(nick) + "!*@*", "\n");
}

void IRC::Mode(Text target, Text mode, Text parameter) {
    Send("MODE " + ToNarrow(target + L' ' + mode + L" :" + parameter), "\n");
}

void IRC::Invite(Text nick, Text channel) { Send("INVITE " + ToUtf8(nick) + " :" + ToNarrow(channel), "\n"); }
void IRC::SetInvisible(Text target, bool on) { Send("MODE " + ToNarrow(target) + (on ? " +i" : " -i")); }
void IRC::SetSecret(Text channel, bool on) { Send("MODE " + ToNarrow(channel) + (on ? " +s" : " -s")); }

void IRC::SetLimit(bool on, Text channel, int limit) {
    Send("MODE " + ToNarrow(channel) + (on ? " +l " + std::to_string(limit) : " -l"));
}

void IRC::SetOperator(bool give, Text channel, Text nick) {
    Send("MODE " + ToNarrow(channel) + (give ? " +o " : " -o ") + ToUtf8(nick));
}

void IRC::SetKey(bool on, Text channel, Text key) {
    // Taking the key away ignores the argument and sends the word "null" in its place.
    Send("MODE " + ToNarrow(channel) + (on ? " +k " + ToNarrow(key) : " -k null"));
}

void IRC::Quit(Text message) { Send("QUIT " + ToNarrow(message)); }
void IRC::Whois(Text nick) { Send("WHOIS :" + ToUtf8(nick)); }
void IRC::Who(Text mask) { Send("WHO :" + ToNarrow(mask)); }

}
