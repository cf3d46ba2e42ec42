/*
 * Drives the PvP screens against a practice server that runs inside the test, and checks what the
 * player sees, what the server holds and where the player is sent. Clicks, keys and typed text go
 * in through the screen. Notices reach the client either over its connection, which needs Comes to
 * poll server, client and widgets until a condition holds, or by Tell, which hands a made-up
 * message straight to the client's parser and can be checked right after. The fixture's
 * constructor brings Ori into the channel and waits for the three rooms listed there, so the tests
 * count on rooms 1 to 3. Texts are read from the windows by path.
 */
#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "gui/core/View.h"
#include "layers/PvP.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/PvpClient.h"
#include "net/protocol/pvp/Connection.h"
#include "practice/server/PracticeServer.h"
#include "runtime/audio/IAudio.h"
#include "runtime/input/IInputSystem.h"
#include "tests/screen/GameScreen.h"
#include "tests/support/Language.h"
#include "tests/support/Shown.h"
#include "tests/support/Support.h"

#include <CEGUI/CEGUI.h>
#include <gtest/gtest.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Net::Protocol::Pvp;
using Constants::BattleGround, Constants::DeathMatch;
using Practice::PvpRoom;
using Rows = std::vector<std::wstring>;

// The chat server, where nobody but Wren is online, and the messenger.
struct Messages : IPartyGUI, ICommunityRelay {
    // Answers within the call. Since Wren alone is found, inviting Tova ends in the message that
    // she isn't connected.
    void QueryUser(const std::wstring& name) override { userSearched(name, name == L"Wren"); }
    // Delivers nothing and only writes down name and text without a separator: inviting Wren to
    // room 4 leaves "Wren&CONTROL&Invite\b4".
    bool SendPrivateControl(const std::wstring& name, const Community::ControlChatInfo& message) override {
        sent += name + message.ToString();
        return true;
    }

    void AddFriend(const std::wstring& name) override { sent += L"friend " + name; }
    // Mallory stands for whoever is blocked: her invitations must open no box and her chat lines
    // must not show.
    bool IsBlocked(const std::wstring& name) const override { return name == L"Mallory"; }
    void ShowMessenger() override { messengerOpen = true; }
    void HideMessenger() override { messengerOpen = false; }
    bool IsMessengerVisible() const override { return messengerOpen; }

    void ReadWhispers() override { ++reads; }

    // Grows with each call and is never cleared, so a test that compares all of it must know
    // everything sent before.
    std::wstring sent;
    int reads = 0;
    bool messengerOpen = false;
};

// The paths that end in a slash are prefixes for the name of a window; Users is the whole path of
// a list. Base comes first because the others are built from it in the same declaration.
const std::wstring Base = L"PvPRoot/Page/PvPBase/", List = Base + L"PvPRoomList/", InRoom = Base + L"PvPRoom/",
                   Users = Base + L"InfoTabControl/PvpUserListTab/List"; // in the channel

// Ori in the channel of the practice server, with the real layer. Wren is another person, without windows.
class PvPGUITest : public testing::Test, protected Mirvo::Layers::IJourney {
protected:
    // The system gets its input and audio, and the session its hero, before the layer is built on
    // them. The room list has arrived once the NoRooms label is gone; the last check pins the
    // three rooms that the tests rely on.
    PvPGUITest() {
        Tests::SetLanguage(L"English");
        server.realTime = false;
        screen.system.input = input.Get();
        screen.system.audio = audio.Get();
        GUIManager::Instance().Init(screen.system);
        screen.session.hero.name = L"Ori";
        server.characters.Create(L"tester", L"Ori", Constants::Vire);
        server.characters.Create(L"guest", L"Wren", Constants::Duz);
        // The base is protected, so the conversion to IJourney is allowed here but not inside
        // emplace. Without the cast this wouldn't compile.
        layer.emplace(L"pvp", screen.system, static_cast<IJourney&>(*this));
        layer->ConnectServer("127.0.0.1", server.pvp.GetPort(), server.Admit({L"tester", L"Ori"}), L"Open.1");
        EXPECT_TRUE(Comes([&] { return !At(List + L"NoRooms").IsVisible(); }));
        layer->Show();
        EXPECT_EQ(Read(List + L"RoomListBox", L"Number").size(), 3);
    }

    ~PvPGUITest() override {
        // Members are destroyed only after this body has run, so the layer is dropped by hand
        // while the GUI it uses still exists.
        layer.reset();
        GUIManager::Instance().Release();
    }

    // Polls at most 4000 times in steps of 0.001, which makes 4 seconds of the game's time, and
    // stops as soon as the condition holds. The condition is asked before each poll and once more
    // at the end, so it may run thousands of times and must change nothing that a repetition would
    // spoil.
    bool Comes(const std::function<bool()>& done) {
        for (int polls = 0; polls < 4000 && !done(); ++polls) {
            // Server, then client, then widgets: in this order an answer of the server can get as
            // far as the windows within one round.
            server.Poll(0.001f);
            Net::ClientHolder::Instance().Update();
            screen.widgets->Update(0.001f);
        }
        return done();
    }

    static View At(const std::wstring& path) { return GetScreen().At(path); }
    bool Appears(const std::wstring& path) {
        // A window that can be seen but is disabled doesn't count yet, so this also waits for a
        // button to become usable.
        return Comes([&] { return At(path).IsOnScreen() && At(path).IsEnabled(); });
    }
    void Click(const std::wstring& path) {
        // Waits for the window, so a click may directly follow a step that the server must answer
        // first. A failed assertion leaves only this method: the test is marked as failed but goes
        // on.
        ASSERT_TRUE(Appears(path)) << StringUtil::ToUtf8(path);
        screen.Click(*At(path).Get());
    }
    void Save(const std::wstring& name) {
        screen.Run(0.05f);
        screen.Save(name);
    }

    // Those in sight, from the top.
    static std::vector<View> GetRows(const std::wstring& list) {
        // Raises the event that precedes a drawn frame, so that listeners bring the list up to
        // date with notices handled since the last one.
        GetScreenEvents().drawing();
        // The cast is unchecked: the path must name an item list, as the room list, the teams, the
        // user list and the context menu are.
        const auto& box = static_cast<CEGUI::ItemListBase&>(*At(list).Get());
        std::vector<View> rows;
        for (size_t i = 0; i < box.getItemCount(); ++i) rows.push_back(box.getItemFromIndex(i));
        // The box need not hold its items in the order in which they appear. Sorted by height,
        // index 0 is the top row in sight.
        std::ranges::sort(rows, {}, [](View row) { return row.GetPosition().y; });
        return rows;
    }
    // Throws std::out_of_range if there is no such row, which ends the test as a failure instead
    // of reading past the end.
    static View GetRow(const std::wstring& list, size_t index) { return GetRows(list).at(index); }
    static Rows Read(const std::wstring& list, const std::wstring& part) {
        Rows texts;
        for (View row : GetRows(list)) texts.push_back(row.At(part).GetText());
        return texts;
    }
    // Waits for exactly these texts in this order; one row too many or too few doesn't match.
    bool Lists(const std::wstring& list, const std::wstring& part, const Rows& texts) {
        return Comes([&] { return Read(list, part) == texts; });
    }
    // The index counts the rows in sight from the top and is not the room's number. The click on
    // the row only selects it; the button then joins.
    void JoinRow(size_t index) {
        screen.Click(*GetRow(List + L"RoomListBox", index).Get());
        Click(List + L"JoinRoom");
    }
    static View FindRow(const std::wstring& list, const std::wstring& name) {
        const Rows names = Read(list, L"Name");
        // For a name that isn't listed, the index equals the number of rows, and GetRow throws.
        return GetRow(list, size_t(std::ranges::find(names, name) - names.begin()));
    }
    Rows OpenMenu(View row) {
        // The pointer moves onto the row before the right button goes down and up, so that the
        // widgets know what lies under it. The position is packed as Windows does it, x in the low
        // 16 bits and y above: a row at 100, 200 is clicked at 140, 210, which gives 140 + 210 *
        // 65536 = 13762700.
        Math::Rect area = row.GetArea();
        for (uint32_t message : {WM_MOUSEMOVE, WM_RBUTTONDOWN, WM_RBUTTONUP})
            screen.widgets->OnMessage({message, 0, int64_t(area.left + 40) | int64_t(area.top + 10) << 16});
        Rows items;
        for (View item : GetRows(L"ContextMenuDlg/List")) items.push_back(item.GetText());
        return items;
    }
    // The item counts from the top of whatever the menu offers just then: for Tova in the channel,
    // 0 is "Profile", but once Ori has a room it is "Invite".
    void Choose(View row, size_t item) {
        OpenMenu(row);
        screen.Click(*GetRow(L"ContextMenuDlg/List", item).Get());
    }

    // The text of the next box, which is answered with yes.
    std::wstring Answer(const std::wstring& typed = {}) {
        // The box may depend on an answer of the server, hence the wait. Its text is read before
        // F1, which says yes and closes it; F2 is the key for no.
        EXPECT_TRUE(Comes([] { return Boxes().GetActiveMessageBoxCount(); }));
        std::wstring text = GetBoxText();
        screen.Type(typed);
        screen.Press(Event::F1);
        return text;
    }

    // This is the room as the server knows it, so Ori must really have joined one. After Tell or
    // TellRoom alone the server knows nothing of that room.
    PvpRoom& GetOwnRoom() { return *server.pvpRooms.FindUser(L"Ori")->room; }
    // Writes the message into a frame and parses it as if it had come from the server. The
    // client's handlers have run when this returns, so no Comes is needed, and the server neither
    // sends nor learns anything.
    void Tell(const auto& message) {
        std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
        Net::ClientHolder::Instance().GetPvpClient().GetParser().Parse(Kesk::Net::StreamWriter(frame).Write(message));
    }
    // Ori is in a room then, as the server tells it, with Wren in the red team.
    FromServer::JoinRoom TellRoom(const wchar_t* owner, uint32_t team, uint32_t status, uint32_t mode) {
        // With one place in each team, a blue Ori and a red Wren fill the room. The assignment
        // below replaces a whole list, so team has to be BlueTeam or Spectator; with RedTeam, Ori
        // would take Wren's place instead of joining her.
        FromServer::JoinRoom room{.MyTeam = team,
            .Info = {.Id = 1, .RoomStatus = status, .GameType = mode, .Owner = owner, .MaxNumberOfMembersPerTeam = 1},
            .Teams = {{}, {{.CharacterName = L"Wren"}}}};
        (team == Spectator ? room.Spectator : room.Teams[team]) = {{.CharacterName = L"Ori"}};
        Tell(room);
        // Handed back so that a caller can send the same people again in another message.
        return room;
    }
    void LetWrenIn() {
        wren.Connect("127.0.0.1", server.pvp.GetPort(), server.Admit({L"guest", L"Wren"}));
        // Waits for both ends, since a message of hers only makes sense once the server has her as
        // a user.
        ASSERT_TRUE(Comes([&] { return wren.IsConnected() && server.pvpRooms.FindUser(L"Wren"); }));
    }

    // Only notes the call. A comparison with "game, " therefore proves that the move was asked for
    // exactly once.
    void MoveTo(const Mirvo::Layers::StageServer&) override { notes += L"game, "; }
    void GoTo(const Destination& destination) override {
        // Each note ends in a comma, so several moves can be compared in order as one string, such
        // as "join Novice.2.x, square The Quay 2, ". A place missing here makes at throw, which
        // fails the test.
        const std::map<Destination::Place, const wchar_t*> ways{
            {Destination::Square, L"square "}, {Destination::Channel, L"join "}, {Destination::Characters, L"heroes"}};
        notes += ways.at(destination.place) + destination.name + L", ";
    }

    Tests::TemporaryFolder folder;
    Tests::GameScreen screen;
    // Made from the window of the screen, which therefore has to be declared above it.
    com_ptr<Input::IInputSystem> input = Input::CreateInputSystem(screen.window);
    com_ptr<Audio::IAudio> audio = Audio::CreateAudio();
    Practice::PracticeServer server;
    Net::PvpClient wren;
    // Optional, so that the constructor can build it after the server is set up and the destructor
    // can drop it before the GUI goes.
    std::optional<Mirvo::Layers::PvP> layer;
    std::wstring notes; // what the module is asked for
    Messages messages;
    // Both registrations refer to messages; declared below it, they are destroyed before it.
    Serving<IPartyGUI> party{messages};
    Serving<ICommunityRelay> messenger{messages};
};

TEST_F(PvPGUITest, TwoPeopleMeetInALockedRoomAndStart) {
    // Compared before Wren comes in, because she would add a row to the users in the channel.
    ExpectShown(At(L"PvPRoot/Page"), "pvp-rooms");
    LetWrenIn();
    Save(L"pvp-rooms");
    Click(List + L"CreateRoom");
    screen.Type(L"Ours");
    Click(L"PvPRoomCreate/Private");
    // Enter does what the Create button does, and the form refuses a private room without a
    // password.
    screen.Press(Event::Enter);
    EXPECT_EQ(Answer(), L"A private room needs a password of letters and digits.");
    At(L"PvPRoomCreate/Password").SetText(L"tide");
    Click(L"PvPRoomCreate/MapMode/Right");
    EXPECT_NE(At(L"PvPRoomCreate/MapImage").GetProperty(L"TooltipText"), L"") << "what the map is like";
    Save(L"pvp-create");
    ExpectShown(At(L"PvPRoomCreate"), "pvp-create");
    // 300 is above the limit of 255, which the message names. The form stays open after a refusal,
    // so the value can be corrected to 7.
    At(L"PvPRoomCreate/BattleGround/KillCount").SetText(L"300");
    Click(L"PvPRoomCreate/Create");
    EXPECT_NE(Answer().find(L"255"), std::wstring::npos);
    At(L"PvPRoomCreate/BattleGround/KillCount").SetText(L"7");
    Click(L"PvPRoomCreate/Create");
    // A resident of the practice server, Bram, comes by himself and takes the side opposite Ori.
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Bram"}));
    // Ori starts in blue. His first change takes him to red and sends Bram to blue, the second
    // turns that round, so the two stay opponents.
    for (const wchar_t* opponents : {L"BlueTeam", L"RedTeam"}) {
        Click(InRoom + L"TeamChangeButton");
        ASSERT_TRUE(Lists(InRoom + opponents, L"Name", {L"Bram"}));
    }
    EXPECT_EQ(GetOwnRoom().info.Title, L"Ours") << "in place of the suggested one";
    EXPECT_EQ(GetOwnRoom().password, L"tide");
    EXPECT_EQ(GetOwnRoom().info.BattleGroundInfo.GoalKillCount, 7);
    EXPECT_EQ(GetOwnRoom().info.BattleGroundInfo.LimitPlayTime, 600);
    Click(InRoom + L"RoomInfoChangeButton");
    ExpectShown(At(L"PvPRoomCreate"), "pvp-rules");
    for (int click = 0; click < 2; ++click) Click(L"PvPRoomCreate/MapMode/Right");
    ExpectShown(At(L"PvPRoomCreate"), "pvp-rules"); // of his mode
    Click(L"PvPRoomCreate/Cancel");

    wren.Send(ToServer::JoinRoom{GetOwnRoom().info.Id, L"tide"});
    // The rows must match exactly, so this also shows that Bram has made way for Wren.
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Wren"}));
    EXPECT_FALSE(At(InRoom + L"StartButton").IsEnabled()) << "she isn't ready";
    Click(InRoom + L"TeamChangeButton");
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Wren", L"Ori"}));
    wren.Send(ToServer::Ready{});
    wren.Send(ToServer::Chat{L"Let's go", 0});
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"State", {L"Ready", L"Host"}));
    Save(L"pvp-room");
    ExpectShown(At(Base + L"PvPRoom"), "pvp-room");
    ExpectShown(At(Base + L"InfoTabControl"), "pvp-room-info");
    // Click waits until the button is enabled. Both players are in red by now, yet Wren's being
    // ready is enough: the mode chosen here doesn't ask for even teams, as a death match does.
    Click(InRoom + L"StartButton");
    EXPECT_TRUE(Comes([&] { return notes == L"game, "; }));
}

TEST_F(PvPGUITest, AChangeOfRulesDoesntTurnTheNextRoomIntoAChange) {
    const std::string page = ReadShown(At(L"PvPRoot/Page"));
    // The server already has rooms 1 to 3 and doesn't use a number twice, so the rounds create 4
    // and 5. If the form still took itself for a change of rules in the second round, no room 5
    // would come about.
    for (uint32_t id : {4, 5}) {
        EXPECT_EQ(ReadShown(At(L"PvPRoot/Page")), page) << "who comes back finds it as it was";
        Click(List + L"CreateRoom");
        Click(L"PvPRoomCreate/Create");
        Click(InRoom + L"RoomInfoChangeButton");
        EXPECT_EQ(GetOwnRoom().info.Id, id);
        Click(L"PvPRoomCreate/RandomTeam");
        Click(L"PvPRoomCreate/Create");
        // The button is disabled only when the changed rules have come back from the server.
        EXPECT_TRUE(Comes([] { return !At(InRoom + L"TeamChangeButton").IsEnabled(); }));
        for (const wchar_t* team : {L"BlueTeamButton", L"RedTeamButton"}) {
            EXPECT_EQ(At(InRoom + team).GetProperty(L"NormalImage"), L"Ring/bar-random");
            EXPECT_LT(At(InRoom + team + L"/Arrow").GetAlpha(), 0.5f) << "nobody chooses his team";
        }
        Click(L"PvPRoot/Page/ExitButton");
        // Waits for the list without the room just left as well, or the next round would compare
        // the page too early.
        ASSERT_TRUE(Appears(List + L"CreateRoom") && Lists(List + L"RoomListBox", L"Number", {L"1", L"2", L"3"}));
    }
}

TEST_F(PvPGUITest, RulesCanBeClearedAndNeedATitle) {
    Click(List + L"CreateRoom");
    // A title is suggested each time, so two readings would differ by it alone. Reading therefore
    // overwrites the title with a blank, which stays in the form.
    auto read = [] {
        At(L"PvPRoomCreate/RoomTitle").SetText(L" "); // in place of one made up
        return ReadShown(At(L"PvPRoomCreate"));
    };
    const std::string rules = read();
    EXPECT_FALSE(At(L"PvPRoomCreate/Password").IsVisible());
    for (auto button : {L"Private", L"RandomTeam"}) Click(std::wstring(L"PvPRoomCreate/") + button);
    EXPECT_TRUE(At(L"PvPRoomCreate/Password").IsVisible());
    EXPECT_NE(read(), rules);
    Click(L"PvPRoomCreate/Clear");
    // Clear suggests a new title in place of the blank one.
    EXPECT_GT(At(L"PvPRoomCreate/RoomTitle").GetText().size(), 3u);
    EXPECT_EQ(read(), rules);
    // One step to the right and one back must restore the whole form, not just the choice itself.
    for (std::wstring choice : {L"PvPRoomCreate/Map/", L"PvPRoomCreate/MapMode/"}) {
        Click(choice + L"Right");
        EXPECT_NE(read(), rules);
        Click(choice + L"Left");
        EXPECT_EQ(read(), rules);
    }
    // The title is still the blank that the last reading left, and that is what gets refused.
    Click(L"PvPRoomCreate/Create");
    EXPECT_EQ(Answer(), L"That title isn't allowed. Choose another.");

    Click(L"PvPRoomCreate/MapMode/Right");
    At(L"PvPRoomCreate/BattleGround/KillCount").SetText(L"7");
    // Clear takes this limit from 1 back to 4 but leaves the goal of 7 alone.
    At(L"PvPRoomCreate/Limit").Choose(1);
    Click(L"PvPRoomCreate/Clear");
    EXPECT_EQ(At(L"PvPRoomCreate/BattleGround/KillCount").GetText(), L"7") << "the goal stays";
    EXPECT_EQ(At(L"PvPRoomCreate/Limit").GetChoice(), 4);
}

TEST_F(PvPGUITest, AMatchNeedsEvenTeams) {
    // blue and red are the numbers of players, places the size of a team. With fixed teams, 2 to 1
    // can't start and 2 to 2 can, unless a team has one place only. With random teams only the sum
    // counts: 2 to 0 makes 2, which can be split evenly, 2 to 1 makes 3, which can't.
    const struct {
        size_t blue, red;
        bool isRandom;
        uint32_t places;
        bool starts;
    } cases[] = {{1, 1, false, 4, true}, {2, 1, false, 4, false}, {1, 0, false, 4, false}, {2, 2, false, 1, false},
        {2, 2, false, 2, true}, {2, 0, true, 4, true}, {2, 1, true, 4, false}};
    for (const auto& [blue, red, isRandom, places, starts] : cases) {
        FromServer::JoinRoom room{.Info = {.Id = 1,
                                      .GameType = DeathMatch,
                                      .Owner = L"Ori",
                                      .IsRandomTeam = isRandom,
                                      .MaxNumberOfMembersPerTeam = places},
            .Teams = {{{.CharacterName = L"Ori"}}, {}}};
        while (room.Teams[0].size() < blue) room.Teams[0].push_back({.CharacterName = L"Pim"});
        // The names differ, Bo0 and Bo1, because Ready refers to a player by name. Blue gets along
        // with a single Pim, as no case has more than two there.
        while (room.Teams[1].size() < red)
            room.Teams[1].push_back({.CharacterName = Format(L"Bo%d", room.Teams[1].size())});
        Tell(room);
        // Everyone is ready, Ori included, so that only the teams can keep the button disabled.
        for (const auto& team : room.Teams)
            for (const TeamMember& member : team) Tell(FromServer::Ready{member.CharacterName, true});
        EXPECT_EQ(At(InRoom + L"StartButton").IsEnabled(), starts) << blue << " to " << red;
    }
}

TEST_F(PvPGUITest, ThePasswordGoesToTheRoomThatItWasAskedFor) {
    // Row 1 is room 2, which is locked, so the client asks for a password.
    JoinRow(1);
    // The box is found as the modal window, whatever its name is.
    View box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
    EXPECT_EQ(box.At(L"Box/Input").GetProperty(L"MaskText"), L"true");
    // An invitation to room 1 comes in while the password for room 2 is being asked for. F2 turns
    // it down, and the password typed next must still go to room 2.
    messages.privateControlMessage(L"Tova", {L"Invite", {L"1"}});
    screen.Press(Event::F2);
    Answer(L"shut");
    EXPECT_EQ(Answer(), L"The password is wrong.");
    Answer(L"open"); // he is asked again
    ASSERT_TRUE(Appears(InRoom + L"StartButton"));
    EXPECT_EQ(GetOwnRoom().info.Id, 2);
    EXPECT_EQ(At(InRoom + L"StartButton").GetText(), L"Ready");
    // The caption names what a click would do, not how things stand: once Ori is ready, it offers
    // to take that back.
    Tell(FromServer::Ready{L"Ori", true, 0});
    EXPECT_EQ(At(InRoom + L"StartButton").GetText(), L"Not ready");
}

TEST_F(PvPGUITest, AHostInvitesWhoComesAndTheGuestNeedsThePassword) {
    Click(List + L"CreateRoom");
    EXPECT_EQ(At(L"PvPRoomCreate/Limit").CountChoices(), 4) << "one or more of each team's four";
    At(L"PvPRoomCreate/Limit").Choose(2);
    Click(L"PvPRoomCreate/Private");
    // Typed without a click into the field, since choosing Private already puts the focus there.
    screen.Type(L"tide");
    Click(L"PvPRoomCreate/Create");
    Click(InRoom + L"RoomInfoChangeButton");
    // The form for changing the rules gives a hint about the password. Nothing is typed here, and
    // the room must still have "tide" afterwards.
    EXPECT_TRUE(At(L"PvPRoomCreate/PasswordHint").IsVisible());
    EXPECT_EQ(At(L"PvPRoomCreate/Limit").GetChoice(), 2);
    Click(L"PvPRoomCreate/Map/Right");
    Click(L"PvPRoomCreate/Create");
    EXPECT_TRUE(Comes([&] { return !At(L"PvPRoomCreate").IsVisible(); }));
    LetWrenIn();
    Click(Base + L"InfoTabControl/PvpChannelUserTab");
    ASSERT_TRUE(Comes([&] { return std::ranges::count(Read(Users, L"Name"), L"Wren"); }));
    // Item 0 is "Invite", because Ori is in a room of his own.
    Choose(FindRow(Users, L"Wren"), 0);
    EXPECT_EQ(Answer(), L"The invitation is on its way.");
    EXPECT_EQ(messages.sent, L"Wren&CONTROL&Invite\b4");
    EXPECT_EQ(GetOwnRoom().info.MaxNumberOfMembersPerTeam, 4) << "the most for the new map";
    EXPECT_EQ(GetOwnRoom().password, L"tide");
    // The host goes over to the spectators and stays the host, which the list marks with "[Host]".
    Click(InRoom + L"SpectatorButton");
    Click(Base + L"InfoTabControl/PvpSpectatorUserTab");
    EXPECT_TRUE(Comes([&] { return GetOwnRoom().Find(L"Ori")->team == Spectator; }));
    Save(L"pvp-host-watches");
    EXPECT_TRUE(FindText(At(Base + L"InfoTabControl"), L"[Host] Ori"));

    Click(L"PvPRoot/Page/ExitButton");
    ASSERT_TRUE(Appears(List + L"CreateRoom"));
    Click(L"PvPRoot/Page/ExitButton"); // a double click leaves no more than the room
    EXPECT_TRUE(At(L"PvPRoot/Page").IsVisible());
    messages.privateControlMessage(L"Bram", {L"Invite", {L"2"}});
    // Yes to the invitation comes first; then the password is asked for, since being invited
    // doesn't replace it.
    Answer();
    Answer(L"open");
    ASSERT_TRUE(Appears(InRoom + L"StartButton"));
    EXPECT_EQ(GetOwnRoom().info.Id, 2);
}

TEST_F(PvPGUITest, TabsShowTheGuildsPeopleInTheChannelAndThoseOfTheChosenRoom) {
    const GarnoGuildInfo gulls{.GuildOid = 7}, others{.GuildOid = 8};
    Tell(FromServer::GarnoGuild::SetPlayers{{{L"Ori", gulls}, {L"Tova", gulls}, {L"Nils", others}, {L"Away", gulls}}});
    // Three of the four belong to Ori's guild 7, but Away isn't in the channel, so the tab counts
    // Ori and Tova.
    EXPECT_EQ(At(Base + L"InfoTabControl/pvpGuildUserTab").GetText(), L"Guild[2]");
    // Selecting a room has the server asked for its people, so the count comes a little later.
    screen.Click(*GetRow(List + L"RoomListBox", 0).Get());
    EXPECT_TRUE(Comes([] { return At(Base + L"InfoTabControl/PvpRoomUserTab").GetText() == L"In room[2]"; }));

    auto expectCounts = [](const wchar_t* channel, const wchar_t* room, const wchar_t* guild) {
        EXPECT_EQ(At(Base + L"InfoTabControl/PvpChannelUserTab").GetText(), channel);
        EXPECT_EQ(At(Base + L"InfoTabControl/PvpRoomUserTab").GetText(), room);
        EXPECT_EQ(At(Base + L"InfoTabControl/pvpGuildUserTab").GetText(), guild);
    };
    expectCounts(L"Channel[2]", L"In room[2]", L"Guild[2]");
    // Nils goes from the channel into room 1, the selected one: one less here, one more there. The
    // guild's count stays, as he belongs to guild 8.
    Tell(FromServer::UserLeaved{L"Nils", 1});
    expectCounts(L"Channel[1]", L"In room[3]", L"Guild[2]");
    // The number is the room that Tova comes from, so she moves from the room's count to the
    // channel's.
    Tell(FromServer::UserEntered{{.CharacterName = L"Tova"}, 1});
    expectCounts(L"Channel[2]", L"In room[2]", L"Guild[2]");
    Tests::LogLines log;
    // With NoRoom she is gone altogether, from the guild's tab too. The second notice finds
    // nobody: it is logged once and must not lower the counts again.
    for (int told = 0; told < 2; ++told) Tell(FromServer::UserLeaved{L"Tova", FromServer::NoRoom});
    EXPECT_EQ(log.Count(L"Not Exist User In [Channel]Tab: Tova"), 1);
    expectCounts(L"Channel[1]", L"In room[2]", L"Guild[1]");
    // Replaces the people of the room instead of adding to them: Nils and Bram play and Pim
    // watches, which makes 3.
    Tell(FromServer::RoomInfo{
        {.Id = 1}, {{{.CharacterName = L"Nils"}}, {{.CharacterName = L"Bram"}}}, {{.CharacterName = L"Pim"}}});
    expectCounts(L"Channel[1]", L"In room[3]", L"Guild[1]"); // with who watches
    // Without its room the tab loses the number altogether instead of showing a zero.
    Tell(FromServer::RoomRemoved{1});
    expectCounts(L"Channel[1]", L"In room", L"Guild[1]");
}

TEST_F(PvPGUITest, TheMenuOfAPlayerOffersWhatOneMayDoWithHim) {
    const std::wstring blue = InRoom + L"BlueTeam", red = InRoom + L"RedTeam";
    // Closes the menu again with Escape, so that it doesn't cover the next row to be clicked.
    auto offers = [&](const std::wstring& list, const wchar_t* name) {
        Rows items = OpenMenu(FindRow(list, name));
        screen.Press(Event::Escape);
        return items;
    };
    EXPECT_EQ(offers(Users, L"Ori"), Rows{L"Profile"});
    EXPECT_EQ(offers(Users, L"Tova"), (Rows{L"Profile", L"Add friend"}));
    Choose(FindRow(Users, L"Tova"), 1);
    EXPECT_EQ(messages.sent, L"friend Tova");
    TellRoom(L"Ori", BlueTeam, PvpRoomInfo::Waiting, DeathMatch);
    EXPECT_EQ(offers(blue, L"Ori"), Rows{L"Profile"});
    // Ori owns the room here, so "Kick" comes first, and it is missing from his own menu.
    EXPECT_EQ(offers(red, L"Wren"), (Rows{L"Kick", L"Profile", L"Add friend"}));
    Click(Base + L"InfoTabControl/PvpChannelUserTab");
    EXPECT_EQ(offers(Users, L"Tova"), (Rows{L"Invite", L"Profile", L"Add friend"}));
    // Item 0 has become "Invite". The search for the user finds only Wren, so Tova is reported as
    // not connected.
    Choose(FindRow(Users, L"Tova"), 0);
    EXPECT_EQ(Answer(), Message(L"Party_NotConnectedUser_Msg"));
    TellRoom(L"Wren", BlueTeam, PvpRoomInfo::Waiting, DeathMatch);
    EXPECT_EQ(offers(red, L"Wren"), (Rows{L"Profile", L"Add friend"})) << "only the host may kick";
}

TEST_F(PvPGUITest, WhereAPlainJoinDoesntLeadThePlayerIsAsked) {
    // The message is handled at once, so its box can be read without waiting. F1 says yes and F2
    // says no.
    auto asks = [&](const auto& message, int key) {
        Tell(message);
        std::wstring text = GetBoxText();
        screen.Press(key);
        return text;
    };
    using Join = FromServer::JoinRoom;
    EXPECT_EQ(asks(Join{.Result = Join::OnlyToWatch}, Event::F2), L"Enter this match now?");
    EXPECT_EQ(asks(Join{.Result = Join::NoneWaits}, Event::F1), L"No room is waiting for players. Create your own?");
    EXPECT_TRUE(At(L"PvPRoomCreate").IsVisible());
    TellRoom(L"Wren", BlueTeam, PvpRoomInfo::Playing, BattleGround);
    EXPECT_EQ(asks(FromServer::RequestIntrusiveGame{}, Event::F2), L"Enter this match now?");
}

TEST_F(PvPGUITest, DuringADeathMatchItsRoomStaysAsItIs) {
    for (uint32_t mode : {DeathMatch, BattleGround})
        for (uint32_t team : {BlueTeam, Spectator}) {
            // The second room is told while the first one's match still counts as running, so
            // entering a room has to lift the lock that the old match set.
            for (int room = 0; room < 2; ++room) { // he leaves the first one during its match
                TellRoom(L"Ori", team, PvpRoomInfo::Playing, mode);
                EXPECT_TRUE(At(Base + L"PvPRoom").IsEnabled());
                Tell(FromServer::StartGame{});
            }
            // Only someone who plays in a death match is locked out of the room's controls;
            // spectators and the players of a battle ground can go on using them.
            EXPECT_EQ(At(Base + L"PvPRoom").IsEnabled(), mode == BattleGround || team == Spectator);
            if (mode == DeathMatch) Tell(FromServer::PvpMissionCleared{});
            else Tell(FromServer::RoomStatusChanged{PvpRoomInfo::Waiting, 1}); // who left early hears no more
            EXPECT_TRUE(At(Base + L"PvPRoom").IsEnabled());
        }
}

TEST_F(PvPGUITest, ASecondInvitationLeavesTheOpenOneAlone) {
    messages.privateMessage(L"Tova", L"Come on in");
    EXPECT_EQ(screen.session.hero.replyTarget, L"Tova");
    // There is no room 99. The client still asks whether to accept, and the refusal follows only
    // after the yes.
    messages.privateControlMessage(L"Tova", {L"Invite", {L"99"}});
    Answer();
    EXPECT_EQ(Answer(), L"That room no longer exists.");
    messages.privateControlMessage(L"Mallory", {L"Invite", {L"2"}}); // who is blocked
    // Of the two invitations the first keeps its box, so the yes leads to room 1 and not to 3. The
    // dollar signs are the marks of a text to be looked up, as in LocalizeText, and a name that
    // has them must be shown as it is.
    for (const wchar_t* room : {L"1", L"3"}) messages.privateControlMessage(L"$Tova$", {L"Invite", {room}});
    EXPECT_TRUE(Answer().ends_with(L"$Tova$"));
    ASSERT_TRUE(Appears(InRoom + L"StartButton"));
    EXPECT_EQ(GetOwnRoom().info.Id, 1);
}

TEST_F(PvPGUITest, NoticesOutOfOrderAndOddNamesHarmNothing) {
    // Ori is in no room yet, so these two have nothing to act on and must be passed over.
    Tell(FromServer::ChangeRoomOwner{0, L"Nobody"});
    Tell(FromServer::ChangeTeam{L"Nobody", 0, 7});
    JoinRow(0);
    ASSERT_TRUE(Appears(InRoom + L"StartButton"));
    // The name equals that of a window in the room, and there is no class 99 and, in the next
    // notice, no team 7. The real button must still be found and work.
    Tell(FromServer::UserJoinedRoom{{.CharacterName = L"StartButton", .ClassType = 99}, 0});
    Tell(FromServer::UserJoinedRoom{{.CharacterName = L"Lost"}, 7});
    // Speaks of room 2 while Ori is in room 1, so what he sees mustn't change.
    Tell(FromServer::ChangeRoomInfo{0, {.Id = 2, .Title = L"Other"}});
    EXPECT_EQ(At(InRoom + L"InfoBack/Info").GetText().find(L"Other"), std::wstring::npos);
    // The map is unknown here, and Tova becomes the owner, which turns Ori into a guest whose
    // button means ready.
    Tell(FromServer::ChangeRoomInfo{0, {.Id = 1, .Map = {12345, 6}, .Owner = L"Tova"}});
    screen.Run(0.4f); // or the click would count as the second on "Join", which lay there
    Click(InRoom + L"StartButton");
    EXPECT_TRUE(Comes([&] { return notes == L"game, "; })) << "Tova starts when he is ready";
}

TEST_F(PvPGUITest, EachColumnSortsTheRoomsAndASecondClickTurnsTheOrder) {
    const StageLocation any, ring{StringUtil::Hash(L"Tidering")}, breakwater{StringUtil::Hash(L"Breakwater")};
    using enum PvpRoomInfo::Status;
    // Counts runs parallel to Rooms as players and spectators, so room 3 has 2 and 4, room 1 has 9
    // and 5, room 4 has 1 and 6, and room 2 has 10 and 3.
    const FromServer::RoomList list{
        .Rooms = {{.Id = 3, .Title = L"Able", .GameType = BattleGround, .Map = ring},
            {.Id = 1, .Title = L"Calm", .RoomStatus = Playing, .GameType = DeathMatch, .Map = any},
            {.Id = 4, .Title = L"Bold", .RoomStatus = Closed, .GameType = DeathMatch, .Map = breakwater},
            {.Id = 2, .Title = L"Dawn", .GameType = DeathMatch, .Map = breakwater, .IsPrivateRoom = true}},
        .Counts = {{2, 4}, {9, 5}, {1, 6}, {10, 3}}};
    // The rooms' numbers in the order expected after one click on each head. Equal values keep the
    // order in which they were sent: by mode the death matches 1, 4, 2 stay as they were, before
    // battle ground 3.
    const std::pair<const wchar_t*, Rows> columns[] = {
        {L"PrivateRoom", {L"3", L"1", L"4", L"2"}},
        {L"Number", {L"1", L"2", L"3", L"4"}},
        {L"RoomName", {L"3", L"4", L"1", L"2"}},
        {L"Stage", {L"4", L"2", L"1", L"3"}},
        {L"PersonCount", {L"4", L"2", L"3", L"1"}}, // as texts: 1/8, 10/8, 2/8
        {L"SpectatorCount", {L"2", L"3", L"1", L"4"}},
        {L"Mode", {L"1", L"4", L"2", L"3"}},
        {L"State", {L"3", L"2", L"4", L"1"}},
    };
    for (const auto& [head, order] : columns) {
        // A new list takes back the previous sorting, so each column starts from the order sent.
        Tell(list);
        Click(List + head);
        EXPECT_EQ(Read(List + L"RoomListBox", L"Number"), order) << StringUtil::ToUtf8(head);
    }
    // The loop ended with a click on State, so this is the second one and turns the order. Rooms 3
    // and 2 have the same status and keep their order even then.
    Click(List + L"State");
    EXPECT_EQ(Read(List + L"RoomListBox", L"Number"), (Rows{L"1", L"4", L"3", L"2"}));
    EXPECT_EQ(At(List + L"State/Text").GetText(), L"Status ▼");
    // Another column starts upwards again, although the last one was turned, and it takes the
    // arrow over.
    Click(List + L"Number");
    EXPECT_EQ(At(List + L"Number/Text").GetText(), L"No. ▲");
    EXPECT_EQ(At(List + L"State/Text").GetText(), L"Status");
    Tell(list);
    Click(List + L"Number");
    EXPECT_EQ(At(List + L"Number/Text").GetText(), L"No. ▲") << "a new list begins anew";
}

TEST_F(PvPGUITest, ARoomFarDownALongListIsUpToDateWhenItIsSeen) {
    FromServer::RoomList list;
    for (uint32_t id = 1; id <= 500; ++id) list.Rooms.push_back({.Id = id, .Title = L"Room", .GameType = 256});
    Tell(list);
    const std::wstring box = List + L"RoomListBox";
    // Rows exist only for what is in sight, not for each of the 500 rooms.
    EXPECT_LT(GetRows(box).size(), 20);
    // Room 500 has no row at this moment, so the change must be kept and show when the row
    // appears.
    Tell(FromServer::RoomMemberCountChanged{500, 7, 0});
    // Far beyond the end of the list, so it stops at the last row.
    At(box).SetValue(1e6);
    EXPECT_EQ(GetRows(box).back().At(L"PersonCount").GetText(), L"7/8");
    Save(L"pvp-many-rooms");

    // The first click sorts upwards and the second downwards, which puts room 1 at the bottom,
    // where the list still is.
    for (int click = 0; click < 2; ++click) Click(List + L"Number");
    EXPECT_EQ(GetRows(box).back().At(L"Number").GetText(), L"1");
    // The index of a row in sight has to lead to the right one of 500 rooms. Room 1 also exists on
    // the server, so it can really be joined.
    JoinRow(GetRows(box).size() - 1);
    EXPECT_TRUE(Appears(InRoom + L"StartButton"));
    EXPECT_EQ(GetOwnRoom().info.Id, 1);
}

TEST_F(PvPGUITest, TheHostKicksAPlayerOut) {
    LetWrenIn();
    Click(List + L"CreateRoom");
    Click(L"PvPRoomCreate/Create");
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Bram"}));
    wren.Send(ToServer::JoinRoom{GetOwnRoom().info.Id, L""});
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Wren"}));
    // Item 0 of this menu is "Kick", as Ori is the host. Bram, who made way for Wren, then takes
    // the empty place again.
    Choose(GetRow(InRoom + L"RedTeam", 0), 0);
    EXPECT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Bram"}));
    EXPECT_FALSE(GetOwnRoom().Find(L"Wren"));
    Choose(GetRow(InRoom + L"RedTeam", 0), 0);
    EXPECT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Tova"})) << "Bram isn't welcome any more either";
}

TEST_F(PvPGUITest, TheListKnowsTheRoomsOfOthers) {
    // Ori stays outside the whole time, so whatever changes in his list comes from notices about
    // the rooms of others.
    const Rows rooms = Read(List + L"RoomListBox", L"RoomName");
    Rows more = rooms;
    LetWrenIn();
    PvpRoomInfo info{.Title = L"Wren's", .GameType = DeathMatch, .MaxNumberOfMembersPerTeam = 2};
    wren.Send(ToServer::CreateRoom{L"", info});
    more.push_back(info.Title);
    EXPECT_TRUE(Lists(List + L"RoomListBox", L"RoomName", more));
    // Wren and Bram make 2 players, and two teams of 2 make 4 places.
    EXPECT_TRUE(Comes([&] { return Read(List + L"RoomListBox", L"PersonCount").back() == L"2/4"; }))
        << "Bram came, too";
    more.back() = info.Title = L"Wren's own";
    wren.Send(ToServer::ChangeRoomInfo{L"", info});
    EXPECT_TRUE(Lists(List + L"RoomListBox", L"RoomName", more));
    // With Wren gone the room disappears, although Bram was in it: a resident alone doesn't keep
    // it open.
    wren.Send(ToServer::QuitRoom{});
    EXPECT_TRUE(Lists(List + L"RoomListBox", L"RoomName", rooms));
}

TEST_F(PvPGUITest, ARunningDeathMatchIsOfferedForWatching) {
    Rows states = Read(List + L"RoomListBox", L"State");
    // Started on the server directly, and the client is told by hand in the next step. The server
    // must really be playing, or it wouldn't ask the second question below.
    server.pvpRooms.FindRoom(1)->Start({StringUtil::Hash(L"Tidering")});
    Tell(FromServer::RoomStatusChanged{PvpRoomInfo::Playing, 1});
    states[0] = Locale::LocalizeText(L"$UI.PvP.Label.PvPRoomList_PlayingGameStateText$");
    EXPECT_EQ(Read(List + L"RoomListBox", L"State"), states);
    JoinRow(0);
    EXPECT_EQ(Answer(), L"Enter this match now?");
    EXPECT_EQ(Answer(), L"Enter this match now?") << "the server asks, too";
    EXPECT_TRUE(Comes([&] { return notes == L"game, "; }));
    EXPECT_EQ(GetOwnRoom().Find(L"Ori")->team, Spectator);
}

TEST_F(PvPGUITest, WhetherARoomIsOpenDependsOnItsMapAndPlaces) {
    const StageLocation ring{StringUtil::Hash(L"Tidering")}, unknown{StringUtil::Hash(L"Tidering"), 5};
    using enum PvpRoomInfo::Status;
    // Each room has two teams of 2 and 3 seats to watch from. With 4 players only watching is
    // left, and with 3 spectators not even that. A running death match can only be watched, so 2
    // players don't help there, but a running battle ground with 3 of 4 still takes one more.
    // Without a text the room is joined straight away; that case must come last, as it ends the
    // loop.
    const struct {
        StageLocation map;
        uint32_t mode, status, players, spectators;
        const wchar_t* told;
    } cases[] = {
        {unknown, DeathMatch, Waiting, 1, 0, L"You haven't unlocked this room's map."},
        {ring, DeathMatch, Waiting, 4, 0, L"Enter this match now?"},
        {ring, DeathMatch, Waiting, 4, 3, L"All spectator seats are taken."},
        {ring, DeathMatch, Playing, 2, 3, L"All spectator seats are taken."},
        {{}, BattleGround, Playing, 4, 2, L"Enter this match now?"},
        {{}, BattleGround, Playing, 3, 3, nullptr},
    };
    for (const auto& [map, mode, status, players, spectators, told] : cases) {
        const PvpRoomInfo info{.Id = 1,
            .RoomStatus = status,
            .GameType = mode,
            .Map = map,
            .MaxNumberOfMembersPerTeam = 2,
            .MaxNumberOfSpectator = 3};
        Tell(FromServer::RoomList{.Rooms = {info}, .Counts = {{players, spectators}}});
        screen.Run(0.4f); // or it would be a double click
        JoinRow(0);
        if (!told) break;
        View box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
        // The client decides by the list alone, so the box is there without any wait for the
        // server.
        ASSERT_TRUE(box) << StringUtil::ToUtf8(told);
        EXPECT_EQ(box.Find(L"Box/Text").GetText(), told);
        screen.Press(Event::Escape);
    }
    EXPECT_TRUE(Appears(InRoom + L"StartButton"));
    EXPECT_EQ(At(L"PvPRoot/Page/ExitButton").GetText(), L"Leave room");
}

TEST_F(PvPGUITest, TheButtonsOfARoomSayWhatOneCanDoThere) {
    using enum PvpRoomInfo::Status;
    // The host's button starts the match, but not while he watches, even if Wren is ready. A
    // guest's button says "Ready" before the match and "Start" in a running battle ground, which
    // he may enter late. A guest who watches has to wait until the match is on.
    const struct {
        const wchar_t* owner;
        uint32_t team, status, mode;
        bool wrenIsReady;
        const wchar_t* caption;
        bool enabled;
    } cases[] = {
        {L"Ori", BlueTeam, Waiting, DeathMatch, false, L"Start", false},
        {L"Ori", BlueTeam, Waiting, DeathMatch, true, L"Start", true},
        {L"Ori", Spectator, Waiting, DeathMatch, true, L"Start", false},
        {L"Wren", BlueTeam, Waiting, DeathMatch, false, L"Ready", true},
        {L"Wren", BlueTeam, Playing, BattleGround, false, L"Start", true},
        {L"Wren", Spectator, Waiting, DeathMatch, false, L"Watch the match", false},
        {L"Wren", Spectator, Playing, DeathMatch, false, L"Watch the match", true},
    };
    // Looked up once: the button remains the same window through all the rooms told below.
    const View start = At(InRoom + L"StartButton");
    for (const auto& [owner, team, status, mode, wrenIsReady, caption, enabled] : cases) {
        const auto room = TellRoom(owner, team, status, mode);
        Tell(FromServer::Ready{L"Wren", wrenIsReady});
        Tell(FromServer::RoomInfo{room.Info, room.Teams, room.Spectator}); // who was ready stays so
        EXPECT_EQ(start.GetText(), caption);
        EXPECT_EQ(start.IsEnabled(), enabled) << StringUtil::ToUtf8(caption);
        EXPECT_EQ(At(InRoom + L"TeamChangeButton").IsEnabled(), team != Spectator);
        EXPECT_EQ(At(InRoom + L"RoomInfoChangeButton").IsEnabled(), owner == std::wstring(L"Ori"));
    }
    TellRoom(L"Ori", BlueTeam, Waiting, DeathMatch);
    Tell(FromServer::Ready{L"Wren", true});
    // Takes back that Wren is ready, so the host can't start any longer.
    Tell(FromServer::ReadyReseted{});
    EXPECT_FALSE(start.IsEnabled());

    // The pause keeps two clicks from counting as a double click. Click needs an enabled button,
    // so these refusals come as a message and not as a disabled button.
    auto refuses = [&](const std::wstring& button) {
        screen.Run(0.4f);
        Click(InRoom + button);
        return Answer();
    };
    TellRoom(L"Wren", BlueTeam, Waiting, DeathMatch);
    // Concerns room 2, so room 1 must look as before; the same notice for room 1 further down does
    // change it.
    Tell(FromServer::RoomStatusChanged{Playing, 2});
    // ExpectShown is preceded by the drawing event here, since no GetRows has raised it since the
    // notice.
    GetScreenEvents().drawing();
    ExpectShown(At(Base + L"PvPRoom"), "pvp-room-guest");
    Tell(FromServer::RoomStatusChanged{Playing, 1});
    GetScreenEvents().drawing();
    ExpectShown(At(Base + L"PvPRoom"), "pvp-room-playing");
    EXPECT_EQ(refuses(L"TeamChangeButton"), L"The match has already started.");
    TellRoom(L"Wren", BlueTeam, Waiting, DeathMatch);
    Tell(FromServer::Ready{L"Ori", true});
    EXPECT_EQ(refuses(L"TeamChangeButton"), L"You can't switch teams while you are ready.");
    TellRoom(L"Ori", Spectator, Waiting, DeathMatch);
    // Tova takes the only blue place and Wren has the only red one, so Ori can't come back from
    // watching.
    Tell(FromServer::UserJoinedRoom{{.CharacterName = L"Tova"}, BlueTeam});
    EXPECT_EQ(refuses(L"SpectatorButton"), L"The team is full.");
}

TEST_F(PvPGUITest, WhatHappensInARoomIsSeenAtOnce) {
    // Reads without Comes, so each notice must have its effect on both lists as soon as it is
    // handled.
    auto sees = [](const Rows& blue, const Rows& red) {
        return Read(InRoom + L"BlueTeam", L"Name") == blue && Read(InRoom + L"RedTeam", L"Name") == red;
    };
    Tell(FromServer::CreateRoom{.Team = RedTeam, .Info = {.Id = 2, .Owner = L"Ori"}});
    EXPECT_TRUE(sees({}, {L"Ori"}));
    Tell(FromServer::UserJoinedRoom{{.CharacterName = L"Wren"}, BlueTeam});
    EXPECT_TRUE(sees({L"Wren"}, {L"Ori"}));
    Tell(FromServer::ChangeRoomOwner{0, L"Wren"});
    EXPECT_EQ(Read(InRoom + L"BlueTeam", L"State"), Rows{L"Host"});
    // Wren leaves blue and is added below Ori, since new members of a team go to the end.
    Tell(FromServer::ChangeTeam{L"Wren", 0, RedTeam});
    EXPECT_TRUE(sees({}, {L"Ori", L"Wren"}));
    Tell(FromServer::UserQuitedRoom{L"Wren"});
    EXPECT_TRUE(sees({}, {L"Ori"}));
}

TEST_F(PvPGUITest, ARoomOnlyPlaysWhereAllMayEnter) {
    const StageLocation ring{StringUtil::Hash(L"Tidering")};
    StageLocation drawn;
    // Listens to what the server receives from Ori, the only one connected in this test, to learn
    // which map the client sends with the start.
    Kesk::Net::Bindings bindings(server.pvp.GetSessions().front().GetParser());
    bindings.On<ToServer::StartGame>([&](const auto& m) { drawn = m.Map; });
    // First Wren lacks the licence for the ring and the match is refused. Then both have it, which
    // leaves the ring as the only map that can be drawn.
    for (bool open : {false, true}) {
        TeamMember guest{.CharacterName = L"Wren"};
        if (open) guest.Licenses = {ring};
        Tell(FromServer::JoinRoom{.Info = {.Id = 1, .GameType = DeathMatch, .Owner = L"Ori"},
            .Teams = {{{.CharacterName = L"Ori", .Licenses = {ring}}}, {guest}}});
        Tell(FromServer::Ready{L"Wren", true});
        Click(InRoom + L"RoomInfoChangeButton");
        EXPECT_FALSE(At(L"PvPRoomCreate/DisableMask").IsVisible()) << "any ring that fits";
        // Away from the open choice to one certain map, which is masked and can't be confirmed as
        // long as Wren may not enter it.
        Click(L"PvPRoomCreate/Map/Right");
        EXPECT_EQ(At(L"PvPRoomCreate/DisableMask").IsVisible(), !open);
        EXPECT_EQ(At(L"PvPRoomCreate/Create").IsEnabled(), open);
        Click(L"PvPRoomCreate/Cancel");
        Click(InRoom + L"StartButton");
        // Nothing refuses the start in this round, so there is no box to answer.
        if (open) break;
        EXPECT_EQ(Answer(), L"There is no map that everyone has unlocked.");
    }
    EXPECT_TRUE(Comes([&] { return drawn == ring; }));
}

TEST_F(PvPGUITest, ALineGoesToAllOrWithShiftToTheTeam) {
    JoinRow(0);
    ASSERT_TRUE(Appears(InRoom + L"StartButton"));
    const View chat = At(Base + L"PvPChattingDlg");
    EXPECT_EQ(messages.reads, 1) << "what came on the way here";
    auto press = [&](int key) { input->OnKey(key, true), input->OnKey(key, false); };
    auto say = [&](const std::wstring& line, const std::wstring& shown) {
        // Return opens the line for typing, and Enter then sends it.
        press(CEGUI::Key::Return);
        screen.Type(line);
        screen.Press(Event::Enter);
        EXPECT_TRUE(Comes([&] { return bool(FindText(chat, shown)); })) << StringUtil::ToUtf8(shown);
    };
    EXPECT_TRUE(FindText(chat, L"Press Shift+Enter to talk to your team."));
    say(L"hello", L"Ori : hello");
    say(L"/nonsense", L"There is no such command. /help lists them.");
    // Holds Shift down until the matching WM_KEYUP, across a whole line. The key's scan code
    // belongs in the bits from 16 upwards of the message's second parameter.
    screen.widgets->OnMessage({WM_KEYDOWN, 0, CEGUI::Key::LeftShift << 16});
    say(L"go left", Locale::LocalizeText(L"$UI.Global.SystemChat.Chatting_Team$") + L"Ori : go left");
    screen.widgets->OnMessage({WM_KEYUP, 0, CEGUI::Key::LeftShift << 16});
    // Shift is up again, so the line must go to everybody and not stick to the team.
    say(L"well done", L"Ori : well done");
    say(L"@ anybody?", L"You aren't in a guild.");
    {
        struct Gulls : IGuildGUI {
            bool HasGuild() const override { return true; }
            bool SendGuildChat(Text text) override { return said = text, true; }
            std::wstring said;
        } gulls;
        // Gives Ori a guild for this block only. The at sign and the blank after it choose the
        // guild and aren't part of what is sent.
        Serving<IGuildGUI> guild{gulls};
        press(CEGUI::Key::Return);
        screen.Type(L"@ hello?");
        screen.Press(Event::Enter);
        EXPECT_EQ(gulls.said, L"hello?");
    }
    EXPECT_EQ(chat.At(L"/ChattingEdit").GetText(), L"");
    for (auto name : {L"Mallory", L"Tova"}) Tell(FromServer::Chat{name, L"gold!", Constants::NormalChat});
    EXPECT_TRUE(FindText(chat, L"Tova : gold!") && !FindText(chat, L"Mallory : gold!"));

    screen.Press(Event::Escape);
    Click(L"PvPRoot/Page/MessengerButton");
    EXPECT_TRUE(messages.messengerOpen);
    // While the messenger is open, Return must not open the chat line behind it.
    press(CEGUI::Key::Return);
    EXPECT_FALSE(chat.At(L"/ChattingEdit").HasFocus()) << "the messenger has it";
    press(CEGUI::Key::O);
    EXPECT_FALSE(messages.messengerOpen);
    messages.systemLine(L"Pim is online.");
    messages.wrote(L"Pim", L"see you");
    GetGuild().chatLine(L"Pim", L"good evening");
    EXPECT_TRUE(FindText(chat, L"Pim is online.") && FindText(chat, L"Pim hears : see you") &&
                FindText(chat, Locale::LocalizeText(L"$UI.Global.SystemChat.Stage_GuildChatFrontMessage$") +
                                   L"Pim : good evening"));
    messages.startWhisper(L"Pim");
    EXPECT_EQ(chat.At(L"/ChattingEdit").GetText(), L"/w Pim ");
    EXPECT_TRUE(chat.At(L"/ChattingEdit").HasFocus());
}

TEST_F(PvPGUITest, AnotherPlayersRecordComesFromTheWeb) {
    // Points each server of the table to the practice server's own web pages, so it doesn't matter
    // which one is asked.
    for (auto& [code, info] : MirvoBase::DisplayDatabase::Instance().ServerTable)
        info.GuildPvPInfoAddr = Format(L"http://127.0.0.1:%d/pvp", server.web.GetPort());
    Practice::Character& tova = *server.characters.Find(L"Tova");
    // 3 won of 4 matches gives the 75.0% expected below.
    tova.Wins = 3;
    tova.Losses = 1;
    Choose(FindRow(Users, L"Tova"), 0);
    View record = At(L"CharacterInfo_pvp/InfoTab/PvP/Record/PvpRecordPage");
    // The record is fetched over the web after the window has opened, hence the wait.
    EXPECT_TRUE(Comes([&] { return record.At(L"Value1").GetText() == L"3 won/1 lost"; }));
    EXPECT_EQ(record.At(L"Value2").GetText(), L"75.0%");
    EXPECT_EQ(At(L"CharacterInfo_pvp/InfoTab/PvP/Guild/GuildPage/Guild/Name").GetText(), L"Lanterns");
    Save(L"pvp-user");
    ExpectShown(At(L"CharacterInfo_pvp"), "pvp-user");
    At(L"CharacterInfo_pvp/InfoTab").ChooseIndex(1);
    Save(L"pvp-user-record");
    ExpectShown(At(L"CharacterInfo_pvp"), "pvp-user-record");
    screen.Press(Event::F1);
    EXPECT_FALSE(At(L"CharacterInfo_pvp").IsVisible());
    // The same window showed Tova's guild before, and none of that may be left for someone without
    // one.
    Choose(FindRow(Users, L"Nils"), 0);
    EXPECT_FALSE(At(L"CharacterInfo_pvp/InfoTab/PvP/Guild/GuildPage/Guild").IsVisible()) << "he is in none";
}

TEST_F(PvPGUITest, AnInvitedResidentJoinsTheOwnersTeam) {
    Click(List + L"CreateRoom");
    Click(L"PvPRoomCreate/Create");
    ASSERT_TRUE(Lists(InRoom + L"RedTeam", L"Name", {L"Bram"}));
    // Tova hears the same text that a player's invitation would send. The room is number 4, the
    // first after the three that were there.
    server.company.whispered(Practice::Tova, L"Ori", Community::ControlChatInfo{L"Invite", {L"4"}}.ToString());
    EXPECT_TRUE(Lists(InRoom + L"BlueTeam", L"Name", {L"Ori", L"Tova"}));
}

TEST_F(PvPGUITest, TheWaysOutLeadToAnotherChannelOrASquare) {
    Click(L"PvPRoot/Page/SystemMenu");
    Save(L"pvp-menu");
    ExpectShown(At(L"PvPSystemMenu"), "pvp-menu");
    Click(L"PvPSystemMenu/MirvoGameRatingButton");
    EXPECT_TRUE(At(L"MirvoGameRating").IsOnScreen());
    // The menu is still open under the rating, so it needn't be opened again.
    Click(L"PvPSystemMenu/CharacterSelectButton");
    // Reads and clears the notes, so that the comparison near the end begins with nothing.
    EXPECT_EQ(std::exchange(notes, L""), L"heroes, ");
    Click(L"PvPRoot/Page/SystemMenu");
    Click(L"PvPSystemMenu/SquareSelectButton");
    EXPECT_TRUE(Appears(L"PvPSquareSelect") && !At(L"PvPSystemMenu").IsVisible());
    Click(L"PvPSquareSelect/__auto_closebutton__");
    Click(L"PvPRoot/Page/SystemMenu");
    // Takes messages out of the window's queue until it finds WM_QUIT or the queue is empty, so a
    // second call sees only what came since.
    auto hasQuit = [&] {
        for (auto message = screen.window.PeekMessage(); message; message = screen.window.PeekMessage())
            if (message->message == WM_QUIT) return true;
        return false;
    };
    // No must leave both game and menu as they are; the second round clicks the same button in the
    // menu that is still open.
    for (bool sure : {false, true}) {
        Click(L"PvPSystemMenu/GameExitButton");
        if (!sure) screen.Press(Event::F2);
        else EXPECT_EQ(Answer(), Message(L"Stage_Ask_GameExit"));
        EXPECT_EQ(hasQuit(), sure);
    }
    Click(L"PvPRoot/Page/ExitButton");
    EXPECT_FALSE(At(L"PvPRoot/Page").IsVisible());
    screen.session.pvpChannels = {{L"Open.1"}, {L"Novice.2.x", 1, 15}, {L"Tidering"}};
    screen.session.placesListed();
    // The list shows the second part of a name with dots, "2" for "Novice.2.x", and the whole name
    // where there is no dot.
    EXPECT_EQ(Read(L"PvPChannelSelect/ChannelList", L"Name"), (Rows{L"1", L"2", L"Tidering"}));
    screen.Click(*GetRow(L"PvPChannelSelect/ChannelList", 1).Get());
    Save(L"pvp-channels");
    ExpectShown(At(L"PvPChannelSelect"), "pvp-channels");
    Click(L"PvPChannelSelect/JoinChannel");
    // Leaving the channels leads on to the squares, which are filled by the same signal.
    Click(L"PvPChannelSelect/Exit");
    screen.session.squares = {{L"The Quay 1", 3}, {L"The Quay 2", 1}};
    screen.session.placesListed();
    EXPECT_FALSE(GetRow(L"PvPSquareSelect/ServerList", 0).IsSelected()) << "the player chooses";
    screen.Click(*GetRow(L"PvPSquareSelect/ServerList", 1).Get());
    Save(L"pvp-squares");
    ExpectShown(At(L"PvPSquareSelect"), "pvp-squares");
    Click(L"PvPSquareSelect/JoinSquare");
    EXPECT_EQ(notes, L"join Novice.2.x, square The Quay 2, ");
    // Opens a box just before the layer is hidden, to show that Hide closes it together with the
    // windows.
    messages.privateControlMessage(L"Tova", {L"Invite", {L"1"}});
    EXPECT_EQ(Boxes().GetActiveMessageBoxCount(), 1);
    layer->Hide();
    EXPECT_EQ(Boxes().GetActiveMessageBoxCount(), 0);
    for (const wchar_t* window : {L"PvPRoot", L"PvPChannelSelect", L"PvPSquareSelect"})
        EXPECT_FALSE(At(window).IsVisible()) << StringUtil::ToUtf8(window);

    // Hide ends the connection too. The server has to notice that before Ori connects again.
    EXPECT_TRUE(Comes([&] { return !server.pvpRooms.FindUser(L"Ori"); }));
    layer->ConnectServer("127.0.0.1", server.pvp.GetPort(), server.Admit({L"tester", L"Ori"}), L"Open.1");
    layer->Show();
    EXPECT_TRUE(Lists(List + L"RoomListBox", L"Number", {L"4", L"5", L"6"})) << "the former ones are closed";
}

}
