/*
 * Puts a hero into a stage against local servers and offers the steps a player takes there, such
 * as picking a menu entry or answering a box. Arrive logs in to the lobby before it enters the
 * stage. Replies come over real connections, so helpers that depend on one poll with Comes before
 * they act.
 */
#pragma once

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Party.h"
#include "gui/core/GUIManager.h"
#include "gui/guild/GuildGUI.h"
#include "gui/partyguimodule/PartyGUI.h"
#include "gui/stageguimodule/social/AddSocial.h"
#include "layers/StageBase.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Connection.h"
#include "tests/stage/StageTest.h"
#include "tests/support/FindText.h"
#include "tests/support/Language.h"

#include <thread>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A veteran in a stage, logged in to the lobby and both chats.
class SocialTest : public Tests::StageTest {
protected:
    using Text = const std::wstring&;

    static constexpr auto Question = L"MirvoVoteApplicationPrograssPopup";

    static void SetUpTestSuite() { Tests::SetLanguage(L"English"); }

    // The guild chat is found through the server table, so the first entry gets the local ports
    // before its code goes to SetGuildServer. The table must not be empty, as begin() is
    // dereferenced.
    explicit SocialTest(Add features = AddSocial) : StageTest({features}) {
        auto& listed = MirvoBase::DisplayDatabase::Instance().ServerTable.begin()->second;
        listed.GuildServerPort = server.guildChat.GetPort();
        listed.GuildIconSource = Format(L"http://127.0.0.1:%d/guildmark", server.web.GetPort());
        guild->SetGuildServer(listed.Code);
        party->SetServer(L"127.0.0.1", server.partyChat.GetPort());
        eachFrame = [this](float seconds) { party->Update(seconds); };
    }

    // Members die only after this body, so the layer goes while party and guild still exist.
    ~SocialTest() override {
        layer.reset();
        Net::ClientHolder::Instance().GetLobbyClient().Close();
    }

    void Arrive(Text stageId = L"square", int classType = 0) {
        LogIn(classType);
        Enter(stageId, Veteran(classType));
    }

    void LogIn(int classType = 0) {
        Practice::Character& hero = Veteran(classType);
        auto& lobby = Net::ClientHolder::Instance().GetLobbyClient();
        lobby.Connect("127.0.0.1", server.lobby.GetPort(), Practice::VeteranAccount, "x", false);
        auto& sessions = server.lobby.GetSessions();
        // An account on the newest session shows that the server has taken the login; only then is
        // a character selected.
        ASSERT_TRUE(Comes([&] { return !sessions.empty() && !sessions.back().GetAccount().empty(); }));
        lobby.Send(Net::Protocol::Lobby::ToServer::SelectCharacter{hero.Info.CharacterName});
        party->SetCharacter(hero.Describe());
        ASSERT_TRUE(
            Comes([&] { return server.partyRooms.IsPresent(StringUtil::ToUtf8(L'_' + hero.Info.CharacterName)); }));
    }

    // Connections take the time of the machine, not of the game.
    bool Comes(const std::function<bool()>& done) {
        // A failed check sleeps for 2 ms and yields false through the comma, which gives the
        // servers real time to answer.
        return StageTest::Comes(
            [&] { return done() || (std::this_thread::sleep_for(std::chrono::milliseconds(2)), false); }, 30);
    }

    View AwaitText(Text path, Text text) {
        EXPECT_TRUE(Comes([&] { return bool(FindText(At(path), text)); })) << StringUtil::ToUtf8(path + L": " + text);
        return FindText(At(path), text);
    }

    void Choose(Text entry) { Click(FindText(At(L"ContextMenuDlg"), entry)); }
    void Choose(View comboBox, int row) {
        // Measured before the first click, which opens the list at 12 below the top. Rows are 24
        // high from 40 on, so row 2 is hit at 40 + 48 = 88.
        const Math::Rect area = comboBox.GetArea(); // with its list
        for (float below : {12.f, 40 + 24 * float(row)}) Click({area.left + 40, area.top + below});
        EXPECT_EQ(comboBox.GetChoiceIndex(), row);
    }
    void OpenMenuOf(Text name) {
        // Raised directly, without a hit test, so the position need not lie on the player. The
        // player must be present, as the result of FindPlayer is dereferenced.
        gui->clicked(
            {.button = Event::RightButton, .position = {480, 300}, .player = state->objects.FindPlayer(name)->serial});
        Run();
    }

    // Waits for the box, and gives it its main answer.
    void Confirm(Text key, const Locale::Parameters::Values& values = {}) { ConfirmText(Message(key, values)); }
    void ConfirmText(Text part) {
        EXPECT_TRUE(Comes([&] { return GetBoxText().find(part) != part.npos; }))
            << StringUtil::ToUtf8(part + L" / " + GetBoxText());
        Press(Event::F1);
    }

    // The same for a timed question.
    void Agree(Text part) {
        auto isAsked = [&] {
            View popup = gui->GetRoot().Find(Question);
            return popup && popup.At(L"/Textbox").GetText().find(part) != part.npos;
        };
        // Returns when the question stays away, so that nothing is clicked in a popup that isn't
        // there.
        ASSERT_TRUE(Comes(isAsked)) << StringUtil::ToUtf8(part);
        Click(At(Question).At(L"/OkButton"));
    }

    void Answer(Text typed) {
        Type(typed);
        Press(Event::Enter);
    }

    std::unique_ptr<PartyGUI> party = std::make_unique<PartyGUI>();
    std::unique_ptr<GuildGUI> guild = std::make_unique<GuildGUI>();
};

}
