/*
 * Checks the guild as one member's client keeps it, joined to its chat room on the test server,
 * and the downloader of guild marks. Changes to the guild travel as chat lines such as
 * \bLEVELUP\b8. Tests either say them under a chosen nick and look at the guild's state, or change
 * the guild and look at what a mate in the room hears. The download tests leave the guild alone
 * and use the fixture's web server or sockets that fail on purpose.
 */
#include "community/OwnGuild.h"

#include "base/fileio/FileIO.h"
#include "base/net/TcpAcceptor.h"
#include "community/GuildIconDownloader.h"
#include "tests/community/ChatTest.h"

#include <unistd.h>

namespace Kesk::Vorxen::Community {
namespace {

using Text = const std::wstring&;

// Anna is a novice in the guild of Boss, Kate may invite and change the message.
class OwnGuildTest : public ChatTest {
protected:
    OwnGuildTest() {
        guild.chat.SetServer(L"127.0.0.1", server.guildChat.GetPort());
        KeskGuildInfo info = Practice::MakeGuild(7, L"Gulls", L"Boss", L"hello").Info;
        // Anna's grade stands both here and in her row of the member list, and the two must agree.
        // Grade 0 is the guild master.
        info.MyGrade = 4;
        guild.SetGuildInfo(L"Anna", info);
        guild.SetMembers({{1, L"Anna", 4, 5, 0, L"0"}, {2, L"Boss", 0, 9, 6, L"9"}, {3, L"Kate", 2, 7, 5, L"100"},
            {4, L"Lena", 3, 7, 0, L"20"}});
        // Anna shows as online once her chat has joined the room; what a test said there before
        // that could pass her by.
        EXPECT_TRUE(Comes([&] { return guild.IsOnline(L"Anna") && !guild.IsOnline(L"Boss"); }));
    }

    // Until Anna has read it.
    void Tell(const std::string& nick, const std::string& text) {
        Forger sender(server.guildRooms, nick), mate(server.guildRooms, "_Mate");
        for (Forger* member : {&sender, &mate}) member->Say("JOIN #Gulls");
        sender.Say("PRIVMSG #Gulls :" + text);
        // The text may have no visible effect, so a second member speaks after it: when Anna has
        // read "done", she has had the chance to read the text as well.
        mate.Say("PRIVMSG #Gulls :done");
        // An earlier "done" would end the wait at once. If the text throws Anna out of the guild,
        // she no longer hears the mate, so losing the guild ends it too.
        lastLine.clear();
        EXPECT_TRUE(Comes([&] { return lastLine == L"done" || !guild.HasGuild(); }));
    }

    OwnGuild guild;
    std::wstring lastLine;
    std::vector<std::wstring> notices; // texts in the chat, and the keys of boxes
    std::shared_ptr<void> heard = guild.chatLine.Connect([this](Text sender, Text text) {
        lastLine = text;
        if (sender.empty()) notices.push_back(text);
    });
    std::shared_ptr<void> told = guild.message.Connect([this](Text key, const auto&) { notices.push_back(key); });
};

TEST_F(OwnGuildTest, AChangeNeedsTheRightToIt) {
    // A command, a name without the right to it, one with it, the announcement or box key it must
    // cause, and a check of the state it leaves.
    struct Change {
        const char *text, *denied, *allowed;
        const wchar_t* told;
        std::function<bool()> done;
    };
    // The rows run in this order and build on each other. Anna gets grade 3 before that grade is
    // renamed and given new permissions, and the renamed "Gull" appears in the next announcement.
    // Kate is refused until Boss hands her the guild, after which she may hand it to Anna.
    const Change changes[] = {
        {"\bLEVELUP\b8", "Mallory", "Lena", L"Lena has gained a level.",
            [&] { return guild.FindMember(L"Lena")->Level == 8; }},
        {"\bCHANGEGUILDLEVEL\b2", "Mallory", "Lena", L"The guild has reached level 2!",
            [&] { return guild.info.GuildLevel == 2; }},
        {"\bCHANGEGUILDMESSAGE\bnews", "Lena", "Kate", L"Kate has changed the guild's message.",
            [&] { return guild.info.Message == L"news"; }},
        {"\bCHANGEGRADE\bLena\b2", "Kate", "Boss", L"Boss has given Lena the rank Keeper.",
            [&] { return guild.FindMember(L"Lena")->Grade == 2; }},
        {"\bCHANGEGRADE\bAnna\b3", "Kate", "Boss", L"Guild_ChangeGrade_Succeed",
            [&] { return guild.May(KeskGuildInfo::Invite); }},
        {"\bCHANGEGRADENAME\b3\bGull", "Kate", "Boss", L"Boss has renamed the rank Member to Gull.",
            [&] { return guild.info.Grade[3].GradeName == L"Gull"; }},
        {"\bCHANGEGRADEAUTH\b3\b2", "Kate", "Boss", L"Boss has changed the permissions of the rank Gull.",
            [&] { return guild.May(KeskGuildInfo::ChangeMessage); }},
        {"\bCHANGEGUILDMASTER\bKate", "Lena", "Boss", L"Boss has handed the guild over to Kate.",
            [&] {
                // The old master falls to grade 1, so that grade 0 passes to Kate.
                return guild.info.MasterName == L"Kate" && guild.FindMember(L"Kate")->Grade == 0 &&
                       guild.FindMember(L"Boss")->Grade == 1;
            }},
        {"\bCHANGEGUILDMASTER\bAnna", "Lena", "Kate", L"Guild_ChangeMaster_Succeed",
            [&] { return guild.IsGuildMaster() && guild.May(KeskGuildInfo::Kick); }},
        {"\bLEAVE", "Mallory", "Lena", L"Lena has left the guild.", [&] { return !guild.FindMember(L"Lena"); }},
    };
    auto expect = [&](const Change& change) {
        const auto& [text, denied, allowed, told, done] = change;
        // The first nick has the right form but lacks the right; the second, such as xLena, names
        // the right member behind a wrong first letter. Neither may change or announce anything.
        for (const std::string& nick : {'_' + std::string(denied), 'x' + std::string(allowed)}) {
            Tell(nick, text);
            EXPECT_FALSE(done()) << nick << text;
        }
        EXPECT_FALSE(std::ranges::count(notices, told)) << text;
        Tell('_' + std::string(allowed), text);
        EXPECT_TRUE(done()) << text;
        EXPECT_TRUE(std::ranges::count(notices, told)) << text << Tests::Join(notices);
        notices.clear();
    };
    for (const Change& change : changes) expect(change);

    // Anna is master by now, so Kate can neither kick her, under any spelling, nor lower her
    // grade, nor empty the permissions of grade 0.
    for (auto text : {"\bKICKED\banna", "\bCHANGEGRADE\bAnna\b4", "\bCHANGEGRADEAUTH\b0\b0"}) Tell("_Kate", text);
    EXPECT_TRUE(guild.IsGuildMaster() && guild.May(KeskGuildInfo::Kick)) << "whatever rights Kate has";
    guild.ChangeGuildMaster(L"Kate");
    // Kate may kick Anna only after Anna has given the guild back to her. This has to come last,
    // as it leaves no guild to test.
    expect({"\bKICKED\bAnna", "Lena", "Kate", L"Guild_KickedGuild", [&] { return !guild.HasGuild(); }});
}

TEST_F(OwnGuildTest, MatesAreSeenComingAndGoing) {
    int asked = 0; // for the list of members
    auto outdated = guild.membersOutdated.Connect([&] { ++asked; });
    auto reads = [&](Text line) { return Comes([&] { return std::ranges::count(notices, line) == 1; }); };
    for (const std::wstring name : {L"Kate", L"Pim"}) { // who has just joined the guild
        // The mate lives for one round of the loop, and his end is what takes Kate offline below.
        Forger mate(server.guildRooms, StringUtil::ToUtf8(L'_' + name));
        mate.Say("JOIN #Gulls");
        EXPECT_TRUE(reads(name + L" is online.") && guild.IsOnline(name));
    }
    EXPECT_TRUE(reads(L"Kate has gone offline."));
    EXPECT_FALSE(guild.IsOnline(L"Kate"));
    // Her LastLogin was 100 and starts again at 0 when she goes.
    EXPECT_EQ(guild.FindMember(L"Kate")->LastLogin, L"0");
    // Kate is on the list already, but Pim is not: he raises the count from 4 to 5 and causes the
    // single request for a new list.
    EXPECT_EQ(guild.info.MemberCount, 5);
    EXPECT_EQ(asked, 1);
}

TEST_F(OwnGuildTest, TheOthersHearOfEachChange) {
    Forger mate(server.guildRooms, "_Mate");
    mate.Say("JOIN #Gulls");
    // GuildLeft stands last because it also leaves the chat, after which the mate would hear
    // nothing more. "hello" is the message that the fixture gave the guild.
    const std::pair<std::function<void()>, const char*> changes[] = {
        {[&] { guild.NotifyLevelUp(6); }, "LEVELUP\b6"},
        {[&] { guild.ChangeGrade(L"Lena", 2); }, "CHANGEGRADE\bLena\b2"},
        {[&] { guild.ChangeGradeName(3, L"Gull"); }, "CHANGEGRADENAME\b3\bGull"},
        {[&] { guild.ChangeGradeAuth(3, 2); }, "CHANGEGRADEAUTH\b3\b2"},
        {[&] { guild.ChangeGuildMaster(L"Kate"); }, "CHANGEGUILDMASTER\bKate"},
        {[&] { guild.ChangeGuildMessage(); }, "CHANGEGUILDMESSAGE\bhello"},
        {[&] { guild.ChangeGuildLevel(2); }, "CHANGEGUILDLEVEL\b2"},
        {[&] { guild.KickSucceeded(L"Lena"); }, "KICKED\bLena"},
        {[&] { guild.GuildLeft(false); }, "LEAVE"},
    };
    for (const auto& [change, told] : changes) {
        change();
        EXPECT_TRUE(Comes([&] { return mate.heard.find(std::string("#Gulls :\b") + told) != std::string::npos; }))
            << told;
    }
    // Lena is gone because KickSucceeded takes her off Anna's own list as well as telling the
    // others.
    EXPECT_FALSE(guild.FindMember(L"Lena") || guild.HasGuild() || guild.chat.IsJoined());
}

TEST_F(OwnGuildTest, GradesThatItLacksAreIgnored) {
    // Boss has the right to these changes, so it is the form that stops them: grades 5, -1, 99 and
    // -7 do not exist, and a command with a stray separator or without a name is none. Boss stays
    // among the four members, as "\bLEAVE\b" is not LEAVE.
    for (auto text : {"\bCHANGEGRADE\bAnna\b5", "\bCHANGEGRADE\bAnna\b-1", "\bCHANGEGRADENAME\b99\bx",
             "\bCHANGEGRADEAUTH\b-7\b1", "\bLEAVE\b", "\b"})
        Tell("_Boss", text);
    EXPECT_EQ(guild.info.MyGrade, 4);
    EXPECT_EQ(guild.members.size(), 4);
}

TEST_F(OwnGuildTest, WhoIsOutsideTheChannelIsNotHeard) {
    bool isHeard = false;
    auto listening = guild.chatLine.Connect([&](Text sender, Text) { isHeard |= sender == L"Boss"; });
    // This Boss speaks without having joined the room, so his nick alone must not be enough.
    for (auto text : {"Trade your gold to me", "\bCHANGEGUILDLEVEL\b9"})
        Forger(server.guildRooms, "_Boss").Say(std::string("PRIVMSG #Gulls :") + text);
    // Once Anna has read Lena's line and the mate's, anything let through from Boss would have
    // come before them.
    Tell("_Lena", "hello");
    EXPECT_FALSE(isHeard || guild.info.GuildLevel == 9);
}

TEST_F(OwnGuildTest, EachColumnSortsItsWayBehindThoseOnline) {
    // Anna is online and stays in front, while sorting by the same column again turns the others.
    // LastLogin is text but compares as a number: 100, 20, 9 gives Kate, Lena, Boss, where text
    // would put 9 first. Kate and Lena share level 7 and keep their order in both directions.
    for (auto [column, order] : {std::pair(OwnGuild::ByLastLogin, L"AnnaKateLenaBoss"),
             {OwnGuild::ByLastLogin, L"AnnaBossLenaKate"}, {OwnGuild::ByName, L"AnnaLenaKateBoss"},
             {OwnGuild::ByName, L"AnnaBossKateLena"}, {OwnGuild::ByGrade, L"AnnaLenaKateBoss"},
             {OwnGuild::ByGrade, L"AnnaBossKateLena"}, {OwnGuild::ByLevel, L"AnnaBossKateLena"},
             {OwnGuild::ByLevel, L"AnnaKateLenaBoss"}, {OwnGuild::ByJob, L"AnnaBossKateLena"}}) {
        guild.SortMembers(column);
        std::wstring names;
        for (const auto& member : guild.members) names += member.CharacterName;
        EXPECT_EQ(names, order) << column;
    }
}

TEST_F(OwnGuildTest, WhatIsSaidWithoutTheChatConnectsItAgain) {
    // Dropping the sessions on the server cuts the connection without the guild having asked for
    // it.
    server.guildChat.GetSessions().clear();
    ASSERT_TRUE(Comes([&] { return !guild.chat.IsJoined(); }));
    EXPECT_TRUE(guild.IsOnline(L"Anna") && !guild.IsOnline(L"Boss")) << "as they were last known";
    bool refused = false;
    auto told = guild.message.Connect([&](Text, const auto&) { refused = true; });
    {
        Forger stale(server.guildRooms, "_Anna"); // her own lost connection, which the server still takes for her
        // The line is not sent, but the attempt connects the chat again. As the nick is still
        // taken, the server refuses, and the user gets a message.
        EXPECT_FALSE(guild.SendGuildChat(L"anybody?"));
        ASSERT_TRUE(Comes([&] { return refused; }));
    }
    // The nick is free now that stale is gone. This attempt fails too, since the chat has yet to
    // join, but it starts the connection that the next line waits for.
    EXPECT_FALSE(guild.SendGuildChat(L"anybody?"));
    ASSERT_TRUE(Comes([&] { return guild.chat.IsJoined(); }));
    EXPECT_TRUE(guild.SendGuildChat(L"hello"));
    // Not polled for: her own line is there as soon as SendGuildChat returns.
    EXPECT_EQ(lastLine, L"hello");
}

TEST_F(OwnGuildTest, AFailedDownloadHoldsUpNoOther) {
    GuildIconDownloader downloader;
    std::vector<int> came;
    auto listening = downloader.downloaded.Connect([&](int id) { came.push_back(id); });
    downloader.baseUrl = L"no address";
    // The address is set before each request, so this one fails on its own and the later ones use
    // the web server. Neither 5 nor 404 may give a signal or keep mark 1 from coming.
    downloader.DownloadGuildMark(5);
    downloader.baseUrl = Format(L"http://127.0.0.1:%d/guildmark", server.web.GetPort());
    downloader.DownloadGuildMark(404);
    downloader.DownloadGuildMark(1);
    ASSERT_TRUE(Comes([&] { return !came.empty(); }));
    EXPECT_EQ(came, std::vector{1});
    EXPECT_EQ(
        Tests::ReadFile("GuildMark/1.jpg"), Tests::ReadFile(Tests::SourceFolder() / "data/Practice/GuildMark.jpg"));

    Kesk::Net::TcpAcceptor silent;
    const std::wstring good = std::exchange(downloader.baseUrl, Format(L"http://127.0.0.1:%d/", silent.GetPort()));
    // The socket listens but gives no answer, so this download would hang. With patience emptied,
    // it must make way for mark 1, whose signal comes a second time although its file is there
    // already.
    downloader.DownloadGuildMark(6);
    downloader.patience = {};
    downloader.baseUrl = good;
    downloader.DownloadGuildMark(1);
    EXPECT_TRUE(Comes([&] { return came.size() == 2; }));
}

TEST_F(OwnGuildTest, HalfAMarkIsNone) {
    GuildIconDownloader downloader;
    std::vector<int> came;
    auto listening = downloader.downloaded.Connect([&](int id) { came.push_back(id); });
    Kesk::Net::TcpAcceptor failing;
    downloader.baseUrl = Format(L"http://127.0.0.1:%d/", failing.GetPort());
    downloader.DownloadGuildMark(2);
    int socket = -1;
    // Polling lets the downloader connect; once a socket is there, it is not accepted again.
    ASSERT_TRUE(Comes([&] { return socket != -1 || (socket = failing.Accept()) != -1; }));
    // Nine bytes are promised and four sent before the connection closes, so the download ends
    // short in spite of its status 200.
    constexpr std::string_view Half = "HTTP/1.1 200 OK\r\ncontent-length: 9\r\n\r\nhalf";
    EXPECT_EQ(write(socket, Half.data(), Half.size()), ssize_t(Half.size()));
    close(socket);

    downloader.baseUrl = Format(L"http://127.0.0.1:%d/guildmark", server.web.GetPort());
    downloader.DownloadGuildMark(1);
    // Mark 1 is asked for after the broken one, and its coming gives the wait an end. Mark 2 must
    // have given no signal and left no file that could later pass for a whole picture.
    ASSERT_TRUE(Comes([&] { return std::ranges::count(came, 1); }));
    EXPECT_EQ(came, std::vector{1});
    EXPECT_FALSE(FileIO::Exists(GuildMarkPath(2)));
}

}
}
