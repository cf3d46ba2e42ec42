#pragma once

#include "base/net/TcpClient.h"
#include "community/Line.h"

#include <map>

namespace Kesk::IRCC {

struct ChannelMember {
    char mode = ' '; // '@' for an operator, '+' for a voiced user
    std::wstring nick;
};

struct ChannelListEntry {
    std::wstring name, topic, modes;
    std::wstring keyState; // "NORMAL", "SECRET", the key itself, or empty
    int userCount = 0, limit = 0;
};

// One connection to an IRC server. It logs in and answers pings by itself; its listener hears while the sockets are
// polled. Nicks and chat travel in UTF-8, all else in the code page.
class IRC : Net::ISocketListener {
public:
    using Text = const std::wstring&;

    class IEventListener {
    public:
        using Text = const std::wstring&;

        virtual void Connected(bool /*success*/) {}
        virtual void Closed() {} // never after Close
        virtual void MSG_Error(Text) {}
        virtual void MSG_Notice(Text /*nick*/, Text) {}
        virtual void MSG_ChannelMessage(Text /*channel*/, Text /*nick*/, Text) {}
        virtual void MSG_PrivateMessage(Text /*nick*/, Text) {}
        virtual void MSG_Names(Text /*channel*/, const std::vector<ChannelMember>&) {}
        virtual void MSG_JoinSelf(Text /*channel*/) {}
        virtual void MSG_Join(Text /*channel*/, Text /*nick*/) {}
        virtual void MSG_PartSelf(Text /*channel*/) {}
        virtual void MSG_Part(Text /*channel*/, Text /*nick*/) {}
        virtual void MSG_Quit(Text /*nick*/, Text) {}
        virtual void MSG_Kick(Text /*kicker*/, Text /*channel*/, Text /*nick*/) {}
        virtual void MSG_Invite(Text /*inviter*/, Text /*channel*/) {}
        virtual void MSG_Topic(Text /*channel*/, Text /*topic*/, Text /*nick*/) {}
        virtual void MSG_TopicReply(Text /*channel*/, Text /*topic*/) {}
        virtual void MSG_ChannelList(const std::vector<ChannelListEntry>&) {} // after ListChannels
        virtual void MSG_ChannelInfo(const std::vector<ChannelListEntry>&) {} // after ListChannel
        virtual void MSG_ModeInvisible(Text /*channel*/, Text /*nick*/, bool /*plus*/) {}
        virtual void MSG_ModeSecret(Text /*channel*/, Text /*nick*/, bool /*plus*/) {}
        virtual void MSG_ModeLimit(Text /*channel*/, Text /*nick*/, bool /*plus*/, int /*limit*/) {}
        virtual void MSG_ModeOperator(Text /*channel*/, Text /*nick*/, bool /*plus*/, Text /*target*/) {}
        virtual void MSG_ModeKey(Text /*channel*/, Text /*nick*/, bool /*plus*/, Text /*key*/) {}
        virtual void MSG_WhoisUser(Text /*nick*/) {}
        virtual void MSG_NoSuchNick(Text /*nick*/) {} // and MSG_ERR
        virtual void MSG_EndOfWhois(Text /*nick*/) {}
        virtual void MSG_ClientServer(int /*code*/, Text) {} // replies 001 to 099
        virtual void MSG_RPL(int /*code*/, Text) {}          // 200 to 399
        virtual void MSG_ERR(int /*code*/, Text) {}          // 400 to 599

    protected:
        ~IEventListener() = default;
    };

    explicit IRC(IEventListener& listener) : listener(listener) {}

    void SetServer(const std::string& host, int port);
    void SetUserInfo(Text nick, Text user, Text realname);

    // Closes what is open, silently. The outcome arrives as Connected.
    void Connect();
    void Close() { connection.Close(); }
    bool IsConnected() const { return connection.IsConnected(); }

    void ListChannels();
    void ListChannel(Text channel); // unused by the game
    void Join(Text channel);
    void Join(Text channel, Text key);
    void Part(Text channel);
    void SetTopic(Text channel, Text topic);
    void SendMessage(Text target, Text text);
    void SendNotice(Text target, Text text);
    void Kick(Text channel, Text nick, bool ban);
    void Mode(Text target, Text mode, Text parameter);
    void Invite(Text nick, Text channel);
    void SetInvisible(Text target, bool on);
    void SetSecret(Text channel, bool on);
    void SetLimit(bool on, Text channel, int limit);
    void SetOperator(bool give, Text channel, Text nick);
    void SetKey(bool on, Text channel, Text key);
    void Quit(Text message);
    void Whois(Text nick);
    void Who(Text mask);

private:
    void Connected(bool ok) override;
    void Closed() override;
    int Received(std::span<std::byte> data) override;
    void Send(std::string line, std::string_view end = "\r\n");

    // In IRCParser.cpp. Malformed lines are dropped.
    void Parse(const Line& line);
    void ParsePING(const Line& line);
    void ParseERROR(const Line& line);
    void ParseText(const Line& line);
    void ParseJOIN(const Line& line);
    void ParsePART(const Line& line);
    void ParseQUIT(const Line& line);
    void ParseTOPIC(const Line& line);
    void ParseMODE(const Line& line);
    void ParseKICK(const Line& line);
    void ParseINVITE(const Line& line);
    void ParseNames(const Line& line);
    void ParseList(const Line& line);
    void ParseWhois(const Line& line);
    void ParseReply(const Line& line);

    IEventListener& listener;
    Net::TcpClient connection{*this, 16384};
    std::string host;
    int port = 0;
    std::string ownNick, user, realname;
    std::map<std::wstring, ChannelListEntry> channels; // of the list that is coming
    bool fullList = false;
};

}
