/*
 * Tests what players do with one another in a stage: votes, invitations, the panel of the party,
 * the menu of another player and his profile. Chat lines such as ".ask guild" make the practice
 * server's residents act, while Tell hands a message straight to the client. Open questions are
 * found under the path Question and are settled by a button, by F1 and F2, or by running out of
 * time. InvitationTest listens to the requests that reach the server, so it can tell which reply
 * was given as well as that the question is gone. Several tests depend on the seconds they let
 * pass, so their Run calls belong together.
 */
#include "tests/gui/social/SocialTest.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/Mission.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/Trade.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace {

// On the square a vote is refused. On an island the test puts the mates into different states
// first, so that one picture of the panel shows a fallen, a hurt and an unhurt one.
TEST_F(SocialTest, ThePartyVotesAPlayerOut) {
    Arrive();
    Key(L"VoteKick");
    Confirm(L"Vote_KickPlayer_Error_IsSquare");

    Enter(OpenStage(L"000101"), Veteran());
    for (auto name : {L"Tova", L"Bram", L"Nils"}) Say(L".bring " + std::wstring(name));
    Me().stage.peaceful = true;
    gui->ProcessCommand(L"InviteParty Nobody");
    Confirm(L"Party_InviteParty_Failed_CannotFoundPlayer");
    AwaitText(L"MainPartyList", L"Nils");
    Practice::Player& bram = *Me().stage.FindPlayer(L"Bram");
    // Set on the client's own object, with no message from the server. It is what gives Tova the
    // mark of an extra life.
    state->objects.FindPlayer(L"Tova")->addItemStates = {{.life = 1}};
    Me().stage.FindPlayer(L"Nils")->Kill();
    // Takes half of his health, so his bar has to stand near 0.5 below.
    bram.Change(-bram.status.maxHp / 2, 0);
    bram.AddBundle(L"Might", bram);
    Key(L"SwitchBuffDisplay");
    Key(L"VoteKick");
    EXPECT_FALSE(At(L"MirvoVoteApplicationPopup/LeftBotton").IsEnabled()) << "nobody is chosen";
    Click(AwaitText(L"MirvoVoteApplicationPopup", L"Nils"));
    EXPECT_TRUE(FindText(At(L"MainPartyList"), L"Needs reviving"));
    // The fallen Nils is written in grey, while Bram, hurt but alive, stays white.
    for (auto [name, color] : {std::pair(L"Nils", 0xFFB4B4B4), {L"Bram", 0xFFFFFFFF}})
        EXPECT_EQ(GetColor(FindText(At(L"MainPartyList"), name)), color);
    Save(L"social-vote-out");
    ExpectShown(At(L"MirvoVoteApplicationPopup"), "social-vote-out");
    // The name lies directly in the panel with the health bar. The buffs sit one level further
    // out, which is why they are looked up from the panel's parent.
    auto panelOf = [&](Text name) { return View(FindText(At(L"MainPartyList"), name).Get()->getParent()); };
    ExpectShown(panelOf(L"Nils"), "social-fallen");
    ExpectShown(panelOf(L"Tova"), "social-extra-life");
    EXPECT_NEAR(StringUtil::ToFloat(panelOf(L"Bram").At(L"/Health").GetProperty(L"CurrentProgress")), 0.5f, 0.1f);
    for (auto [name, mighty] : {std::pair(L"Bram", true), {L"Tova", false}})
        EXPECT_EQ(View(panelOf(name).Get()->getParent()).At(L"/Buffs").IsVisible(), mighty);
    OpenMenuOf(L"Tova");
    ExpectShown(At(L"ContextMenuDlg"), "social-menu-island");
    Press(Event::Escape);

    Click(At(L"MirvoVoteApplicationPopup/LeftBotton"));
    EXPECT_FALSE(At(L"MirvoVoteApplicationPopup").IsVisible());
    ASSERT_TRUE(Comes([&] { return bool(FindText(gui->GetRoot(), L"Waiting for the others to vote.")); }));
    // Three were brought along, and Tova and Bram remain after the vote.
    EXPECT_TRUE(Comes([&] { return state->party.members.size() == 2; }));
    EXPECT_EQ(std::ranges::count(lines, L"Nils has left."), 1);
    EXPECT_FALSE(gui->GetRoot().Find(Question) || state->doing.voting || FindText(At(L"MainPartyList"), L"Nils"));
    OpenMenuOf(L"Tova");
    // On an island Kick in the menu opens a vote. On the square it sends the player away after a
    // question, as a later test shows.
    Choose(L"Kick");
    EXPECT_TRUE(Comes([&] { return state->doing.voting; }));
}

TEST_F(SocialTest, WhatLiesOnAMateIsReadOnTheIconsBesideHim) {
    Arrive(L"000101");
    Me().stage.peaceful = true;
    Say(L".bring Bram");
    Practice::Player& bram = *Me().stage.FindPlayer(L"Bram");
    bram.AddBundle(L"Might", bram);
    // A copy, so that the database entry keeps its own `sort`. It is static because the player's
    // map stores a pointer to it, which must stay valid until the stage is taken down after the
    // test.
    static Database::Info::StateBundleInfo urgent =
        *Database::DatabaseInstance().stateBundleInfoManager.Retrieve(L"Haste");
    // With this value the state goes to the Urgent icons instead of those under Buffs, and these
    // stand to the left of the others.
    urgent.sort = 2;
    state->objects.FindPlayer(L"Bram")->stateBundles[urgent.name.hash] = {&urgent};
    View name = AwaitText(L"MainPartyList", L"Bram");
    Hover(name);
    const View entry = name.Get()->getParent()->getParent(), might = entry.At(L"/Buffs/Icons").Get()->getChildAtIdx(0);
    EXPECT_GT(might.GetArea().left, View(entry.At(L"/Urgent").Get()->getChildAtIdx(0)).GetArea().right);
    Hover(might);
    Run(1);
    EXPECT_TRUE(FindText(GetScreen(), L"Might: attacks hit harder"));
    Save(L"social-mate");
}

TEST_F(SocialTest, AVoteWithoutAnAnswerIsANo) {
    // Puts a line between client and server whose delay the second half of the test can change.
    line.emplace(server.GetStagePort());
    Arrive();
    Say(L".ask vote");
    ASSERT_TRUE(At(Question).At(L"/OkButton").IsOnScreen());
    Save(L"social-vote");
    EXPECT_FALSE(gui->IsInputLocked());
    EXPECT_TRUE(Comes([&] { return !state->doing.voting; }));
    // Tova is for it, and the question he left open has been counted as a no.
    EXPECT_EQ(lines.back(), L"Yes: 1\tNo: 1");

    line->delay = [] { return 12; };
    Say(L".ask vote");
    Run(5);
    Click(At(Question).At(L"/OkButton"));
    // Answering late must not start the countdown again. It goes on from where it was while he
    // waits for the others.
    EXPECT_LT(StringUtil::ToInt(At(Question).At(L"/TimeText").GetText()), 12) << "the others get no more time";
    // There is no gui for a moment while the stage changes, so it is checked before anything that
    // lies behind it.
    EXPECT_TRUE(Comes([&] { return gui && !state->place.IsSquare() && state->party.Find(L"Tova"); }));
}

TEST_F(SocialTest, ANewVoteTakesThePlaceOfTheLastAndOfANotice) {
    Arrive();
    state->notices.Box(L"Vote_KickPlayer_Error_IsSquare");
    // Two votes come directly one after the other, with a notice already open. The second one
    // replaces the first and the notice is closed.
    for (auto name : {L"Pim", L"Ada"})
        Tell(FromServer::VoteStart{state->objects.FindPlayer(L"Tova")->serial, Party::Proposal::Kick, {}, name});
    EXPECT_EQ(GetBoxText(), L"") << "which would take the keys of the answer";
    // Looks for name and question as one text, since after the answer the name stands there alone.
    auto asks = [&](const std::wstring& name) {
        return bool(FindText(gui->GetRoot(), name + Locale::LocalizeText(L"\n$UI.Global.Vote.Vote_Ask_KickPlayer$")));
    };
    EXPECT_TRUE(asks(L"Ada") && !asks(L"Pim"));
    Run(3.2f);
    Press(Event::F1);
    EXPECT_EQ(At(Question).At(L"/Textbox").GetText(), L"Ada") << "he waits for the others";
    EXPECT_EQ(At(Question).At(L"/TimeText").GetText(), L"12") << "no longer than the vote takes";
}

// Collects the replies that the server receives to a party and a guild invitation, so a test can
// tell a refusal from a question that merely disappeared.
struct InvitationTest : SocialTest {
    void AskIntoPartyAndGuild() {
        // The handlers are connected before anybody asks, so an immediate reply is caught as well.
        heard.emplace(Me().GetRequests());
        heard->On<ToServer::Accept>([&](const auto& m) { answers.push_back(m.result); });
        heard->On<ToServer::KeskGuild::InviteReply>([&](const auto& m) { answers.push_back(m.ReplyCode); });
        Say(L".ask team");
        Say(L".ask guild");
    }

    // Replies in the order they arrive: the party's yes or no as 1 or 0, and the guild's as its
    // own code.
    std::vector<int> answers;
    // Empty until AskIntoPartyAndGuild fills it, as it needs the player who is there after Arrive.
    // It is declared after `answers`, so it is destroyed before the vector its handlers write to.
    std::optional<Kesk::Net::Bindings> heard;
};

TEST_F(InvitationTest, AnInvitationThatNobodyAnswersIsRefused) {
    Arrive(L"square", 1);
    AskIntoPartyAndGuild();
    Run(14);
    state->doing.watchingCinema = true; // which covers them
    Run(9);
    state->doing.watchingCinema = false;
    EXPECT_TRUE(answers.empty());
    // After 14 seconds and 9 more under the cinema neither question has been answered, and 2
    // seconds later both are. The guild learns that nobody answered, while the party gets a plain
    // no.
    Run(2);
    EXPECT_EQ(answers, (std::vector<int>{false, ToServer::KeskGuild::InviteReply::Unanswered}));
    EXPECT_FALSE(gui->GetRoot().Find(Question));

    Say(L".ask team");
    EXPECT_TRUE(Comes([&] { return bool(gui->GetRoot().Find(Question)); }));
    Me().stage.Remove(*Me().stage.FindPlayer(L"Tova"));
    // The earlier questions stood for longer than 14 seconds, so one that goes within 5 has not
    // run out by itself.
    EXPECT_TRUE(StageTest::Comes([&] { return !gui->GetRoot().Find(Question); }, 5)) << "who asked has gone";
    answers.clear();
    for (int asked = 0; asked < 6; ++asked) Tell(FromServer::KeskGuild::InvitedFrom{1, L"Lanterns", L"Tova"});
    EXPECT_TRUE(Comes([&] { return answers.size() >= 2; }));
    Run();
    // Six questions give two replies at once, so four stay open. The extra frame before this would
    // let a third reply show.
    EXPECT_EQ(answers.size(), 2) << "of six questions the oldest ones give up their places";
    Click(At(Question).At(L"/Nobutton"));
    EXPECT_TRUE(Comes([&] { return answers.size() == 3; }));
    EXPECT_EQ(answers.back(), ToServer::KeskGuild::InviteReply::Declined);
}

TEST_F(SocialTest, EachInvitationHasItsOwnAnswerAndTheGameGoesOn) {
    Arrive(L"square", 1);
    Say(L".ask guild");
    Say(L".ask team");
    Save(L"social-invitations");
    EXPECT_EQ(At(Question).At(L"/OkButton").GetText(), L"Yes");
    EXPECT_TRUE(FindText(gui->GetRoot(), L"Yes (F1)") && FindText(gui->GetRoot(), L"No (F2)"));
    // The newest question stands below the older one and alone names the keys, as F1 and F2 belong
    // to it. At(Question) finds the older one, whose button reads just Yes.
    EXPECT_GT(FindText(gui->GetRoot(), L"Yes (F1)").GetArea().top, At(Question).GetArea().bottom);
    float bottom = At(Question).GetArea().top;
    for (auto part : {L"/Textbox", L"/TimeText", L"/OkButton"}) { // one below the other
        EXPECT_GE(At(Question).At(part).GetArea().top, bottom);
        bottom = At(Question).At(part).GetArea().bottom;
    }
    EXPECT_LT(bottom, At(Question).GetArea().bottom);
    state->doing.trading = true;
    Run(0.1f);
    EXPECT_FALSE(FindText(gui->GetRoot(), L"Yes (F1)")) << "it agrees to the trade";
    state->doing.trading = false;
    Run(0.1f);
    EXPECT_EQ(GetBoxText(), L"");
    // While this request is open the replies have to wait. The questions disappear at once all the
    // same, and Tova joins the panel after Answered has let them go.
    state->link.Request(ToServer::Alive{}); // holds up the answers
    Press(Event::F1);                       // the newest one first
    // F1 has settled the party, so this key now reaches the guild question behind it and declines
    // it.
    Press(Event::F2);
    EXPECT_FALSE(gui->GetRoot().Find(Question));
    Run(1);
    EXPECT_FALSE(FindText(At(L"MainPartyList"), L"Tova"));
    state->link.Answered();
    AwaitText(L"MainPartyList", L"Tova");
    EXPECT_FALSE(server.characters.FindGuild(L"Borga"));

    Say(L".ask guild");
    state->link.Request(ToServer::Alive{});
    Press(Event::F1);
    state->link.Answered();
    EXPECT_TRUE(Comes([&] { return server.characters.FindGuild(L"Borga"); }));
}

TEST_F(SocialTest, TheEscThatClosesAWindowOpensNoMenu) {
    Arrive();
    int menus = 0;
    auto heard = gui->commands[L"Menu"].Connect([&](Text) { ++menus; });
    for (std::wstring window : {L"GuildInfo_Kesk", L"PartyListWindow", L"MirvoMessenger", L"ContextMenuDlg"}) {
        if (window == L"ContextMenuDlg") OpenMenuOf(L"Tova");
        else {
            Key(window == L"MirvoMessenger"    ? L"Community"
                : window == L"PartyListWindow" ? L"PartyList"
                                               : L"GuildInfo");
            // Gives the window the focus, so that Escape goes to it. The context menu has just
            // been opened and needs no click.
            Click(At(window + L"/__auto_titlebar__"));
        }
        Press(Event::Escape);
        EXPECT_FALSE(GetScreen().Find(window).IsVisible() || gui->GetRoot().Find(window).IsVisible() || menus)
            << StringUtil::ToUtf8(window);
    }
}

TEST_F(SocialTest, ALargePartyIsShownInPages) {
    Arrive();
    std::vector<Party::Member> members;
    // Nine members are one more than a page holds, so Hero9 stands alone on the second page.
    for (int i = 1; i <= 9; ++i)
        members.push_back({.name = Format(L"Hero%d", i), .classType = i % 7, .pcRoom = i == 2});
    state->party.SetRoomMembers(members);
    state->mission.cleared(true);
    Save(L"social-pages");
    ExpectShown(At(L"MainPartyList"), "social-pages");
    EXPECT_FALSE(FindText(At(L"MainPartyList"), L"Hero9") || At(L"MainPartyList/Page3").IsVisible());
    EXPECT_EQ(At(L"MainPartyList/Page1").GetProperty(L"SelectedHoverImage"), L"Mirvo/button-selected");
    Run(5);
    EXPECT_FALSE(FindText(At(L"MainPartyList"), L"Plays with the internet café bonus")) << "it is told for a while";
    Click(At(L"MainPartyList/Page2"));
    // A round first checks what the key before it has done. Page 2 is open at the start, so the
    // requests for 3 and 0 change nothing and Hero9 stays. Key 1 hides him, which the round for 2
    // sees, and its own key brings him back.
    for (int page : {3, 0, 1, 2}) { // there is no third one, and no tenth
        EXPECT_EQ(bool(FindText(At(L"MainPartyList"), L"Hero9")), page != 2);
        Key(Format(L"PartyPage %d", page));
    }
    EXPECT_TRUE(FindText(At(L"MainPartyList"), L"Hero9"));
    // Eight members fit on one page. The second page he was looking at no longer exists, so the
    // panel must go back to the first and drop the page buttons.
    members.erase(members.begin());
    state->party.SetRoomMembers(members);
    Run();
    EXPECT_TRUE(FindText(At(L"MainPartyList"), L"Hero2") && !At(L"MainPartyList/Page1").IsVisible());
}

TEST_F(SocialTest, APlayersMenuWhispersTradesAndSendsAway) {
    Arrive();
    const uint32_t tova = state->objects.FindPlayer(L"Tova")->serial;
    std::wstring addressed;
    auto whisper = GetMessenger().startWhisper.Connect([&](const std::wstring& name) { addressed = name; });
    uint32_t traded = 0;
    // Declared after `traded`, so that the handler goes before the variable it writes to.
    Kesk::Net::Bindings heard(Me().GetRequests());
    heard.On<ToServer::RequestTrade>([&](const auto& m) { traded = m.serial; });
    OpenMenuOf(L"Tova");
    Choose(L"Add friend");
    EXPECT_TRUE(Comes([&] { return party->party.friends.Find(L"Tova"); }));
    OpenMenuOf(L"Nils");
    Choose(L"Invite to guild");
    Confirm(L"Guild_DenyInvite", {{L"Runtime.InvitePlayer", L"Nils"}});
    OpenMenuOf(L"Tova");
    Choose(L"Invite to party");
    ASSERT_TRUE(Comes([&] { return state->party.Find(tova); }));
    OpenMenuOf(L"Tova");
    Choose(L"Whisper");
    EXPECT_EQ(addressed, L"Tova");
    OpenMenuOf(L"Tova");
    Choose(L"Kick");
    // On the square the kick needs no vote, but the master is asked once more before it happens.
    Confirm(L"Party_Ask_KickPlayer", {{L"Runtime.UserName", L"Tova"}});
    EXPECT_TRUE(Comes([&] { return !state->party.Find(tova); }));
    OpenMenuOf(L"Aldric");
    Choose(L"Leave party");
    EXPECT_TRUE(Comes([&] { return !party->IsJoined(); }));
    OpenMenuOf(L"Tova");
    Choose(L"Trade");
    EXPECT_TRUE(Comes([&] { return traded == tova; }));
}

TEST_F(InvitationTest, WhoIsBlockedInvitesNobody) {
    Arrive(L"square", 1);
    // Blocking takes effect when the server has confirmed it, so the invitations wait for that.
    ASSERT_TRUE(GetMessenger().Block(L"Tova") && Comes([] { return GetMessenger().IsBlocked(L"Tova"); }));
    AskIntoPartyAndGuild();
    EXPECT_TRUE(Comes([&] { return answers.size() == 2; }));
    // Both are turned down without a question being shown, and the guild is told Declined, not
    // Unanswered.
    EXPECT_EQ(answers, (std::vector<int>{false, ToServer::KeskGuild::InviteReply::Declined}));
    EXPECT_FALSE(gui->GetRoot().Find(Question));
}

TEST_F(SocialTest, APlayersMenuLeadsToHisProfile) {
    Arrive();
    // The emblem has to be here before the profile opens, as the test expects to see it there.
    ASSERT_TRUE(Comes([&] { return !guild->GetGuildMarkFile(1).empty(); }));
    OpenMenuOf(L"Tova");
    Save(L"social-menu");
    ExpectShown(At(L"ContextMenuDlg"), "social-menu");
    EXPECT_FALSE(FindText(At(L"ContextMenuDlg"), L"Kick") || FindText(At(L"ContextMenuDlg"), L"Follow").IsEnabled());
    Choose(L"Profile");
    Save(L"social-profile");
    ExpectShown(At(L"PartnerInfo"), "social-profile");
    Click(FindText(At(L"PartnerInfo"), L"Equipment"));
    Save(L"social-profile-equipment");
    ExpectShown(At(L"PartnerInfo"), "social-profile-equipment");
    // Finds a part by its name at any depth, so the test needn't know which page of the profile
    // holds it.
    auto part = [&](const char* name) { return View(At(L"PartnerInfo").Get()->getChildRecursive(name)); };
    EXPECT_NE(part("HeadSlot").GetProperty(L"Image"), L"") << "her helmet";
    Click(FindText(At(L"PartnerInfo"), L"Stats"));
    EXPECT_TRUE(FindText(At(L"PartnerInfo"), L"Lanterns") && part("Mark").IsVisible());
    EXPECT_EQ(part("Number").GetText(), L"1");

    OpenMenuOf(L"Nils");
    Choose(L"Profile");
    EXPECT_TRUE(FindText(At(L"PartnerInfo"), L"Not in a guild") && !part("Mark").IsOnScreen());
    OpenMenuOf(L"Nils");
    // Takes the place of the menu opened for Nils. When he leaves, his own menu would close, but
    // this one has to stay.
    GUIManager::Instance().ShowContextMenu(L"Another", {{L"Open", [] {}}}, 100, 100);
    Me().stage.Remove(*Me().stage.FindPlayer(L"Nils"));
    EXPECT_TRUE(Comes([&] { return !state->objects.FindPlayer(L"Nils"); }));
    EXPECT_TRUE(FindText(At(L"PartnerInfo"), L"Not in a guild")) << "one can read on";
    EXPECT_TRUE(At(L"ContextMenuDlg").IsVisible()) << "it isn't his";
    OpenMenuOf(L"Tova");
    state->objects.SetShopping(state->objects.FindPlayer(L"Tova")->serial, true);
    EXPECT_FALSE(GetScreen().Find(L"ContextMenuDlg").IsVisible()) << "she has gone into a shop";
    // The menu is opened once more because the shop has closed it. This time it goes because she
    // leaves the stage.
    OpenMenuOf(L"Tova");
    Me().stage.Remove(*Me().stage.FindPlayer(L"Tova"));
    EXPECT_TRUE(Comes([&] { return !GetScreen().Find(L"ContextMenuDlg").IsVisible(); }));
    OpenMenuOf(L"Aldric");
    ExpectShown(At(L"ContextMenuDlg"), "social-menu-own");
}

}
}
