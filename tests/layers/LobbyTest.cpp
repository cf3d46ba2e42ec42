/*
 * Drives the client's lobby against the practice server without drawing anything. Screen takes the
 * place of the lobby's windows and keeps what it is told to show; through its player the tests
 * make the wishes of a user. LobbyTest also plays the journey, which hears whether a stage is
 * admitted or refused, and keeps that in answer and notes. A wish sets the waiting text at once;
 * Comes or Settle then pass messages until the lobby clears it and changes the page, the session
 * or the message. Taking a message empties it, so the next wait can't be ended by an old one.
 */
#include "displaydata/DisplayDatabase.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "layers/Lobby3.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Places.h"
#include "practice/server/Refusals.h"
#include "runtime/config/Config.h"
#include "tests/layers/Game.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using Practice::Refusal;
using VorxenUIForCEGUI::GUI::ILobbyGUI;
using Page = ILobbyGUI::PageType;

namespace {

// Keeps the last of each thing it is told, so a test must read a message before another one
// replaces it. Texts for the player go through Read, which fails the test if one has no
// translation.
struct Screen : ILobbyGUI {
    explicit Screen(IEventListener& player) : player(player) {}

    void ShowMessageBox(const std::wstring& text, MsgType kind) override {
        Tests::Read(text);
        message = text;
        type = kind;
        // Kept apart because the loss of the connection may follow with a message of its own,
        // which replaces the reason.
        if (kind == MsgType::Fatal) lastWords = text;
    }
    void ShowTimerMessageBox(const std::wstring& text, float duration) override {
        Tests::Read(text);
        waiting = text;
        seconds = duration;
    }
    // An empty waiting text is how the tests know that the lobby waits for nothing.
    void HideTimerMessageBox() override { waiting.clear(); }
    void HideEveryMessageBox() override {}
    void Show() override { shown = true; }
    void Hide() override { shown = false; }
    void Update(float) override {}
    void ChangePage(PageType next) override { page = next; }
    void Refresh() override { ++refreshes; }

    // The name of the message, which is forgotten.
    static std::wstring Take(std::wstring& message) {
        std::wstring text = std::exchange(message, L"");
        // Cuts from behind the last dot to before the closing dollar sign:
        // "$UI.Global.MessageBox.Connect_TryLogin$" has 39 characters and its last dot at 21, so
        // 16 are taken from 22 on, "Connect_TryLogin". With no message at all the sums wrap round
        // and the result is empty.
        return text.substr(text.rfind(L'.') + 1, text.size() - text.rfind(L'.') - 2);
    }
    std::wstring TakeMessage() { return Take(message); }

    IEventListener& player;
    std::wstring message, waiting, lastWords; // after which the program ends
    MsgType type = MsgType::Notice;
    float seconds = 0;
    int refreshes = 0;
    bool shown = false;
    PageType page = PageType::StartLogo;
};

// The screen of the current test, owned by the one who called MakeScreen. It is set anew whenever
// a lobby is made, and being global it can be used in lambdas that capture nothing.
Screen* screen;

// The lobby calls this to get its windows and hands over itself as the listener to the player's
// wishes.
std::unique_ptr<ILobbyGUI> MakeScreen(Framework::System&, ILobbyGUI::IEventListener& player) {
    auto made = std::make_unique<Screen>(player);
    screen = made.get();
    return made;
}

// The party rooms, the guild and the messenger, which come and go with the hero.
struct Company : VorxenUIForCEGUI::IPartyGUI, VorxenUIForCEGUI::IGuildGUI, VorxenUIForCEGUI::ICommunityRelay {
    // The calls are written one after another into a single string, so a test can check their
    // order as well as their number.
    void SetServer(const std::wstring& host, int port) override { notes += Format(L"rooms at %s %d, ", host, port); }
    void SetCharacter(const TeamMember& hero) override { notes += hero.CharacterName + L" comes, "; }
    void DisconnectGuildChat() override { notes += L"leaves the guild's chat, "; }
    void ResetMessenger() override { notes += L"and the messenger, "; }

    std::wstring notes;
};

// Besides the server and the session that Game brings, the fixture is the lobby's IJourney, so the
// answers to a join arrive in its own overrides.
class LobbyTest : public testing::Test, protected Tests::Game, IJourney {
protected:
    using Tests::Game::Lose;

    LobbyTest() {
        // The practice server has a port of its own choosing; the lobby finds it through the
        // settings, so this must be there before anybody logs in.
        Config::ConfigInstance().Set(L"loginInfo", L"gatewayPort", std::to_wstring(server.lobby.GetPort()));
        lobby.Show();
    }

    bool LogIn() {
        // Without this the page of an earlier log-in would fulfil the condition below before
        // anything was sent.
        screen->page = Page::SelectServer;
        screen->player.Auth(1, L"tester", "secret");
        return Comes([] { return screen->page == Page::SelectCharacter && screen->waiting.empty(); });
    }

    void LogInWithCharacter() {
        // Made directly at the server, so that the lobby learns of the hero from the list it
        // receives, as it would of an old one.
        server.characters.Create(L"tester", L"Ori", Constants::Vire);
        ASSERT_TRUE(LogIn());
        screen->player.SelectCharacter(L"Ori");
        ASSERT_TRUE(Comes([&] { return screen->page == Page::SelectSquare && !session.squares.empty(); }));
    }

    void LogOut() {
        screen->player.Terminate();
        EXPECT_TRUE(Comes([] { return screen->page == Page::SelectServer && screen->waiting.empty(); }));
        // The page alone doesn't prove it: the connection has to be closed as well.
        EXPECT_FALSE(screen->player.IsConnected());
    }

    // What the player is told about the wish.
    std::wstring Ask(const std::function<void()>& wish) {
        wish();
        // The waiting text has to stand before the first poll, and be gone when the answer is
        // there. The message must have been empty before the wish, or the wait ends with the old
        // one.
        EXPECT_NE(screen->waiting, L"");
        EXPECT_TRUE(Comes([] { return !screen->message.empty(); }));
        EXPECT_EQ(screen->waiting, L"");
        return screen->TakeMessage();
    }

    std::wstring Join(const Destination& destination) {
        // Cleared before the wish, since a refusal may come from the lobby itself while Join still
        // runs.
        answer.clear();
        lobby.Join(destination);
        EXPECT_TRUE(Comes([&] { return !answer.empty(); }));
        return answer;
    }

    void GoTo(const Destination& destination) override { lobby.Join(destination); }
    void Admitted(const StageServer& stage) override {
        // An admission counts only if it leads to the practice server's stage port and brings a
        // key; otherwise the test reads "nowhere" and fails in its comparison.
        answer = stage.port == server.stage.GetPort() && !stage.key.empty() ? L"admitted" : L"nowhere";
    }
    bool Refused(const std::wstring& text, bool forNow) override {
        Tests::Read(text);
        isRefusedForNow = forNow;
        // The same cut as in Screen::Take, so the tests can compare bare names here too.
        answer = text.substr(text.rfind(L'.') + 1, text.size() - text.rfind(L'.') - 2);
        // Tells the lobby whether the journey goes on to another stage by itself;
        // EveryRefusedWishHasItsMessage tries both answers.
        return triesAgain;
    }
    void AdmittedToPvp(const std::string&, int port, const std::wstring&) override {
        notes += port == server.pvp.GetPort() ? "pvp, " : "nowhere, ";
    }
    // Goes to the same place as the lobby's own messages, so a test finds a lost connection in
    // screen->message.
    void LobbyLost(const std::wstring& text) override { screen->ShowMessageBox(text, ILobbyGUI::MsgType::Error); }
    void ShowStageNotice(const std::wstring& text) override { notes += "notice " + StringUtil::ToUtf8(text) + ", "; }

    std::wstring answer;
    bool isRefusedForNow = false, triesAgain = false;
    std::string notes; // what the module is asked for
    Company company;
    // Company and these three stand before the lobby, so they exist when it is built and are
    // destroyed after it.
    VorxenUIForCEGUI::Serving<VorxenUIForCEGUI::IPartyGUI> party{company};
    VorxenUIForCEGUI::Serving<VorxenUIForCEGUI::IGuildGUI> guild{company};
    VorxenUIForCEGUI::Serving<VorxenUIForCEGUI::ICommunityRelay> messenger{company};
    Lobby3 lobby{L"lobby", system, *this, MakeScreen};
};

}

TEST_F(LobbyTest, APlayerGoesFromTheLogInToASquare) {
    // Listens from before the log-in, as the last check searches everything that was logged on the
    // way for the password.
    Tests::LogLines log;
    EXPECT_TRUE(screen->shown);
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(session.characterSlots, 8);
    EXPECT_EQ(session.serverCode, 1);
    const auto& chosen = MirvoBase::DisplayDatabase::Instance().ServerTable.at(1);
    // Only the end is compared, because other notes may stand before it.
    EXPECT_TRUE(company.notes.ends_with(Format(L"rooms at %s %d, ", chosen.PartyServerAddr, chosen.PartyServerPort)));
    EXPECT_TRUE(session.passwordDigest.starts_with("5ebe2294")) << "of \"secret\"";
    EXPECT_TRUE(session.characters.empty());
    auto& lessons = MirvoBase::DisplayDatabase::Instance().TutorialInfoTable;
    // Lessons are remembered by the hero's name, so a new hero would inherit those of a deleted
    // one unless creating him clears them.
    lessons.SetTutorialComplete(L"Ori", lessons.Basic, 1); // a deleted hero of that name
    screen->player.CreateCharacter(L"Ori", Constants::Vire);
    ASSERT_TRUE(Comes([&] { return session.characters.size() == 1; }));
    EXPECT_FALSE(lessons.IsTutorialComplete(L"Ori", lessons.Basic, 1));
    EXPECT_EQ(session.characters[0].ClassType, Constants::Vire);
    // Forgets what the log-in wrote, so that the next comparison sees the choice of the hero
    // alone.
    company.notes.clear();
    screen->player.SelectCharacter(L"Ori");
    ASSERT_TRUE(Comes([&] { return screen->page == Page::SelectSquare && !session.squares.empty(); }));
    EXPECT_EQ(session.hero.name, L"Ori");
    EXPECT_TRUE(std::filesystem::exists("ScreenShots/Ori"));
    EXPECT_EQ(std::exchange(company.notes, L""), L"Ori comes, ");

    EXPECT_EQ(Join({Destination::NewStage, L"ember", {StringUtil::Hash(L"NormalScenario"), 0}}), L"admitted");
    EXPECT_EQ(Join({Destination::Square, session.squares[0].Name}), L"admitted");
    EXPECT_EQ(session.hero.square, session.squares[0].Name);
    // Changed at the server alone. Hiding and showing the lobby must make it ask for the list
    // again, or the client keeps the old level.
    server.characters.Find(L"Ori")->Info.Level = 5;
    lobby.Hide();
    lobby.Show();
    EXPECT_TRUE(Comes([&] { return session.characters[0].Level == 5; })) << "what he has become meanwhile";

    screen->player.QuitSelectStage();
    ASSERT_TRUE(Comes([] { return screen->page == Page::SelectCharacter; }));
    EXPECT_EQ(company.notes, L"leaves the guild's chat, and the messenger, ");
    screen->player.DeleteCharacter(L"Ori");
    ASSERT_TRUE(Comes([&] { return session.characters.empty(); }));
    EXPECT_EQ(session.hero.name, L"");
    LogOut();
    // Leaving by one's own wish mustn't be reported as a lost connection.
    EXPECT_EQ(screen->message, L"") << "as he wished";
    EXPECT_EQ(log.Count(L"secret") + log.Count(L"5ebe2294"), 0) << "the password and its digest stay out of the log";
}

TEST_F(LobbyTest, TheThemePlaysOnlyHere) {
    system.audio->LoadSoundGroup(L"Sounds/Music.xml");
    // The second true shows the lobby twice in a row: the count must stay at one, so the theme
    // isn't started on top of itself. Hiding brings it to zero.
    for (bool shown : {true, true, false, true}) {
        shown ? lobby.Show() : lobby.Hide();
        EXPECT_EQ(system.audio->CountPlaying(L"Bgm.Theme_MainTheme_GuideVocal"), shown);
    }
}

TEST_F(LobbyTest, NothingOfAHeroOrAnAccountIsLeftForTheNext) {
    for (const wchar_t* name : {L"Ori", L"Eno"}) server.characters.Create(L"tester", name, Constants::Vire);
    ASSERT_TRUE(LogIn());
    auto choose = [&](const wchar_t* name) {
        screen->player.SelectCharacter(name);
        // The page is already SelectSquare when a second hero is chosen, so the end of the waiting
        // is what tells that the choice was answered.
        return Comes([] { return screen->page == Page::SelectSquare && screen->waiting.empty(); });
    };
    ASSERT_TRUE(choose(L"Ori"));
    // Planted by hand, so that the following choices show which of them are kept and which are
    // cleared.
    session.presentCount = 1;
    session.hero.pendingLetter = 5;
    session.hero.unreadWhispers = {{L"Pim", L"meet me at the gate"}};
    // Choosing the same hero again must not throw away what belongs to him.
    ASSERT_TRUE(choose(L"Ori"));
    EXPECT_EQ(session.hero.unreadWhispers.size(), 1u);
    // A reference into the session's list. It is read again after the update, which therefore has
    // to change the entry in place and not build the list anew.
    const TeamMember& ori = *std::ranges::find(session.characters, L"Ori", &TeamMember::CharacterName);
    TeamMember grown = ori;
    grown.Level = 9;
    screen->refreshes = 0;
    server.lobby.GetSessions().front().Send(FromServer::UpdateCharacter{0, grown});
    EXPECT_TRUE(Comes([&] { return ori.Level == 9 && screen->refreshes; }));
    ASSERT_TRUE(choose(L"Eno"));
    EXPECT_EQ(session.hero.name, L"Eno");
    // Another hero starts with his own values, while the count of presents belongs to the account
    // and stays.
    EXPECT_TRUE(session.hero.pendingLetter == 1 && session.hero.unreadWhispers.empty()) << "he is new";
    EXPECT_EQ(session.presentCount, 1);
    ASSERT_TRUE(choose(L"Ori"));
    EXPECT_FALSE(session.hero.pendingLetter) << "he isn't new any more";

    LogOut();
    // Another account on the same lobby: now the presents are forgotten too, and -1 stands for a
    // count that isn't known yet.
    screen->player.Auth(1, L"guest", "secret");
    EXPECT_TRUE(Comes([&] { return session.account == "guest" && screen->page == Page::SelectCharacter; }));
    EXPECT_EQ(session.presentCount, -1);
    EXPECT_EQ(session.hero.name, L"");
}

TEST_F(LobbyTest, EveryRefusedLogInHasItsMessage) {
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"unknown", L"Lobby_Failed_Login_AccountNotExist"},
        {L"wrong", L"Lobby_Failed_Login_PasswordMismatch"},
        {L"deleted", L"Lobby_Failed_Login_DeletedAccount"},
        {L"blocked", L"Lobby_Failed_Login_BlockedAccount"},
        {L"inlobby", L"Lobby_Faield_Login_AlreadyConnectedAtLobby"},
        {L"instage", L"Lobby_Failed_Login_AlreadyConnectedAtStage"},
        {L"failure", L"Lobby_Failed_Login_UnIdentifiedError"},
    };
    // The practice server refuses by the name of the account. After each refusal the connection
    // must be closed, so that the next turn starts from a fresh one.
    for (auto [account, message] : cases) {
        EXPECT_EQ(Ask([&] { screen->player.Auth(1, account, "secret"); }), message);
        EXPECT_FALSE(screen->player.IsConnected());
    }
    screen->player.Auth(1, L"", "secret");
    EXPECT_EQ(screen->TakeMessage(), L"Lobby_Login_NoAccount");
    EXPECT_TRUE(LogIn());
}

TEST_F(LobbyTest, AnOutdatedClientReadsWhyItsConnectionEnds) {
    ASSERT_TRUE(LogIn());
    // Sent by the server after a good log-in. The message must name the reason, not just the loss
    // of the connection that follows it.
    server.lobby.GetSessions().front().Send(FromServer::Head{true, DateTime::Now()});
    ASSERT_TRUE(Comes([] { return !screen->player.IsConnected(); }));
    EXPECT_EQ(screen->TakeMessage(), L"Lobby_Error_DiffientClientVersion");
}

TEST_F(LobbyTest, EveryRefusedWishHasItsMessage) {
    LogInWithCharacter();
    // A hero must exist before he can be deleted or selected, so those whose wish the server
    // refuses are made first, each with the name that brings its refusal.
    for (const Refusal& refusal : Practice::Refusals)
        if (refusal.request == Refusal::DeleteCharacter || refusal.request == Refusal::SelectCharacter)
            server.characters.Create(L"tester", refusal.name, Constants::Vire);
    auto create = [](const wchar_t* name) { screen->player.CreateCharacter(name, Constants::Vire); };
    auto remove = [](const wchar_t* name) { screen->player.DeleteCharacter(name); };
    auto select = [](const wchar_t* name) { screen->player.SelectCharacter(name); };
    const struct {
        std::function<void(const wchar_t*)> wish;
        const wchar_t *name, *message;
    } cases[] = {
        {create, L"Ori", L"Lobby_Failed_CreateCharacter_ExistCharacterName"},
        {create, L"Buried", L"Lobby_Failed_CreateCharacter_ExistDeletedCharacterName"},
        {create, L"Rude", L"Lobby_Failed_CreateChracter_WrongCharacterName"},
        {create, L"Failure", L"Lobby_Failed_CreateCharacter"},
        {remove, L"Nobody", L"Lobby_Failed_DeleteCharacter_NotExistingCharacter"},
        {remove, L"Master", L"Lobby_Failed_DeleteCharcater_GuildMasterCouldNotBeDeleted"},
        {remove, L"Member", L"Lobby_Failed_DeleteCharcater_GuildMemberCouldNotBeDeleted"},
        {remove, L"Slow", L"Lobby_Failed_DeleteCharcater_NoResponse"},
        {select, L"Blocked", L"Lobby_Failed_SelectCharacter_Blocked"},
    };
    for (const auto& [wish, name, message] : cases) EXPECT_EQ(Ask([&] { wish(name); }), message);
    // The new entry makes Ori a member at the server, so this refusal comes from the guild's list
    // and not from his name.
    server.characters.GetGuilds().front().Members[L"Ori"] = {};
    EXPECT_EQ(Ask([&] { remove(L"Ori"); }), L"Lobby_Failed_DeleteCharcater_GuildMemberCouldNotBeDeleted");

    // Here the name of the stage decides the refusal. Two names share one message, so an answer is
    // cleared in Join before each wish.
    for (auto [name, message] : {std::pair(L"playing", L"Lobby_Failed_Join_UserAlreadyInGame"),
             {L"exists", L"Lobby_Failed_Join_AlreadyExistingStageName"},
             {L"wrong", L"Lobby_Failed_Join_CannotFoundStageName"},
             {L"nothing", L"Lobby_Failed_Join_CannotFoundStageName"}, {L"locked", L"Lobby_Failed_Join_StageIsLocked"},
             {L"full", L"Lobby_Failed_Join_StageIsFull"}, {L"none", L"Lobby_Failed_Join_UnableToAutodetect"},
             {L"noserver", L"Looby_Failed_Join_ServerNotFound"}, {L"failure", L"Lobby_Failed_Join_UnIdentiedError"}})
        EXPECT_EQ(Join({Destination::OpenStage, name}), message);
    EXPECT_EQ(Join({Destination::Square, L"Nowhere"}), L"Lobby_Failed_Join_CannotFoundStage");
    // A stage that isn't found may be there later, so this refusal is for now; the server's
    // silence, sent below, is not.
    EXPECT_TRUE(isRefusedForNow);
    answer.clear();
    server.lobby.GetSessions().front().Send(FromServer::Join{.Result = FromServer::Join::NoResponse});
    EXPECT_TRUE(Comes([&] { return !answer.empty(); }));
    EXPECT_FALSE(isRefusedForNow);

    for (bool again : {true, false}) {
        triesAgain = again;
        // An empty list shows whether the lobby asked for the squares again. It does so when the
        // journey has given up, and leaves it when the journey tries another stage.
        session.squares.clear();
        Join({Destination::OpenStage, L"full"});
        Settle();
        EXPECT_EQ(session.squares.empty(), again) << "it may be another that has room";
    }
}

TEST_F(LobbyTest, EveryWaitEndsWithAMessage) {
    // In each case one kind of message is spoiled, so that its wait can't end by an answer. The
    // first three have no wish because the log-in itself gets stuck. onTheThreshold marks the
    // waits after which the connection must be gone.
    const struct {
        std::function<void()> lose;
        std::function<void()> wish;
        const wchar_t* waiting;
        float seconds;
        bool onTheThreshold = false;
    } cases[] = {
        {[&] { Lose<ToServer::Head>(); }, {}, L"Connect_Looby_Waiting", 5, true},
        {[&] { Lose<ToServer::Auth>(); }, {}, L"Connect_TryLogin", 15, true},
        {[&] { Lose<FromServer::ListCharacter>(); }, {}, L"Lobby_RecvCharacterList_Waiting", 15, true},
        {[&] { Lose<ToServer::CreateCharacter>(); }, [] { screen->player.CreateCharacter(L"Eno", 0); },
            L"Lobby_CreateCharacter_Waiting", 15},
        {[&] { Lose<ToServer::DeleteCharacter>(); }, [] { screen->player.DeleteCharacter(L"Ori"); },
            L"Lobby_DeleteCharacter_Waating", 15},
        {[&] { Lose<ToServer::SelectCharacter>(); }, [] { screen->player.SelectCharacter(L"Ori"); },
            L"Lobby_SelectCharacter_Waiting", 15},
        {[&] { Lose<ToServer::DeselectCharacter>(); }, [] { screen->player.QuitSelectStage(); },
            L"Lobby_DeSelectCharacter_Waiting", 15, true},
        {[&] { Lose<ToServer::Terminate>(); }, [] { screen->player.Terminate(); },
            L"DisConnect_Lobby_Terminate_Waiting", 5, true},
    };
    server.characters.Create(L"tester", L"Ori", Constants::Vire);
    for (const auto& [lose, wish, waiting, seconds, onTheThreshold] : cases) {
        SCOPED_TRACE(StringUtil::ToUtf8(waiting));
        // A wish needs a player who is logged in, and this has to be done before the message is
        // lost.
        ASSERT_TRUE(!wish || LogIn());
        lose();
        if (wish) wish();
        else screen->player.Auth(1, L"tester", "secret");
        // Lets the steps before the lost message finish, so that the text on the screen is that of
        // the wait in question.
        Settle();
        EXPECT_EQ(screen->waiting, L"$UI.Global.MessageBox." + std::wstring(waiting) + L"$");
        EXPECT_EQ(screen->seconds, seconds);
        // Just short of the limit nothing may happen: of 15 seconds 14.9 have passed. The 0.2
        // further down bring it to 15.1, and the wait ends.
        lobby.UpdateWait(seconds - 0.1f);
        EXPECT_EQ(screen->message, L"");
        // Cleared by hand, so that it is true afterwards only if the lobby shows its page anew.
        screen->shown = false;
        bool deselects = false;
        // Replaces what Lose has set: messages pass untouched from here on, and it is only noted
        // whether the hero is given back to the server.
        server.spoil = [&](std::span<std::byte> data) {
            deselects |= Kesk::Net::Frame{data}.GetTypeId() == Kesk::Net::TypeId<ToServer::DeselectCharacter>;
            return false;
        };
        lobby.UpdateWait(0.2f);
        EXPECT_EQ(screen->TakeMessage(), L"Lobby_TimeOut_DisConnected");
        EXPECT_EQ(screen->waiting, L"");
        EXPECT_EQ(screen->player.IsConnected(), !onTheThreshold) << "or it is logged out for ever";
        EXPECT_EQ(screen->shown, !onTheThreshold) << "the page that he was on";
        // The message is merely on its way when UpdateWait returns; polling brings it past the
        // check.
        Settle();
        EXPECT_TRUE(deselects);
        server.spoil = nullptr;
    }
    EXPECT_TRUE(LogIn());
}

TEST_F(LobbyTest, ALostConnectionLeadsBackToTheLogIn) {
    // Does everything there is to do; gives false when the connection is lost on the way.
    auto play = [&] {
        // Makes one wish and waits until it is fulfilled or a message appears. A message counts as
        // failure, and the chain of && below then leaves out the remaining steps.
        auto step = [&](const std::function<void()>& wish, const std::function<bool()>& done) {
            wish();
            Comes([&] { return !screen->message.empty() || (done() && screen->waiting.empty()); });
            return screen->message.empty();
        };
        // Removes what an interrupted round has left at the server, so that the hero can be
        // created again.
        server.characters.Delete(L"Ori");
        return step([] { screen->player.Auth(1, L"tester", "secret"); },
                   [] { return screen->page == Page::SelectCharacter; }) &&
               step([&] { screen->player.CreateCharacter(L"Ori", 0); }, [&] { return !session.characters.empty(); }) &&
               step([&] { screen->player.SelectCharacter(L"Ori"); }, [&] { return !session.squares.empty(); }) &&
               step(
                   [&] {
                       lobby.Join({Destination::Square, L"Quay"});
                   },
                   [&] { return !answer.empty(); }) &&
               step([] { screen->player.QuitSelectStage(); }, [] { return screen->page == Page::SelectCharacter; }) &&
               step([&] { screen->player.DeleteCharacter(L"Ori"); }, [&] { return session.characters.empty(); });
    };
    int count = 0;
    // The comma counts the message and then gives false, which lets it pass. The undisturbed round
    // tells how many messages there are to cut at.
    server.spoil = [&](auto) { return ++count, false; };
    ASSERT_TRUE(play());
    const int all = count;
    // Guards the loop below: with few or no messages it would pass without having tested much.
    ASSERT_GT(all, 15);
    // One round for each message, cut at the first, the second and so on, so every point of the
    // exchange is tried once.
    for (int last = 1; last <= all; ++last) {
        SCOPED_TRACE(last);
        count = 0;
        // True for this one message ends the connection there. The count goes on past it, so a
        // later message isn't hit again.
        server.spoil = [&](auto) { return ++count == last; };
        answer.clear();
        // The steps take filled squares and a filled answer for success, so leftovers of the last
        // round would end their waits too early.
        session.squares.clear();
        play();
        // If the cut falls on the last messages, play may already be through before the loss is
        // noticed.
        Comes([] { return !screen->message.empty(); });
        EXPECT_EQ(screen->TakeMessage(), L"Lobby_Socket_DisConnectedFromServer");
        EXPECT_EQ(screen->page, Page::SelectServer);
        EXPECT_EQ(screen->waiting, L"");
        EXPECT_FALSE(screen->player.IsConnected());
    }
}

TEST_F(LobbyTest, AServerThatIsNotThereIsReported) {
    // Port 0 lets the system pick a free one. The acceptor lives only to the end of this
    // statement, so afterwards nobody listens there.
    uint16_t port = Kesk::Net::TcpAcceptor(0).GetPort();
    Config::ConfigInstance().Set(L"loginInfo", L"gatewayPort", std::to_wstring(port));
    EXPECT_EQ(Ask([] { screen->player.Auth(1, L"tester", "secret"); }), L"Lobby_Socket_ConnectFailed");
    EXPECT_EQ(screen->page, Page::SelectServer);
}

TEST_F(LobbyTest, WithoutAListTheSettingsNameTheServer) {
    // This form of Auth names no server, so the address has to come from the settings that the
    // constructor wrote.
    screen->player.Auth(L"tester", "secret");
    EXPECT_TRUE(Comes([] { return screen->page == Page::SelectCharacter; }));
}

TEST_F(LobbyTest, SingleModeKnowsOneStage) {
    LogInWithCharacter();
    Config::ConfigInstance().Set(L"single", L"enable", L"1");
    EXPECT_EQ(Join({Destination::Stage, {}, {1, 1}}), L"admitted");
    // The settings outlive the test, so single mode is switched off again for the next.
    Config::ConfigInstance().Set(L"single", L"enable", L"0");
}

TEST_F(LobbyTest, TheServersNewsHaveTheirMessages) {
    using Type = ILobbyGUI::MsgType;
    using FromServer::Error;
    // A Notice or Fatal message leaves the connection standing. With Error the connection ends,
    // the message is that of the loss, and the reason is found in lastWords.
    const struct {
        Error error;
        const wchar_t* message;
        Type type;
        const wchar_t* lastWords = L"";
    } cases[] = {
        {{Error::CafeTimeNotice, L"60"}, L"Lobby_Error_NoticePcRoomTime", Type::Notice},
        {{Error::CafeTimeWarning, L"15"}, L"Lobby_Error_WarnPcRoomTime", Type::Notice},
        {{Error::CafeTimeWarning, L"0"}, L"Lobby_Error_NotEnoughPcRoomTime", Type::Fatal,
            L"Lobby_Error_NotEnoughPcRoomTime"},
        {{5}, L"", Type::Notice},
        {{Error::InvalidCafe}, L"Lobby_Socket_DisConnectedFromServer", Type::Error, L"Lobby_Error_InvalidPCRoom"},
        {{Error::NoCafeAddress}, L"Lobby_Socket_DisConnectedFromServer", Type::Error, L"Lobby_Error_OutOfIpAddress"},
        {{Error::Full}, L"Lobby_Socket_DisConnectedFromServer", Type::Error, L"OutOfCapacity"},
    };
    for (const auto& [error, message, type, lastWords] : cases) {
        // Only the cases that end the connection make a new log-in necessary.
        ASSERT_TRUE(screen->player.IsConnected() || LogIn());
        // One case brings no message at all, so the type of the former one would still be here.
        screen->type = Type::Notice;
        // The newest session is at the back; those of earlier log-ins may still be in the list.
        server.lobby.GetSessions().back().Send(error);
        // Waits a fixed time instead of for a message, because the unknown code must lead to none.
        Settle();
        EXPECT_EQ(screen->TakeMessage(), message);
        EXPECT_EQ(screen->type, type);
        EXPECT_EQ(screen->player.IsConnected(), type != Type::Error);
        EXPECT_EQ(Screen::Take(screen->lastWords), lastWords);
    }
    // The warning has to reach the stage too, with its minutes, since the player may be there and
    // not see the lobby.
    EXPECT_TRUE(notes.starts_with("notice ") && notes.find("15") != notes.npos) << notes;
}

TEST_F(LobbyTest, WhatIsWrittenToOthersReachesTheServer) {
    ASSERT_TRUE(LogIn());
    // These listen at the server's end of the connection, so the texts have been packed, sent and
    // read again before they are compared.
    Kesk::Net::Bindings bindings(server.lobby.GetSessions().front().GetParser());
    std::wstring heard;
    bindings.On<ToServer::Chat>(
        [&](const auto& m) { heard += Format(L"%d %s: %s, ", m.ChatType, m.TargetName, m.Message); });
    bindings.On<ToServer::AddFriend>([&](const auto& m) { heard += L"add " + m.CharacterName + L", "; });
    bindings.On<ToServer::RemoveFriend>([&](const auto& m) { heard += L"remove " + m.CharacterName + L", "; });
    bindings.On<ToServer::FriendMemo>([&](const auto& m) { heard += m.CharacterName + L" is " + m.Memo + L", "; });
    lobby.Whisper(L"Pim", L"hush");
    lobby.OneToOneChat(L"Pim", L"hello");
    lobby.AddFriend(L"Pim");
    lobby.FriendMemo(L"Pim", L"a smith");
    lobby.RemoveFriend(L"Eno");
    // The last wish is waited for; one connection keeps the order, so the others have come before
    // it.
    EXPECT_TRUE(Comes([&] { return heard.ends_with(L"remove Eno, "); }));
    EXPECT_EQ(heard, Format(L"%d Pim: hush, %d Pim: hello, add Pim, Pim is a smith, remove Eno, ",
                         int(Constants::WhisperChat), int(Constants::OneToOneChat)));
}

TEST_F(LobbyTest, EachSignOfLifeIsAnsweredTwice) {
    ASSERT_TRUE(LogIn());
    auto& session = server.lobby.GetSessions().front();
    Kesk::Net::Bindings bindings(session.GetParser());
    int answers = 0;
    // An answer counts only if it brings back the index and the last value as they were sent.
    bindings.On<ToServer::Alive>([&](const auto& m) { answers += m.Index == 7 && m.Value3 == 9; });
    session.Send(FromServer::Alive{7, 0, 0, 9});
    // Lets everything arrive rather than stopping at the second answer, so that a third would be
    // noticed.
    Settle();
    EXPECT_EQ(answers, 2);
}

TEST_F(LobbyTest, OnlyFittingCharactersEnterAChannel) {
    LogInWithCharacter();
    auto& session = server.lobby.GetSessions().front();
    // Changed in the client's list alone, as the lobby compares the levels itself. The local
    // session is the server's, hence this-> for the client's.
    this->session.characters[0].Level = 5;
    // At level 5, Beginners ends one too low at 4 and Masters begins one too high at 6, while
    // Fifth, from 5 to 5, shows that both bounds are included. Tidering names none.
    session.Send(
        FromServer::ListPvpChannels{0, {{L"Tidering"}, {L"Beginners", 1, 4}, {L"Fifth", 5, 5}, {L"Masters", 6, 20}}});
    EXPECT_TRUE(Comes([&] { return this->session.pvpChannels.size() == 4; }));
    for (auto [channel, message] : {std::pair{L"Masters", L"ConnectionFailed_OutOfLevelRange"},
             {L"Beginners", L"ConnectionFailed_OutOfLevelRange"},
             {L"Atlantis", L"ConnectionFailed_NotExistChannelName"}, {L"Fifth", L""}, {L"Tidering", L""}}) {
        answer.clear();
        lobby.JoinPvPChannel(channel);
        // Nothing is polled in between, so these refusals come from the lobby without asking the
        // server.
        EXPECT_EQ(answer, message);
    }
    notes.clear();
    // The request is held back for a moment: after 0.4 seconds nothing may have come of it, after
    // 0.7 it must have been sent and answered, and once only although two channels were accepted.
    lobby.UpdateWait(0.4f);
    Settle();
    EXPECT_EQ(notes, "");
    lobby.UpdateWait(0.3f);
    EXPECT_TRUE(Comes([&] { return notes == "pvp, "; }));

    using FromServer::JoinPvpChannel;
    for (auto [refusal, message] : {std::pair{JoinPvpChannel::AlreadyConnected, L"ConnectionFailed_AlreadyConnected"},
             {JoinPvpChannel::WrongName, L"ConnectionFailed_WrongChannelName"},
             {JoinPvpChannel::NoResponse, L"ConnectionFailed_NoResponse"}}) {
        // Sent without a request, as the practice server wouldn't refuse by itself here. Each text
        // differs from the one before, so the old answer can't pass for the new.
        session.Send(JoinPvpChannel{.Result = refusal});
        EXPECT_TRUE(Comes([&, text = message] { return answer == text; })) << StringUtil::ToUtf8(message);
    }
}

}
