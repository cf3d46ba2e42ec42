/*
 * Runs the guild's chat over one IRC connection and keeps track of who is in the channel. Connect
 * sets the nick and the channel, and joined turns true only when the server confirms the join.
 * From then on Send works, and messages of known members go to the listener or, if they are
 * control messages, to controls. Names in members have passed through FromNick, so each lookup
 * must convert the nick first.
 */
#include "community/KeskGuildIRC.h"

#include "base/Exception.h"

namespace Kesk::Vorxen::Community {

KeskGuildIRC::KeskGuildIRC(IEventListener& listener, std::vector<ControlMessageParser::Row> controlMessages)
    : listener(listener), controls(L'\b', std::move(controlMessages)) {}

bool KeskGuildIRC::Connect(Text characterName, Text guildName) {
    if (irc.IsConnected()) {
        Log(Level::Data, L"[KeskGuildIRC::Connect] Already connected to guild IRC server.");
        return false;
    }
    if (characterName.empty()) throw Fail(L"[KeskGuildIRC::Connect] characterName is empty.");
    channel = L'#' + guildName;
    irc.SetUserInfo(ToNick(characterName), IrcUser, IrcRealname);
    irc.Connect();
    return true;
}

void KeskGuildIRC::Close() {
    // IRC reports no Closed after this, so the state is reset here and the listener hears no
    // ChatLost.
    irc.Close();
    joined = false;
    members.clear();
}

void KeskGuildIRC::Send(Text text) {
    if (joined) irc.SendMessage(channel, text);
}

void KeskGuildIRC::Connected(bool success) {
    if (!success) Log(Level::Info, L"Guild IRC::Connected( false )");
}

void KeskGuildIRC::Closed() {
    // ChatLost is raised only if the channel had been joined, and once for each loss.
    if (std::exchange(joined, false)) listener.ChatLost();
}

void KeskGuildIRC::MSG_ERR(int code, Text text) {
    constexpr int NoMessageOfTheDay = 422;
    if (code == NoMessageOfTheDay) return;
    if (!joined) irc.Close(); // the server may still hold the name of a lost connection; the next try begins anew
    listener.ChatError(code, text);
}

void KeskGuildIRC::MSG_JoinSelf(Text) {
    joined = true;
    // Drops members left from an earlier connection; the names list fills the set anew.
    members.clear();
    listener.ChatJoined();
}

void KeskGuildIRC::MSG_ChannelMessage(Text, Text nick, Text text) {
    const std::wstring sender = FromNick(nick);
    if (!members.contains(sender)) return; // many servers let people write who aren't in the channel
    if (controls.IsControlMessage(text)) controls.Parse(sender, text);
    else listener.ChatMessage(sender, text);
}

void KeskGuildIRC::MSG_Names(Text, const std::vector<IRCC::ChannelMember>& listed) {
    // Adds without clearing, because a server may spread a long list over several replies.
    // MemberList is raised after each.
    for (const IRCC::ChannelMember& member : listed) members.insert(FromNick(member.nick));
    members.erase(L"");
    listener.MemberList();
}

void KeskGuildIRC::MSG_Join(Text, Text nick) {
    // FromNick can give an empty name, which must not count as a member.
    if (FromNick(nick).empty()) return;
    members.insert(FromNick(nick));
    listener.MemberJoined(FromNick(nick));
}

void KeskGuildIRC::MSG_Part(Text left, Text nick) {
    if (left != channel) return;
    members.erase(FromNick(nick));
    listener.MemberLeft(FromNick(nick));
}

}
