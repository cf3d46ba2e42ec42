/*
 * Plays server messages to the client's party logic and checks the members, votes and chat lines
 * that come of them. Each test begins in a stage with Finn beside the player and two proposals at
 * hand, one for the next stage and one for the same stage again. Messages go in through
 * server.Tell, and what the client sent back is taken out of the fake server and counted. A vote
 * stays open until a VoteResult or a new stage ends it, so the loops close theirs before the next
 * round.
 */
#include "gui/clientlogic/Party.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Party.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class PartyTest : public Tests::StateTest {
protected:
    static constexpr uint32_t Finn = 2;

    // In this stage a player who appears is a party member at once, without an Accept. The two
    // proposals share the stage group and differ only in the second number, 1 for the next stage
    // and 0 for a restart.
    PartyTest() {
        Enter(L"000101");
        AddPlayer(Finn, L"Finn");
        next = {Party::Proposal::MissionClear, {state.place.location.StageGroupHash, 1}};
        restart = {Party::Proposal::MissionClear, {state.place.location.StageGroupHash, 0}};
    }

    // The serial is the one who proposes; with Me the vote counts as the player's own.
    void Asks(uint32_t serial, const Party::Proposal& proposal) {
        server.Tell(FromServer::VoteStart{serial, uint32_t(proposal.type), proposal.targetStage, proposal.charName});
    }

    // Only votes with result 1, a yes, are counted. Taking them also removes them, so a later call
    // sees just what was sent since.
    auto CountVotes() { return std::ranges::count(server.Take<ToServer::Vote>(), 1, &ToServer::Vote::result); }
    size_t CountRequests() { return server.Take<ToServer::RequestVoting>().size(); }

    Party& party = state.party;
    Party::Proposal next, restart;
};

TEST_F(PartyTest, WhoAsksForWhatHeIsAskedSaysYesOnce) {
    Asks(Finn, next);
    // While Finn's vote is open, only the very thing he proposed can still be requested.
    EXPECT_TRUE(party.CanRequest(next) && !party.CanRequest(restart));
    party.RequestVoting(next);
    EXPECT_FALSE(party.CanRequest(next));
    // The player's request is turned into a yes to Finn's vote instead of opening a second one.
    EXPECT_EQ(CountVotes(), 1);
    EXPECT_EQ(CountRequests(), 0);
    server.Tell(FromServer::VoteResult{2, 0});
    EXPECT_TRUE(party.CanRequest(restart));
}

// The two requests cross on their way.
TEST_F(PartyTest, TwoWhoAskForTheSameAtOnceAgreeUnlessOneWasRefused) {
    // In the first round the player's own request still stands when Finn's arrives, so the client
    // says yes for him. In the second an error has struck the request out, and Finn's question
    // must be left to the player: no yes goes out.
    for (bool refused : {false, true}) {
        party.RequestVoting(next);
        EXPECT_EQ(CountRequests(), 1);
        if (refused) server.Tell(FromServer::Error{113});
        Asks(Finn, next);
        EXPECT_EQ(CountVotes(), !refused);
        server.Tell(FromServer::VoteResult{2, 0});
    }
}

TEST_F(PartyTest, AVoteNamesWhatIsProposed) {
    Party::Ballot ballot{};
    auto heard = party.voteStarted.Connect([&](const auto& vote) { ballot = vote; });
    using enum Party::Proposal::Kind;
    // The second number counts from 0 while the label counts from 1, so 2 is shown as 1-3.
    // Sandbank is announced by its stage name instead.
    const StageLocation hushwood{StringUtil::Hash(L"NormalScenario"), 2}, sandbank{StringUtil::Hash(L"Sandbank"), 0};
    const std::wstring proposed = L"$UI.Global.Vote.Vote_Ask_ChangeStage$",
                       chapter = L"$UI.Global.Vote.Vote_Ask_ChangeStage_Episode_Label$1-3" + proposed;
    // Each case gives the proposal, the subject expected on the ballot and the word in the key of
    // the chat line. A kick has the bare name as its subject.
    const std::tuple<Party::Proposal, std::wstring, const wchar_t*> cases[] = {
        {{ChangeStage, hushwood}, chapter, L"ChangeStage"},
        {{CreateStage, sandbank}, L"$Stage.Sandbank$" + proposed, L"CreateStage"},
        {{JoinStage, hushwood}, chapter, L"JoinStage"},
        {next, L"$UI.Global.Vote.Vote_Ask_ChangeNextStage$", L"MissionClear"},
        {restart, L"$UI.Global.Vote.Vote_Ask_ReStartStage$", L"MissionClear"},
        {{Rematch}, L"$UI.Global.Vote.Vote_Ask_PvpReMatch$", L"ReMatch"},
        {{Kick, {}, L"Pim"}, L"Pim", L"Kick"},
    };
    for (const auto& [proposal, subject, kind] : cases) {
        Asks(Finn, proposal);
        EXPECT_EQ(ballot.subject, Locale::LocalizeText(subject));
        EXPECT_EQ(ballot.question, Locale::LocalizeText(Format(L"$UI.Global.Vote.Vote_Ask_%s$",
                                       proposal.type == Kick ? L"KickPlayer" : L"Voting_Label")));
        EXPECT_EQ(lines.back(), SystemChatText(Format(L"Stage_Vote_%sVoteStarted", kind)));
        // Without a result the vote would still be open when the next case is proposed.
        server.Tell(FromServer::VoteResult{1, 1});
    }
}

TEST_F(PartyTest, OthersWhoJoinOrLeaveAreNamed) {
    Enter(L"square");
    AddPlayer(Finn, L"Finn", 2);
    // Drops the lines written on entering, so that the last check finds just the joining and the
    // leaving.
    lines.clear();
    // An Accept about the player himself makes no member and no chat line.
    server.Tell(FromServer::Accept{Me});
    EXPECT_TRUE(lines.empty() && party.members.empty());
    server.Tell(FromServer::Accept{Finn});
    EXPECT_TRUE(party.Find(Finn));
    EXPECT_EQ(state.objects.FindPlayer(Finn)->team, state.player.team);
    // Connected after Finn has joined, so that only his leaving is counted.
    int changes = 0;
    auto heard = party.changed.Connect([&] { ++changes; });
    server.Tell(FromServer::Leave{Finn});
    EXPECT_FALSE(party.Find(Finn));
    EXPECT_EQ(changes, 1) << "or his face stays on the screen";
    EXPECT_EQ(lines, (std::vector{L"Finn" + SystemChatText(L"Stage_AddPartyPlayer"),
                         L"Finn" + SystemChatText(L"Stage_RemovePartyPlayer")}));
}

TEST_F(PartyTest, ANewStageBeginsWithoutMatesAndVotes) {
    for (bool asked : {false, true}) { // before the stage ends
        Enter(L"square");
        AddPlayer(Finn, L"Finn", 2);
        server.Tell(FromServer::Accept{Finn});
        if (asked) Asks(Finn, next);
        else party.RequestVoting(next);
        Enter(L"square");
        // The serial is used again for another player. Membership from the old stage must not pass
        // to him by that number.
        AddPlayer(Finn, L"Pim", 2);
        EXPECT_TRUE(party.members.empty()) << "he only has the serial of the other one";
        // Throws away the request of the old stage, which would otherwise be counted with the new
        // one.
        server.sent.clear();
        // The same proposal now comes from the other side. Had the old one survived, the two would
        // be matched and a yes sent; instead the player's request goes out as a new one, and
        // Finn's gets no answer by itself.
        if (asked) party.RequestVoting(next);
        else Asks(Finn, next);
        EXPECT_EQ(CountVotes(), 0);
        EXPECT_EQ(CountRequests(), asked);
        server.Tell(FromServer::VoteResult{1, 1});
    }
}

TEST_F(PartyTest, EachKeepsHisNumberAndWhoComesGetsAFreeOne) {
    AddPlayer(3, L"Pim");
    server.Tell(FromServer::LevelUp{Finn, 6, true});
    EXPECT_EQ(party.Find(Finn)->level, 6);
    EXPECT_TRUE(party.Find(Finn)->number == 1 && party.Find(3)->number == 2);
    // Finn's number 1 falls free. Ada gets it, the lowest one, while Pim keeps 2 and does not move
    // up.
    server.Tell(FromServer::DestroyObject{Finn});
    AddPlayer(4, L"Ada");
    EXPECT_TRUE(party.Find(3)->number == 2 && party.Find(4)->number == 1);
}

TEST_F(PartyTest, AKickVoteSaysWhetherHeStays) {
    // There is one no in each round, so 0 and 1 yes fail and 2 pass: a tie is not enough. The
    // passing case stands last because the check after the loop needs the player voted out.
    for (auto [yes, text] :
        {std::pair(0, L"Stage_Vote_KickFailed"), {1, L"Stage_Vote_KickFailed"}, {2, L"Stage_Vote_KickPassed"}}) {
        Asks(Me, {Party::Proposal::Kick, {}, L"Finn"});
        lines.clear();
        server.Tell(FromServer::VoteResult{uint16_t(yes), 1});
        EXPECT_EQ(lines,
            (std::vector{SystemChatText(L"Stage_Vote_Completed"),
                Format(L"%s%d\t%s1", SystemChatText(L"Stage_Vote_Ok"), yes, SystemChatText(L"Stage_Vote_Cancel")),
                L"Finn" + SystemChatText(text)}));
        // Alice is the player himself, so here the outcome is kept as a state and not only told in
        // the chat.
        Asks(Finn, {Party::Proposal::Kick, {}, L"Alice"});
        server.Tell(FromServer::VoteResult{uint16_t(yes), 1});
        EXPECT_EQ(party.IsVotedOut(), yes > 1);
    }
    // Being voted out lapses if six seconds go by and the player is still there.
    state.Update(6);
    EXPECT_FALSE(party.IsVotedOut()) << "nothing came of it";
}

TEST_F(PartyTest, ACompanionChangesAnIslandAndAVoteIsTold) {
    // With the member list emptied by hand Finn is a mere player, and his going is told as such,
    // along with the change in difficulty.
    party.members.clear(); // he has left the party before
    server.Tell(FromServer::DestroyObject{Finn});
    EXPECT_EQ(lines,
        (std::vector{L"Finn" + SystemChatText(L"Stage_AddPlayer"), SystemChatText(L"Stage_AddPlayer_Difficulted"),
            L"Finn" + SystemChatText(L"Stage_RemovePlayer"), SystemChatText(L"Stage_RemovePlayer_Eased")}));
    lines.clear();
    Asks(Me, next);
    server.Tell(FromServer::VoteResult{1, 0});
    // One line for the start, one for the end and one with the count. The verdict that follows a
    // kick is not written here.
    EXPECT_EQ(lines.size(), 3u);
}

}
