/*
 * Runs a stage layer with its windows against the practice server and checks that commands, keys
 * and server messages end in the right window, chat line or session value. The tests go in by
 * ProcessCommand, by raw keys or by Tell, and read the result from the windows (At), lines and
 * state. A change of stage replaces gui, so whatever hangs on it holds for one stage only.
 */
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/guild/GuildGUI.h"
#include "gui/partyguimodule/PartyGUI.h"
#include "gui/stageguimodule/all/CreateStageGUI.h"
#include "gui/stageguimodule/all/StageScript.h"
#include "layers/StageBase.h"
#include "net/protocol/Errors.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Party.h"
#include "runtime/config/Config.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

#include <CEGUI/InputEvent.h>

namespace Kesk::Vorxen::Mirvo::Layers {

struct WholeStageTest : Tests::StageTest {
    WholeStageTest() : StageTest({GUI::AddAll}) { Config::ConfigInstance().Set(L"Tutorial", L"Enable", L"0"); }
    // layer belongs to the base, which is destroyed after party and guild; it is reset here so
    // that it doesn't outlive them.
    ~WholeStageTest() override { layer.reset(); }

    GUI::PartyGUI party;
    GUI::GuildGUI guild;
};

TEST_F(WholeStageTest, ScriptWordsReachTheirFeatures) {
    Enter();
    auto process = [&](const wchar_t* command, const wchar_t* argument = L"") {
        GUI::ProcessServerText(*gui, command, argument);
        Run();
    };
    std::wstring shops;
    auto heard = gui->commands[L"OpenShopArea"].Connect([&](auto& number) { shops += number; });
    // Only 0 to 8 are shops: -1 and 9 on either side give no command, so the row leaves "08".
    for (auto number : {L"-1", L"9", L"0", L"8"}) process(L"OpenShop", number);
    EXPECT_EQ(shops, L"08");

    Enter(L"000101");
    process(L"Inventory");
    EXPECT_FALSE(At(L"MirvoInventory").IsOnScreen()) << "a key's command is no word of a script";
    for (auto [word, window] :
        {std::pair(L"Rebirth", L"MirvoMessageRevival"), {L"CoinRebirth", L"MirvoMessageRevivalCoin"}}) {
        process(word);
        EXPECT_TRUE(At(window).IsOnScreen());
    }
    process(L"MissionClear");
    EXPECT_TRUE(state->mission.success);
}

TEST_F(WholeStageTest, TheLoadingBarMovesWithEachStep) {
    // Opened before Enter, during which the bar moves.
    Tests::LogLines log;
    Enter(L"000101");
    EXPECT_GT(log.Count(L"UpdateLoading"), 2);
    EXPECT_GT(log.Count(L"UpdateLoading 1.0"), 0);
}

TEST_F(WholeStageTest, AFigureFadesOnlyWhenItsPlayerEntersOrLeavesAShop) {
    Enter();
    uint32_t bram = state->objects.FindPlayer(L"Bram")->serial;
    auto alphaOf = [&](uint32_t serial) { return gui->scene.FindObject(serial)->display->GetAlpha(); };
    auto alpha = [&] { return alphaOf(bram); };
    constexpr uint32_t Pim = 9001, Ada = 9002;
    // Pim comes shopping and Ada with 0 hp: the one must end at alpha 0, the other at 0.3.
    for (uint32_t serial : {Pim, Ada})
        Tell(FromServer::CreatePlayer{.playerserial = serial,
            .charactername = serial == Pim ? L"Pim" : L"Ada",
            .level = 1,
            .position = Me().position,
            .hp = serial == Pim ? 1.f : 0.f,
            .shopping = serial == Pim});
    ASSERT_TRUE(Comes([&] { return gui->scene.HasObject(Pim) && gui->scene.HasObject(Ada); }));
    Run(2.5f);
    // A change of team must not touch the alpha: he stays at 1 here, and at 0 further down, once
    // he is in the shop.
    state->objects.SetTeam(bram, 2);
    Run();
    EXPECT_EQ(alpha(), 1);
    EXPECT_EQ(alphaOf(Pim), 0) << "he came while he was shopping";
    EXPECT_NEAR(alphaOf(Ada), 0.3f, 0.01f) << "she has fallen before";
    state->objects.SetShopping(bram, true);
    Run(1.5f);
    state->objects.SetTeam(bram, 1);
    Run(0.5f);
    EXPECT_EQ(alpha(), 0);
}

TEST_F(WholeStageTest, TheWindowsTakeAnotherStageByItsId) {
    Enter();
    screen.session.hero.square = L"Upper Quay";
    // The command makes the windows take the square's name from the session; both small maps have
    // a MiniMapText, so each of them must get it.
    gui->ProcessCommand(L"LoadStage");
    for (auto map : {L"MainMiniMap", L"MainMiniMap2"})
        EXPECT_EQ(At(map).At(L"MiniMapText").GetText(), L"Upper Quay") << "of several alike";
    EXPECT_FALSE(GUI::LoadStageById(*gui, L"nowhere"));
    ASSERT_TRUE(GUI::LoadStageById(*gui, L"000102"));
    Run();
    EXPECT_FALSE(state->place.IsSquare());
    EXPECT_EQ(At(L"MainMiniMap/MiniMapText").GetText(), Locale::LocalizeText(state->place.info->Title));
}

TEST_F(WholeStageTest, WhatIsToldBetweenTwoStagesIsNotLost) {
    Enter(L"000101");
    Me().stage.MoveOn({state->place.location.StageGroupHash, 1});
    ASSERT_TRUE(Comes([&] { return !gui; }));
    // With gui null there is no chat to write to, so the notice has to be kept until the next
    // stage has one.
    layer->ShowNotice(L"Ten minutes are left.");
    for (auto text : {L"Do save your things.", L"The server closes soon."}) {
        Tell(FromServer::Error{9999, text});
        EXPECT_EQ(GetBoxText(), text);
    }
    ASSERT_TRUE(Comes([&] { return gui && state->player.IsCreated(); }));
    // The notice reaches the next stage's chat once, neither lost nor doubled, while of the two
    // error boxes only the last is left open.
    EXPECT_EQ(std::ranges::count(lines, L"Ten minutes are left."), 1);
    EXPECT_EQ(VorxenUIForCEGUI::Boxes().GetActiveMessageBoxCount(), 1) << "the latest";
}

TEST_F(WholeStageTest, WhatTheServerGrantsOrRefusesIsTold) {
    Enter();
    // This refusal goes to the chat alone, while the new slot below opens a box.
    Tell(FromServer::Error{Errors::ErrorCode(L"InventoryFull"), L""});
    EXPECT_EQ(lines.back(), VorxenUIForCEGUI::Message(L"InventoryFull"));
    EXPECT_EQ(GetBoxText(), L"") << "which would stop a fight";
    Tell(FromServer::AcquireCharacterLicense{6});
    Tell(FromServer::CharacterSlot{5});
    EXPECT_EQ(GetBoxText(), VorxenUIForCEGUI::Message(L"Stage_Add_CharacterSlot"));
    EXPECT_TRUE(screen.session.characterSlots == 5 && screen.session.characterLicenses.contains(6));
}

TEST_F(WholeStageTest, EachKeyOfTheSquareOpensItsWindowAndEscClosesIt) {
    Enter();
    // Escape is in the row too: with nothing open it brings up the menu, and pressed again it
    // closes it. After each of the other keys it must close that key's window without bringing up
    // the menu.
    for (auto [key, window, button] : {std::tuple(CEGUI::Key::I, L"MirvoInventory", L"InvenButton"),
             {CEGUI::Key::P, L"CharacterInfo", L"InfoButton"}, {CEGUI::Key::K, L"MirvoSkillPopup", L"SkillButton"},
             {CEGUI::Key::L, L"QuestList", L"QuestMissionButton"}, {CEGUI::Key::Escape, L"MenuPopup", L"Menubutton"}}) {
        SCOPED_TRACE(StringUtil::ToUtf8(window));
        for (bool down : {true, false}) screen.system.input->OnKey(key, down);
        Run();
        auto isLit = [&] {
            return At(L"MainRightButton").At(button).GetProperty(L"NormalImage") == L"Mirvo/button-selected";
        };
        EXPECT_TRUE(At(window).IsOnScreen() && isLit());
        Press(VorxenUIForCEGUI::Event::Escape);
        EXPECT_FALSE(At(window).IsOnScreen() || At(L"MenuPopup").IsOnScreen() || isLit());
    }
    Tests::LogLines log;
    for (auto key : {L"MsgBoxOk", L"A pressed"}) Key(key);
    EXPECT_EQ(log.Count(L"nobody hears"), 0) << "a key may mean nothing here";
    // A misspelt command is logged, unlike a known key that has no listener in the square.
    gui->ProcessCommand(L"Inventroy");
    EXPECT_EQ(log.Count(L"nobody hears"), 1);
    Draw();
    Key(L"Snapshot");
    EXPECT_TRUE(lines.back().ends_with(Locale::LocalizeText(L"$UI.Global.SystemChat.ScreenShot_Save$")));
}

TEST_F(WholeStageTest, AShopClosesTheWindowsThatLeadAway) {
    Enter();
    gui->ProcessCommand(L"Menu");
    gui->ProcessCommand(L"PartnerInfo Bram");
    // Both must be seen open first, or the check below would pass without the shop having closed
    // anything.
    ASSERT_TRUE(At(L"MenuPopup").IsVisible() && At(L"PartnerInfo").IsVisible());
    gui->ProcessCommand(L"OpenShopArea 1");
    ASSERT_TRUE(Comes([&] { return state->doing.shopping; }));
    EXPECT_FALSE(At(L"MenuPopup").IsVisible() || At(L"PartnerInfo").IsVisible());
}

TEST_F(WholeStageTest, TheStartOfAMatchTakesTheKeysBackFromTheChat) {
    Enter(L"Tidering");
    // A match begins locked, and the chat can still be opened then. Fight has to end both, or the
    // keys would go on into the chat.
    EXPECT_TRUE(gui->IsInputLocked());
    gui->ProcessCommand(L"Enter");
    ASSERT_TRUE(VorxenUIForCEGUI::IsTyping());
    Tell(FromServer::PlayEvent{FromServer::PlayEvent::Fight});
    EXPECT_FALSE(VorxenUIForCEGUI::IsTyping() || gui->IsInputLocked());
}

TEST_F(WholeStageTest, TheCountOfARunningVoteIsTakenSilently) {
    Enter();
    Tests::LogLines log;
    Tell(FromServer::VoteOn{1, 0});
    EXPECT_EQ(log.Count(L"Unbound"), 0);
}

}
