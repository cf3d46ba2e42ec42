#pragma once

#include "base/Names.h"
#include "community/ControlMessages.h"
#include "community/IRC.h"

#include <set>

namespace Kesk::Vorxen::Community {

// The chat of a guild: the channel that bears its name. Members also tell each other of changes there.
class KeskGuildIRC : IRCC::IRC::IEventListener {
public:
    using Text = const std::wstring&;

    class IEventListener {
    public:
        using Text = const std::wstring&;

        virtual void ChatJoined() = 0;
        virtual void ChatLost() = 0; // never after Close
        virtual void ChatMessage(Text name, Text text) = 0;
        virtual void ChatError(int code, Text text) = 0;
        virtual void MemberList() = 0;
        virtual void MemberJoined(Text name) = 0;
        virtual void MemberLeft(Text name) = 0;

    protected:
        ~IEventListener() = default;
    };

    KeskGuildIRC(IEventListener& listener, std::vector<ControlMessageParser::Row> controlMessages);

    void SetServer(Text host, int port) { irc.SetServer(StringUtil::ToNarrow(host), port); }
    bool Connect(Text characterName, Text guildName);
    void Close();

    bool IsJoined() const { return joined; }
    bool IsPresent(Text name) const { return members.empty() || members.contains(name); }

    // Both do nothing until the channel is joined.
    void SendChat(Text text) { Send(controls.AsChat(text)); }
    void SendControl(const wchar_t* name, const auto&... arguments) { Send(controls.Build(name, arguments...)); }

private:
    void Send(Text text);
    void Connected(bool success) override;
    void Closed() override;
    void MSG_ClientServer(int, Text) override { irc.Join(channel); }
    void MSG_ERR(int code, Text text) override;
    void MSG_JoinSelf(Text) override;
    void MSG_ChannelMessage(Text, Text nick, Text text) override;
    void MSG_Names(Text, const std::vector<IRCC::ChannelMember>& listed) override;
    void MSG_Join(Text, Text nick) override;
    void MSG_Part(Text left, Text nick) override;
    void MSG_Quit(Text nick, Text) override { MSG_Part(channel, nick); }

    IEventListener& listener;
    const ControlMessageParser controls;
    IRCC::IRC irc{*this};
    std::wstring channel;
    bool joined = false;
    std::set<std::wstring, StringUtil::NameOrder> members; // who is in the channel, or was when it was lost
};

}
