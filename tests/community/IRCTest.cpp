/*
 * Drives one IRC client over a socket against a bare server and compares both directions of the
 * talk. The client's callbacks add formatted lines to events, while the bytes it sends gather in
 * server.heard; Hear hands out the former, Settle the latter. Both rest on a PING whose PONG shows
 * that everything before it has been read. Bytes travel inverted, which the fixture does and
 * undoes, so that tests are written in plain text.
 */
#include "community/IRC.h"

#include "base/StringUtil.h"
#include "base/net/TcpAcceptor.h"
#include "tests/support/Network.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>
#include <random>

namespace Kesk::IRCC {
namespace {

using Lines = std::vector<std::wstring>;

// A client, and a server that only says what the test tells it.
class IRCTest : public testing::Test, protected IRC::IEventListener {
protected:
    struct Server : Net::ISocketListener {
        void Connected(bool) override {}
        void Closed() override {}
        int Received(std::span<std::byte> data) override {
            for (std::byte byte : data) heard += char(~byte);
            return int(data.size());
        }

        // Port 0 lets the system pick a free one, which the client then asks for with GetPort.
        Net::TcpAcceptor acceptor{0};
        Net::TcpChannel channel{*this, 65536};
        std::string heard;
    };

    IRCTest() {
        irc.SetServer("127.0.0.1", server.acceptor.GetPort());
        irc.SetUserInfo(L"_은가람", L"user", L"real");
        irc.Connect();
        int socket = -1;
        Tests::PollUntil([&] { return socket != -1 || (socket = server.acceptor.Accept()) != -1; });
        server.channel.Attach(socket);
        // The login ends with the real name. Without waiting for it, its rest would turn up in the
        // first Settle of a test.
        Tests::PollUntil([&] { return server.heard.ends_with(" Server real\r\n"); });
        logIn = std::exchange(server.heard, {});
    }

    void Tell(std::string bytes) {
        // 'P', 0x50, goes out as 0xAF. Zero stays zero, and 0xFF inverts to zero too, so both
        // reach the client as the same byte.
        for (char& byte : bytes) byte = byte ? char(~byte) : byte;
        server.channel.Send(std::as_bytes(std::span(bytes)));
    }

    // What the client has sent, once it has read all before.
    std::string Settle() {
        constexpr std::string_view Pong = "PONG :settled\r\n";
        Tell("PING :settled\r\n");
        Tests::PollUntil([&] { return server.heard.ends_with(Pong); });
        // Heard must be emptied here, or the next call would find this PONG still at the end and
        // return before the client has read anything new.
        std::string sent = std::exchange(server.heard, {});
        return sent.substr(0, sent.size() - Pong.size());
    }

    Lines Hear(const std::string& bytes) {
        Tell(bytes + "\r\n");
        Settle();
        return std::exchange(events, {});
    }

    void Note(const wchar_t* format, const auto&... values) { events.push_back(Format(format, values...)); }
    void MSG_Error(Text text) override { Note(L"error %s", text); }
    void MSG_Notice(Text nick, Text text) override { Note(L"notice %s|%s", nick, text); }
    void MSG_ChannelMessage(Text room, Text nick, Text text) override { Note(L"said %s|%s|%s", room, nick, text); }
    void MSG_PrivateMessage(Text nick, Text text) override { Note(L"whispered %s|%s", nick, text); }
    void MSG_JoinSelf(Text room) override { Note(L"entered %s", room); }
    void MSG_Join(Text room, Text nick) override { Note(L"join %s|%s", room, nick); }
    void MSG_Part(Text room, Text nick) override { Note(L"part %s|%s", room, nick); }
    void MSG_Kick(Text by, Text room, Text nick) override { Note(L"kick %s|%s|%s", by, room, nick); }
    void MSG_Invite(Text by, Text room) override { Note(L"invite %s|%s", by, room); }
    // The first two values are not noted, so "MODE #r +l 4" is compared as "limit 1|4", with 1 for
    // plus and 0 for minus.
    void MSG_ModeLimit(Text, Text, bool plus, int limit) override { Note(L"limit %d|%d", plus, limit); }
    void MSG_ModeOperator(Text, Text, bool plus, Text nick) override { Note(L"operator %d|%s", plus, nick); }
    void MSG_RPL(int code, Text text) override { Note(L"reply %d|%s", code, text); }
    void MSG_ERR(int code, Text text) override { Note(L"refusal %d|%s", code, text); }
    void MSG_Names(Text, const std::vector<ChannelMember>& members) override {
        for (const auto& [mode, nick] : members) Note(L"member %s%s", std::wstring(1, mode), nick);
    }
    void MSG_ChannelList(const std::vector<ChannelListEntry>& entries) override {
        for (const auto& e : entries) Note(L"room %s|%s|%s|%d/%d", e.name, e.topic, e.keyState, e.userCount, e.limit);
    }

    Server server;
    IRC irc{*this};
    std::string logIn;
    Lines events;
};

TEST_F(IRCTest, NicksAndChatTravelInUtf8AndRoomsInTheCodePage) {
    EXPECT_TRUE(logIn.starts_with("NICK _은가람\r\nUSER user ")) << logIn;
    irc.SendMessage(L"#가", L"가");
    irc.SendMessage(L"_가", L"hi");
    irc.Kick(L"#r", L"_가", true);
    irc.SetKey(false, L"#r", L"old");
    irc.Invite(L"_Ann", L"#r");
    // 가 leaves as the bytes B0 A1 in a room's name, but as UTF-8 in a nick or text. Kick with true
    // adds the ban behind it, and taking a key away sends "null" in place of the old one. The line
    // ends are compared too: some are a bare \n.
    EXPECT_EQ(Settle(), "PRIVMSG #\xB0\xA1 :가\r\nPRIVMSG _가 :hi\r\nKICK #r :_가\nMODE #r +b :_가!*@*\n"
                        "MODE #r -k null\r\nINVITE _Ann :#r\n");
}

TEST_F(IRCTest, NoTextAddsACommandAndNoneIsLogged) {
    Tests::LogLines log;
    // The length 14 is needed to get past the zero inside the literal. The two line-end characters
    // and the zero each come out as a space, so QUIT stays part of the text.
    irc.SendMessage(L"#r", std::wstring(L"secret\r\nQUIT\0x", 14));
    irc.SendMessage(L"#r", std::wstring(10240, L'a'));
    irc.Join(L"#r", L"secret");
    EXPECT_EQ(Settle(), "PRIVMSG #r :secret  QUIT x\r\nJOIN #r secret\r\n");
    Hear(":n!u@h MODE #r +k secret");
    EXPECT_EQ(log.Count(L"too long"), 1);
    EXPECT_EQ(log.Count(L"secret"), 0);
}

// A line from the server and the events it must cause, none if it is to be dropped. Small
// differences decide: "PART #r :" is read but "PART #r :bye" is not, and JOIN needs the colon
// before its room. A member without a mode gets a space as his mode, hence the two spaces in
// "member  c". The damage test uses the first row to see whether the client still listens, so that
// row must cause an event.
const std::pair<std::string, Lines> Samples[] = {
    {":n!u@h PRIVMSG #r :hi: there", {L"said #r|n|hi: there"}},
    {":n!u@h PRIVMSG me :안녕", {L"whispered n|안녕"}},
    {":n!u@h NOTICE me :!ISONLINE", {L"notice n|!ISONLINE"}},
    {":n!u@h NOTICE #r :to all", {}},
    {":n!u@h JOIN :#r", {L"join #r|n"}},
    {":_은가람!u@h JOIN :#r", {L"entered #r"}},
    {":n!u@h JOIN #r", {}},
    {":n!u@h PART #r", {L"part #r|n"}},
    {":n!u@h PART #r :", {L"part #r|n"}},
    {":n!u@h PART #r :bye", {}},
    {":n!u@h KICK #r :m", {L"kick n|#r|m"}},
    {":n!u@h KICK #r", {}},
    {":n!u@h INVITE me :#r", {L"invite n|#r"}},
    {":n!u@h MODE #r +l 4", {L"limit 1|4"}},
    {":s MODE #r +o alice", {L"operator 1|alice"}},
    {":s MODE #r +l :4", {L"limit 1|4"}},
    {":n!u@h MODE #r +o", {}},
    {":s 353 me = #r :@a +b c ", {L"member @a", L"member +b", L"member  c"}},
    {":s 372 me - motd", {L"reply 372|me - motd"}},
    {":s 433 * nick :In use", {L"refusal 433|In use"}},
    {"ERROR :Closing link", {L"error :Closing link"}},
    {"", {}},
};

TEST_F(IRCTest, ReadsTheFormsItKnowsAndDropsOthers) {
    for (const auto& [line, wanted] : Samples) EXPECT_EQ(Tests::Join(Hear(line)), Tests::Join(wanted)) << line;
}

TEST_F(IRCTest, ListsRoomsByName) {
    irc.ListChannels();
    // The rooms come as c, a, b and are reported in order of name. "[+kl 10]" gives SECRET and
    // "[+kl key 8]" NORMAL, with the last number as the limit; without brackets, topic and key
    // state stay empty and the limit is 0.
    EXPECT_EQ(Tests::Join(Hear(":s 321 me\r\n:s 322 me #c 1 :no modes\r\n:s 322 me #a 3 :[+kl 10] hello\r\n"
                               ":s 322 me #b 2 :[+kl key 8] hi\r\n:s 323 me :End")),
        Tests::Join({L"room #a|hello|SECRET|3/10", L"room #b|hi|NORMAL|2/8", L"room #c|no modes||1/0"}));
}

TEST_F(IRCTest, ALineMayComeByteByByte) {
    for (char byte : std::string(":n!u@h PRIVMSG me :안녕")) {
        Tell({byte});
        // The condition holds at its second call, which gives the client a chance to read between
        // two bytes, even within one UTF-8 character.
        Tests::PollUntil([polls = 0]() mutable { return ++polls > 1; });
        ASSERT_TRUE(events.empty());
    }
    // The empty line adds the missing \r\n, and with it the message is complete.
    EXPECT_EQ(Hear(""), Lines{L"whispered n|안녕"});
}

TEST_F(IRCTest, DamagedLinesLeaveItListening) {
    // The fixed seed gives the same damage on every run, so a failure can be repeated.
    std::mt19937 random(19);
    const std::string odd(" :!@#+]\0\xFF", 9);
    for (int round = 0; round < 30; ++round) {
        std::string damaged = ":broken!prefix KICK #r :m\r\n";
        for (auto [line, _] : Samples) {
            // Up to three times, 0 to 3 characters give way to none or one odd one. An emptied
            // line ends the loop, as its size could not serve as a divisor.
            for (int i = 0; i < 3 && !line.empty(); ++i)
                line.replace(random() % line.size(), random() % 4, random() % 2, odd[random() % odd.size()]);
            damaged += line + "\r\n";
        }
        Hear(damaged);
        // What the damaged lines caused does not matter, but the next good one must be read whole
        // and alone.
        ASSERT_EQ(Hear(Samples[0].first), Samples[0].second);
    }
}

}
}
