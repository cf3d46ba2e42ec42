/*
 * Drives the PvP module against a fake server and checks both of its sides: what it shows on its
 * screen and what it asks of the journey around it. Screen and the fixture stand in for those two
 * and write calls down as short text, which is compared as a whole, so an extra or misplaced note
 * fails too. Answers come over a connection, so tests wait with Comes for an expected state and
 * use Settle where nothing more may arrive. Many begin with Enter, which connects, shows the
 * module and empties both logs.
 */
#include "layers/PvP.h"
#include "Info/InfoDatabase.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/Constants.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"
#include "practice/world/World.h"
#include "tests/layers/Game.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Pvp;
using VorxenUIForCEGUI::GUIManager;
using VorxenUIForCEGUI::GUI::IPvPGUI;

namespace {

// The overrides with empty bodies satisfy the interface but leave no trace, so a test can't tell
// whether they were called.
struct Screen : IPvPGUI {
    explicit Screen(IEventListener& player) : player(player) {}

    void Show() override { notes += L"shown, "; }
    void Hide() override { notes += L"hidden, "; }
    void ShowMessageBox(const std::wstring& text) override {
        Tests::Read(text);
        // Keeps the text as it came, with its $ keys, while the fixture's Refused notes what
        // Tests::Read returns. Only the latest text is held.
        message = text;
    }
    void EnterChannel(const std::wstring& name) override { notes += L"in " + name + L", "; }
    void SetRoomList(const std::vector<PvpRoomInfo>& rooms, const std::vector<TeamMember>& users,
        const std::vector<std::pair<uint32_t, uint32_t>>&) override {
        notes += Format(L"%d rooms %d users, ", rooms.size(), users.size());
    }
    void TurnPage() override {
        // Asks the module for its room at the moment of the call, so the note shows whether the
        // room was already up to date when the page turned.
        const auto& room = player.GetRoom();
        notes += room.joined ? L"room " + room.info.Title + L", " : L"left, ";
    }
    void AskRoomPassword(uint32_t) override { notes += L"password, "; }
    void Chat(const std::wstring& name, const std::wstring& text, uint32_t type) override {
        notes += Format(L"%s %d %s, ", name, type, text);
    }
    void SetGameStarted() override { notes += L"playing, "; }

    void Update(float) override {}
    void ProcessKeyCommand(const std::wstring&) override {}
    void AddRoom(const PvpRoomInfo&) override {}
    void RemoveRoom(uint32_t) override {}
    void SetRoomStatus(uint32_t, uint32_t) override {}
    void SetRoomMemberCount(uint32_t, uint32_t, uint32_t) override {}
    void UserEntered(const TeamMember&, uint32_t) override {}
    void InformedUserLeaved(const std::wstring&, uint32_t) override {}
    void ShowQuickJoinFailed() override {}
    void AskSpectatorIntrusion(uint32_t) override {}
    void ShowRoomInfo(const PvpRoomInfo&, const Teams&, const std::vector<TeamMember>&) override {}
    void ChangeRoomInfo(const PvpRoomInfo&) override {}
    void RefreshRoom() override {}
    void AskRoomSpectatorIntrusion() override {}
    void SetMissionCleared() override {}
    void SetGuildPlayer(const GarnoGuildInfo&, const std::wstring&) override {}
    void SetGuildMembers(const GuildMembers&) override {}

    IEventListener& player;
    std::wstring notes, message;
};

// Doesn't own the screen: MakeScreen hands that to its caller and sets this pointer anew each time
// it runs. It is valid only while that screen lives.
Screen* screen;

std::unique_ptr<IPvPGUI> MakeScreen(Framework::System&, IPvPGUI::IEventListener& player) {
    auto made = std::make_unique<Screen>(player);
    screen = made.get();
    return made;
}

class PvPTest : public testing::Test, protected Tests::Game, protected IJourney {
protected:
    // The same account and character that Connect gets a key for.
    PvPTest() { server.characters.Create(L"tester", L"Ori", Constants::Vire); }

    // With a key from the lobby server.
    void Connect() {
        pvp.ConnectServer("127.0.0.1", server.pvp.GetPort(), server.Admit({L"tester", L"Ori"}), L"Tidering");
    }

    void Enter() {
        Connect();
        // The lists have to arrive before the logs are emptied, or their notes would land among
        // those of the test itself.
        ASSERT_TRUE(Comes([] { return screen->notes == L"in Tidering, 3 rooms 4 users, "; }));
        pvp.Show();
        screen->notes.clear();
        notes.clear();
    }

    void GoTo(const Destination& destination) override { notes += L"to " + destination.name + L", "; }
    void Reached(Step step) override { notes += step == IJourney::Ask ? L"enter, " : L"?, "; }
    // The comma adds the note first and then gives false as the result, whatever the text.
    bool Refused(const std::wstring& text, bool) override { return notes += Tests::Read(text) + L", ", false; }
    void MoveTo(const StageServer& next) override {
        notes += Format(L"stage %s %d %s, ", StringUtil::ToWide(next.address), next.port, StringUtil::ToWide(next.key));
    }
    void PvpLost() override { notes += L"lost, "; }
    void CallBackAllPlayer() override { notes += L"call back, "; }

    std::wstring notes; // what the module is asked for
    // Comes last so that notes exists before the module can call back into this fixture, and
    // outlives the module.
    PvP pvp{L"pvp", system, *this, MakeScreen};
};

}

TEST_F(PvPTest, APlayerEntersTheChannelAndOpensARoom) {
    Connect();
    EXPECT_TRUE(Comes([] { return screen->notes == L"in Tidering, 3 rooms 4 users, "; }));
    EXPECT_EQ(notes, L"enter, ");
    EXPECT_EQ(screen->player.GetMyPlayerInfo().CharacterName, L"Ori");

    screen->notes.clear();
    screen->player.CreateRoom({.Title = L"Ring", .GameType = Practice::DeathMatch}, L"");
    // The flag decides the type that comes back: false gives 0 and true gives 9 in the notes
    // below.
    screen->player.Chat(L"all", false);
    screen->player.Chat(L"team", true);
    // The second click must add nothing: a single "left" in the notes, and still no message box
    // after Settle has given a late answer time to arrive.
    for (int click = 0; click < 2; ++click) screen->player.QuitRoom();
    EXPECT_TRUE(Comes([] { return screen->notes == L"room Ring, Ori 0 all, Ori 9 team, left, 3 rooms 4 users, "; }));
    Settle();
    EXPECT_EQ(screen->message, L"") << "a double click leaves once";
}

TEST_F(PvPTest, TheThemePlaysOnlyHere) {
    system.audio->LoadSoundGroup(L"Sounds/Music.xml");
    // No connection is made here, so showing alone has to start the theme, with a count of 1, and
    // hiding has to bring it back to 0.
    for (bool shown : {true, false}) {
        shown ? pvp.Show() : pvp.Hide();
        EXPECT_EQ(system.audio->CountPlaying(L"Bgm.Theme_MainTheme_GuideVocal"), shown);
    }
}

TEST_F(PvPTest, TheServerHearsEachWishWhole) {
    Enter();
    // Listens at the server's end of the connection, so Enter has to come first: without a session
    // front() has nothing to return.
    Kesk::Net::Bindings bindings(server.pvp.GetSessions().front().GetParser());
    std::wstring asked;
    bindings.On<ToServer::CreateRoom>([&](const auto& m) { asked = L"create " + m.Info.Title + L' ' + m.Password; });
    bindings.On<ToServer::ChangeRoomInfo>(
        [&](const auto& m) { asked = L"change " + m.NewInfo.Title + L' ' + m.Password; });
    bindings.On<ToServer::JoinRoom>([&](const auto& m) { asked = Format(L"join %d %s", m.RoomId, m.Password); });
    bindings.On<ToServer::JoinRoomAsSpectator>([&](const auto& m) { asked = Format(L"watch %d", m.RoomId); });
    bindings.On<ToServer::QuickJoin>([&](const auto&) { asked = L"quick"; });
    bindings.On<ToServer::RoomInfo>([&](const auto& m) { asked = Format(L"look at %d", m.RoomId); });
    bindings.On<ToServer::ChangeTeam>([&](const auto& m) { asked = Format(L"team %d", m.Team); });
    bindings.On<ToServer::Ready>([&](const auto&) { asked = L"ready"; });
    bindings.On<ToServer::Kick>([&](const auto& m) { asked = Format(L"kick %s %d", m.CharacterName, m.WithBan); });
    bindings.On<ToServer::StartGame>(
        [&](const auto& m) { asked = Format(L"start %d %d", m.Map.StageGroupHash, m.Map.Level); });
    bindings.On<ToServer::IntrusiveGame>([&](const auto&) { asked = L"enter"; });
    bindings.On<ToServer::QuitRoom>([&](const auto&) { asked = L"quit"; });
    IPvPGUI::IEventListener& player = screen->player;
    // The order matters: JoinLastRoomAsSpectator gives 8 because the row before it asked for room
    // 8. The space after "join 9" is the separator before an empty password, and the 1 after Eno
    // shows that Kick sets WithBan by itself.
    const std::pair<std::function<void()>, const wchar_t*> wishes[] = {
        {[&] { player.RequestRoomInfo(2); }, L"look at 2"},
        {[&] { player.JoinRoom(9); }, L"join 9 "},
        {[&] { player.JoinRoomWithPassword(8, L"tide"); }, L"join 8 tide"},
        {[&] { player.JoinLastRoomAsSpectator(); }, L"watch 8"},
        {[&] { player.JoinRoomAsSpectator(7); }, L"watch 7"},
        {[&] { player.ChangeTeam(1); }, L"team 1"},
        {[&] { player.Ready(); }, L"ready"},
        {[&] { player.Kick(L"Eno"); }, L"kick Eno 1"},
        {[&] {
             player.StartGame({5, 3});
         },
            L"start 5 3"},
        {[&] { player.IntrusiveGame(); }, L"enter"},
        {[&] { player.ChangeRoomInfo({.Title = L"Ring"}, L"ebb"); }, L"change Ring ebb"},
        {[&] { player.QuickJoin(); }, L"quick"},
        {[&] { player.QuitRoom(); }, L"quit"},
        {[&] { player.CreateRoom({.Title = L"Ring"}, L"tide"); }, L"create Ring tide"},
    };
    for (const auto& [wish, heard] : wishes) {
        wish();
        // asked isn't cleared between rows, so neighbours need different texts. With equal ones
        // the second would pass before its message came.
        EXPECT_TRUE(Comes([&] { return asked == heard; })) << StringUtil::ToUtf8(heard);
    }
}

TEST_F(PvPTest, ARefusedOrFailedConnectionHasItsReason) {
    pvp.ConnectServer("127.0.0.1", server.pvp.GetPort(), L"wrong", L"Tidering");
    // Waits for any note, so a wrong one fails the comparison below and is shown there.
    EXPECT_TRUE(Comes([&] { return !notes.empty(); }));
    EXPECT_EQ(notes, Tests::Read(L"$UI.PvP.Error.ConnectionFailed_NotRegistered$") + L", ");
    notes.clear();
    // The key is good this time, but with spoil answering true the attempt ends as a lost
    // connection, with neither a refusal nor an entry in the notes.
    server.spoil = [](auto) { return true; };
    Connect();
    EXPECT_TRUE(Comes([&] { return notes == L"lost, "; }));
    EXPECT_FALSE(pvp.IsConnected());
}

TEST_F(PvPTest, ASecondChannelDoesntEndTheFirst) {
    Enter();
    Connect();
    // An empty log would match at once, so a stray "enter" or "lost" first gets time to arrive.
    Settle();
    EXPECT_EQ(notes, L"");
    EXPECT_TRUE(pvp.IsConnected());
}

TEST_F(PvPTest, OnlyAPlayersWayOutOfARunningMatchCallsTheOthersBack) {
    Enter();
    auto& session = server.pvp.GetSessions().front();
    const TeamMember me{.CharacterName = L"Ori"}, foe{.CharacterName = L"Eno"}, guest{.CharacterName = L"Pim"};
    // told is what Eno's leaving should bring. Each of the first three rows differs from the last
    // in one thing: the match is waiting, its type is BattleGround, or Ori only watches.
    const struct {
        uint32_t status, gameType;
        bool watches;
        const wchar_t* told;
    } cases[] = {{PvpRoomInfo::Waiting, Constants::DeathMatch, false, L""},
        {PvpRoomInfo::Playing, Constants::BattleGround, false, L""},
        {PvpRoomInfo::Playing, Constants::DeathMatch, true, L""},
        {PvpRoomInfo::Playing, Constants::DeathMatch, false, L"call back, "}};
    for (auto [status, gameType, watches, told] : cases) {
        IPvPGUI::Teams teams{{me}, {foe}};
        // With this team emptied Ori is in none of the lists sent, which is how the case makes him
        // a watcher.
        if (watches) teams[0].clear();
        // Joining anew puts Eno back into the room, since the case before ended with his leaving.
        session.Send(FromServer::JoinRoom{0, 0, {.Id = 7, .RoomStatus = status, .GameType = gameType}, teams, {guest}});
        for (const wchar_t* name : {L"Pim", L"Nobody", L"Eno"}) {
            session.Send(FromServer::UserQuitedRoom{name});
            Settle();
            // notes isn't cleared in the loop, so the one row with a text has to be last, and Eno
            // the last name. There Pim, a guest, and Nobody, who is in no list, leave it empty
            // before Eno brings "call back".
            EXPECT_EQ(notes, name == foe.CharacterName ? told : L"");
        }
    }
}

TEST_F(PvPTest, EveryResultHasAText) {
    Enter();
    auto& session = server.pvp.GetSessions().front();
    auto expect = [&](auto message, const wchar_t* text) {
        session.Send(message);
        EXPECT_TRUE(Comes([&] { return screen->message == text; })) << StringUtil::ToUtf8(text);
    };
    // Result 0 means success, so the sweep starts at 1. It sends 9 kinds of message with 255
    // results each, 2295 in all, including numbers that have no text of their own.
    for (uint32_t result = 1; result < 256; ++result) {
        session.Send(FromServer::CreateRoom{result});
        session.Send(FromServer::JoinRoom{result});
        session.Send(FromServer::QuitRoom{result});
        session.Send(FromServer::ChangeTeam{L"", result});
        session.Send(FromServer::ChangeRoomOwner{result});
        session.Send(FromServer::ChangeRoomInfo{result});
        session.Send(FromServer::Ready{L"", false, result});
        session.Send(FromServer::StartGame{result});
        session.Send(FromServer::GarnoGuild::ListMembers{result});
    }
    Settle();
    // Only four of those messages reach the notes: one asks for a password, and three turn the
    // page with no room joined.
    EXPECT_EQ(screen->notes, L"password, left, left, left, ") << "who is put out of a room leaves it";
    expect(FromServer::StartGame{92}, L"$UI.PvP.Error.StartGame_IntrusiveServerNameError$");
    expect(FromServer::CreateRoom{FromServer::CreateRoom::AlreadyInRoom}, L"$UI.PvP.Error.CreateRoom_AlreadyInRoom$");
    expect(FromServer::JoinRoom{FromServer::JoinRoom::NoSuchRoom}, L"$UI.PvP.Error.JoinRoom_NotExistRoom$");
    expect(FromServer::JoinRoom{FromServer::JoinRoom::Banned}, L"$UI.PvP.Error.JoinRoom_Banned$");
    expect(FromServer::JoinRoom{FromServer::JoinRoom::Full}, L"$UI.PvP.Error.JoinRoom_Full$");
    expect(FromServer::QuitRoom{FromServer::QuitRoom::Kicked}, L"$UI.PvP.Error.QuitRoom_Kicked$");
    expect(FromServer::ChangeTeam{L"", FromServer::ChangeTeam::Full}, L"$UI.PvP.Error.ChangeTeam_Full$");
    expect(FromServer::ChangeRoomInfo{FromServer::ChangeRoomInfo::TooFewPlaces},
        L"$UI.PvP.Error.ChangeRoomInfo_ExceedMemberCount$");
    expect(FromServer::StartGame{FromServer::StartGame::NotReady}, L"$UI.PvP.Error.StartGame_NotReady$");
    expect(FromServer::StartGame{FromServer::StartGame::UnevenTeams}, L"$UI.PvP.Error.StartGame_MemberMismatched$");
    // 9 has no text of its own here, so the general one appears with the number added on a second
    // line.
    expect(FromServer::JoinRoom{9}, L"$UI.PvP.Error.JoinRoom_Unknown$\nErrorCode(9)");
    expect(FromServer::GarnoGuild::ListMembers{2}, L"$UI.PvP.Error.GuildGetListMembersFailed$");
}

TEST_F(PvPTest, AStartedGameLeadsToItsStage) {
    Enter();
    // Made before the message is sent, so that it is there when the line is logged.
    Tests::LogLines log;
    TeamMember foe{.CharacterName = L"Eno"}, me{.CharacterName = L"Ori"};
    // Result 0 starts the game. The lists hold 1 + 2 + 1 = 4 entries but two different names,
    // while the log line counts 3, so that count is neither the sum of all lists nor the number of
    // distinct players.
    server.pvp.GetSessions().front().Send(FromServer::StartGame{0, "10.0.0.7", 15551, "key", {{foe}, {foe, me}, {me}}});
    EXPECT_TRUE(Comes([&] { return notes == L"stage 10.0.0.7 15551 key, "; }));
    EXPECT_EQ(screen->notes, L"playing, ");
    EXPECT_EQ(log.Count(L"InitUserList (Users:3)"), 1) << "the loading page names the players";
}

}
