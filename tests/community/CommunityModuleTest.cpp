/*
 * Lets two clients, ann and bob, talk through the practice chat server and checks what each module
 * reports. A listener turns most callbacks into lines of text, which the tests await or count. To
 * show that something did not happen, a test sends a whisper behind it: once that has arrived,
 * whatever went before it on the same way has been handled, too. A Forger sends what a proper
 * client wouldn't.
 */
#include "community/CommunityModule.h"

#include "community/RoomRules.h"
#include "tests/community/ChatTest.h"

namespace Kesk::Vorxen::Community {
namespace {

using Text = const std::wstring&;

struct Client : CommunityModule::IEventListener {
    // The lines are compared whole, and none is taken out during a test, so Count covers
    // everything since the start.
    void Note(const wchar_t* format, const auto&... values) { events.push_back(Format(format, values...)); }
    int Count(Text event) const { return int(std::ranges::count(events, event)); }

    void Connected(bool success) override { Note(L"connected %d", success); }
    void Closed() override { Note(L"closed"); }
    // Keeps the key of the text as it is, not the translated words.
    void RequestFailed(Text key) override { events.push_back(key); }
    void PrivateMessage(Text sender, Text text) override { Note(L"%s whispers %s", sender, text); }
    void UserAbsent(Text name) override { Note(L"%s is absent", name); }
    void UserSearched(Text name, bool found) override { Note(L"found %s %d", name, found); }
    // Takes the place of the list before and leaves no line in events, so tests look at rooms
    // instead.
    void RoomList(const std::vector<CommunityRoomInfo>& listed) override { rooms = listed; }
    bool IsBlocked(Text name) const override { return name == blocked; }
    void Invited(Text inviter) override { Note(L"invited by %s", inviter); }
    void InviteFailed(Text name, int denial) override { Note(L"%s denies %d", name, denial); }
    void RoomChat(Text sender, Text text) override { Note(L"%s says %s", sender, text); }
    void UserInfo(const PlayerInfo& player) override { Note(L"%s is level %d", player.name, player.level); }
    void UserLicenses(Text name, const std::vector<StageLocation>& all) override { licenses[name] = all; }
    void RoomUsers(const PlayerInfo& player) override { Note(L"%s waits at level %d", player.name, player.level); }
    void SentAway() override { Note(L"sent away"); }
    void MasterChanged(Text name) override { Note(L"master %s", name); }
    void ReadyRequested() override { Note(L"get ready"); }
    void GameStartWaiting(bool waiting) override { Note(L"waiting %d", waiting); }
    void StartGame(int type, Text) override { Note(L"start %d", type); }
    void FriendJoinState(Text name, bool online) override { Note(L"%s plays %d", name, online); }

    std::wstring blocked;
    std::vector<std::wstring> events;
    std::vector<CommunityRoomInfo> rooms;
    std::map<std::wstring, std::vector<StageLocation>> licenses;
    // Declared last, so it is destroyed first, while the lists that its callbacks write to still
    // exist.
    CommunityModule module{*this};
};

class CommunityModuleTest : public ChatTest {
protected:
    CommunityModuleTest() {
        // The server knows them as _Anna and _무쇠손, the names that the forged lines use. The second
        // one is outside ASCII, so it tests the encoding on the way as well.
        for (auto [client, name] : {std::pair(&ann, L"Anna"), {&bob, L"무쇠손"}}) {
            client->module.user = {.name = name, .level = 20};
            client->module.SetServer(L"127.0.0.1", server.partyChat.GetPort());
            client->module.Connect();
        }
        EXPECT_TRUE(Comes([&] { return ann.module.IsConnected() && bob.module.IsConnected(); }));
    }

    // times counts from the start of the test: to await a second connection, ask for 2.
    bool Hears(Client& client, Text event, int times = 1) {
        return Comes([&] { return client.Count(event) >= times; });
    }

    // Anna's room, as the other one finds it in the list.
    CommunityRoomInfo Open(const CommunityRoomInfo& wanted = {.title = L"Dragon hunt"}) {
        ann.module.Create(wanted);
        // Searches anew at each call, since a new list replaces the vector and would leave a kept
        // iterator dangling.
        auto find = [&] { return std::ranges::find(bob.rooms, wanted.title, &CommunityRoomInfo::title); };
        EXPECT_TRUE(Hears(ann, L"master Anna"));
        ann.module.SendPrivate(L"무쇠손", L"open"); // behind the room's modes
        EXPECT_TRUE(Hears(bob, L"Anna whispers open"));
        // The whisper has shown that the room's modes are set, so the list that comes now has
        // them.
        bob.module.RequestRoomList();
        EXPECT_TRUE(Comes([&] { return find() != bob.rooms.end(); }));
        // If the room never came, the wait above has already failed; this only avoids reading past
        // the end.
        return find() == bob.rooms.end() ? wanted : *find();
    }

    void Gather() {
        bob.module.Join(Open(), L"");
        // Both sides have to know each other: Bob his master, and Anna her new member.
        EXPECT_TRUE(Hears(bob, L"master Anna") && Hears(ann, L"무쇠손 is level 20"));
    }

    Client ann, bob;
};

TEST_F(CommunityModuleTest, ALockedRoomIsListedWithoutItsKeyAndOpensToIt) {
    CommunityRoomInfo room = Open({.title = L"용 사냥",
        .category = 3,
        .maxUsers = 12,
        .key = L"ember",
        .locked = true,
        .lowLevel = 10,
        .highLevel = 20});
    // The room comes back changed in two ways: the 12 places asked for are 8, and the key is empty
    // though the room is still marked as locked.
    EXPECT_EQ(std::tuple(room.category, room.maxUsers, room.key, room.locked, room.lowLevel, room.highLevel),
        std::tuple(3, 8, L"", true, 10, 20));
    EXPECT_TRUE(bob.module.RequestRoomInfo(room.channel));
    // Members seen from outside are reported by RoomUsers as waiting; after joining, UserInfo
    // gives their level.
    EXPECT_TRUE(Hears(bob, L"Anna waits at level 20"));
    bob.module.Join(room, L"wrong");
    EXPECT_TRUE(Hears(bob, L"Party_JoinPrivateRoom_WrongPassword_Msg"));
    bob.module.Join(room, L"ember");
    EXPECT_TRUE(Hears(bob, L"Anna is level 20"));

    bob.module.SendRoomChat(L"!hello");
    // A line that begins with "!" gets a space before it, so it isn't read as a command. The other
    // space belongs to the listener's format.
    EXPECT_TRUE(Hears(ann, L"무쇠손 says  !hello"));
    ann.module.Part();
    EXPECT_TRUE(Hears(bob, L"master 무쇠손"));
    EXPECT_TRUE(bob.module.IsRoomOwner() && bob.module.GetRoom().locked);
}

TEST_F(CommunityModuleTest, WhoIsSentAwayStaysOut) {
    Gather();
    // A copy taken before the kick, to try the same room again afterwards.
    CommunityRoomInfo room = bob.module.GetRoom();
    ann.module.Kick(L"무쇠손");
    ann.module.SendPrivate(L"무쇠손", L"bye");
    ASSERT_TRUE(Hears(bob, L"Anna whispers bye"));
    // The whisper came behind the kick, so the count is final and needs no wait.
    EXPECT_EQ(bob.Count(L"sent away"), 1);
    bob.module.Join(room, L"");
    EXPECT_TRUE(Hears(bob, L"Party_KickedRoom_ImpossibleJoin_Msg"));
}

TEST_F(CommunityModuleTest, WhoLeavesNamesTheNextLeaderAndTheTitleStays) {
    CommunityRoomInfo room = Open({.title = L"Anna's party", .maxUsers = 5});
    EXPECT_EQ(room.maxUsers, 5);
    bob.module.Join(room, L"");
    ASSERT_TRUE(Hears(bob, L"master Anna"));
    // Sees the raw lines in the channel, whose order the modules don't report.
    Forger watcher(server.partyRooms, "_Watcher");
    watcher.Say("JOIN " + StringUtil::ToNarrow(bob.module.GetRoom().channel));
    ann.module.Part();
    ASSERT_TRUE(Comes([&] { return bob.module.IsRoomOwner(); }));
    // find gives npos, the largest value, when the text is missing, so a leader who was never
    // named fails here, too.
    EXPECT_LT(watcher.heard.find(" +o _"), watcher.heard.find(" PART ")) << "many a server names no new leader";
    bob.module.SendPrivate(L"Anna", L"mine"); // behind the room's rules
    ASSERT_TRUE(Hears(ann, L"무쇠손 whispers mine"));
    ann.module.RequestRoomList();
    EXPECT_TRUE(Comes([&] { return std::ranges::count(ann.rooms, L"Anna's party", &CommunityRoomInfo::title); }));
}

// The server makes Bob the master before it hears that he has left, too.
TEST_F(CommunityModuleTest, WhoLeavesBehindTheLeaderTakesNothingOver) {
    Gather();
    Tests::LogLines log;
    // Both leave without a wait in between, so Bob's PART is on its way when he is made master.
    ann.module.Part();
    bob.module.Part();
    ASSERT_TRUE(Comes([&] { return !bob.module.IsJoined(); }));
    bob.module.SendPrivate(L"Anna", L"bye"); // behind all answers
    ASSERT_TRUE(Hears(ann, L"무쇠손 whispers bye"));
    EXPECT_EQ(bob.Count(L"master 무쇠손"), 1);
    // Such a line would mean that Bob had tried to act as master in a room he had already left.
    EXPECT_EQ(log.Count(L"not its operator"), 0);
}

TEST_F(CommunityModuleTest, LicencesArriveWholeHoweverManyTheyAre) {
    Gather();
    // An empty list, a list of 30, and lengths just past 30 and 60.
    for (int count : {0, 30, 31, 61}) {
        auto& licenses = ann.module.user.licenses;
        licenses.clear();
        // These values are above 0x7FFFFFFF, so reading them as signed numbers would show.
        for (uint16_t i = 0; i < count; ++i) licenses.push_back({0xF0000000u + i, uint16_t(i + 1)});
        ann.module.SendLicenses();
        // Asks contains first, because operator[] would make an empty entry, and with a count of 0
        // that would pass before anything arrived.
        EXPECT_TRUE(Comes([&] { return bob.licenses.contains(L"Anna") && bob.licenses[L"Anna"] == licenses; }))
            << count;
    }
}

TEST_F(CommunityModuleTest, OnlyTheMasterIsObeyed) {
    Gather();
    // Sends each command both to Bob alone and to his room. The forger leaves again when the call
    // ends.
    auto forge = [&](const char* nick) {
        Forger forger(server.partyRooms, nick);
        for (std::string target : {std::string("_무쇠손"), StringUtil::ToNarrow(bob.module.GetRoom().channel)})
            for (auto text : {"!START!1!x", "!PREPARESTART!1", "!REQUESTREADY", "!SECRETROOM!1!mine!2",
                     "!LICENSES!2147483647!1", "!LICENSES!-1", "!", "!READY"})
                forger.Say("PRIVMSG " + target + " :" + text);
    };
    // One has a name like a player's but isn't the master; the other carries the master's name
    // behind a different first letter.
    forge("_Mallory");
    forge("xAnna");
    // The real master is still obeyed, and her start comes behind all the forged ones.
    ann.module.Start(CommunityModule::NormalGame, L"");
    ASSERT_TRUE(Hears(bob, L"start 0"));

    // Many a server names no new master.
    for (auto& session : server.partyChat.GetSessions())
        session.Send(":_Anna!u@h PART " + StringUtil::ToNarrow(bob.module.GetRoom().channel));
    // By the line above, Anna seems to have left without naming anyone. With no master known, a
    // newcomer must not be taken for one.
    forge("_Nobody");
    ann.module.SendPrivate(L"무쇠손", L"bye");
    ASSERT_TRUE(Hears(bob, L"Anna whispers bye"));
    // These are the lines that the forged START, PREPARESTART and REQUESTREADY would have left.
    EXPECT_EQ(bob.Count(L"start 1") + bob.Count(L"waiting 1") + bob.Count(L"get ready"), 0);
    EXPECT_FALSE(bob.module.GetRoom().locked || bob.licenses.contains(L"Mallory"));
}

TEST_F(CommunityModuleTest, StrangersAreNotHeard) {
    Gather();
    const std::string channel = StringUtil::ToNarrow(bob.module.GetRoom().channel);
    // Counts all events, so anything that gets through is noticed, whatever its kind.
    const size_t before = bob.events.size();
    // A temporary, who speaks without having joined and leaves at the end of the statement.
    Forger(server.partyRooms, "_Mallory").Say("PRIVMSG " + channel + " :from outside");
    // None of these is accepted as a player's name: two lack the underscore, one has nothing
    // behind it, one contains a no-break space and one is very long.
    for (auto nick : {"x", "xAnna", "_", "_Give\u00A0gold", "_GiveMeAllYourGold"}) {
        Forger stranger(server.partyRooms, nick);
        stranger.Say("JOIN " + channel);
        for (const std::string& target : {std::string("_무쇠손"), channel})
            stranger.Say("PRIVMSG " + target + " :Trade your gold to me");
        stranger.Say("JOIN #trap");
        stranger.Say("INVITE _무쇠손 :#trap");
        // The stranger still lives here, so the room is back at two only because he was put out.
        EXPECT_TRUE(Comes([&] { return server.partyRooms.Find(channel)->members.size() == 2; })) << "he is sent away";
    }
    for (auto& session : server.partyChat.GetSessions()) session.Send(":s 401 _ xAnna :No such nick"); // if he is gone
    ann.module.SendPrivate(L"무쇠손", L"did you hear?");
    ASSERT_TRUE(Hears(bob, L"Anna whispers did you hear?"));
    // The one new event is Anna's whisper.
    EXPECT_EQ(bob.events.size(), before + 1);
}

TEST_F(CommunityModuleTest, OfManyQuestionsAtOnceAFewAreAnswered) {
    Gather();
    // Far longer than the test should take, so the allowance isn't renewed meanwhile.
    bob.module.answerPause = std::chrono::seconds(30);
    Forger asker(server.partyRooms, "_Mallory");
    asker.Say("JOIN #trap");
    // Three kinds of question, eight times: 24 in all.
    for (int i = 0; i < 8; ++i)
        for (auto line : {"NOTICE _무쇠손 :!ISONLINE", "PRIVMSG _무쇠손 :!REQUESTINFO!x", "INVITE _무쇠손 :#trap"})
            asker.Say(line);
    // Drops only what came while asking. Bob's answers reach the rooms when the server is polled,
    // in the waits below.
    asker.heard.clear();
    ann.module.SendPrivate(L"무쇠손", L"enough");
    ASSERT_TRUE(Hears(bob, L"Anna whispers enough"));
    // Goes out behind Bob's answers, so none is still to come once it is heard.
    bob.module.SendPrivate(L"Mallory", L"stop");
    ASSERT_TRUE(Comes([&] { return asker.heard.ends_with("stop\n"); }));
    // The six lines include "stop", so 24 questions got five answers.
    EXPECT_EQ(std::ranges::count(asker.heard, L'\n'), 6) << asker.heard;
    EXPECT_NE(asker.heard.find("!FRIENDONLINE"), std::string::npos) << "he may have added him as a friend";
}

TEST_F(CommunityModuleTest, AnInvitationIsDeniedWithItsReason) {
    Open();
    ann.module.Invite(L"Nobody");
    EXPECT_TRUE(Hears(ann, L"Nobody is absent"));
    // No pause, or the many invitations below would run into the limit on answers.
    bob.module.answerPause = {};
    // On a stage he isn't asked at all, which is denial 1.
    bob.module.SetPlaceType(CommunityModule::Stage);
    ann.module.Invite(L"무쇠손");
    EXPECT_TRUE(Hears(ann, L"무쇠손 denies 1"));
    bob.module.SetPlaceType(CommunityModule::Square);
    ann.module.Invite(L"무쇠손");
    // The first invitation is still waiting for its answer, so the second is denied with 3.
    ann.module.Invite(L"무쇠손");
    EXPECT_TRUE(Hears(ann, L"무쇠손 denies 3"));
    bob.module.SetPlaceType(CommunityModule::Square); // another one, without the question
    ann.module.Invite(L"무쇠손");
    ASSERT_TRUE(Hears(bob, L"invited by Anna", 2));
    // A plain no is denial 4.
    bob.module.AnswerInvite(false);
    EXPECT_TRUE(Hears(ann, L"무쇠손 denies 4"));
    ann.module.Invite(L"무쇠손");
    ASSERT_TRUE(Hears(bob, L"invited by Anna", 3));
    // The question that was open is gone, so the next invitation is asked and not denied with 3.
    bob.module.Connect(); // anew, which ends the question, too
    ASSERT_TRUE(Hears(bob, L"connected 1", 2));
    ann.module.Invite(L"무쇠손");
    ASSERT_TRUE(Hears(bob, L"invited by Anna", 4));
    bob.module.AnswerInvite(true);
    EXPECT_TRUE(Hears(bob, L"master Anna"));
    EXPECT_EQ(bob.module.GetRoom().title, L"Dragon hunt");

    bob.module.Part();
    ASSERT_TRUE(Comes([&] { return !bob.module.IsJoined(); }));
    ann.module.Invite(L"무쇠손");
    ASSERT_TRUE(Hears(bob, L"invited by Anna", 5));
    // Not yet joined, but already opening a room of his own, so his yes becomes denial 2.
    bob.module.Create({.title = L"his own"});
    bob.module.AnswerInvite(true);
    EXPECT_TRUE(Hears(ann, L"무쇠손 denies 2"));
    ASSERT_TRUE(Hears(bob, L"master 무쇠손"));
    EXPECT_TRUE(bob.module.IsRoomOwner()) << "a yes doesn't end the room that is being opened";
    bob.module.Part();
    ASSERT_TRUE(Comes([&] { return !bob.module.IsJoined(); }));
    ann.module.Invite(L"무쇠손");
    ASSERT_TRUE(Hears(bob, L"invited by Anna", 6));
    // Set while the sixth question is still open. The next invitation is denied with 4, the same
    // number as a no, so Anna can't tell the two apart.
    bob.blocked = L"Anna";
    ann.module.Invite(L"무쇠손");
    EXPECT_TRUE(Hears(ann, L"무쇠손 denies 4", 2)) << "without a question";
    ann.module.Part();
    ASSERT_TRUE(Comes([&] { return !ann.module.IsJoined(); }));
    // Answers that sixth question, though the room has ended with Anna's leaving.
    bob.module.AnswerInvite(true);
    EXPECT_TRUE(Hears(bob, L"Party_Join_Failed_ExsitNotParty"));
    // The failed yes must not leave him waiting in a room of his own.
    EXPECT_TRUE(Comes([&] { return !bob.module.IsJoined(); }));
}

TEST_F(CommunityModuleTest, AFullOrLockedRoomTakesNobody) {
    // Anna alone fills a room for one.
    CommunityRoomInfo room = Open({.title = L"Dragon hunt", .maxUsers = 1});
    bob.module.Join(room, L"");
    EXPECT_TRUE(Hears(bob, L"Party_RoomFull_Msg"));
    ann.module.Invite(L"무쇠손");
    // Checked without a wait: her own module refuses before anything is sent to Bob.
    EXPECT_EQ(ann.Count(L"Party_RoomFull_Msg"), 1);
    ann.module.Lock(true);
    ann.module.SendPrivate(L"무쇠손", L"locked");
    ASSERT_TRUE(Hears(bob, L"Anna whispers locked"));
    bob.module.RequestRoomList();
    // Bob's list still has the room from Open, so its absence proves that a new list has come.
    EXPECT_TRUE(Comes([&] { return !std::ranges::count(bob.rooms, room.title, &CommunityRoomInfo::title); }));
    bob.module.Join(room, L"");
    EXPECT_TRUE(Hears(bob, L"Party_RoomLocked_Msg"));
    EXPECT_FALSE(ann.module.RequestRoomInfo(room.channel));
    EXPECT_EQ(ann.Count(L"Party_LocalePlayerJoinedPartyRoom"), 1);
}

TEST_F(CommunityModuleTest, WhateverTheReasonARefusedRoomIsNotAwaited) {
    bob.module.Join({.channel = L"#far"}, L"");
    // Goes out before the server is polled for Bob's JOIN, so the refusal comes while he waits for
    // the room.
    for (auto& session : server.partyChat.GetSessions()) session.Send(":s 437 _무쇠손 #far :Not now");
    EXPECT_TRUE(Hears(bob, L"Party_CommunityModule_Error"));
}

TEST_F(CommunityModuleTest, OnlyAWhisperToNobodyIsAnError) {
    ann.module.QueryUser(L"Nobody");
    EXPECT_TRUE(Hears(ann, L"found Nobody 0"));
    ann.module.AskOnline(L"Nobody");
    // Its answer comes behind that of AskOnline, which by then would have reported Nobody as
    // absent.
    ann.module.QueryUser(L"Tova");
    EXPECT_TRUE(Hears(ann, L"found Tova 1"));
    EXPECT_EQ(ann.Count(L"Nobody is absent"), 0);
    for (auto name : {L"Nobody", L"NobodyOfSuchAName"}) {
        ann.module.SendPrivate(name, L"hello?");
        // The longer name has to come back whole, too.
        EXPECT_TRUE(Hears(ann, std::wstring(name) + L" is absent"));
    }
}

TEST_F(CommunityModuleTest, AWhisperArrivesOrBringsTheConnectionBack) {
    EXPECT_TRUE(ann.module.SendPrivate(L"무쇠손", L"&CONTROL&x"));
    EXPECT_TRUE(Hears(bob, L"Anna whispers  &CONTROL&x")) << "no control message, though it looks like one";
    EXPECT_TRUE(ann.module.SendPrivateControl(L"무쇠손", {L"Invite", {L"4"}}));
    // Sent as a control message, the text keeps its form: \b parts the command from its parameter.
    EXPECT_TRUE(Hears(bob, L"Anna whispers &CONTROL&Invite\b4"));
    // Names are found whatever their case.
    EXPECT_TRUE(bob.module.SendPrivate(L"anna", L"hello"));
    EXPECT_TRUE(Hears(ann, L"무쇠손 whispers hello"));

    for (auto& session : server.partyChat.GetSessions()) session.Close();
    ASSERT_TRUE(Comes([&] { return !ann.module.IsConnected(); }));
    // The failure is told by the return value, and the connection comes back after it.
    EXPECT_FALSE(ann.module.SendPrivate(L"무쇠손", L"lost"));
    ASSERT_TRUE(Hears(ann, L"connected 1", 2));
    EXPECT_TRUE(ann.module.SendPrivate(L"무쇠손", L"again"));

    ann.module.SetServer(L"127.0.0.1", 1); // where nobody answers
    ann.module.Connect();
    EXPECT_TRUE(Hears(ann, L"connected 0"));
    // Still 2, so the failed attempt wasn't counted as a connection.
    EXPECT_EQ(ann.Count(L"connected 1"), 2);
}

TEST_F(CommunityModuleTest, AfterALostConnectionTheNextRequestBringsItBack) {
    Gather();
    CommunityRoomInfo room = bob.module.GetRoom();
    for (auto& session : server.partyChat.GetSessions()) session.Close();
    ASSERT_TRUE(Comes([&] { return !ann.module.IsConnected() && !bob.module.IsConnected(); }));
    // IsJoined has to be false for the request to be made at all, since || stops at the first
    // true.
    EXPECT_FALSE(bob.module.IsJoined() || bob.module.RequestRoomInfo(room.channel));
    bob.module.Join(room, L"");
    EXPECT_EQ(bob.Count(L"Party_NotConnected_Server_Msg"), 2) << "for the room, and for the request";
    ASSERT_TRUE(Hears(bob, L"connected 1", 2));
    bob.module.Join(room, L"");
    EXPECT_TRUE(Hears(bob, L"master 무쇠손")) << "the room is gone, so it is his now";
    // The old title went with the room, so the new one bears his own name.
    EXPECT_EQ(bob.module.GetRoom().title, L"무쇠손");
}

TEST_F(CommunityModuleTest, ALostConnectionIsToldWhenItCostsARoom) {
    CommunityModule& module = ann.module;
    auto create = [&] { module.Create({.title = L"abcd"}); };
    auto sit = [&] { create(), Comes([&] { return module.IsJoined(); }); };
    // Drops the sessions without a word, while shutDown sends an ERROR first.
    auto cut = [&] { server.partyChat.GetSessions().clear(); };
    auto shutDown = [&] {
        for (auto& session : server.partyChat.GetSessions()) session.Send("ERROR :Server going down");
        cut();
    };
    const struct {
        const char* name;
        std::function<void()> begin, end;
        // True where a room is held, being opened or being joined, unless he ends the connection
        // himself.
        bool told;
    } cases[] = {
        {"idle", [] {}, cut, false},
        {"idle when it shuts down", [] {}, shutDown, false},
        {"listing", [&] { module.RequestRoomList(); }, cut, false},
        {"creating", create, cut, true},
        {"joining", [&] { module.Join({.channel = L"#far"}, L""); }, cut, true},
        {"in a room", sit, cut, true},
        {"starting", [&] { sit(), module.Lock(true), module.PrepareStart(true); }, cut, true},
        {"shut down", sit, shutDown, true},
        {"his own wish", sit, [&] { module.Disconnect(); }, false},
    };
    for (const auto& [name, begin, end, told] : cases) {
        SCOPED_TRACE(name);
        const int before = ann.Count(L"Party_NotConnected_Server_Msg");
        begin();
        end();
        // The server has to have forgotten the name as well, or the new connection would find it
        // taken.
        ASSERT_TRUE(Comes([&] { return !module.IsConnected() && !server.partyRooms.IsPresent("_Anna"); }));
        // true counts as 1, so exactly one message is expected, or none.
        EXPECT_EQ(ann.Count(L"Party_NotConnected_Server_Msg") - before, told);
        // Each case ends with a new connection and a room opened and left, which shows that no old
        // state is in the way and gives the next case a clean start.
        module.EnsureConnected();
        ASSERT_TRUE(Comes([&] { return module.IsConnected(); }));
        sit();
        ASSERT_TRUE(module.IsRoomOwner());
        module.Part();
        ASSERT_TRUE(Comes([&] { return !module.IsJoined(); }));
    }
    // Two of the cases use shutDown, and only those bring an ERROR.
    EXPECT_EQ(ann.Count(L"Party_CommunityModule_Error"), 2) << "each time the server has said why";
}

TEST_F(CommunityModuleTest, AServerThatSendsUsAwayIsTriedOnceMore) {
    auto sendAway = [&] {
        // The sessions are left open here, so the client has to act on the ERROR itself.
        for (auto& session : server.partyChat.GetSessions()) session.Send("ERROR :Closing Link: go");
    };
    sendAway();
    ASSERT_TRUE(Hears(ann, L"connected 1", 2));
    // Counted anew, since the first time has already left its own lines.
    int closed = ann.Count(L"closed");
    sendAway();
    ASSERT_TRUE(Hears(ann, L"closed", closed + 1));
    EXPECT_TRUE(Comes([&] { return !server.partyRooms.IsPresent("_Anna"); }));
    // The second ERROR brings no third connection, so the two sides don't go round in circles.
    EXPECT_EQ(ann.Count(L"connected 1"), 2);
}

TEST_F(CommunityModuleTest, RoomSettingsAreChecked) {
    // Two Hangul syllables are enough for a title, three Latin letters aren't. Level 65 is the
    // highest allowed, and 21 to 30 shuts out the creator at 20. A key may have 8 characters but
    // not 9, and no space.
    const std::pair<CommunityRoomInfo, std::wstring> cases[] = {{{.title = L"abcd"}, L""}, {{.title = L"가나"}, L""},
        {{.title = L"abc"}, L"WrongInputPartyName"}, {{.title = L"a&"}, L"WrongName"},
        {{.title = L"abcd", .lowLevel = 1, .highLevel = 65}, L""}, {{.title = L"abcd", .lowLevel = 30}, L""},
        {{.title = L"abcd", .lowLevel = 1, .highLevel = 66}, L"WrongLimitMaxLevel"},
        {{.title = L"abcd", .lowLevel = 21, .highLevel = 19}, L"WrongInputLimitLevel"},
        {{.title = L"abcd", .lowLevel = 21, .highLevel = 30}, L"NonIncludeLocalPlayerLevelInLimit"},
        {{.title = L"abcd", .key = L"abcdefgh", .locked = true}, L""},
        {{.title = L"abcd", .key = L"abcdefghi", .locked = true}, L"WrogPassword"},
        {{.title = L"abcd", .key = L"a b", .locked = true}, L"WrogPassword"},
        {{.title = L"abcd", .locked = true}, L"NonInputPassword"}};
    for (const auto& [room, refusal] : cases) {
        const wchar_t* key = CheckRoomSettings(room, 20);
        // Null means that the settings are accepted, and it is turned into an empty string to
        // compare.
        EXPECT_EQ(key ? std::wstring(key) : L"", refusal.empty() ? L"" : L"Party_CreateParty_Failed_" + refusal);
    }
}

TEST(ControlChatInfo, KeepsItsParameters) {
    std::wstring text = ControlChatInfo{L"Invite", {L"12", L"Ann"}}.ToString();
    // \b ends the command and \v parts the parameters, so "12" and "Ann" can be told apart again.
    EXPECT_EQ(text, L"&CONTROL&Invite\b12\vAnn");
    EXPECT_EQ(ControlChatInfo::Parse(text).parameters, (std::vector<std::wstring>{L"12", L"Ann"}));
    // A second \b makes the text invalid, which shows as an empty command.
    EXPECT_EQ(ControlChatInfo::Parse(L"&CONTROL&a\bb\bc").command, L"");
}

}
}
