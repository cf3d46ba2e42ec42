/*
 * Plays the lobby as a player would, with clicks, keys and the wheel on a drawn screen, and checks
 * the pages, the pictures and the requests that come out. The fixture is also the listener of the
 * lobby, so a request such as a log-in ends up as text in heard instead of going to a server. What
 * a server would tell goes the other way: Know writes it into the session and refreshes the page.
 * The populations of the servers come over a real local connection, which moves on only while Run
 * polls both ends. Skip lets time pass without that exchange, so tests that wait for an answer
 * need Run after it.
 */
#include "Info/InfoDatabase.h"
#include "base/cryption/Encrypt.h"
#include "base/net/NetworkSystem.h"
#include "base/net/TcpAcceptor.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/GUIManager.h"
#include "gui/lobby/ILobbyGUI.h"
#include "net/protocol/Constants.h"
#include "publisher/GarnoManager.h"
#include "runtime/config/Config.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Language.h"
#include "tests/support/Shown.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>
#include <set>
#include <sys/socket.h>
#include <unistd.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Page = ILobbyGUI::PageType;
using MirvoBase::DisplayDatabase, MirvoBase::Info::ServerInfo;

namespace {

// The web page that tells how full the servers are.
class PopulationPage {
public:
    // Called once per frame from the thread that also runs the client, so it must not wait for
    // data. One connection is held at a time: it stays open while there is no answer or no request
    // yet, and a later call goes on with it.
    void Poll() {
        if (socket < 0) socket = acceptor.Accept();
        if (char request[1000];
            socket < 0 || answer.empty() || recv(socket, request, sizeof(request), MSG_DONTWAIT) <= 0)
            return;
        ++requests;
        EXPECT_GT(send(socket, answer.data(), answer.size(), 0), 0);
        // The answer has no length in its header, so closing is what tells the client that it is
        // complete. Resetting the socket to -1 lets the next call accept again.
        close(std::exchange(socket, -1));
    }

    // The port is asked from the acceptor, so the address has to be handed to the lobby after the
    // page exists.
    std::wstring GetAddress() const { return Format(L"http://127.0.0.1:%d/population", acceptor.GetPort()); }

    std::string answer; // none while it is empty
    int requests = 0;

private:
    Kesk::Net::TcpAcceptor acceptor;
    // Below zero while nobody is connected.
    int socket = -1;
};

// The first item of the list ends up in the first equipment slot. The licence level is a whole
// division, so levels 14, 8 and 1 give 2, 1 and 0.
TeamMember MakeHero(const std::wstring& name, int32_t type, uint16_t level, std::vector<const wchar_t*> items) {
    TeamMember hero;
    hero.CharacterName = name;
    hero.ClassType = type;
    hero.Level = level;
    for (const wchar_t* item : items) hero.Equipments.push_back({StringUtil::Hash(item)});
    hero.Licenses = {{StringUtil::Hash(L"NormalScenario"), uint16_t(level / 5)}};
    return hero;
}

// Tests rely on this order: the first hero is the one chosen on a fresh page, and Oriel stands in
// the second row. The Korean name also checks that such letters can be drawn and passed on.
const std::vector<TeamMember> Heroes{
    MakeHero(L"달빛여우", Constants::Vire, 14,
        {L"LanternSpear", L"LanternHelm", L"LanternCuirass", L"LanternGreaves", L"PearlEarring"}),
    MakeHero(L"Oriel", Constants::Duz, 8, {L"SteelSword", L"OakShield"}),
    MakeHero(L"Fenn", Constants::Vazuz, 1, {L"OakBow", L"FoxHood"}),
};

}

// Plays the layer behind the pages: notes what the player asks for.
class LobbyGUITest : public Tests::GuiTest, protected ILobbyGUI::IEventListener {
protected:
    LobbyGUITest() {
        Tests::SetLanguage(L"English");
        // Without the movies a page stands there as soon as ChangePage returns, which nearly all
        // tests below count on. The test of the movies turns them on again.
        Config::ConfigInstance().Set(L"Lobby", L"Flash", L"0");
        GUIManager::Instance().Init(screen.system);
        screen.session = {};
        auto& display = DisplayDatabase::Instance();
        display.ClientInfo.ServerPopulationAddress = web.GetAddress();
        display.ServerTable.clear();
        const wchar_t* names[] = {L"Heron", L"Amber", L"Saltwind", L"Old Kiln", L"Moonrise", L"은하수"};
        // Codes run from 1 to 6 and are also the keys of the table. The population page names
        // servers by these codes, while the shown names come from here.
        for (uint8_t i = 0; i < std::size(names); ++i) {
            ServerInfo& server = display.ServerTable[i + 1u];
            server.Code = i + 1;
            server.DisplayName = names[i];
        }
        // Made last, when the address and the table of servers are in place.
        gui = CreateLobbyGUI(screen.system, *this);
    }

    // Closes open questions while the lobby still exists, since members are destroyed only after
    // this body.
    ~LobbyGUITest() override { screen.widgets->GetMessageBoxManager().HideAll(); }

    // Each round lets the web page answer before the network and the lobby are updated, so an
    // answer can be taken up in the same frame. The loop runs while the time is not used up: 0.02
    // seconds make two frames of 1/60.
    void Run(float seconds) {
        constexpr float Frame = 1 / 60.0f;
        for (float passed = 0; passed < seconds; passed += Frame) {
            web.Poll();
            Kesk::Net::NetworkSystem::Instance().Update(0);
            GUIManager::Instance().Update();
            gui->Update(Frame);
            screen.Run(Frame / 2);
        }
    }

    // Time passes without pictures.
    void Skip(float seconds) {
        // One big step for timers. Neither the web page nor the network gets a turn here, so
        // requests that fall due stay unanswered until the next Run.
        screen.widgets->Update(seconds);
        gui->Update(seconds);
    }

    View At(const std::wstring& path) { return View(&screen.widgets->GetRoot()).At(path); }

    // The window has to exist, as it is dereferenced. The two frames afterwards let the page react
    // and the next windows be laid out.
    void Click(const std::wstring& path) {
        screen.Click(*At(path).Get());
        Run(0.02f);
    }

    // Goes to whatever has the keyboard, which is the input of the question box when one has just
    // opened.
    void Answer(const std::wstring& text) {
        screen.Type(text);
        screen.Press(CEGUI::Key::Return);
    }

    // What the lobby server tells of the account.
    template <class T> void Know(T Session::*member, const std::type_identity_t<T>& value) {
        screen.session.*member = value;
        gui->Refresh();
    }

    // Leaves a picture, and looks for texts that are cut off or not translated.
    void Save(const std::wstring& name) {
        // Lets the layout settle first, so that widths are measured on the finished page.
        Run(0.1f);
        screen.Save(L"lobby-" + name);
        CheckTexts(screen.widgets->GetRoot());
    }

    // Walks down the tree and leaves out hidden windows together with their children, whose texts
    // may be unfinished.
    static void CheckTexts(const CEGUI::Window& window) {
        if (!window.isVisible()) return;
        std::string text = window.getText().c_str();
        // A dollar sign marks a key that was not replaced by words.
        EXPECT_EQ(text.find('$'), text.npos) << text;
        // Asking for a property that a window doesn't have throws, hence the test for its
        // presence. Wrapped texts count as width 0, since they are broken into lines and their
        // full length says nothing.
        bool isWrapped = window.isPropertyPresent("HorzFormatting") &&
                         window.getProperty("HorzFormatting").find("WordWrap") != CEGUI::String::npos;
        float width = text.empty() || isWrapped ? 0 : window.getFont()->getTextExtent(window.getText());
        EXPECT_LE(width, window.getPixelSize().d_width) << text;
        for (size_t i = 0; i < window.getChildCount(); ++i) CheckTexts(*window.getChildAtIdx(i));
    }

    // What stands in the question box, which is closed.
    std::wstring TakeMessage() {
        if (screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount() == 0) return {};
        std::wstring text = GetBoxText();
        screen.Press(CEGUI::Key::F1);
        Run(0.02f);
        return text;
    }

    // With those out of sight, which have no windows.
    size_t CountRows(const std::wstring& path) {
        // Brings the list up to date as before a picture; otherwise it could still have the rows
        // of the data before. The height of the whole content divided by that of one row gives the
        // number, so the rows must be equally high. An empty list has no row to measure and
        // returns early.
        GetScreenEvents().drawing();
        auto& list = dynamic_cast<CEGUI::ItemListbox&>(*At(path).Get());
        if (!list.getItemCount()) return 0;
        return size_t(list.getVertScrollbar()->getDocumentSize() / list.getItemFromIndex(0)->getPixelSize().d_height);
    }

    // Takes messages from the queue up to and including the one that quits, so asking a second
    // time is a new question.
    bool HasQuit() {
        while (auto message = screen.window.PeekMessage())
            if (message->message == WM_QUIT) return true;
        return false;
    }

    // Empties the notes, so the next check sees what came since. Requests are joined without a
    // separator: comparing the whole text also proves that nothing was asked twice.
    std::wstring TakeHeard() { return std::exchange(heard, L""); }

    void Auth(uint8_t server, const std::wstring& account, const std::string& password) override {
        heard += Format(L"log in %d %s %s", server, account, StringUtil::FromUtf8(password));
    }
    void Auth(const std::wstring&, const std::string&) override {}
    void Terminate() override { heard += L"terminate"; }
    // Lets a test decide whether the lobby finds a connection when it opens the page of the
    // servers.
    bool IsConnected() const override { return connected; }
    void CreateCharacter(const std::wstring& name, int32_t type) override {
        heard += Format(L"create %s %d", name, type);
    }
    void DeleteCharacter(const std::wstring& name) override { heard += L"delete " + name; }
    void SelectCharacter(const std::wstring& name) override { heard += L"select " + name; }
    void QuitSelectStage() override { heard += L"quit"; }
    void GoTo(const Destination& destination) override { heard += L"join " + destination.name; }

    PopulationPage web;
    std::wstring heard;
    bool connected = false;
    // Stands last so that it is destroyed first, while the web page and the notes are still there.
    std::unique_ptr<ILobbyGUI> gui;
};

TEST_F(LobbyGUITest, EveryPageInBothLanguages) {
    // Entries end with \b, their parts are separated by \v, and a line break ends the list. The
    // second part is the server's code and the third its population, so server 4 has 13 players'
    // worth and server 6 none.
    web.answer = "HTTP/1.1 200 OK\r\n\r\na\v1\v3\bb\v2\v7\bc\v3\v4\bd\v4\v13\be\v5\v10\bf\v6\v0\b\n";
    Know(&Session::squares,
        {{L"Lantern Quay 1", 1}, {L"Lantern Quay 2", 2}, {L"Lantern Quay 3", 3}, {L"Old Pier", 4}, {L"달빛 광장", 0}});
    Know(&Session::characterSlots, 8);
    Know(&Session::characters, Heroes);
    for (const std::wstring language : {L"English", L"Korean"}) {
        Tests::SetLanguage(language);
        // Pictures are saved for both languages, but the contents are compared with the stored
        // ones in English alone.
        auto show = [&](const std::string& name, const wchar_t* page) {
            Save(StringUtil::FromUtf8(name) + L'-' + language);
            if (language == L"English") ExpectShown(At(page), "lobby-" + name);
        };
        gui->ChangePage(Page::SelectServer);
        // The answer comes over a socket, so the number of frames until it arrives isn't fixed.
        // The bound of 500 rounds keeps a failure from hanging the test.
        for (int i = 0; i < 500 && CountRows(L"LobbyServerSelect/Menu/Servers") < 6; ++i) Run(0.02f);
        show("server", L"LobbyServerSelect");
        Click(L"LobbyServerSelect/Menu/SelectButton");
        screen.Type(L"wren");
        screen.Press(CEGUI::Key::Tab);
        screen.Type(L"tide");
        show("login", L"LobbyServerSelect");
        gui->ChangePage(Page::SelectCharacter);
        show("character", L"LobbyCharacterSelect");
        Click(L"LobbyCharacterSelect/Heroes/CharacterDeleteButton");
        Save(L"delete-" + language);
        // Escape closes the question, so Return reaches the page again. It chooses a hero, which
        // the listener merely notes, and the page stays.
        screen.Press(CEGUI::Key::Escape);
        screen.Press(CEGUI::Key::Return);
        gui->ChangePage(Page::SelectSquare);
        show("square", L"LobbySquareSelect");
        gui->ChangePage(Page::CreateCharacter);
        Click(L"LobbyCharacterMake/MotionButton1");
        Run(0.5f);
        show("make", L"LobbyCharacterMake");
        Click(L"LobbyCharacterMake/CreateButton");
        Save(L"name-" + language);
        // The question must be gone before the next language starts with the server page.
        screen.Press(CEGUI::Key::Escape);
    }
}

// The bar shows the population as a part of 12: 9 gives 0.75 and 3 gives 0.25. At 13 the bar stays
// at 1 with the same colour as at 12, so the word beside it is what tells a full server from a
// crowded one.
TEST_F(LobbyGUITest, AServerIsAsFullAsItsBar) {
    const struct {
        int population;
        const wchar_t *fill, *told;
        float progress;
    } cases[] = {
        {12, L"red", L"Crowded", 1},
        {9, L"loading", L"Busy", 0.75f},
        {6, L"xp", L"Lively", 0.5f},
        {3, L"blue", L"Quiet", 0.25f},
        {13, L"red", L"Full", 1},
    };
    web.answer = "HTTP/1.1 200 OK\r\n\r\n";
    // Gives the cases the codes 1 to 5 in their order. The sixth server isn't mentioned and still
    // gets a row, hence the wait for six rows below.
    for (int code = 1; const auto& server : cases) web.answer += Format("a\v%d\v%d\b", code++, server.population);
    web.answer += '\n';
    gui->ChangePage(Page::SelectServer);
    for (int i = 0; i < 500 && CountRows(L"LobbyServerSelect/Menu/Servers") < 6; ++i) Run(0.02f);
    auto* list = dynamic_cast<CEGUI::ItemListbox*>(At(L"LobbyServerSelect/Menu/Servers").Get());
    for (size_t row = 0; const auto& [population, fill, told, progress] : cases) {
        // Rows follow the codes, so row 0 belongs to the first case.
        const View server = list->getItemFromIndex(row++), bar = server.At(L"/ProgressBar");
        EXPECT_EQ(bar.GetProperty(L"FillImage"), L"Mirvo/fill-" + std::wstring(fill)) << population;
        EXPECT_FLOAT_EQ(dynamic_cast<CEGUI::ProgressBar*>(bar.Get())->getProgress(), progress) << population;
        EXPECT_EQ(server.At(L"/Mark").GetText(), told) << population;
    }
}

TEST_F(LobbyGUITest, EachButtonAndADoubleClickLeadOn) {
    // A double click goes by the clock, and its first press may load a figure.
    CEGUI::System::getSingleton().getDefaultGUIContext().setMouseButtonMultiClickTimeout(60);
    Know(&Session::squares, {{L"Lantern Quay 1", 1}, {L"Lantern Quay 2", 1}});
    Know(&Session::characterSlots, 8);
    Know(&Session::characters, Heroes);
    // Opens the page anew for each button, since the button before has led away from it.
    auto press = [&](Page page, const wchar_t* button) {
        gui->ChangePage(page);
        Click(button);
    };
    press(Page::SelectCharacter, L"LobbyCharacterSelect/Heroes/CharacterMakeButton");
    EXPECT_TRUE(GetScreen().Find(L"LobbyCharacterMake"));
    press(Page::SelectCharacter, L"LobbyCharacterSelect/Heroes/LeftButton");
    EXPECT_TRUE(GetScreen().Find(L"LobbyServerSelect"));
    press(Page::SelectCharacter, L"LobbyCharacterSelect/RightButton");
    EXPECT_EQ(TakeHeard(), L"select " + Heroes[0].CharacterName);

    // Uses the second row because the first is already chosen: a double click that confirmed the
    // old choice without moving it would be noticed. No frame runs between the two presses.
    auto doubleClick = [&](Page page, const wchar_t* list) {
        gui->ChangePage(page);
        // Rows get their windows here, and the click needs one to aim at.
        GetScreenEvents().drawing();
        const CEGUI::Window* second = dynamic_cast<CEGUI::ItemListbox*>(At(list).Get())->getItemFromIndex(1);
        for (int click = 0; click < 2; ++click) screen.Click(*second);
    };
    doubleClick(Page::SelectCharacter, L"LobbyCharacterSelect/Heroes/CharacterList");
    EXPECT_EQ(TakeHeard(), L"select Oriel");
    doubleClick(Page::SelectSquare, L"LobbySquareSelect/Squares/ServerList");
    EXPECT_EQ(TakeHeard(), L"join Lantern Quay 2");
    doubleClick(Page::SelectServer, L"LobbyServerSelect/Menu/Servers");
    Click(L"LobbyServerSelect/MirvoLoginWindow/ConnectButton");
    // Nothing was typed, so the account and the password are empty and the two spaces of the
    // format remain. The 2 shows that the double click chose the second server.
    EXPECT_EQ(TakeHeard(), L"log in 2  ");
}

TEST_F(LobbyGUITest, PagesStandInTheMiddleOfAnyScreenAndCoverIt) {
    Know(&Session::squares, {{L"Lantern Quay 1", 1}});
    Know(&Session::characterSlots, 8);
    Know(&Session::characters, Heroes);
    // The sizes have the ratios 5:4, 16:9 and 4:3, so there is room to spare at different sides.
    for (auto [width, height] : {std::pair(1280, 1024), {1920, 1080}, {1024, 768}}) {
        screen.Resize(width, height);
        // Stops here on a wrong size, as the pixels read below would lie elsewhere or outside.
        ASSERT_EQ(screen.GetPixels().size(), size_t(width * height));
        for (auto [page, name] :
            {std::pair(Page::SelectServer, L"LobbyServerSelect"), {Page::SelectCharacter, L"LobbyCharacterSelect"},
                {Page::SelectSquare, L"LobbySquareSelect"}, {Page::CreateCharacter, L"LobbyCharacterMake"}}) {
            gui->ChangePage(page);
            Run(0.02f);
            screen.Save(Format(L"lobby-%d-%s", width, name));
            Math::Rect area = At(name).GetArea();
            // For a centred page the two edges add up to the width: from 128 to 1152 on a screen
            // of 1280 gives 1280. The sum doubles an offset, so 1.5 allows the page to be off by
            // 0.75.
            EXPECT_NEAR(area.left + area.right, GetScreen().GetSize().x, 1.5);
            EXPECT_NEAR(area.top + area.bottom, GetScreen().GetSize().y, 1.5);
            // A black corner would mean that the backdrop doesn't reach it. The mask drops the top
            // byte, so that just the colour counts.
            for (uint32_t corner : {screen.GetPixel(0, 0), screen.GetPixel(width - 1, height - 1)})
                EXPECT_NE(corner & 0xFFFFFF, 0u);
        }
        // The button is clicked at each size, which shows that the mouse is still matched to the
        // picture after resizing.
        gui->ChangePage(Page::SelectServer);
        screen.Click(*At(L"LobbyServerSelect/QuitButton").Get());
        EXPECT_TRUE(HasQuit()) << width;
    }
}

TEST_F(LobbyGUITest, APlayerLogsInAtAServerThatIsNotFull) {
    // Server 1 is over the limit of 12 and thus full, server 2 has room, and the 99 of server 3
    // marks it as closed, which takes its row away.
    web.answer = "HTTP/1.1 200 OK\r\n\r\na\v1\v13\bb\v2\v5\bc\v3\v99\b\n";
    gui->ChangePage(Page::SelectServer);
    // Counted before any frame has run, so no answer can have come yet.
    EXPECT_EQ(CountRows(L"LobbyServerSelect/Menu/Servers"), 4u);
    Run(0.3f);
    EXPECT_EQ(CountRows(L"LobbyServerSelect/Menu/Servers"), 5u) << "all but the closed one";
    auto* list = dynamic_cast<CEGUI::ItemListbox*>(At(L"LobbyServerSelect/Menu/Servers").Get());
    for (auto [row, color] : {std::pair(0, L"Mirvo/fill-red"), {1, L"Mirvo/fill-xp"}})
        EXPECT_EQ(View(list->getItemFromIndex(row)).At(L"/ProgressBar").GetProperty(L"FillImage"), color);
    // The first row is chosen from the start, and Return on it has to end in a refusal instead of
    // the log-in.
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeMessage(), L"This server is full right now. Please choose another.");

    screen.Press(CEGUI::Key::ArrowDown);
    screen.Press(CEGUI::Key::Return);
    EXPECT_FALSE(At(L"LobbyServerSelect/Menu").IsVisible()) << "the log-in takes its place";
    screen.Type(L"wren");
    screen.Press(CEGUI::Key::Tab);
    screen.Type(L"secret");
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"log in 2 wren secret");
    // Typed straight after the first attempt, without going to the field or wiping it. Had the old
    // password stayed, "secretother" would be heard.
    screen.Type(L"other");
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"log in 2 wren other") << "in place of the one that was refused";

    // This server stays chosen, also when it has just closed.
    web.answer = "HTTP/1.1 200 OK\r\n\r\na\v1\v5\bb\v2\v99\b\n";
    // The second in one step makes the servers due to be asked again, and the frames after it
    // carry the request and the new answer.
    Skip(1);
    Run(0.1f);
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"log in 2 wren other");

    // The way back, and nothing is left in the fields.
    screen.Press(CEGUI::Key::Escape);
    // Two of the six are missing now: server 2 has just closed, and server 3 is still closed
    // although the newest answer doesn't mention it.
    EXPECT_EQ(CountRows(L"LobbyServerSelect/Menu/Servers"), 4u);
    Click(L"LobbyServerSelect/Menu/SelectButton");
    Click(L"LobbyServerSelect/MirvoLoginWindow/BackButton");
    Click(L"LobbyServerSelect/Menu/SelectButton");
    Click(L"LobbyServerSelect/MirvoLoginWindow/ConnectButton");
    // The chosen server has gone from the list, so the choice is back at the first one. The empty
    // account and password show that leaving the window wiped them.
    EXPECT_EQ(TakeHeard(), L"log in 1  ");
    // With a connection the page skips the choice of a server and goes to the publisher's log-in,
    // which isn't initialized here, so the lobby gives up the connection.
    connected = true;
    gui->ChangePage(Page::SelectServer);
    EXPECT_EQ(TakeHeard(), L"terminate") << "its publisher's service is missing";
    GarnoManager::GarnoManager& publisher = GarnoManager::GarnoManager::Instance();
    // The manager is shared by the whole program, so this flag is put back further down.
    publisher.isInitialized = true;
    // The order matters: the last round leaves the log-out button visible for the click that
    // follows.
    for (bool isLoginOff : {false, true}) { // else who leaves the publisher's log-in leaves the game
        publisher.isLoginOff = isLoginOff;
        gui->ChangePage(Page::SelectServer);
        EXPECT_EQ(At(L"LobbyServerSelect/LogOutButton").IsVisible(), isLoginOff);
    }
    Click(L"LobbyServerSelect/LogOutButton");
    EXPECT_EQ(TakeHeard(), L"terminate");
    publisher.isInitialized = false;
    screen.Click(*At(L"LobbyServerSelect/QuitButton").Get());
    EXPECT_TRUE(HasQuit());
}

// A bad answer must not stop the regular asking. The answers lack a population, are no HTTP at
// all, or list no servers; the last one is good and has to be taken up after them.
TEST_F(LobbyGUITest, TheServersAreAskedAgainWhateverThePageAnswers) {
    const std::string ok = "HTTP/1.1 200 OK\r\n\r\n";
    gui->ChangePage(Page::SelectServer);
    Run(0.2f);
    // The page has no answer to give yet, so the first request is still open when the page is
    // opened a second time.
    gui->ChangePage(Page::SelectServer); // while it waits for the answer
    for (const std::string& answer : {ok + "a\v1\b", std::string("nonsense"), ok, ok + "a\v1\v13\b"}) {
        web.answer = answer;
        // Counting starts over, so that a request left from the round before can't pass for a new
        // one.
        web.requests = 0;
        Skip(1);
        Run(0.1f);
        EXPECT_GT(web.requests, 0) << answer;
    }
    // The full server proves that the last answer was read, not just fetched.
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeMessage(), L"This server is full right now. Please choose another.");

    // The button is blocked for half of the period between two requests. Here that half is over
    // within 0.6 seconds.
    Click(L"LobbyServerSelect/Menu/RefreshButton");
    EXPECT_TRUE(At(L"LobbyServerSelect/Menu/RefreshButton").Get()->isDisabled());
    Skip(0.6f);
    EXPECT_FALSE(At(L"LobbyServerSelect/Menu/RefreshButton").Get()->isDisabled());

    // Two steps without any exchange, after which the period is longer: the same 0.6 seconds are
    // no longer enough to free the button.
    for (int i = 0; i < 2; ++i) Skip(1);
    gui->ChangePage(Page::SelectServer);
    Click(L"LobbyServerSelect/Menu/RefreshButton");
    Skip(0.6f);
    EXPECT_TRUE(At(L"LobbyServerSelect/Menu/RefreshButton").Get()->isDisabled()) << "half of a long period";
}

TEST_F(LobbyGUITest, HeroesAreChosenAndDeleted) {
    Know(&Session::characterSlots, 3);
    Know(&Session::characters, {Heroes[0], Heroes[1]});
    gui->ChangePage(Page::SelectCharacter);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Heroes/Count").GetText(), L"2 / 3");
    // The spear is the first item in the hero's list, so it fills slot 0.
    const View spear = At(L"LobbyCharacterSelect/Equipment/Slot0");
    EXPECT_EQ(spear.GetProperty(L"TooltipText"), L"Lantern Spear");
    EXPECT_EQ(spear.GetProperty(L"SlotImage"), L"Mirvo/slot-rare");
    screen.Press(CEGUI::Key::ArrowDown);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), L"Oriel");
    Run(0.02f);
    ExpectShown(At(L"LobbyCharacterSelect"), "lobby-second-hero");

    // The wheel does the same over a row, as long as all fit.
    auto rowTop = [&] {
        GetScreenEvents().drawing();
        auto* list = dynamic_cast<CEGUI::ItemListbox*>(At(L"LobbyCharacterSelect/Heroes/CharacterList").Get());
        return list->getItemFromIndex(1)->getUnclippedOuterRect().get().top();
    };
    // Ten below the top lies within the second row, where the wheel has to act.
    screen.MoveMouse(120, int(rowTop()) + 10);
    screen.TurnWheel(1);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), Heroes[0].CharacterName);
    screen.TurnWheel(-1);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), L"Oriel");
    // Twenty places don't fit, so the same turn now scrolls: the second row moves up and the top
    // gets smaller.
    Know(&Session::characterSlots, 20);
    float top = rowTop();
    screen.TurnWheel(-1);
    EXPECT_LT(rowTop(), top);
    Know(&Session::characterSlots, 3);

    // Only the exact name deletes the hero.
    for (const wchar_t* typed : {L"oriel", L"Oriel"}) {
        Click(L"LobbyCharacterSelect/Heroes/CharacterDeleteButton");
        Answer(typed);
        EXPECT_EQ(TakeMessage(), heard.empty() ? L"The name doesn't match. Your hero was not deleted." : L"");
    }
    EXPECT_EQ(TakeHeard(), L"delete Oriel");

    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"select Oriel");
    // Set by hand, as no server is there to confirm the chosen hero. The pages take the name from
    // the session.
    screen.session.hero.name = L"Oriel";
    gui->ChangePage(Page::SelectSquare);
    EXPECT_EQ(At(L"LobbySquareSelect/Sign/CharacterName").GetText(), L"Oriel");
    gui->ChangePage(Page::SelectCharacter);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), L"Oriel") << "the last one comes first";

    // A free place leads to a new hero.
    screen.Press(CEGUI::Key::ArrowDown);
    screen.Press(CEGUI::Key::ArrowDown);
    for (auto part : {L"Sign", L"Equipment"}) EXPECT_FALSE(At(L"LobbyCharacterSelect").At(part).IsVisible());
    EXPECT_FALSE(At(L"LobbyCharacterSelect/Heroes/CharacterDeleteButton").IsEnabled());
    screen.Press(CEGUI::Key::Return);
    EXPECT_TRUE(At(L"LobbyCharacterMake"));

    // Nobody is left, or nothing fits.
    gui->ChangePage(Page::SelectCharacter);
    Know(&Session::characters, Heroes);
    // Three heroes fill the three places, so no new one can be made.
    EXPECT_TRUE(At(L"LobbyCharacterSelect/Heroes/CharacterMakeButton").Get()->isDisabled());
    for (int i = 0; i < 2; ++i) screen.Press(CEGUI::Key::ArrowDown);
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"select Fenn");
    Know(&Session::characters, Heroes);
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), L"Oriel") << "back in the last place";
    Know(&Session::characters, {});
    EXPECT_FALSE(At(L"LobbyCharacterSelect/Sign").IsVisible());
    // The number of places comes from outside and is kept within 0 to 100 rows: the largest int
    // must not build endless rows, and a negative one counts as none.
    for (auto [slots, rows] : {std::pair{INT_MAX, 100u}, {-1, 0u}, {0, 0u}}) {
        Know(&Session::characterSlots, slots);
        EXPECT_EQ(CountRows(L"LobbyCharacterSelect/Heroes/CharacterList"), rows);
    }
    // With no rows at all, Return has nothing to choose and must ask for nothing.
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"");
}

TEST_F(LobbyGUITest, AHeroTellsTheFarthestStageThatHeMayEnter) {
    std::vector<TeamMember> heroes = Heroes;
    // The stage is one more than the licence level, up to the last of the episode: 0 leads to
    // stage 1, 2 to stage 3, and 3 stays at 3.
    const std::pair<uint16_t, const wchar_t*> cases[] = {{0, L"1"}, {2, L"3"}, {3, L"3"}}; // the last one has won it
    for (size_t i = 0; i < heroes.size(); ++i) heroes[i].Licenses[0].Level = cases[i].first;
    // One place more than there are heroes, for the empty row that is checked at the end.
    Know(&Session::characterSlots, 4);
    Know(&Session::characters, heroes);
    gui->ChangePage(Page::SelectCharacter);
    Run(0.02f);
    auto* list = dynamic_cast<CEGUI::ItemListbox*>(At(L"LobbyCharacterSelect/Heroes/CharacterList").Get());
    for (size_t i = 0; i < heroes.size(); ++i) {
        const View row = list->getItemFromIndex(i);
        EXPECT_EQ(row.At(L"/License").GetText(), Format(L"Lantern Isles/Ep. 1/Stage %s", cases[i].second));
        EXPECT_TRUE(row.At(L"/Face").GetProperty(L"Image").starts_with(L"Mirvo/portrait-"));
        EXPECT_EQ(row.At(L"/Free").GetText(), L"");
    }
    EXPECT_EQ(View(list->getItemFromIndex(3)).At(L"/Free").GetText(), L"Empty slot");
}

TEST_F(LobbyGUITest, AHeroIsTurnedToHisOtherSides) {
    Know(&Session::characterSlots, 3);
    Know(&Session::characters, Heroes);
    gui->ChangePage(Page::SelectCharacter);
    // A set keeps equal pictures once, so its size is the number of different sides.
    std::set<std::vector<uint32_t>> sides;
    auto look = [&] { // while no time passes, in which he would move
        screen.graphics->GetRasterizer().RenderFrame(true);
        const std::vector<uint32_t> picture = screen.GetPixels();
        sides.emplace(picture.begin() + 1024 * 250, picture.begin() + 1024 * 560);
    };
    Run(0.1f);
    look();
    // One turn to the left shows the second side. The first of the two turns to the right only
    // brings back the front, so it takes both to reach the third side. The clicks go to the screen
    // directly, since Click would let time pass.
    for (auto [button, clicks] : {std::pair(L"MotionChangeLeftButton", 1), {L"MotionChangeRightButton", 2}}) {
        for (int i = 0; i < clicks; ++i)
            screen.Click(*At(L"LobbyCharacterSelect/CharacterDisplayWindow").At(button).Get());
        look();
    }
    EXPECT_EQ(sides.size(), 3u);
}

TEST_F(LobbyGUITest, EachButtonShowsAnotherMotion) {
    gui->ChangePage(Page::CreateCharacter);
    std::set<std::vector<uint32_t>> pictures;
    // The five pictures must differ in pairs. Each motion gets 0.3 seconds to leave the pose that
    // it starts from.
    for (int i = 1; i <= 5; ++i) {
        Click(Format(L"LobbyCharacterMake/MotionButton%d", i));
        Run(0.3f);
        std::vector<uint32_t> picture = screen.GetPixels();
        // Cutting the picture keeps the look of the pressed button from making two equal motions
        // count as different.
        picture.resize(1024 * 700); // the buttons stand below
        pictures.insert(std::move(picture));
    }
    EXPECT_EQ(pictures.size(), 5u);
}

TEST_F(LobbyGUITest, AQuestionGoesWithItsPage) {
    Know(&Session::characterSlots, 3);
    Know(&Session::characters, Heroes);
    // Both questions belong to their page: an answer given after the change would otherwise reach
    // a page that is no longer shown.
    for (auto [page, button] : {std::pair{Page::SelectCharacter, L"LobbyCharacterSelect/Heroes/CharacterDeleteButton"},
             {Page::CreateCharacter, L"LobbyCharacterMake/CreateButton"}}) {
        gui->ChangePage(page);
        Click(button);
        EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 1);
        gui->ChangePage(Page::SelectServer);
        EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 0);
    }
}

TEST_F(LobbyGUITest, BearsAnOddServer) {
    // A negative population must neither break the bar nor the list.
    web.answer = "HTTP/1.1 200 OK\r\n\r\na\v1\v-7\b\n";
    gui->ChangePage(Page::SelectServer);
    // Waits until the request has come, then a little longer so that the answer is read as well.
    for (int i = 0; i < 500 && !web.requests; ++i) Run(0.01f);
    Run(0.1f);
    EXPECT_GT(CountRows(L"LobbyServerSelect/Menu/Servers"), 0u);

    gui->ChangePage(Page::SelectCharacter);
    CEGUI::Window* page = At(L"LobbyCharacterSelect").Get();
    // Opening the page that is already open has to keep its window. Building a new one each time
    // would show up as another pointer.
    for (int i = 0; i < 4000; ++i) gui->ChangePage(Page::SelectCharacter);
    EXPECT_EQ(At(L"LobbyCharacterSelect").Get(), page);

    gui->ChangePage(Page::SelectSquare);
    std::vector<SquareInfo> squares;
    for (int i = 0; i < 2900; ++i) squares.push_back({std::to_wstring(i), 1});
    // First far more rows than fit on the screen, then a list that shrinks to 3, where rows left
    // from before would be counted.
    for (size_t count : {2900, 3}) {
        squares.resize(count);
        Know(&Session::squares, squares);
        EXPECT_EQ(CountRows(L"LobbySquareSelect/Squares/ServerList"), count);
    }
}

TEST_F(LobbyGUITest, ANewHeroNeedsAGoodName) {
    gui->ChangePage(Page::CreateCharacter);
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"Wr en", L"Names can't contain spaces."},
        {L"Wren!", L"That name isn't allowed. Use only letters (A-Z) and numbers."},
        {L"Wre", L"Names must be 4 to 16 characters long."},
        {L"", L"Names must be 4 to 16 characters long."},
    };
    // The name refused last, which the question has to offer again. It starts out empty, as a new
    // question does.
    std::wstring refused;
    // Checks the offered name and removes it, because typing would otherwise add to it.
    auto wipe = [&] {
        View box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
        EXPECT_EQ(box.At(L"/Box/Input").GetText(), refused) << "is offered again";
        box.At(L"/Box/Input").SetText(L"");
    };
    // Pressed once for all the cases: when a refusal is closed, the question comes back by itself.
    Click(L"LobbyCharacterMake/CreateButton");
    for (auto [name, refusal] : cases) {
        wipe();
        refused = name;
        Answer(name);
        EXPECT_EQ(TakeMessage(), refusal);
    }
    // Giving up leaves neither a message nor a request behind.
    screen.Press(CEGUI::Key::Escape);
    Run(0.02f);
    EXPECT_EQ(TakeMessage(), L"");
    EXPECT_EQ(TakeHeard(), L"");

    // The arrow passes over the class that this account can't create, until it has the licence.
    At(L"LobbyCharacterMake/Classes/CharacterSelectPane").Focus();
    for (int i = 0; i < 4; ++i) screen.Press(CEGUI::Key::ArrowDown);
    EXPECT_EQ(At(L"LobbyCharacterMake/Sign/CharacterName").GetText(), L"Lancer");
    // Once the licence is known, one step up lands on the class that was passed over before, which
    // is the 4 in the request below.
    Know(&Session::characterLicenses, {Constants::SlimeCharacter});
    screen.Press(CEGUI::Key::ArrowUp);
    screen.Press(CEGUI::Key::Return);
    wipe();
    // The 18 letters and digits are cut to the allowed 16, so the "12" at the end is lost and no
    // refusal follows.
    Answer(L"Wrenwrenwrenwren12");
    EXPECT_EQ(TakeHeard(), L"create Wrenwrenwrenwren 4");
    screen.session.characterLicenses.clear();
    // Plays the server's reply, in which the new hero has joined the list. The page must pick him
    // by itself, although he isn't in the first row.
    Know(&Session::characterSlots, 3);
    Know(&Session::characters, {Heroes[0], MakeHero(L"Wrenwrenwrenwren", 4, 1, {})});

    Click(L"LobbyCharacterMake/Classes/BackButton");
    EXPECT_EQ(At(L"LobbyCharacterSelect/Sign/CharacterName").GetText(), L"Wrenwrenwrenwren") << "the new one is chosen";
}

TEST_F(LobbyGUITest, ASquareIsJoined) {
    gui->ChangePage(Page::SelectSquare);
    Save(L"no-squares");
    // With an empty list the button must not ask for anything.
    Click(L"LobbySquareSelect/ConnectButton");
    EXPECT_EQ(TakeHeard(), L"");
    // Return without a choice takes the third square and not the two before it, whose numbers are
    // 0 and 4. One step down from there is the one with 7.
    Know(&Session::squares, {{L"Shut Pier", 0}, {L"New Pier", 4}, {L"$Lobby.Quit$", 1}, {L"Old Pier", 7}});
    At(L"LobbySquareSelect/Squares/ServerList").Focus();
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(TakeHeard(), L"join $Lobby.Quit$") << "names of squares are no keys";
    screen.Press(CEGUI::Key::ArrowDown);
    Click(L"LobbySquareSelect/ConnectButton");
    EXPECT_EQ(TakeHeard(), L"join Old Pier");
    Click(L"LobbySquareSelect/Squares/ToCharacterSelect");
    EXPECT_EQ(TakeHeard(), L"quit");
}

TEST_F(LobbyGUITest, TheAccountPageHasAHiddenButton) {
    gui->ChangePage(Page::SelectSquare);
    EXPECT_FALSE(At(L"LobbySquareSelect/ChangePW").IsVisible());

    Tests::TemporaryFolder folder;
    // Stands in for the browser and writes down the address it is called with. Writing to another
    // name and renaming it afterwards means that the file is complete as soon as it can be seen.
    Tests::WriteFile("browser", "#!/bin/sh\necho \"$1\" > part && mv part address\n");
    std::filesystem::permissions("browser", std::filesystem::perms::owner_all);
    Config::ConfigInstance().Set(L"web", L"browser", L"browser");
    Config::ConfigInstance().Set(L"web", L"accountHost", L"account.example");
    Config::ConfigInstance().Set(L"web", L"queryKey", L"twelve marks");
    screen.session.account = "wren";
    screen.session.passwordDigest = "digest";
    Tests::LogLines log;
    // The button is hidden on the page, so the test has to show it before it can be clicked.
    At(L"LobbySquareSelect/ChangePW").SetVisible(true);
    Click(L"LobbySquareSelect/ChangePW");
    // The script runs as a process of its own, so its file is waited for, up to 100 rounds.
    for (int i = 0; i < 100 && !std::filesystem::exists("address"); ++i) Run(0.02f);

    std::wstring address = StringUtil::FromUtf8(Tests::ReadFile("address")),
                 page = L"https://account.example/Change/Mirvochange.aspx?";
    // Stops here on a mismatch, since cutting the beginning off a shorter text would throw.
    ASSERT_TRUE(address.starts_with(page));
    // The last character is the line break that echo adds, and it isn't part of the encrypted
    // query.
    EXPECT_EQ(Cryption::Decrypt(address.substr(page.size(), address.size() - page.size() - 1), "twelve marks"),
        "accountname=wren&passwd=digest");
    // The address carries the account and the digest of its password, so it must not turn up in
    // the log.
    EXPECT_EQ(log.Count(L"Mirvochange"), 0);
    // The configuration is shared with the tests that follow.
    for (const wchar_t* key : {L"accountHost", L"queryKey"}) Config::ConfigInstance().Set(L"web", key, L"");
}

TEST_F(LobbyGUITest, MessagesMayEndTheProgram) {
    Tests::TemporaryFolder folder;
    // Both sections have an entry for a list, but the one in [patcher] is what names the file to
    // delete. The file "kept" shows that the other section is left alone.
    Tests::WriteFile("Patch.ini", "[Other]\r\nLIST=kept\r\n[patcher]\r\nlist=list._\r\n");
    for (const char* file : {"kept", "list._"}) Tests::WriteFile(file, "1");
    const std::pair<ILobbyGUI::MsgType, bool> cases[] = {
        {ILobbyGUI::MsgType::Notice, false}, {ILobbyGUI::MsgType::Error, false}, {ILobbyGUI::MsgType::Fatal, true}};
    // Closing the box is what may end the program, and of these three types just the fatal one
    // does so.
    for (auto [type, quits] : cases) {
        gui->ShowMessageBox(L"$Lobby.Quit$", type);
        screen.Press(CEGUI::Key::F1);
        EXPECT_EQ(HasQuit(), quits);
    }
    // Checked before the last type is shown, so that the deletion can be put down to the version
    // mismatch.
    EXPECT_TRUE(std::filesystem::exists("list._"));
    gui->ShowMessageBox(L"$Lobby.Quit$", ILobbyGUI::MsgType::ClientVersionMismatch);
    EXPECT_EQ(TakeMessage(), L"Quit");
    EXPECT_FALSE(std::filesystem::exists("list._"));
    EXPECT_TRUE(std::filesystem::exists("kept"));

    // The newer box lies on top and is answered first; the older one comes back after it.
    gui->ShowMessageBox(L"first", ILobbyGUI::MsgType::Notice);
    gui->ShowMessageBox(L"second", ILobbyGUI::MsgType::Notice);
    EXPECT_EQ(TakeMessage(), L"second");
    EXPECT_EQ(TakeMessage(), L"first");

    // A new timer box replaces the one before: one box is left, and it goes after its own second
    // and not after the fifteen of the first.
    gui->ShowTimerMessageBox(L"one", 15);
    gui->ShowTimerMessageBox(L"two", 1);
    EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 1);
    Skip(1.1f);
    EXPECT_EQ(screen.widgets->GetMessageBoxManager().GetActiveMessageBoxCount(), 0);
}

TEST_F(LobbyGUITest, StartsWithLogosAndGoesOnWithMovies) {
    // The lobby exists already, so this setting has to be read when it is shown and not when it is
    // made.
    Config::ConfigInstance().Set(L"Lobby", L"Flash", L"1");
    gui->Show();
    Run(0.5f);
    screen.Save(L"lobby-logo");
    // Skips the logos, after which the loading picture takes over until the title page is ready.
    screen.Press(CEGUI::Key::Escape);
    EXPECT_TRUE(GUIManager::Instance().IsLoadingShown());
    Run(0.3f);
    Save(L"title");
    // The page is asked for but comes only after the movie. A tenth of a second is too short for
    // that, and two seconds are enough.
    gui->ChangePage(Page::SelectCharacter);
    Run(0.1f);
    EXPECT_FALSE(View(&screen.widgets->GetRoot()).At(L"LobbyCharacterSelect"));
    Skip(2);
    EXPECT_TRUE(At(L"LobbyCharacterSelect"));
    // Each page differs from the one before, so each change has its movie to play.
    for (auto [page, name] :
        {std::pair(Page::CreateCharacter, L"LobbyCharacterMake"), {Page::SelectCharacter, L"LobbyCharacterSelect"},
            {Page::SelectSquare, L"LobbySquareSelect"}, {Page::SelectCharacter, L"LobbyCharacterSelect"}}) {
        gui->ChangePage(page);
        EXPECT_FALSE(GetScreen().Find(name)) << "a movie leads there";
        Skip(2);
        EXPECT_TRUE(At(name));
        EXPECT_FALSE(CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow())
            << "and leaves it the mouse";
    }
    gui->ChangePage(Page::SelectSquare);
    Skip(2);
    gui->ChangePage(Page::SelectCharacter);
    // Hiding drops the movie and its pictures at once, but the page that it was leading to is
    // remembered for the next Show.
    gui->Hide(); // during the movie
    EXPECT_FALSE(CEGUI::ImageManager::getSingleton().isDefined("HallBackdrop/Picture")) << "its pictures go with it";
    Skip(2);
    EXPECT_FALSE(GetScreen().Find(L"LobbyCharacterSelect")) << "nor does it lead on any more";
    gui->Show();
    Skip(2);
    EXPECT_TRUE(At(L"LobbyCharacterSelect")) << "the lobby comes back with the page it had";
}

TEST_F(LobbyGUITest, AClickBeforeTheFirstPictureSkipsTheLogos) {
    gui->Show();
    // No frame has run since Show, so the click arrives before the logos have been drawn even
    // once.
    screen.Click(500, 500);
    EXPECT_TRUE(GUIManager::Instance().IsLoadingShown());
    Run(0.3f);
    EXPECT_TRUE(At(L"LobbyServerSelect"));
}

TEST_F(LobbyGUITest, PagesDontCoverOtherLayers) {
    gui->ShowMessageBox(L"$Lobby.Quit$", ILobbyGUI::MsgType::Notice);
    // Hiding the lobby takes its message box along, so nothing of it stays above the layers that
    // come next.
    gui->Hide();
    EXPECT_EQ(TakeMessage(), L"");
    // While the lobby is hidden the change is just remembered, and Show then brings up that page.
    gui->ChangePage(Page::SelectServer);
    EXPECT_FALSE(At(L"LobbyServerSelect"));
    gui->Show();
    EXPECT_TRUE(At(L"LobbyServerSelect"));
}

}
