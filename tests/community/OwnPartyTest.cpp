/*
 * Runs party clients against the chat server of the fixture and compares what they see. A call
 * such as Invite goes from one client through the server and reaches the others as a signal, a
 * message key, a notice line or a changed list of players. What a client refuses by itself is
 * there when the call returns and is checked at once; what needs the server is awaited with Comes.
 * Each client holds its own picture of the party, so joining is awaited on both sides before a
 * test goes on.
 */
#include "community/OwnParty.h"

#include "Info/InfoDatabase.h"
#include "net/protocol/Constants.h"
#include "net/protocol/LobbyClient.h"
#include "runtime/locale/Locale.h"
#include "tests/community/ChatTest.h"

#include <array>

namespace Kesk::Vorxen::Community {
namespace {

using Text = const std::wstring&;

class OwnPartyTest : public ChatTest {
protected:
    // Members are destroyed from the last to the first, so each connection goes before the string
    // or list its handler writes to, and the party before the lobby client it refers to. The
    // handlers hold the address of this object, so a Player must stay where it was made.
    struct Player {
        Net::LobbyClient lobby;
        OwnParty party{lobby};
        std::wstring lastMessage;
        // Keeps just the latest key and drops the arguments that come with it. A test that cares
        // about one message has to look before the next one replaces it.
        std::shared_ptr<void> heard = party.message.Connect([this](Text key, const auto&) { lastMessage = key; });
        std::vector<std::wstring> notices;
        std::shared_ptr<void> read = party.notice.Connect([this](Text line) { notices.push_back(line); });
    };

    // Runs before each test body, which therefore finds both connected in the town square and in
    // no party.
    OwnPartyTest() {
        LogIn(ann, L"Anna");
        LogIn(bob, L"Bobo");
    }

    // Level 20 counts in two tests: a room for levels 21 to 30 turns Anna away, and a latecomer
    // has to see Bobo at 20. A failed connection is recorded, but the test goes on.
    void LogIn(Player& player, Text name) {
        player.party.community.SetServer(L"127.0.0.1", server.partyChat.GetPort());
        player.party.SetCharacter({.CharacterName = name, .Level = 20});
        player.party.EnterStage(Constants::TownSquare);
        EXPECT_TRUE(Comes([&] { return player.party.community.IsConnected(); }));
    }

    // Bob accepts from inside the signal. The handle of the connection is local, so invitations
    // that come after the return are left for the test to answer. The result is false if either
    // list fails to reach two players.
    bool BobJoinsAnn() {
        auto heard = bob.party.invited.Connect([this](Text) { bob.party.AnswerInvite(true); });
        ann.party.Invite(L"Bobo");
        return Comes([&] { return bob.party.GetPlayers().size() == 2 && ann.party.GetPlayers().size() == 2; });
    }

    // Each of these ends with such a message to one of them, or with none.
    void Refuse(const std::vector<std::pair<std::function<void()>, std::wstring>>& cases) {
        // The keys are given without their common prefix: Join_Failed_LevelLimit stands for
        // Party_Join_Failed_LevelLimit. Both last messages are cleared first and then joined, so a
        // case also fails if both players get one. Nothing waits here, so this suits only refusals
        // that a client decides by itself.
        for (int number = 0; const auto& [ask, refusal] : cases) {
            ann.lastMessage.clear(), bob.lastMessage.clear();
            ask();
            EXPECT_EQ(ann.lastMessage + bob.lastMessage, refusal.empty() ? L"" : L"Party_" + refusal) << number++;
        }
    }

    Player ann, bob;
};

TEST_F(OwnPartyTest, OnlyItsLeaderStartsWhenAllAreReady) {
    // Bob's handler has to last for the whole test, because he accepts a second time at the end;
    // BobJoinsAnn would drop it after the first.
    auto heard = bob.party.invited.Connect([&](Text) { bob.party.AnswerInvite(true); });
    // He logged in as Bobo: a name is found whatever its case.
    ann.party.Invite(L"bobo");
    ASSERT_TRUE(Comes([&] { return bob.party.GetPlayers().size() == 2 && ann.party.GetPlayers().size() == 2; }));
    EXPECT_FALSE(bob.party.CanStartGame(true));
    EXPECT_EQ(bob.lastMessage, L"Party_StartGame_Error_NonMaster");
    EXPECT_FALSE(ann.party.CanStartGame(true));
    EXPECT_EQ(ann.lastMessage, L"Party_StartGame_Failed_NotReadyEveryPlayer");
    bob.party.SetReady(true);
    // Bob's readiness reaches Ann through the server, so her answer turns only after a while, here
    // and after each change below.
    EXPECT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));
    bob.party.CancelReadyIfMember();
    EXPECT_TRUE(Comes([&] { return !ann.party.CanStartGame(false); }));
    bob.party.SetReady(true);
    EXPECT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));

    ASSERT_TRUE(ann.party.PrepareStart(true));
    ASSERT_TRUE(Comes([&] { return bob.party.IsGameStartWaiting(); }));
    // Once the leader has begun to choose a stage, a member can't take back his readiness.
    bob.party.SetReady(false);
    EXPECT_EQ(bob.lastMessage, L"Party_ReadyStateChange_Failed_WaitingForStartGame");

    ann.party.RequestKickPartyPlayer(L"Bobo");
    ASSERT_TRUE(Comes([&] { return bob.lastMessage == L"Party_SentAway" && ann.party.GetPlayers().size() == 1; }));
    // The party remembers whom it sent away and refuses him at once, although there is room for
    // him. The memory ends with the party, as the last invitation shows.
    ann.party.Invite(L"bobo");
    EXPECT_EQ(ann.lastMessage, L"Party_Invite_Error_KickedUser");
    ann.party.LeaveParty();
    ASSERT_TRUE(Comes([&] { return !ann.party.IsJoined(); }));
    ann.party.Invite(L"bobo");
    EXPECT_TRUE(Comes([&] { return bob.party.IsJoined(); })) << "her next party takes him again";
}

TEST_F(OwnPartyTest, WhoInvitesInVainReadsWhy) {
    bob.party.community.answerPause = {};
    bob.party.EnterStage(Constants::Islands);
    // The count runs over all notices since the login, and exactly one must match, so a line that
    // arrives twice doesn't pass for one.
    auto reads = [&](Text line) { return Comes([&] { return std::ranges::count(ann.notices, line) == 1; }); };
    ann.party.Invite(L"Bobo");
    EXPECT_TRUE(reads(L"Bobo is not in a square."));
    bob.party.EnterStage(Constants::TownSquare);
    for (int times = 0; times < 2; ++times) ann.party.Invite(L"Bobo"); // while he thinks it over
    EXPECT_TRUE(reads(L"Bobo didn't accept the invitation."));
    // The open invitation is declined before he founds a room of his own, so that the last case
    // meets a party leader and not someone who is still thinking.
    bob.party.AnswerInvite(false);
    bob.party.CreateRoom({.title = L"his own"});
    ASSERT_TRUE(Comes([&] { return bob.party.IsMaster(); }));
    ann.party.Invite(L"Bobo");
    EXPECT_TRUE(reads(L"Bobo is already in a party."));
}

TEST_F(OwnPartyTest, WhoeverLeadsNextFindsTheRoomOpen) {
    ASSERT_TRUE(BobJoinsAnn() && ann.party.PrepareStart(true));
    ASSERT_TRUE(Comes([&] { return bob.party.IsGameStartWaiting(); }));
    // The leader vanishes without LeaveParty, in the middle of a prepared start. The member left
    // behind must inherit the room and be freed from waiting.
    ann.party.community.Disconnect();
    ASSERT_TRUE(Comes([&] { return bob.party.IsMaster() && bob.party.GetPlayers().size() == 1; }));
    EXPECT_FALSE(bob.party.IsGameStartWaiting());
    EXPECT_TRUE(Comes([&] { return std::ranges::count(bob.notices, L"The party is open to newcomers."); }));
}

TEST_F(OwnPartyTest, WhatCannotBeHasItsReason) {
    // Both players are at level 20, one below what the high room asks for. The small one has fewer
    // places than the party of two that is to be squeezed into it.
    const CommunityRoomInfo room{.channel = L"#hunt", .title = L"Dragon hunt", .maxUsers = 2},
        small{.title = L"Dragon hunt", .maxUsers = 1}, high{.channel = L"#high", .lowLevel = 21, .highLevel = 30};
    // These are the refusals outside a party. CanJoin without a room stands for an empty
    // selection, and the ordinary room passes without a message.
    Refuse({{[&] { ann.party.CanJoin(nullptr); }, L"Join_Failed_NotSelectParty"},
        {[&] { ann.party.CanJoin(&high); }, L"Join_Failed_LevelLimit"}, {[&] { ann.party.CanJoin(&room); }, L""},
        {[&] { ann.party.ChangeRoom(room); }, L"ModifyParty_Failed_NonCreatedParty"},
        {[&] { ann.party.RequestKickPartyPlayer(L"Bobo"); }, L"KickPartyPlayer_NonJoinedParty"},
        {[&] { ann.party.SetReady(false); }, L"ReadyCancel_Failed_NonReadyState"}});

    ASSERT_TRUE(BobJoinsAnn());
    bool hasStore = true;
    // SetReady asks this function. The flag is captured by reference, so clearing it below lets
    // the same call through.
    bob.party.isReadyImpossible = [&] { return hasStore; };
    // The order counts towards the end: Ann's first RequestReady passes and starts a pause, and
    // after 4.9 seconds the next is still too early. The keys are compared letter by letter, so
    // their odd spelling has to stay.
    Refuse({{[&] { ann.party.CreateRoom(room); }, L"CreateParty_Failed_EnableParty"},
        {[&] { ann.party.CanJoin(&room); }, L"Join_Failed_EnableParty"},
        {[&] { ann.party.ChangeRoom(small); }, L"MoidfyParty_Failed_WrongMaxPlayerCount"},
        {[&] { ann.party.Invite(L"bobo"); }, L"Invite_Error_SamePartyPlayer"},
        {[&] { ann.party.RequestKickPartyPlayer(L"Cid"); }, L"KickPartyPlayer_Error_HaveNotPlayer"},
        {[&] { bob.party.RequestKickPartyPlayer(L"Anna"); }, L"KickPartyPlayer_Error_NonMaster"},
        {[&] { bob.party.Invite(L"Cid"); }, L"HaveNotInviteAuthority"},
        {[&] { bob.party.AnswerInvite(true); }, L"InviteParty_TagetPlayerIsJoined"},
        {[&] { bob.party.RequestReady(); }, L"RequestReady_Error_NonMaster"}, {[&] { ann.party.RequestReady(); }, L""},
        {[&] { ann.party.Update(4.9f), ann.party.RequestReady(); }, L"RequestReady_Error_CoolDown"},
        {[&] { bob.party.SetReady(true); }, L"ImPossibleReady"}});
    // Ann's successful request is still on its way to Bob. It is awaited here, or it could land
    // among the messages of the next cases.
    ASSERT_TRUE(Comes([&] { return bob.lastMessage == L"Party_Recved_GameReady"; }));
    hasStore = false;
    Refuse(
        {{[&] { bob.party.SetReady(true); }, L""}, {[&] { bob.party.SetReady(true); }, L"Ready_Failed_NowReadyState"}});
    ASSERT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));
    // Together with the 4.9 above this makes 5.1 seconds, so the pause is over. The request is now
    // refused for another reason: Bob is ready already, and nobody is left to ask.
    Refuse({{[&] { ann.party.Update(0.2f), ann.party.RequestReady(); }, L"RequestReady_Error_NotReadyEveryPlayer"},
        {[&] { ann.party.SendGameStart({StringUtil::Hash(L"Tidering")}); }, L"CheckGameStart_Error_WrongStage"}});
}

TEST_F(OwnPartyTest, AMemberReadsWhatHappensAndSeesWhoTheOthersAre) {
    ASSERT_TRUE(BobJoinsAnn());
    ann.party.SetLocalPlayer({.classType = 3, .level = 21, .lives = 2, .pcRoom = true, .licenses = {{7, 1}, {9, 2}}});
    // Her own list changes at once, while Bob's has to wait for the server.
    EXPECT_EQ(ann.party.GetPlayers().at(L"Anna").level, 21);
    auto describe = [](const PlayerInfo& player) {
        return std::tuple(player.classType, player.level, player.lives, player.pcRoom, player.state, player.licenses);
    };
    EXPECT_TRUE(Comes([&] {
        return describe(bob.party.GetPlayers().at(L"Anna")) ==
               std::tuple(3, 21, 2, true, PlayerInfo::Master, std::vector<StageLocation>{{7, 1}, {9, 2}});
    }));

    for (bool choosing : {true, false}) {
        bob.notices.clear();
        ASSERT_TRUE(ann.party.PrepareStart(choosing));
        // Both lines are awaited before the comparison, which also checks their order.
        EXPECT_TRUE(Comes([&] { return bob.notices.size() == 2; }));
        std::vector<std::wstring> expected;
        for (auto key : choosing ? std::array{L"RoomLocked", L"GameStart_Waiting"}
                                 : std::array{L"JoinedPossible", L"GameStart_WaitngCancel"})
            expected.push_back(Locale::LocalizeText(Format(L"$UI.Global.SystemChat.Party_%s$", key)));
        EXPECT_EQ(bob.notices, expected);
    }
    // After a cancelled choice the room stays closed until the server has opened it, so the call
    // is repeated until it succeeds. Cancelling again and asking at once then hits that gap.
    EXPECT_TRUE(Comes([&] { return ann.party.PrepareStart(true); }));
    ann.party.PrepareStart(false);
    EXPECT_FALSE(ann.party.PrepareStart(true)) << "before the server has opened the room again";
    EXPECT_EQ(ann.notices.back(), Locale::LocalizeText(L"$UI.Global.Systemchat.Party_ShowSelectStage_Error$"));

    std::wstring said;
    auto chat = bob.party.roomChat.Connect([&](Text, Text text) { said = text; });
    ann.party.SendRoomChat(L"shall we?");
    EXPECT_TRUE(Comes([&] { return said == L"shall we?"; }));
    EXPECT_TRUE(
        ann.party.ChangeRoom({.title = L"Dragon hunt", .category = 2, .maxUsers = 3, .key = L"ember", .locked = true}));
    // The change of the room is announced in the same signal as the chat, in place of what was
    // said before.
    EXPECT_TRUE(Comes([&] { return said == Locale::LocalizeText(L"$UI.Global.MessageBox.Party_RoomInfoChanged$"); }));
    const CommunityRoomInfo room = bob.party.GetRoom();
    EXPECT_EQ(std::tuple(room.title, room.category, room.maxUsers, room.key, room.locked),
        std::tuple(L"Dragon hunt", 2, 3, L"ember", true));
    ann.party.LeaveParty();
    EXPECT_TRUE(Comes([&] { return bob.party.IsMaster() && bob.party.GetPlayers().size() == 1; }));
    const std::wstring left = L"Anna" + Locale::LocalizeText(L"$UI.Global.SystemChat.Party_LeavePlayer$");
    EXPECT_EQ(std::ranges::count(bob.notices, left), 1);
}

TEST_F(OwnPartyTest, WhoComesLastSeesTheRoomAsItIs) {
    ASSERT_TRUE(ann.party.CreateRoom({.title = L"Dragon hunt", .maxUsers = 5, .key = L"ember", .locked = true}));
    ASSERT_TRUE(Comes([&] { return ann.party.IsMaster(); }));
    ASSERT_TRUE(BobJoinsAnn());
    bob.party.SetReady(true);
    ASSERT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }));
    // Being local, the third player is gone before the fixture takes down the other two and the
    // server.
    Player cid;
    LogIn(cid, L"Cidi");
    auto invited = cid.party.invited.Connect([&](Text) { cid.party.AnswerInvite(true); });
    ann.party.Invite(L"Cidi");
    EXPECT_TRUE(Comes([&] {
        const auto& players = cid.party.GetPlayers();
        const CommunityRoomInfo room = cid.party.GetRoom();
        // The size is compared first, because at() throws for a player who isn't listed yet.
        return players.size() == 3 && players.at(L"Anna").state == PlayerInfo::Master &&
               players.at(L"Bobo").state == PlayerInfo::Ready && players.at(L"Bobo").level == 20 && room.locked &&
               room.key == L"ember" && room.maxUsers == 5 && room.title == L"Dragon hunt" && room.userCount == 3;
    }));
    // Ann could start a moment ago; a newcomer who isn't ready takes that away.
    EXPECT_FALSE(ann.party.CanStartGame(false)) << "he isn't ready";
    EXPECT_TRUE(std::ranges::count(ann.notices, Locale::LocalizeText(L"Cidi$UI.Global.SystemChat.Party_AddParty$")));
}

TEST_F(OwnPartyTest, ALostConnectionComesBackWithinFiveMinutes) {
    bool hasRooms = false;
    auto heard = bob.party.roomsListed.Connect([&](const auto& listed) { hasRooms = !listed.empty(); });
    ASSERT_TRUE(ann.party.CreateRoom({.title = L"Dragon hunt"}));
    // The list is requested anew with each look, since a single request could be answered before
    // Ann's room exists.
    ASSERT_TRUE(Comes([&] { return bob.party.community.RequestRoomList(), hasRooms; }));
    // Dropping the sessions cuts both clients off from the server's side.
    server.partyChat.GetSessions().clear();
    ASSERT_TRUE(Comes([&] { return !ann.party.community.IsConnected() && !bob.party.community.IsConnected(); }));
    EXPECT_FALSE(hasRooms) << "nobody can join them";
    // Time is handed in as seconds, and five minutes are 300: Ann stays one second below, Bob goes
    // one above. Bob's return is awaited first, which gives Ann the time to come back wrongly.
    ann.party.Update(299);
    bob.party.Update(301);
    EXPECT_TRUE(Comes([&] { return bob.party.community.IsConnected(); }));
    EXPECT_FALSE(ann.party.community.IsConnected());
}

TEST_F(OwnPartyTest, APartyAsLargeAsAStageMayGoThere) {
    int stages = 0;
    auto asked = ann.party.createStage.Connect([&](const StageLocation&, Text) { ++stages; });
    ASSERT_TRUE(BobJoinsAnn());
    bob.party.SetReady(true);
    ASSERT_TRUE(Comes([&] { return ann.party.CanStartGame(false); }) && ann.party.PrepareStart(true));
    const StageLocation island{StringUtil::Hash(L"NormalScenario")};
    // This refers to the record in the database that all tests of the process share, so the former
    // value has to be put back. No ASSERT may stand in between, because it would leave the
    // function early.
    auto& capacity = Database::DatabaseInstance().stageGroupManager.StageGroups.Find(island.StageGroupHash)->Capacity;
    const auto former = capacity;
    // One place is too few for a party of two, and two places are just enough. Only the second try
    // may therefore ask for a stage.
    for (auto [places, refusal] : {std::pair(uint16_t(1), L"Party_CheckGameStart_Error_WrongPlayerCount"), {2, L""}}) {
        capacity = places;
        ann.lastMessage.clear();
        ann.party.SendGameStart(island);
        EXPECT_EQ(ann.lastMessage, refusal);
    }
    capacity = former;
    EXPECT_EQ(stages, 1);
}

}
}
