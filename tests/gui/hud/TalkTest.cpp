#include "gui/chat/ChatCommands.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/core/Community.h"
#include "gui/stageguimodule/talk/CChattingEditDlg.h"
#include "gui/stageguimodule/talk/Voices.h"
#include "tests/gui/hud/HudTest.h"
#include "tests/support/Shown.h"

#include <CEGUI/InputEvent.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Constants;

// The community windows, as far as the chat needs them.
struct Company : ICommunityRelay, IPartyGUI, IGuildGUI {
    bool IsBlocked(const std::wstring& name) const override { return blocked.contains(name); }
    // True only if the name was not blocked before, as Unblock is true only if it was. The
    // commands choose their answer by this.
    bool Block(const std::wstring& name) override { return blocked.insert(name).second; }
    bool Unblock(const std::wstring& name) override { return blocked.erase(name); }
    // The set keeps the names sorted, so the list comes in alphabetical order whatever the order
    // of blocking.
    std::vector<std::wstring> GetBlockedList() const override { return {blocked.begin(), blocked.end()}; }
    // False means that the words have not left. Nothing is recorded then, and the chat has to keep
    // them for the next line.
    bool SendPrivate(const std::wstring& name, const std::wstring& text) override {
        if (connected) whispered.push_back(name + L'|' + text);
        return connected;
    }
    // The words come straight back as a line spoken by Ori, as if the relay had returned them. So
    // a line with Ori's name proves that it went through here and not over the stage.
    bool SendRoomChat(const std::wstring& text) override {
        if (connected) roomChat(L"Ori", text);
        return connected;
    }

    void OpenChat(const std::wstring& name) override { talkedTo = name; }
    bool HasGuild() const override { return inGuild; }
    // Also echoes as Ori, which lets a test block the speaker of its own guild lines.
    bool SendGuildChat(const std::wstring& text) override {
        if (connected) chatLine(L"Ori", text);
        return connected;
    }

    // Tests switch these off to play a lost connection or a hero without a guild.
    bool connected = true, inGuild = true;

    std::wstring talkedTo;
    std::set<std::wstring> blocked;
    std::vector<std::wstring> whispered;
};

struct TalkTest : HudTest {
    TalkTest()
        : HudTest({AddObjects, [this](StageGUIBase& gui) {
                       // The chat window is made first, because the line for writing is built on a
                       // reference to it. Its address is kept for the tests on the way.
                       gui.Add<Voices>();
                       gui.Add<CChattingEditDlg>(*(chat = &gui.Add<CChattingDlg>()));
                   }}) {}

    // The first Enter opens the line and the second sends it, so the line must be closed before
    // this is called. If it were open, the first Enter would already send or close it.
    void Write(const std::wstring& line) {
        Press(Event::Enter);
        Type(line);
        Press(Event::Enter);
        Run();
    }
    std::wstring GetLine() const { return At(L"ChattingDlg/ChattingEdit").GetText(); }

    // Stands before the three members that refer to it, so it is built before them and destroyed
    // after them.
    Company company;
    Serving<ICommunityRelay> messenger{company};
    Serving<IPartyGUI> party{company};
    Serving<IGuildGUI> guild{company};
    CChattingDlg* chat = nullptr;
};

TEST_F(TalkTest, WhatPlayersWriteIsShownAsItIs) {
    Enter();
    // Holds a text key, a colour tag and format signs, each of which would change the line if the
    // chat interpreted what players write.
    const std::wstring odd = L"$Chat.Hint$ [colour='FFFF0000'] %s %n";
    Write(odd);
    EXPECT_EQ(lines.back(), state->player.name + L" : " + odd);
    EXPECT_FALSE(gui->IsInputLocked());

    AddPlayer(L"$Chat.Hint$", Beside(150));
    // Without a blank the words can't be wrapped between words, so the row has to be broken inside
    // them.
    Tell(FromServer::Chat{Other, NormalChat, std::wstring(500, L'W')});
    Save(L"hud-odd-chat");
    EXPECT_EQ(lines.back(), L"$Chat.Hint$ : " + std::wstring(500, L'W'));
    for (const std::wstring& row : chat->tabs.GetCurrentList().GetVisibleRows()) EXPECT_LT(row.size(), 30u);

    state->notices.Info(L"Bobby used a Vigil Coin. The fight goes on!");
    Save(L"hud-full-row");
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows().end()[-2], L"Bobby used a Vigil Coin. The fight goes")
        << "a blank beyond the edge would turn the last word into dots";
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows().back(), L"on!");
    // Zero is the top of the list, where the long word of Ws still fills the last row in sight.
    chat->tabs.GetCurrentList().GetRoot().At(L"/ScrollBar").SetValue(0);
    EXPECT_TRUE(chat->tabs.GetCurrentList().GetVisibleRows().back().ends_with(L"WWW")) << "scrolled up";
    const auto inSight = chat->tabs.GetCurrentList().GetVisibleRows();
    state->notices.Info(L"news");
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows(), inSight) << "who reads on isn't disturbed";
    const Math::Vector2 middle = Middle(chat->tabs.GetCurrentList().GetRoot());
    screen.MoveMouse(int(middle.x), int(middle.y));
    // One notch of the wheel moves two rows down, so what was the third row becomes the first.
    screen.TurnWheel(-1);
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows().front(), inSight[2]) << "two rows further";
    Click(At(L"ChattingDlg/ToggleButton"));
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows().back(), L"news") << "without its frame it shows the newest";
    // The parts of the frame need a moment until they are gone.
    Run(0.4f);
    for (const wchar_t* part : {L"Back", L"ChattingTab", L"SettingButton", L"SizeButton"})
        EXPECT_FALSE(At(L"ChattingDlg").At(part).IsVisible());
}

TEST_F(TalkTest, TheLineOpensRemembersAndCloses) {
    Enter();
    Write(L"first");
    Click(At(L"ChattingDlg/EditBoxArea"));
    EXPECT_TRUE(gui->IsInputLocked());
    Press(Event::Up);
    EXPECT_EQ(GetLine(), L"first");
    // A line that was brought back can be changed like one just typed.
    Press(Event::Backspace);
    EXPECT_EQ(GetLine(), L"firs");
    Press(Event::Escape);
    EXPECT_FALSE(gui->IsInputLocked());
    // Tab opens the closed line and closes the open one, and the game's keys are locked only in
    // between.
    Press(Event::Tab);
    EXPECT_TRUE(gui->IsInputLocked());
    Press(Event::Tab);
    EXPECT_FALSE(gui->IsInputLocked());
}

TEST_F(TalkTest, TheArrowKeysGoRoundTheLastFiveLines) {
    Enter();
    // Six lines are written but five are kept, so "a" is forgotten.
    for (auto line : {L"a", L"b", L"c", L"d", L"e", L"f"}) Write(line);
    Press(Event::Enter);
    std::wstring seen;
    for (int key : {Event::Up, Event::Up, Event::Up, Event::Up, Event::Up, Event::Up, Event::Up, Event::Down}) {
        Press(key);
        seen += GetLine();
    }
    // Five times Up goes from f back to b. The sixth stays at b, the seventh goes round to f, and
    // Down from there leads to b again.
    EXPECT_EQ(seen, L"fedcbbfb");
}

TEST_F(TalkTest, TheFirstTabShowsWhatIsTicked) {
    Enter();
    auto shows = [&](const std::wstring& text) {
        return std::ranges::count(chat->tabs.GetCurrentList().GetVisibleRows(), text) == 1;
    };
    // The first pass unticks the last entry of the list and the second ticks it again, so both
    // directions are tested and the setting ends as it began.
    for (bool ticked : {false, true}) {
        Click(At(L"ChattingDlg/SettingButton"));
        if (!ticked) ExpectShown(At(L"ChattingOptionDlg"), "chat-options");
        const Math::Rect list = At(L"ChattingOptionDlg/List").GetArea();
        Click({list.left + 30, list.bottom - 12}); // the last one
        // Removed first, so that a file found afterwards can only come from this press of the OK
        // button.
        std::filesystem::remove("ChattingSetting.b");
        Click(At(L"ChattingOptionDlg/OKButton"));
        EXPECT_TRUE(std::filesystem::exists("ChattingSetting.b")) << "for the next start";
        // Lines from before must not count, since each text has to be there exactly once.
        chat->tabs.Clear();
        state->notices.Info(L"news");
        state->notices.Chat(NormalChat, L"hello");
        // The comparison binds tighter than &&: "hello" must be shown both times, and "news" only
        // while ticked.
        EXPECT_TRUE(shows(L"hello") && shows(L"news") == ticked);
    }
    View list = chat->tabs.GetCurrentList().GetRoot();
    EXPECT_EQ(list.At(L"/Text").GetArea().left, list.GetArea().left);
    EXPECT_LT(list.At(L"/Text").GetArea().right, list.At(L"/ScrollBar").GetArea().left) << "neither covers the other";
}

TEST_F(TalkTest, TheKeysOfALineThatEndsInTheirFrameAreNotTheGames) {
    Enter();
    int opened = 0;
    auto heard = gui->commands[L"Inventory"].Connect([&](const auto&) { ++opened; });
    for (int key : {int(Event::Enter), int(CEGUI::Key::I), int(Event::Enter)}) screen.Press(key);
    EXPECT_EQ(opened, 0);
    screen.Press(CEGUI::Key::I);
    EXPECT_EQ(opened, 1);
}

TEST_F(TalkTest, WhispersAreAnsweredAndTheBlockedAreNotHeard) {
    Enter();
    AddPlayer(L"Pim", Beside(150));
    company.privateMessage(L"Pim", L"hello");
    EXPECT_EQ(lines.back(), L"Pim" + SystemChatText(L"WisperChat_RecvTaget") + L"hello");
    Click(FindText(chat->GetRoot(), lines.back()));
    EXPECT_EQ(company.talkedTo, L"Pim") << "a click on his words opens a chat with him";
    // The answer goes to whoever whispered last, and the plain line after it still goes to him.
    // The unknown command does not, so only two whispers are recorded.
    Write(L"/r and you");
    Write(L"again");
    Write(L"/nonsense");
    EXPECT_EQ(lines.back(), SystemChatText(L"ChattingMessage_UnknownCommand")) << "is no whisper";
    EXPECT_EQ(company.whispered, (std::vector<std::wstring>{L"Pim|and you", L"Pim|again"}));
    Write(L"/w Pom hello");
    // The name comes back in small letters and must still match Pom. Otherwise the next line would
    // begin with his address.
    company.userAbsent(L"pom");
    Press(Event::Enter);
    EXPECT_EQ(GetLine(), L"") << "no more for somebody who isn't there";
    // Closes the empty line, so that the next Enter opens it afresh.
    Press(Event::Enter);

    Press(Event::Enter);
    At(L"ChattingDlg/ChattingEdit").SetText(Locale::LocalizeText(L"$UI.Stage.ChattingCommand.Squelch$ Pim"));
    Press(Event::Enter);
    // Cleared after the command, so that only what Pim says from now on counts: a whisper, a line
    // on the stage and one of the signs that clients pass on as chat.
    lines.clear();
    company.privateMessage(L"Pim", L"hello");
    Tell(FromServer::Chat{Other, NormalChat, L"hello"});
    Tell(FromServer::Chat{Other, NormalChat, L"cinema::show"});
    EXPECT_TRUE(lines.empty());
}

TEST_F(TalkTest, TheListOfTheBlockedIsKeptByCommands) {
    Enter();
    std::wstring told;
    // These commands write to a string of the test instead of the chat window, with a bar after
    // each answer. An empty answer means that the command kept silent.
    ChatCommands commands{[&](const ChatLine& line) { told += line.text + L'|'; }};
    const std::wstring own = state->player.name;
    auto text = [](const wchar_t* key) { return SystemChatText(std::wstring(L"ChattingMessage_") + key) + L'|'; };
    // The cases build on one another and must keep their order. Pim can't be unblocked before he
    // is blocked, the second blocking finds him there already, and the list needs both names. Bo
    // is blocked last but is listed first, as the names are sorted.
    const std::tuple<const wchar_t*, std::wstring, std::wstring> cases[] = {
        {L"Squelch", own, text(L"SquelchMe")},
        {L"Unsquelch", own, text(L"UnsquelchMe")},
        {L"Unsquelch", L"Pim", L"Pim" + text(L"UnsquelchAlready")},
        {L"Squelch", L"Pim", L""},
        {L"Squelch", L"Pim", text(L"SquelchAlready")},
        {L"Squelch", L"Bo", L""},
        {L"SquelchList", L"",
            text(L"SquelchListTitle") + L"Bo" + SystemChatText(L"ChattingMessage_SquelchListSection") + L"Pim|"},
        {L"Unsquelch", L"Pim", L""},
    };
    for (const auto& [command, name, answer] : cases) {
        told.clear();
        commands.handlers[command](name);
        EXPECT_EQ(told, answer) << StringUtil::ToUtf8(command + (L' ' + name));
    }
    // Pim was unblocked by the last case, so only Bo remains.
    EXPECT_EQ(company.blocked, std::set<std::wstring>{L"Bo"});
}

TEST_F(TalkTest, ACommandReachesTheFeatureThatHearsIt) {
    Enter();
    std::wstring heard;
    auto listener = gui->commands[L"Continue"].Connect([&](const std::wstring& rest) { heard = rest; });
    // Written small, the command still reaches "Continue", and the listener gets only what follows
    // the command.
    Write(L"/continue now");
    EXPECT_EQ(heard, L"now");
    auto invited = gui->commands[L"InviteParty"].Connect([&](const std::wstring& name) { heard = name; });
    Write(Locale::LocalizeText(L"$UI.Stage.ChattingCommand.Invite$") + L" Pim");
    EXPECT_EQ(heard, L"Pim");
    // Letting go of the connection ends the listening, so the same command is unknown from here
    // on.
    listener.reset();
    Write(L"/Continue");
    EXPECT_EQ(lines.back(), SystemChatText(L"ChattingMessage_UnknownCommand")) << "where nobody hears it";
}

TEST_F(TalkTest, WhatCouldNotLeaveStandsInTheNextLine) {
    Enter();
    company.connected = false;
    const std::wstring words(70, L'o');
    Write(L"/w Pim " + words);
    EXPECT_EQ(lines.back(), SystemChatText(L"ChattingMessage_Unsent"));
    company.connected = true;
    // The failed whisper comes back with its address and all its words, so another Enter is enough
    // to send it. After that only the address stands in the line.
    Press(Event::Enter);
    EXPECT_EQ(GetLine(), L"/w Pim " + words);
    Press(Event::Enter);
    EXPECT_EQ(company.whispered, (std::vector<std::wstring>{L"Pim|" + words}));
    Press(Event::Enter);
    EXPECT_EQ(GetLine(), L"/w Pim ") << "they have left";
}

TEST_F(TalkTest, WhatIsWrittenBecomesAWhisperAndAnEmptyLineCloses) {
    Enter();
    Press(Event::Enter);
    Type(L"see you");
    // The address is put before what has been typed already, so no word is lost.
    company.startWhisper(L"Pim");
    EXPECT_EQ(GetLine(), L"/w Pim see you");
    // A click into the scene doesn't close a line that holds text.
    screen.Click(500, 300);
    EXPECT_TRUE(At(L"ChattingDlg/ChattingEdit").IsVisible());
    // Here Tab gives the keys back to the line instead of closing it, for the Enter that follows
    // sends the words.
    Press(Event::Tab);
    Press(Event::Enter);
    EXPECT_EQ(company.whispered, (std::vector<std::wstring>{L"Pim|see you"}));

    Write(L"and all others");
    Press(Event::Enter);
    // The line opens with Pim's address in it. Only when that is gone, too, does it count as empty
    // and close at a click.
    At(L"ChattingDlg/ChattingEdit").SetText({});
    Run(0.4f);
    screen.Click(500, 300);
    EXPECT_FALSE(At(L"ChattingDlg/ChattingEdit").IsVisible());
}

TEST_F(TalkTest, ALineThatACinemaInterruptsGoesOn) {
    Enter();
    Press(Event::Enter);
    Type(L"see ");
    // The film hides the HUD and takes the keys away. When it ends, the line must take them again
    // without a click, with its text and the blank at the end still there.
    for (bool cinema : {true, false}) {
        gui->SetHudShown(!cinema);
        state->mission.cinema(cinema);
        EXPECT_EQ(IsTyping(), !cinema);
    }
    Type(L"you");
    EXPECT_EQ(GetLine(), L"see you");
}

TEST_F(TalkTest, WhatTheServerSaysIsReadAndHeard) {
    Enter();
    // The empty string stands for no sound at all. The speaker is 0, so the line must come without
    // a name before it.
    for (auto [type, sound] : {std::pair(SystemChat, L"ServerMessage"), {SystemInfoChat, L"SystemMessage"},
             {ErrorChat, L""}, {GlobalShoutChat, L""}}) {
        // Both are cleared for each kind, or a sound of the one before could pass for this one's.
        lines.clear(), sounds.clear();
        Tell(FromServer::Chat{0, uint16_t(type), L"a storm comes"});
        EXPECT_EQ(lines, std::vector<std::wstring>{L"a storm comes"}) << type;
        EXPECT_EQ(sounds.empty() ? L"" : sounds.back(), sound) << type;
    }
}

TEST_F(TalkTest, InThePartysTabOneTalksToTheParty) {
    Enter();
    // The second tab belongs to the party. A plain line written there goes to the community relay,
    // and so returns as Ori's.
    At(L"ChattingDlg/ChattingTab").ChooseIndex(1);
    Write(L"shall we?");
    EXPECT_EQ(lines.back(), SystemChatText(L"Chatting_Party") + L"Ori : shall we?");
    company.connected = false;
    Write(L"hello?");
    EXPECT_EQ(lines.back(), SystemChatText(L"Party_NotJoined"));
    Write(L"/nonsense");
    // The answer may be wrapped over several rows, so the last row has only to be the end of the
    // line.
    EXPECT_TRUE(lines.back().ends_with(chat->tabs.GetCurrentList().GetVisibleRows().back())) << "it is read here, too";
    AddPlayer(L"Pim", Beside(150));
    Tell(FromServer::Chat{Other, NormalChat, L"lovely evening"});
    // What is said on the stage must not show up among the party's lines.
    for (const std::wstring& row : chat->tabs.GetCurrentList().GetVisibleRows())
        EXPECT_EQ(row.find(L"evening"), row.npos);

    Enter(L"000101");
    // On this stage the tab speaks to the team instead. The line bears the hero's own name and
    // appears although the relay is still disconnected, so it doesn't go through there.
    Key(L"ChattingTabChange");
    Write(L"this way");
    EXPECT_EQ(lines.back(), SystemChatText(L"Chatting_Team") + state->player.name + L" : this way");
}

TEST_F(TalkTest, AGuildIsSpokenToByItsCommandAndThenByEnterAlone) {
    Enter();
    Write(Locale::LocalizeText(L"$UI.Stage.ChattingCommand.Guild$") + L" good evening");
    EXPECT_EQ(lines.back(), SystemChatText(L"Stage_GuildChatFrontMessage") + L"Ori : good evening");
    Press(Event::Enter);
    EXPECT_EQ(GetLine(), L"@ ");
    Type(L"/");
    EXPECT_EQ(GetLine(), L"/") << "a command takes the place of the address";
    // Closes the line without sending, because Write begins by opening it.
    Press(Event::Tab);
    Write(Locale::LocalizeText(L"$UI.Stage.ChattingCommand.Guild$") + L" once more");
    // The line opens with the guild's address in place, so the words typed after it need no
    // command.
    Press(Event::Enter);
    Type(L"all of you");
    Press(Event::Enter);
    EXPECT_EQ(lines.back(), SystemChatText(L"Stage_GuildChatFrontMessage") + L"Ori : all of you");
    // The echo comes from Ori, who is now blocked, so the last line stays the one before.
    company.blocked.insert(L"Ori");
    Write(L"and so on");
    EXPECT_TRUE(lines.back().ends_with(L"all of you"));
    company.connected = false;
    Write(Locale::LocalizeText(L"$UI.Stage.ChattingCommand.Guild$") + L" is anybody there?");
    EXPECT_EQ(lines.back(), SystemChatText(L"ChattingMessage_Unsent"));
    // The connection is still lost, yet the answer names the missing guild. So membership is asked
    // for before anything is sent.
    company.inGuild = false;
    Write(L"and so on");
    EXPECT_EQ(lines.back(), SystemChatText(L"Guild_NotJoinedGuild"));
}

TEST_F(TalkTest, InAMatchShiftTalksToTheTeamAndCallsAreForItOnly) {
    Enter(L"Tidering");
    EXPECT_EQ(std::ranges::count(lines, LabelText(L"PvP_TeamChatHelp")), 1);
    // The key is held while the whole line is written and sent, and only then let go. The next
    // line goes to everybody again.
    Key(L"LShift Pressed");
    Write(L"to the left");
    Key(L"LShift Released");
    EXPECT_EQ(lines.back(), SystemChatText(L"Chatting_Team") + state->player.name + L" : to the left");
    Write(L"good luck");
    EXPECT_EQ(lines.back(), state->player.name + L" : good luck");
    for (bool isBlocked : {false, true}) {
        if (isBlocked) company.blocked.insert(L"Tim");
        lines.clear();
        // A spectator's words come with his name instead of a serial, so blocking has to work by
        // the name alone.
        Tell(FromServer::SpectatorChat{L"Tim", TeamChat, L"well done"});
        EXPECT_EQ(lines, isBlocked ? std::vector<std::wstring>() : std::vector<std::wstring>{L"Tim : well done"});
    }
    for (uint16_t team : {uint16_t(1), uint16_t(2)}) {
        AddPlayer(L"Pim", Beside(100), team);
        lines.clear();
        // Pim's call makes one line when he is of the hero's team 1 and none when he is of team 2.
        Tell(FromServer::Voice{Other, 0, 3});
        EXPECT_EQ(lines.size(), team == 1 ? 1u : 0u);
        Tell(FromServer::DestroyObject{Other});
    }
}

TEST_F(TalkTest, OthersSeeWhoIsWatchingAFilmOrIsWithThePedlar) {
    Enter(L"000101");
    Say(L".give PedlarsBell 1");
    // Fenn is a second player on the practice server. He hears what the hero's client sends to
    // others, while Pim exists only in the client and serves as the one whose signs are received.
    Practice::Player& fenn = Me().stage.Join(Newcomer(L"Fenn"));
    std::vector<std::wstring> told;
    fenn.Hear<FromServer::Chat>([&](const auto& m) {
        // Only the signs are kept, which are told from ordinary chat by their two colons.
        if (m.message.find(L"::") != m.message.npos) told.push_back(m.message);
    });
    Me().stage.Enter(fenn);
    std::tuple<uint32_t, ChatRules::Icon, bool> sign;
    auto heard = state->chat.iconChanged.Connect([&](auto... news) { sign = {news...}; });
    AddPlayer(L"Pim", Beside(150));
    // Each way begins and ends a state on the hero's side. The shop is called by means of the
    // bell, which therefore has to be in his inventory before.
    const std::tuple<ChatRules::Icon, const wchar_t*, std::function<void(bool)>> ways[] = {
        {ChatRules::CinemaIcon, L"cinema", [&](bool begins) { state->mission.cinema(begins); }},
        {ChatRules::RemoteShopIcon, L"remoteshop", [&](bool begins) {
             if (!begins) return state->shop.RequestLeaveShop();
             state->shop.CallRemoteShop(state->inventory.GetItemSlots(StringUtil::Hash(L"PedlarsBell")).at(0));
         }}};
    for (const auto& [icon, word, go] : ways)
        for (bool begins : {true, false}) {
            go(begins);
            Run();
            const std::wstring wanted = Format(L"%s::%s", word, begins ? L"show" : L"unshow");
            EXPECT_EQ(std::exchange(told, {}), std::vector{wanted});
            // Pim shows the same sign twice, but the hero may answer only once. Otherwise two
            // clients could go on answering each other.
            for (int time = 0; time < 2; ++time) Tell(FromServer::Chat{Other, NormalChat, wanted});
            EXPECT_EQ(sign, std::tuple(Other, icon, begins));
            Run();
            // The bool is the number of entries: one answer while the hero's own sign is up, none
            // after it has ended. Exchange empties the list for the next pass.
            EXPECT_EQ(std::exchange(told, {}), std::vector<std::wstring>(begins, wanted)) << "one answer to who is new";
        }
}

TEST_F(TalkTest, TheHeroKeepsHisChatAndNobodyElseGetsIt) {
    Enter();
    company.privateMessage(L"Pim", L"zwieback");
    Click(At(L"ChattingDlg/ToggleButton"));
    for (bool same : {true, false}) {
        // The first pass brings the same hero to another stage and the second brings a different
        // one. The second must find neither the old words nor the hidden frame.
        Enter(L"000101", Veteran(same ? 0 : 1));
        auto rows = chat->tabs.GetCurrentList().GetVisibleRows();
        EXPECT_EQ(Tests::Join(rows).find("zwieback") != std::string::npos, same);
        EXPECT_EQ(At(L"ChattingDlg/EditBoxArea").IsVisible(), !same);
        // The hint about whispering is given once to each hero, not once on each stage.
        EXPECT_EQ(std::ranges::count(lines, SystemChatText(L"Discription_WhisperChat")), same ? 1 : 2)
            << "once for each";
        // The first hero still knows that Pim whispered to him. The second has nobody to answer,
        // so only one whisper is recorded.
        Write(L"/r coming");
    }
    EXPECT_EQ(company.whispered, (std::vector<std::wstring>{L"Pim|coming"}));
}

TEST_F(TalkTest, CommandsAreTypedInThePlayersLanguage) {
    Enter();
    Write(L"/도움말");
    EXPECT_EQ(lines.back(), SystemChatText(L"ChattingMessage_Help"));
    Write(L"/감정표현");
    EXPECT_TRUE(lines.back().starts_with(Locale::LocalizeText(L"$Chat.Emotes$\n/")));
    for (auto [command, type] : {std::pair(L"TradeBuy", TradeBuyChat), {L"TradeSell", TradeSellChat}}) {
        Write(Locale::LocalizeText(Format(L"$UI.Stage.ChattingCommand.%s$", command)) + L" boots");
        // Shows that the server received the line as trade chat, which the line on the screen
        // doesn't tell.
        EXPECT_EQ(screen.session.hero.chatLines.back().type, int(type));
        EXPECT_EQ(lines.back(), state->player.name + L" : boots");
    }
}

TEST_F(TalkTest, TheSixthLineInARowIsRefused) {
    Enter();
    lines.clear();
    // The lines follow each other with hardly any time between them. Five appear, and in place of
    // the sixth comes the refusal.
    for (int i = 0; i < 6; ++i) Write(L"hi");
    EXPECT_EQ(std::ranges::count(lines, state->player.name + L" : hi"), 5);
    EXPECT_EQ(lines.back(), Locale::LocalizeText(L"$UI.Global.Label.NotUseChat$"));
}

TEST_F(TalkTest, EmotesAndServerCommandsSpeakAndTradeStaysInTheSquare) {
    Enter(L"000101");
    std::wstring cheer = state->player.name + L" : " + Locale::LocalizeText(L"$Emote.Cheer.Message$");
    lines.clear();
    sounds.clear();
    Write(L"/" + Locale::LocalizeText(L"$Emote.Cheer$"));
    Write(L"/nonsense");
    Tell(FromServer::Chat{state->player.serial, TradeSellChat, L"boots"});
    Say(L"show festival");
    // Four lines from four steps, but not one from each: the offer of boots leaves none on this
    // stage, and the festival brings both its announcement and a cheer from the hero.
    EXPECT_EQ(lines, (std::vector{cheer, SystemChatText(L"ChattingMessage_UnknownCommand"),
                         Locale::LocalizeText(L"$ServerCommand.Festival$"), cheer}));
    EXPECT_EQ(sounds, std::vector<std::wstring>{L"ServerMessage"});
}

TEST_F(TalkTest, TheWindowGrowsUpwardsAndLetsItsLinesFade) {
    Enter();
    // The grip is pulled far beyond both limits. Towards the upper left the window becomes 200
    // wide and 500 high, towards the lower right 800 wide and 100 high.
    for (auto [to, size] : {std::pair(Math::Vector2{5, 5}, Math::Vector2{200, 500}), {{1020, 760}, {800, 100}}}) {
        Drag(Middle(At(L"ChattingDlg/SizeButton")), to);
        EXPECT_EQ(chat->GetRoot().GetSize(), size) << "there are limits";
    }
    Math::Rect before = chat->GetRoot().GetArea();
    Math::Vector2 grip = Middle(At(L"ChattingDlg/SizeButton"));
    Drag(grip, grip + Math::Vector2{-400, -400});
    EXPECT_FALSE(GetScreen().Find(L"WireframeRect").IsOnScreen());
    // From 800 by 100 the pull makes it 400 by 500. The left and the bottom edge stay, so it grows
    // upwards from where it stands.
    EXPECT_EQ(
        chat->GetRoot().GetArea(), (Math::Rect{before.left, before.bottom - 500, before.right - 400, before.bottom}));
    // A window built now takes over the place and size of this one.
    EXPECT_EQ(CChattingDlg(*gui).GetRoot().GetArea(), chat->GetRoot().GetArea()) << "that of the next stage";
    Write(L"/help");
    Click(At(L"ChattingDlg/SettingButton"));
    Save(L"hud-chat");

    int clicks = 0;
    auto heard = gui->clicked.Connect([&](const WorldClick&) { ++clicks; });
    const Math::Vector2 lines = Middle(chat->tabs.GetCurrentList().GetRoot());
    // While the frame is shown, the window keeps the click for itself and the scene hears nothing.
    Click(lines);
    EXPECT_EQ(clicks, 0);
    Click(At(L"ChattingDlg/ToggleButton"));
    Run(0.4f);
    Click(lines);
    EXPECT_EQ(clicks, 1) << "without its frame it leaves the scene to the mouse";
    state->notices.Info(L"newest");
    // However much time passes, the last line never fades, while the older ones are long gone.
    chat->Update(300);
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows(), std::vector<std::wstring>{L"newest"});

    state->notices.Info(L"newer");
    // The line before has been there for 300 already and still stays for 5 more, so its time to
    // fade starts only when a newer one follows. It is gone at 6.
    chat->Update(5);
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows().size(), 2u) << "there is time to read a line";
    chat->Update(1);
    EXPECT_EQ(chat->tabs.GetCurrentList().GetVisibleRows(), std::vector<std::wstring>{L"newer"});
}

}
