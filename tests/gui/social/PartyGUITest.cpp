/*
 * Drives the party list, the room, the party rules, the messenger and the chat line with simulated
 * clicks and keys, against a practice server that the tests can also reach into. What a click sets
 * off comes back over connections, so the tests wait with Comes or AwaitText before they check
 * windows, client state or server state. PartyGUITest follows a party from the list through the
 * room into a stage: the start leaves a line in `requests`, and GoTo enters the stage named by the
 * password found there. CommunityChatTest adds the talk windows, so that whispers, chat signs and
 * the Tab key can be tested together with the room.
 */
#include "gui/chat/ChatCommands.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"
#include "gui/stageguimodule/talk/AddTalk.h"
#include "net/protocol/stage/Combat.h"
#include "tests/community/ChatTest.h"
#include "tests/gui/social/SocialTest.h"
#include "tests/support/Network.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {
namespace {

// Tests append child paths to these names, as in Room + L"/Body/Invite.Button", so a renamed
// window is changed here once.
const std::wstring List = L"PartyListWindow", Room = L"PartyRoomWindow", Rules = L"PartyPropertyWindow";
// The master starts the game for this location and GoTo looks for a stage with the same one. If
// the two differed, the password alone would not lead to the party's stage.
const StageLocation FirstIsland{StringUtil::Hash(L"NormalScenario"), 0};

// Adds to SocialTest the step from a room into a stage: reading the password out of the recorded
// requests and entering with it.
struct PartyGUITest : SocialTest {
    // Returns what follows `word` in the first request that begins with it, or empty text while
    // there is none, so callers can poll it. Give `word` its closing space: "OpenStage " turns
    // "OpenStage abc" into "abc". The oldest match wins, so a test that waits for a second request
    // clears `requests` first.
    std::wstring GetStageRequest(Text word) const {
        auto found = std::ranges::find_if(requests, [&](Text request) { return request.starts_with(word); });
        return found == requests.end() ? L"" : found->substr(word.size());
    }

    // As the lobby would.
    void GoTo(Text password) { Enter(server.FindStage(FirstIsland, password), Veteran()); }
};

// Follows one party as its master: creation, invitations, a change of the rules, a kick and the
// start. The values chosen at the beginning are checked again much later, so a changed step here
// often shows further down.
TEST_F(PartyGUITest, AMasterTakesHisPartyIntoAStage) {
    Arrive();
    Key(L"PartyList");
    Click(At(List + L"/Body/Create.Button"));
    // Typed without a click, since the new window already has the keys on its name field. The text
    // has 31 characters and 30 of them stay, as the tooltip shows below.
    Type(L"Old Kiln, all the way downhill!"); // one letter too many
    EXPECT_FALSE(At(Rules + L"/Tilde").IsVisible()) << "any level may come";
    Click(At(Rules + L"/LimitLevel.CheckButton"));
    // Ticking this box moves the keys on to the password field. Otherwise "ember" would end up in
    // the name.
    Click(At(Rules + L"/SecretRoom.CheckButton"));
    Type(L"ember");
    // The lower bound alone is set. The upper one keeps the value it came with, and the room then
    // reads 12~25.
    At(Rules + L"/LowLevel.Spinner").SetValue(12);
    // The choice is the number of members itself, not a position in the list: 4 gives [1/4] in the
    // title, and 3 gives [3/3] further down.
    At(Rules + L"/MemberCount.ComboBox").Choose(4);
    At(Rules + L"/Category.ComboBox").Choose(3);
    ExpectShown(At(Rules), "party-new");
    Click(At(Rules + L"/Create.Button"));
    AwaitText(Room, L"12~25");
    EXPECT_FALSE(At(Rules).IsVisible());
    // The title bar cuts a long name short with dots, and the tooltip carries the whole of it.
    EXPECT_TRUE(At(Room).GetText().ends_with(L"...[Practice][1/4]"));
    EXPECT_EQ(At(Room + L"/__auto_titlebar__").GetProperty(L"TooltipText"), L"Old Kiln, all the way downhill");

    for (auto name : {L"Nils", L"Tova", L"Bram"}) {
        Click(At(Room + L"/Body/Invite.Button"));
        Answer(name);
    }
    AwaitText(Room, L"Nils didn't accept the invitation.");
    // Nils has refused, so Tova and Bram remain. `members` leaves out the player himself, which
    // makes 2 here although the room counts 3.
    ASSERT_TRUE(Comes([&] { return state->party.members.size() == 2 && party->CanStartGame(false); }));
    Click(At(Room + L"/Body/RequestReady.Button"));
    Confirm(L"Party_RequestReady_Error_NotReadyEveryPlayer");
    Click(At(Room + L"/Body/InputChat.EditBox"));
    Type(L"evening");
    Press(Event::F1);
    Press(Event::F2);
    EXPECT_EQ(At(Room + L"/Body/InputChat.EditBox").GetText(), L"evening") << "these keys answer questions";
    // Adds to the "evening" that is still in the line and sends both together.
    Answer(L", all");
    EXPECT_TRUE(party->SendRoomChat(L"ready, damn it"));
    Click(At(Room + L"/Body/ChangeInfo.Button"));
    Save(L"party");
    ExpectShown(At(Room + L"/Body"), "party");
    EXPECT_EQ(At(Room + L"/Body/SecretRoom.Image").GetAlpha(), 1);
    ExpectShown(At(Rules), "party-rules");
    EXPECT_EQ(At(Rules + L"/Category.ComboBox").GetChoice(), 3);
    EXPECT_EQ(At(Rules + L"/MemberCount.ComboBox").GetChoice(), 4);
    // Closing the window must drop this name. The window is opened and saved again below with a
    // new member count, and the stage password at the end still carries the old name.
    At(Rules + L"/Name.EditBox").SetText(L"Uphill"); // which he thinks better of
    Click(At(Rules + L"/Close.Button"));
    EXPECT_FALSE(At(Rules).IsVisible());
    Click(At(Room + L"/Body/ChangeInfo.Button"));
    // Three are in the room, so 3 is a limit that is reached at once.
    At(Rules + L"/MemberCount.ComboBox").Choose(3);
    Click(At(Rules + L"/InfoChange.Button"));
    EXPECT_FALSE(At(Rules).IsVisible());
    EXPECT_TRUE(Comes([&] { return At(Room).GetText().ends_with(L"[3/3]"); }));

    RightClick(FindText(At(Room), L"Bram"));
    Choose(L"Kick");
    AwaitText(Room, L"Bram left the party.");
    // The kick is remembered: the same player can't be invited back into this room, and the
    // refusal comes as a box.
    party->Invite(L"Bram");
    Confirm(L"Party_Invite_Error_KickedUser");

    std::wstring asked;
    // Locals are destroyed in reverse order, so these handles go before the string their handlers
    // write to. Keep `asked` declared first.
    std::vector<std::shared_ptr<void>> heard;
    // `command` is captured by value because the loop variable changes, while `asked` is shared by
    // both handlers. It therefore records the order of the clicks: the button of the list first,
    // then that of the room.
    for (auto command : {L"SelectPvP", L"SelectStage"})
        heard.push_back(gui->commands[command].Connect([&asked, command](Text) { asked += command; }));
    Click(At(List + L"/Body/ShowPvPChannelWindow.Button"));
    Click(At(Room + L"/Body/StartGame.Button"));
    EXPECT_EQ(asked, L"SelectPvPSelectStage");
    EXPECT_FALSE(At(List).IsVisible()) << "the chart takes its place";
    // The start is prepared first, which closes the room to newcomers, and then sent with the
    // location.
    ASSERT_TRUE(party->PrepareStart(true) && party->SendGameStart(FirstIsland));
    AwaitText(Room, L"Nobody can join for now.");
    Comes([&] { return !GetStageRequest(L"NewStage 0 ").empty(); });
    // What remains is the password, which ends in "&" and the full name of the party. That name
    // has survived both the shortened title and the edit that was thrown away.
    std::wstring password = GetStageRequest(L"NewStage 0 ");
    ASSERT_TRUE(password.ends_with(L"&Old Kiln, all the way downhill"));
    GoTo(password);
    // In the stage the party lives on in state->party while the room is left and its window
    // hidden.
    EXPECT_TRUE(Comes([&] { return state->party.Find(L"Tova"); }));
    EXPECT_FALSE(party->IsJoined() || At(Room).IsVisible());
}

// The same way as seen by somebody who joins: choosing a room, its password, being ready, and
// following the master by the password that the start hands out.
TEST_F(PartyGUITest, AMemberFollowsHisMaster) {
    Arrive();
    Key(L"PartyList");
    Click(At(List + L"/Body/Join.Button"));
    // Nothing is chosen yet, so Join has no room to ask for.
    Confirm(L"Party_Join_Failed_NotSelectParty");
    AwaitText(List, L"First steps, all welcome");
    // Tab 1 shows the open room, tab 2 the locked one and tab 0 both. Zero comes last because the
    // next step needs the locked room in view.
    for (auto [category, first, locked] : {std::tuple(1, true, false), {2, false, true}, {0, true, true}}) {
        Click(At(Format(L"%s/Body/TabControl/Tab%d", List, category)));
        EXPECT_EQ(bool(FindText(At(List), L"First steps, all welcome")), first);
        EXPECT_EQ(bool(FindText(At(List), L"Password: open")), locked);
    }
    // The right click asks who is in the room and also chooses its row. That is why Join works
    // further down without another click on it.
    RightClick(FindText(At(List), L"Password: open"));
    AwaitText(L"PatryPlayerPreviewWindow", L"Bram");
    Click(At(List + L"/RollUp"));
    Save(L"party-preview");
    ExpectShown(At(L"PatryPlayerPreviewWindow"), "party-preview");
    for (int click = 0; click < 2; ++click) Click(At(List + L"/__auto_titlebar__")); // which rolls it down again

    // No password and a wrong one are refused with different messages. The room stays chosen after
    // both, so Join can be clicked again.
    for (auto [password, refusal] : {std::pair(L"", L"Party_JoinSecretParty_Error_NotInputPassword"),
             {L"shut", L"Party_JoinPrivateRoom_WrongPassword_Msg"}}) {
        Click(At(List + L"/Body/Join.Button"));
        Answer(password);
        Confirm(refusal);
    }
    Click(At(List + L"/Body/Join.Button"));
    Type(L"open");
    ExpectShown(CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow(), "party-password");
    Press(Event::Enter);
    AwaitText(Room, L"Lv.10");
    party->OpenCreateWindow();
    Confirm(L"Party_CreateParty_Failed_EnableParty");
    Save(L"party-member");
    ExpectShown(At(Room + L"/Body"), "party-member");
    RightClick(FindText(At(Room), L"Bram"));
    EXPECT_FALSE(FindText(At(L"ContextMenuDlg"), L"Kick").IsEnabled()) << "who doesn't lead sends nobody away";
    Choose(L"Add friend");
    EXPECT_TRUE(Comes([&] { return party->party.friends.Find(L"Bram"); }));
    RightClick(FindText(At(Room), L"Aldric"));
    EXPECT_FALSE(At(L"ContextMenuDlg").IsOnScreen()) << "that is himself";
    // The room showed Lv.10 on joining. A level gained while he sits in it must reach the line
    // with his name.
    Tell(FromServer::LevelUp{state->player.serial, 21, true});
    AwaitText(Room, L"Lv.21");
    // The name is looked up before the right to kick. He leads nothing in either case, yet
    // "Nobody" is refused as a stranger and Bram, who is there, because he isn't the master.
    for (auto [name, refusal] : {std::pair(L"Nobody", L"Stage_VoteKick_HaveNotPlayerFromParty"),
             {L"Bram", L"Party_KickPartyPlayer_Error_NonMaster"}}) {
        gui->ProcessCommand(L"PartyKick " + std::wstring(name));
        Confirm(refusal);
    }
    Me().Give(StringUtil::Hash(L"StallPermit"), 1);
    // Lets the permit arrive first, since at(0) below needs a slot that holds it.
    Run();
    state->inventory.Use(state->inventory.GetItemSlots(StringUtil::Hash(L"StallPermit")).at(0).position);
    // With his own store open he can't become ready, so it is closed again before the next
    // attempt.
    Click(At(Room + L"/Body/ReadyGame.Button"));
    Confirm(L"Party_ImPossibleReady");
    state->store.ClosePlayerStore();
    {
        // A third member who isn't ready keeps the start from beginning, which leaves time to take
        // the own readiness back. He lives as long as this block. The nickname carries a leading
        // underscore that the room doesn't show.
        Community::Forger other(server.partyRooms, "_Fenn"); // who isn't ready
        other.Say("JOIN " + StringUtil::ToNarrow(party->party.GetRoom().channel) + " open");
        AwaitText(Room, L"Fenn");
        Click(At(Room + L"/Body/ReadyGame.Button"));
        EXPECT_TRUE(state->party.isReadyInRoom) << "so he can open no store";
        Run(0.4f); // or it would be a double click
        Click(At(Room + L"/Body/CancelReady.Button"));
        EXPECT_FALSE(state->party.isReadyInRoom);
        Run(0.4f);
    }
    // Fenn has to be gone, or his missing readiness would hold up the start. GetPlayers counts the
    // player himself, so 2 means Aldric and Bram.
    ASSERT_TRUE(Comes([&] { return party->party.GetPlayers().size() == 2; }));
    Click(At(Room + L"/Body/ReadyGame.Button"));
    ASSERT_TRUE(Comes([&] { return party->IsGameStartWaiting(); }));
    // Now that everyone is ready the start is under way, and the same button that worked above is
    // refused.
    Click(At(Room + L"/Body/CancelReady.Button"));
    Confirm(L"Party_ReadyStateChange_Failed_WaitingForStartGame");

    ASSERT_TRUE(Comes([&] { return !GetStageRequest(L"OpenStage ").empty(); }));
    GoTo(GetStageRequest(L"OpenStage "));
    EXPECT_TRUE(Comes([&] { return state->party.Find(L"Bram"); }));
}

// Checks what the list shows and how it reacts to requests that come too fast, to a lost
// connection, and to a room that closes while its password is being asked.
TEST_F(PartyGUITest, TheListTellsWhoMayComeAndIsNotAskedTooOften) {
    Arrive();
    Key(L"PartyList");
    RightClick(AwaitText(List, L"First steps, all welcome"));
    Run(1.5f);
    // About 1.5 seconds after the right click this stays without a message. At about 2.2 seconds
    // the next request gets a box that names a wait of 7 seconds.
    party->RequestRoomInfo({});
    EXPECT_EQ(GetBoxText(), L"");
    Run(0.7f);
    party->RequestRoomInfo({});
    Confirm(L"Party_RequestInfo_Failed_DelayTime", {{L"Runtime.RequestPartyDelay", L"7"}});
    Run(2);
    EXPECT_FALSE(At(L"PatryPlayerPreviewWindow").IsVisible()) << "it shows them for a few seconds";
    RightClick(FindText(At(List), L"First steps, all welcome"));
    EXPECT_TRUE(At(L"PatryPlayerPreviewWindow").IsVisible()) << "each time";
    // Passing no room raises the same box as Join without a choice. That failure has nothing to do
    // with the preview and must not close it.
    party->party.CanJoin(nullptr);
    Confirm(L"Party_Join_Failed_NotSelectParty");
    EXPECT_TRUE(At(L"PatryPlayerPreviewWindow").IsVisible()) << "what he asked for hasn't failed";

    // Raises the signal by hand to replace the server's list with edge cases: a room without
    // limits, one whose bounds are both 20, and one whose lower bound of 30 lies above its upper
    // bound of 20. The picture checks how they read.
    party->party.roomsListed(std::vector<CommunityRoomInfo>{
        {.channel = L"#1", .title = L"Anybody", .category = 1, .userCount = 1, .maxUsers = 4},
        {.channel = L"#2", .title = L"One level", .category = 2, .locked = true, .lowLevel = 20, .highLevel = 20},
        {.channel = L"#3", .title = L"Upside down", .category = 4, .lowLevel = 30, .highLevel = 20}});
    Save(L"party-list");
    ExpectShown(At(List + L"/Body"), "party-list");
    for (auto [title, locked] : {std::pair(L"Anybody", false), {L"One level", true}}) {
        // FindText returns the title, and the lock is a child of the row around it, hence the step
        // up to the parent.
        View row = FindText(At(List), title).Get()->getParent();
        EXPECT_EQ(row.At(L"/Lock").GetAlpha() == 1, locked) << StringUtil::ToUtf8(title);
    }
    party->party.connected(false);
    Confirm(L"Party_NotConnected_Server_Msg"); // who looks at the list hears why it stays as it is

    Click(At(List + L"/RollUp"));
    // The first press closes the list that was rolled up, the second opens it again with its body
    // showing.
    for (bool open : {false, true}) {
        Key(L"PartyList");
        EXPECT_EQ(At(List + L"/Body").IsOnScreen(), open) << "it opens unrolled";
    }
    // The made-up rooms are still the last ones that were listed, so this waits until the server's
    // own have come again.
    Click(AwaitText(List, L"Password: open"));
    Click(At(List + L"/Body/Join.Button"));
    // An empty list arrives while the password question is open. The answer must then look for the
    // room anew and report that it is gone.
    party->party.roomsListed({}); // it has closed meanwhile
    Answer(L"open");
    Confirm(L"Party_Join_Failed_ExsitNotParty");
    Click(At(List + L"/Body/Refresh.Button"));
    Click(AwaitText(List, L"Password: open"));
    Click(At(List + L"/Body/Join.Button"));
    EXPECT_NE(GetBoxText(), L"");
    // A question that outlived its stage would wait for an answer with nothing behind it, so
    // leaving the stage takes it down.
    layer->StageEnd();
    EXPECT_EQ(GetBoxText(), L"") << "nobody answers it any more";
}

// The room window and the membership have different lifetimes: closing the window hides it, while
// entering a stage ends the membership unless it was told to keep the room.
TEST_F(PartyGUITest, ARoomOutlastsAChangeOfSquareOnly) {
    Arrive();
    Say(L".ask party");
    ASSERT_TRUE(Comes([&] { return bool(gui->GetRoot().Find(Question)); }));
    Press(Event::F2);
    Run();
    // Both are checked, because a client that is still entering would not count as joined yet.
    EXPECT_FALSE(party->IsJoined() || party->party.community.IsEntering()) << "he doesn't want to";
    Say(L".ask party");
    Agree(Message(L"Party_Ask_InviteParty", {{L"Runtime.Inviter", L"Tova"}}));
    AwaitText(L"MainPartyList", L"Tova");
    Key(L"Community");
    // A fixed point on the screen: it has to hit the room beside the messenger, so it depends on
    // where both windows open.
    Click({800, 200}); // the room comes before the messenger again
    Click(At(Room + L"/Body/ChangeInfo.Button"));
    Confirm(L"Party_ModifyParty_Failed_NonMaster");
    for (int toggle = 0; toggle < 2; ++toggle) {
        Key(L"PartyList");
        EXPECT_TRUE(At(Room).IsVisible()) << "only the list comes and goes";
    }
    party->SendRoomChat(L"on my way");
    // Escape leaves the room and its chat as they are. The close button hides the window, and when
    // it comes back the old lines are gone, though he is still a member.
    Press(Event::Escape);
    EXPECT_TRUE(At(Room).IsVisible() && FindText(At(Room), L"Aldric:on my way"));
    Click(At(Room + L"/Close"));
    EXPECT_FALSE(At(Room).IsVisible());
    Key(L"PartyList");
    EXPECT_TRUE(At(Room).IsVisible() && !FindText(At(Room), L"Aldric:on my way"));
    // Holds for one change of stage. The first Enter keeps room, list and party, the second one
    // leaves them all.
    party->SetKeepRoomOnStart();
    Enter();
    EXPECT_TRUE(At(Room).IsVisible() && At(List).IsVisible() && state->party.Find(L"Tova"));
    Enter();
    EXPECT_FALSE(party->IsJoined() || At(List).IsVisible() || state->party.Find(L"Tova"));
}

TEST_F(PartyGUITest, EveryInvitationIsMadeAndWhoIsSentAwayReadsIt) {
    Arrive();
    Key(L"PartyList");
    Click(At(List + L"/Body/Create.Button"));
    // Three letters are too few and four are enough. The refused name stays in the field, so it
    // can be corrected there.
    Type(L"abc");
    Click(At(Rules + L"/Create.Button"));
    Confirm(L"Party_CreateParty_Failed_WrongInputPartyName");
    EXPECT_EQ(At(Rules + L"/Name.EditBox").GetText(), L"abc");
    At(Rules + L"/Name.EditBox").SetText(L"abcd");
    Click(At(Rules + L"/SecretRoom.CheckButton"));
    // Ten letters are typed and eight stay.
    Type(L"emberember");
    EXPECT_EQ(At(Rules + L"/SecretKey.EditBox").GetText().size(), 8);
    Click(At(Rules + L"/SecretRoom.CheckButton")); // he thinks better of it
    // Stands in for the Create button. The password typed before the box was cleared must not go
    // along, so the room comes out open and with an empty key.
    Press(Event::F1);
    AwaitText(Room, L"Leader");
    const CommunityRoomInfo open = party->party.GetRoom();
    EXPECT_FALSE(open.locked || !open.key.empty() || open.HasLevelLimit());
    EXPECT_LT(At(Room + L"/Body/SecretRoom.Image").GetAlpha(), 0.5f) << "its lock is dim";
    Click(At(Room + L"/Body/QuitParty.Button"));
    ASSERT_TRUE(Comes([&] { return !party->IsJoined(); }));
    // He is in no room at this point, so the invitations must wait until one has been made for
    // them. A lost one would leave fewer than 2 members below. The name is found in lower case
    // too, and his own is turned down with a line in the chat.
    for (auto name : {L"tova", L"Bram", L"Aldric"}) gui->ProcessCommand(L"InviteParty " + std::wstring(name));
    EXPECT_EQ(lines.back(), Message(L"Party_InviteParty_Error_LocalePlayer"));
    ASSERT_TRUE(Comes([&] { return state->party.members.size() == 2; }));
    party->LeaveParty();
    ASSERT_TRUE(Comes([&] { return !party->IsJoined(); }));

    Say(L".ask party");
    Agree(Message(L"Party_Ask_InviteParty", {{L"Runtime.Inviter", L"Tova"}}));
    AwaitText(L"MainPartyList", L"Tova");
    const std::string room = Format("#%u<P>20260101120000", StringUtil::Hash(L"Tova"));
    ASSERT_TRUE(server.partyRooms.Find(room));
    // Tova opened the room, and the test takes its first member to be her. The KICK is then
    // handled as if it came from her connection, which is how the client sees itself sent away by
    // a master.
    Practice::IrcUser& tova = *server.partyRooms.Find(room)->members.front();
    server.partyRooms.Handle(tova, IRCC::Line("KICK " + room + " :_Aldric"));
    Confirm(L"Party_SentAway");
    EXPECT_FALSE(party->IsJoined());
}

// Her last guests may still be playing.
TEST_F(PartyGUITest, TovaLeadsEachPartyIntoAGameOfItsOwn) {
    // Both rounds ask without entering the stage that was opened. Equal passwords would fall
    // together in the set and leave a size of 1.
    Arrive();
    std::set<std::wstring> passwords;
    for (int round = 0; round < 2; ++round) {
        Say(L".ask party");
        Agree(L"Tova");
        AwaitText(Room, L"Tova");
        Click(At(Room + L"/Body/ReadyGame.Button"));
        EXPECT_TRUE(Comes([&] { return !GetStageRequest(L"OpenStage ").empty(); }));
        passwords.insert(GetStageRequest(L"OpenStage "));
        // GetStageRequest returns the oldest match, so without this the second round would read
        // the first password again.
        requests.clear();
    }
    EXPECT_EQ(passwords.size(), 2);
}

TEST_F(PartyGUITest, OnAnIslandARoomHasNoSay) {
    Arrive(L"000101");
    Say(L".bring Tova");
    ASSERT_TRUE(Comes([&] { return state->party.Find(L"Tova"); }));
    gui->ProcessCommand(L"InviteParty tova");
    EXPECT_EQ(lines.back(), L"Tova" + SystemChatText(L"Stage_InvitePartyToPlayer"));
    // He has to lead first, so that the refusal below comes from the place and not from a missing
    // right.
    ASSERT_TRUE(Comes([&] { return party->IsMaster(); }));
    EXPECT_FALSE(party->SendGameStart(FirstIsland));
}

TEST_F(PartyGUITest, AfterALostConnectionTheNextRoomCanStart) {
    Arrive();
    OpenMenuOf(L"Bram");
    Choose(L"Invite to party");
    ASSERT_TRUE(Comes([&] { return state->party.Find(L"Bram") && party->CanStartGame(false); }));
    // The connection is cut after a start has been prepared, so that anything left over from it
    // would get in the way of the next room.
    ASSERT_TRUE(party->PrepareStart(true) && party->PrepareStart(false));
    server.partyChat.GetSessions().front().Close();
    ASSERT_TRUE(Comes([&] { return !party->IsJoined(); }));
    EXPECT_TRUE(state->party.members.empty() && !At(Room).IsVisible());
    Confirm(L"Party_NotConnected_Server_Msg");

    Key(L"PartyList");
    AwaitText(List, L"First steps, all welcome");
    party->Invite(L"Tova");
    ASSERT_TRUE(Comes([&] { return party->IsMaster(); }));
    // Succeeds if the lost room has left no start behind. It also makes the server hide this room,
    // which the list check below relies on.
    EXPECT_TRUE(party->PrepareStart(true));
    int lists = 0;
    auto listed = party->party.roomsListed.Connect([&](const auto&) { ++lists; });
    Click(At(List + L"/Body/Refresh.Button"));
    // The list on show may be older than the room, so this waits until a list has come in after
    // the handler was connected.
    ASSERT_TRUE(Comes([&] { return lists; }));
    EXPECT_TRUE(FindText(At(List), party->party.GetRoom().title)) << "though the server hides it for now";
}

// Takes the messenger through its whole range: adding friends, private chats, blocking, a lost
// connection and the final reset. Later steps build on the friends and chat windows left by
// earlier ones.
TEST_F(PartyGUITest, FriendsAreAddedChattedWithAndRemoved) {
    const std::wstring Messenger = L"MirvoMessenger";
    Veteran().Friends = {L"Borga", L"Dunya"};
    EXPECT_EQ(GetScreen().Find(Messenger).GetProperty(L"AlwaysOnTop"), L"true") << "over the pages of the ring's lobby";
    Arrive();
    ICommunityRelay& messenger = GetMessenger();
    // Hands private messages to the messenger directly, as this fixture is built without the talk
    // windows that CommunityChatTest adds.
    auto whispers = party->privateMessage.Connect([&](Text name, Text text) { messenger.AddChatLine(name, text); });
    Key(L"Community");
    AwaitText(Messenger, L"Dunya");
    for (bool open : {false, true}) {
        Key(L"Community");
        EXPECT_EQ(At(Messenger).IsVisible(), open);
    }
    EXPECT_TRUE(GetStageWindows().Find(Messenger));
    EXPECT_EQ(At(Messenger).GetProperty(L"AlwaysOnTop"), L"false") << "in a stage it takes turns with the others";
    // Names are compared without regard to case: "aldric" is himself and "borga" is already on the
    // list.
    for (auto [name, refusal] : {std::pair(L"Al", L"Community_RequestFriend_Error_WrongId"),
             {L"aldric", L"Community_Failed_AddFriend_LocalPlayer"},
             {L"borga", L"Community_Failed_AddFriend_AlreadyAdded"}, {L"Nobody", L"InvalidCharacterName"}}) {
        Click(At(Messenger + L"/Invite.Button"));
        Answer(name);
        Confirm(refusal);
    }
    OpenMenuOf(L"Tova");
    Choose(L"Add friend");
    AwaitText(Messenger, L"Online");
    // The friendship is entered on both sides: Tova's own list on the server must hold Aldric
    // exactly once.
    EXPECT_TRUE(Comes([&] { return std::ranges::count(server.characters.Find(L"Tova")->Friends, L"Aldric") == 1; }));
    Click(FindText(At(Messenger), L"Tova"));
    Click(At(L"ManToManChat/InputChat.EditBox"));
    // In a private chat the sign at the front is plain text and no whisper command, so it has to
    // show up in the line.
    Answer(L"!good match");
    AwaitText(L"ManToManChat", L"Aldric:!good match");
    EXPECT_TRUE(At(L"ManToManChat").GetText().ends_with(L"Tova"));
    for (int click = 0; click < 2; ++click)
        Click(At(Messenger + L"/ManToManChat.Button")); // with whom he chose, or asks
    Answer(L"Nils");
    EXPECT_TRUE(messenger.IsChatOpen(L"Nils"));
    const Math::Rect first = FindText(GetScreen(), L"Chat with Tova").GetArea(),
                     next = FindText(GetScreen(), L"Chat with Nils").GetArea();
    EXPECT_TRUE(next.left == first.left + 20 && next.top == first.top + 20) << "beside the other";
    Press(Event::Tab);
    Answer(L"and a damn good evening");
    // His own line stays as he typed it, while in the one that comes back from Tova the four
    // letters of "damn" are four stars.
    for (auto line : {L"Aldric:and a damn good evening", L"Tova:and a **** good evening"})
        EXPECT_TRUE(Comes([&] { return bool(FindText(GetScreen(), line)); })) << "Tab has led on to her";
    Press(Event::Tab);
    EXPECT_FALSE(IsTyping()) << "behind the last one the keys are the game's again";
    AwaitText(Messenger, L"Lancer");
    RightClick(FindText(At(Messenger), L"Borga"));
    Save(L"messenger");
    ExpectShown(At(Messenger), "messenger");
    std::wstring addressed;
    auto whisper = messenger.startWhisper.Connect([&](Text name) { addressed = name; });
    Choose(L"Whisper");
    EXPECT_EQ(addressed, L"Borga");
    RightClick(FindText(At(Messenger), L"Borga"));
    Choose(L"Remove friend");
    EXPECT_TRUE(Comes([&] { return !FindText(At(Messenger), L"Borga"); }));

    EXPECT_FALSE(messenger.Block(L"tova"));
    Confirm(L"Community_Failed_BlockPlayer_Friend");
    // The first round blocks and unblocks, the second blocks again and breaks off before the
    // unblocking. Nils is thus still blocked at the end, where ResetMessenger has to clear that
    // too.
    for (bool again : {true, false}) {
        EXPECT_TRUE(messenger.Block(L"nils") && Comes([&] { return messenger.IsBlocked(L"Nils"); }));
        EXPECT_EQ(messenger.GetBlockedList(), std::vector<std::wstring>{L"Nils"});
        EXPECT_FALSE(messenger.Block(L"nils")) << "he is already";
        Click(At(Messenger + L"/ManToManChat.Button"));
        Answer(L"nils");
        Confirm(L"Community_Failed_AddFriend_BlockedPlayer");
        if (!again) break;
        EXPECT_TRUE(messenger.Unblock(L"nils") && Comes([&] { return !messenger.IsBlocked(L"Nils"); }));
    }
    server.partyChat.GetSessions().clear();
    ASSERT_TRUE(Comes([&] { return !party->party.community.IsConnected(); }));
    messenger.TakeKeyboardFocus();
    Answer(L"still there?");
    EXPECT_TRUE(FindText(GetScreen(), L"still there?")) << "what couldn't leave stays in the line";
    messenger.ResetMessenger();
    Run();
    EXPECT_FALSE(messenger.IsChatOpen(L"Tova") || messenger.HasKeyboardFocus() || messenger.IsBlocked(L"Nils") ||
                 messenger.IsMessengerVisible());
}

TEST_F(PartyGUITest, AWhisperWaitsForTheListThatTellsWhoIsBlocked) {
    // Logs in without entering a stage, so the whisper is on its way while the friend list may
    // still be missing.
    LogIn();
    bool hasCome = false;
    // Notes whether the list was there at the moment of delivery. A whisper passed on too early
    // would leave this false, and the wait below would fail.
    auto whispers = party->privateMessage.Connect([&](Text, Text) { hasCome = party->party.friends.HasCome(); });
    server.company.Whisper(Practice::Tova, L"Aldric", L"hey!");
    EXPECT_TRUE(Comes([&] { return hasCome; }));
    EXPECT_TRUE(screen.session.hero.unreadWhispers.empty());

    std::wstring absent;
    auto heard = party->userAbsent.Connect([&](Text name) { absent = name; });
    // True means that it was sent. That nobody has this name is known when the server answers, and
    // then a box says so.
    EXPECT_TRUE(party->SendPrivate(L"Nobody", L"hey!"));
    EXPECT_TRUE(Comes([&] { return absent == L"Nobody"; }));
    EXPECT_EQ(GetBoxText(), Message(L"Party_NotConnectedUser_Msg"));
}

// Builds the stage with the talk windows beside the social ones, so that `lines` receives what the
// chat prints.
struct CommunityChatTest : SocialTest {
    CommunityChatTest() : SocialTest([](StageGUIBase& gui) { AddSocial(gui), AddTalk(gui); }) {}
};

// Whispers that arrive between two stages are kept and shown in the next one, up to a limit.
TEST_F(CommunityChatTest, TheLastWhispersWaitForTheNextStage) {
    Arrive();
    EXPECT_TRUE(Comes([&] { return std::ranges::count(lines, L"You have joined the guild chat."); }));
    layer->StageEnd();
    ASSERT_FALSE(gui);
    // 150 whispers and one more make 151, of which 100 are kept. The last one is shown later, so
    // it is the oldest 51 that give way.
    for (int i = 0; i < 150; ++i) server.company.Whisper(Practice::Tova, L"Aldric", L"hey!");
    server.company.Whisper(Practice::Tova, L"Aldric", L"are you there?");
    bool searched = false; // the answer comes behind the whisper
    auto heard = party->userSearched.Connect([&](Text, bool) { searched = true; });
    party->QueryUser(L"Tova");
    // No stage is open now, so the server is polled by hand until the answer is in.
    Tests::PollUntil([&] { return server.Poll(), searched; });
    EXPECT_EQ(GUIManager::Instance().GetSession().hero.unreadWhispers.size(), 100u);
    Enter();
    EXPECT_TRUE(std::ranges::any_of(lines, [](Text line) { return line.ends_with(L"are you there?"); }));
}

TEST_F(CommunityChatTest, WhoIsBlockedIsNotHeardBeforeTheListHasComeEither) {
    Veteran().Blocked = {L"Bram"};
    LogIn();
    // Bram writes first. Once Tova's line is shown his would have been there as well, which gives
    // the check for its absence a meaning.
    for (const auto* resident : {&Practice::Bram, &Practice::Tova})
        server.company.Whisper(*resident, L"Aldric", L"hey!");
    Enter();
    EXPECT_TRUE(
        Comes([&] { return std::ranges::count(lines, L"Tova" + SystemChatText(L"WisperChat_RecvTaget") + L"hey!"); }));
    EXPECT_TRUE(std::ranges::none_of(lines, [](Text line) { return line.starts_with(L"Bram"); }));
}

TEST_F(CommunityChatTest, WhatFollowsASignBelongsToIt) {
    ChatCommands commands{[](const ChatLine&) {}};
    std::vector<std::wstring> heard;
    // The inner parentheses matter: L':' + argument makes a string first, while name + L':' would
    // move the pointer by the value of the character.
    for (const wchar_t* name : {L"Whisper", L"Guild"})
        commands.handlers[name] = [&heard, name](Text argument) { heard.push_back(name + (L':' + argument)); };
    // Five lines give four entries. The first three mean the same whisper, with or without a space
    // after the sign, and "hello !" is ordinary talk because its sign isn't at the front.
    for (auto line :
        {L"!Tova good evening", L"! Tova good evening", L"/w Tova good evening", L"@hello all", L"hello !"})
        commands.Run(line);
    const std::wstring toTova = L"Whisper:Tova good evening";
    EXPECT_EQ(heard, (std::vector<std::wstring>{toTova, toTova, toTova, L"Guild:hello all"}));

    Arrive();
    Key(L"Enter");
    Answer(L"/nonsense");
    EXPECT_EQ(lines.back(), L"There is no such command. /help lists them.");
}

TEST_F(CommunityChatTest, TabLeadsFromTheChatToTheRoomsAndBackToTheGame) {
    Arrive();
    party->Invite(L"Tova");
    // Tab can lead on to the room once its window is there, so the test waits for it.
    AwaitText(Room, L"Tova joined the party.");
    Key(L"Enter");
    Press(Event::Tab);
    Type(L"over here");
    const View input = At(Room + L"/Body/InputChat.EditBox");
    // Tab and Escape both leave the field and empty it. The text is typed again at the end of a
    // round so that the next key finds it there.
    for (int key : {int(Event::Tab), int(Event::Escape)}) {
        EXPECT_EQ(input.GetText(), L"over here");
        Press(key);
        EXPECT_FALSE(IsTyping());
        EXPECT_EQ(input.GetText(), L"");
        Click(input);
        Type(L"over here");
    }
}

TEST_F(CommunityChatTest, WithoutAGuildThereIsNoGuildChat) {
    // Arrive() without arguments joins the guild chat, as the whisper test above shows. Arriving
    // this way he has no guild, so the sign has nowhere to send the line.
    Arrive(L"square", 1);
    Key(L"Enter");
    Answer(L"@ anybody?");
    EXPECT_EQ(lines.back(), L"You aren't in a guild.");
}

}
}
