/*
 * Translates the server's lines into calls of the listener. Parse picks a method by the command,
 * and what the table doesn't list goes to ParseReply as a numeric reply. Each method first checks
 * the form of its line and drops it silently or with a log entry if it doesn't fit. In lines with
 * a sender, part 0 is the sender, part 1 the command and part 2 usually the target. Only the
 * channel list is gathered over several lines, in channels; the other events arise from a single
 * line.
 */
#include "base/Find.h"
#include "base/Log.h"
#include "community/IRC.h"

namespace Kesk::IRCC {

using StringUtil::FromUtf8, StringUtil::ToInt, StringUtil::ToWide;

void IRC::Parse(const Line& line) {
    // Several commands share a method, which then looks at part 1 to tell them apart.
    static const std::map<std::string, void (IRC::*)(const Line&)> kinds = {{"PING", &IRC::ParsePING},
        {"ERROR", &IRC::ParseERROR}, {"NOTICE", &IRC::ParseText}, {"PRIVMSG", &IRC::ParseText},
        {"JOIN", &IRC::ParseJOIN}, {"PART", &IRC::ParsePART}, {"QUIT", &IRC::ParseQUIT}, {"TOPIC", &IRC::ParseTOPIC},
        {"332", &IRC::ParseTOPIC}, {"MODE", &IRC::ParseMODE}, {"KICK", &IRC::ParseKICK}, {"INVITE", &IRC::ParseINVITE},
        {"353", &IRC::ParseNames}, {"321", &IRC::ParseList}, {"322", &IRC::ParseList}, {"323", &IRC::ParseList},
        {"311", &IRC::ParseWhois}, {"318", &IRC::ParseWhois}};

    const auto* parse = Find(kinds, line.GetCommand());
    // What stands in the place of a command in a damaged line may be anything, even chat.
    std::wstring command = parse ? ToWide(line.GetCommand()) : StringUtil::ToWString(ToInt(line.GetCommand()));
    Log(Level::Trace, L"[IRC::Received] %s [%d]", command, line.text.size());
    if (parse) (this->**parse)(line);
    else ParseReply(line);
}

void IRC::ParsePING(const Line& line) {
    // "PING abc" is answered with "PONG abc". A server drops clients that leave its pings
    // unanswered.
    if (line.size() >= 2 && line[0] == "PING") Send("PONG " + line[1]);
}

void IRC::ParseERROR(const Line& line) {
    if (line.size() >= 2 && line[0] == "ERROR") listener.MSG_Error(ToWide(line.From(1)));
}

void IRC::ParseText(const Line& line) {
    auto nick = line.GetNick(), text = line.GetTrailing();
    // Sender, command, target and text make four parts.
    if (line.size() < 4 || !nick || !text) return;
    std::string channel = line.GetChannel(2);
    if (line[1] == "NOTICE") {
        // Notices to a channel raise no event. The text of a notice is read in the code page, that
        // of chat in UTF-8.
        if (channel.empty()) listener.MSG_Notice(FromUtf8(*nick), ToWide(*text));
    } else if (channel.empty()) listener.MSG_PrivateMessage(FromUtf8(*nick), FromUtf8(*text));
    else listener.MSG_ChannelMessage(ToWide(channel), FromUtf8(*nick), FromUtf8(*text));
}

void IRC::ParseJOIN(const Line& line) {
    auto nick = line.GetNick();
    size_t colon = line[2].find(':');
    // The channel is expected behind a colon, as in ":Ann!a@host JOIN :#room", which yields
    // "#room".
    if (line.size() != 3 || !nick || colon == std::string::npos) return;
    std::wstring channel = ToWide(line[2].substr(colon + 1));
    if (nick == ownNick) listener.MSG_JoinSelf(channel);
    else listener.MSG_Join(channel, FromUtf8(*nick));
}

void IRC::ParsePART(const Line& line) {
    auto nick = line.GetNick();
    std::wstring channel = ToWide(line.GetChannel(2));
    const bool hasReason = line.size() > 3 && line.From(3) != ":"; // some servers add an empty one
    if (hasReason || !nick || channel.empty()) return;
    if (nick == ownNick) listener.MSG_PartSelf(channel);
    else listener.MSG_Part(channel, FromUtf8(*nick));
}

void IRC::ParseQUIT(const Line& line) {
    auto nick = line.GetNick(), text = line.GetTrailing();
    if (line.size() >= 3 && nick && text) listener.MSG_Quit(FromUtf8(*nick), ToWide(*text));
}

void IRC::ParseTOPIC(const Line& line) {
    bool reply = line[1] == "332"; // names its receiver first
    auto nick = line.GetNick(), topic = line.GetTrailing();
    // The flag counts as 0 or 1 and shifts the index: "TOPIC #room" has the channel in part 2,
    // "332 Ann #room" in part 3. The least number of parts grows likewise from 4 to 5.
    std::wstring channel = ToWide(line.GetChannel(2 + reply));
    if (line.size() < 4u + reply || !nick || !topic || channel.empty()) return;
    if (reply) listener.MSG_TopicReply(channel, ToWide(*topic));
    else listener.MSG_Topic(channel, ToWide(*topic), FromUtf8(*nick));
}

void IRC::ParseMODE(const Line& line) {
    const std::string mode = line.GetParameter(3);
    auto sender = line.GetNick();
    // Only a single change to a channel is understood: "+o" passes, while "+ov" and a user's own
    // modes are dropped.
    if (!sender || !line[2].starts_with('#') || mode.size() != 2 || (mode[0] != '+' && mode[0] != '-')) return;
    // Both "+o" and "-o" must name their target, but "-l" and "-k" are complete without an
    // argument and go on with an empty one.
    bool needsArgument = mode == "+l" || mode == "+k" || mode[1] == 'o', plus = mode[0] == '+';
    std::string argument = needsArgument ? line.GetParameter(4) : "";
    if (needsArgument && argument.empty()) return;

    std::wstring channel = ToWide(line[2]), nick = FromUtf8(*sender);
    // Other letters, such as the 'b' of a ban, raise no event.
    switch (mode[1]) {
    case 'i': return listener.MSG_ModeInvisible(channel, nick, plus);
    case 's': return listener.MSG_ModeSecret(channel, nick, plus);
    case 'l': return listener.MSG_ModeLimit(channel, nick, plus, ToInt(argument));
    case 'o': return listener.MSG_ModeOperator(channel, nick, plus, FromUtf8(argument));
    case 'k': return listener.MSG_ModeKey(channel, nick, plus, ToWide(argument));
    }
}

// Checks what KICK and INVITE have in common. When it returns true the line has a nick, so the
// callers may dereference GetNick without asking again. A part 2 that begins with ':' is already
// the trailing text, which leaves one parameter too few.
static bool HasSenderAndTwoParameters(const Line& line, const wchar_t* kind) {
    if (line[0].find('!') != std::string::npos && line[0].find('@') == std::string::npos)
        Log(Level::Error, L"user name without hostname");
    else if (line.size() < 4 || line[2].starts_with(':'))
        Log(Level::Data, L"invalid %s event(not enough parameter) : %s", kind, ToWide(line.text));
    else return line.GetNick().has_value();
    return false;
}

void IRC::ParseKICK(const Line& line) {
    if (HasSenderAndTwoParameters(line, L"kick"))
        listener.MSG_Kick(FromUtf8(*line.GetNick()), ToWide(line[2]), FromUtf8(line.GetParameter(3)));
}

void IRC::ParseINVITE(const Line& line) {
    if (HasSenderAndTwoParameters(line, L"invite"))
        listener.MSG_Invite(FromUtf8(*line.GetNick()), ToWide(line.GetParameter(3)));
}

void IRC::ParseNames(const Line& line) {
    // Starts at the first '#', whatever stands before the channel. Without one, min turns npos
    // into the length, the rest is empty and the line is dropped.
    Line fromChannel(line.text.substr(std::min(line.text.find('#'), line.text.size())));
    auto names = line.GetTrailing();
    if (fromChannel.size() < 2 || !names) return;
    std::vector<ChannelMember> members;
    // "@Ann +Bob Cid" gives Ann with '@', Bob with '+' and Cid with a blank. Empty pieces between
    // double blanks are skipped.
    for (const std::wstring& name : StringUtil::Split(FromUtf8(*names), L' '))
        if (name.starts_with(L'@') || name.starts_with(L'+')) members.push_back({char(name[0]), name.substr(1)});
        else if (!name.empty()) members.push_back({' ', name});
    listener.MSG_Names(ToWide(fromChannel[0]), members);
}

// "#room 3 :[+kl 10] topic"
static std::optional<ChannelListEntry> ReadListEntry(const Line& line) {
    const std::string& text = line.text;
    Line fromChannel(text.substr(std::min(text.find('#'), text.size())));
    size_t plus = text.find('+'), bracket = text.find(']');
    auto topic = bracket == text.npos ? line.GetTrailing() : text.substr(bracket + 1);
    bool hasModes = plus != text.npos && bracket != text.npos;
    // A '+' or ']' alone belongs to the topic and means no modes. If both are there, the '+' must
    // come first, or the length of the modes below would be wrong.
    if (fromChannel.size() < 3 || !topic || (hasModes && plus > bracket)) return {};

    // Cuts one blank at most, the one between the bracket and the topic.
    ChannelListEntry entry{ToWide(fromChannel[0]), ToWide(topic->substr(topic->starts_with(' ')))};
    entry.userCount = ToInt(fromChannel[1]);
    if (!hasModes) return entry;
    Line modes(text.substr(plus + 1, bracket - plus - 1));
    entry.modes = ToWide(modes[0]);
    if (modes.size() < 2) return entry;
    bool hasKey = modes[0].find('k') != text.npos, hasLimit = modes[0].find('l') != text.npos;
    // With both modes, the number of arguments decides: "+kl abc 10" gives "NORMAL" and limit 10,
    // "+kl 10" gives "SECRET" and limit 10. With "+k abc" alone, the key itself is stored.
    if (hasKey) entry.keyState = !hasLimit ? ToWide(modes[1]) : modes.size() > 2 ? L"NORMAL" : L"SECRET";
    if (hasLimit) entry.limit = ToInt(modes[hasKey && modes.size() > 2 ? 2 : 1]);
    return entry;
}

// 321 empties the map, each 322 adds a channel and 323 hands over the result. Keys are names, so
// the list is sorted by name and a repeated channel replaces its earlier entry.
void IRC::ParseList(const Line& line) {
    if (line[1] == "321") return channels.clear();
    if (line[1] == "322") {
        if (auto entry = ReadListEntry(line)) channels[entry->name] = *entry;
        return;
    }
    std::vector<ChannelListEntry> entries;
    for (const auto& [name, entry] : channels) entries.push_back(entry);
    fullList ? listener.MSG_ChannelList(entries) : listener.MSG_ChannelInfo(entries);
}

void IRC::ParseWhois(const Line& line) {
    if (line[1] == "311" && line.size() >= 5) listener.MSG_WhoisUser(FromUtf8(line[3]));
    if (line[1] == "318" && line.size() >= 4) listener.MSG_EndOfWhois(FromUtf8(line[3]));
}

void IRC::ParseReply(const Line& line) {
    constexpr int BanListEntry = 367, NoSuchNick = 401;
    // The number must have three characters, as in "001", which gives 1. Anything else becomes 0,
    // which fits none of the ranges below.
    int code = line[1].size() == 3 ? ToInt(line[1]) : 0;
    auto text = line.GetTrailing();
    if (code >= 1 && code <= 99 && text) listener.MSG_ClientServer(code, ToWide(*text));
    // A reply without trailing text is passed on from part 2, whereas the ranges 1 to 99 and 400
    // to 599 need one.
    if (code >= 200 && code <= 399 && code != BanListEntry) listener.MSG_RPL(code, ToWide(text.value_or(line.From(2))));
    if (code == NoSuchNick && line.size() > 4) listener.MSG_NoSuchNick(FromUtf8(line[3]));
    if (code >= 400 && code <= 599 && text) listener.MSG_ERR(code, ToWide(*text));
}

}
