/*
 * Lets a random player loose on the whole stage interface, and stands in as the application that
 * may be asked for the window, the devices and a change of screen state. Act draws one deed at a
 * time from the monkey's dice and performs it with the inherited input helpers; now and then it
 * calls AskSeveralThings, which piles up questions and presses keys at them. The constructor
 * enters the object in the shared system before a test body runs.
 */
#pragma once

#include "Framework/IApplication.h"
#include "gui/stageguimodule/all/CreateStageGUI.h"
#include "practice/stage/Words.h"
#include "tests/gui/social/SocialTest.h"
#include "tests/hostile/Monkey.h"

namespace Kesk::Tests {

// A stage with every feature and the community's windows.
class WholeStageTest : public GUI::SocialTest,
                       public testing::WithParamInterface<const char*>,
                       Vorxen::Framework::IApplication {
protected:
    WholeStageTest() : SocialTest(GUI::AddAll) { screen.system.application = this; }

    void OpenWindows() {
        for (const wchar_t* command : {L"Inventory", L"StateInfo", L"MagicInfo", L"MissionInfo", L"Community",
                 L"GuildInfo", L"ShowMinimap", L"CashInventory"})
            gui->ProcessCommand(command);
    }

    // For the keys of yes and no.
    void AskSeveralThings() {
        // Null if the server doesn't know the player; the loop's condition then fails at once and
        // nothing is asked, but the keys below are still pressed.
        Vorxen::Practice::Player* me = server.FindPlayer(state->player.name);
        for (uint32_t count = 1 + monkey.dice.Below(3); me && count--;)
            if (const wchar_t* word = monkey.dice.Pick({L"", L".ask trade", L".ask team", L".ask guild"}); *word)
                Vorxen::Practice::SayWord(*me, word);
            else state->notices.Box(L"NotEnoughMoney");
        // Questions asked at the server need time to cross to the client before keys can meet
        // them.
        Run(0.2f);
        for (uint32_t count = monkey.dice.Below(5); count--;)
            Press(monkey.dice.Pick({int(CEGUI::Key::F1), int(CEGUI::Key::F2), int(CEGUI::Key::Return)}));
    }

    // One deed of the monkey.
    void Act() {
        Dice& dice = monkey.dice;
        // Twenty equal chances. Numbers 0 to 7 are plain clicks, two deeds in five, while 19 is
        // shared: a third of it asks questions, about one deed in sixty, and the rest presses a
        // window's key.
        const uint32_t choice = dice.Below(20);
        const Math::Vector2 point = monkey.Aim();
        if (choice < 8) Click(point);
        else if (choice < 11) Click(point, true);
        else if (choice < 14) Drag(point, monkey.Aim());
        else if (choice < 16) Press(monkey.ChooseKey());
        else if (choice < 17) Type(monkey.ChooseText());
        else if (choice < 18) Tap(dice.Pick({L"A", L"B", L"L", L"R", L"U", L"D", L"DASH"}));
        else if (choice < 19) Key(Format(L"QuickSlot %d", dice.Below(10)));
        else if (dice.OneIn(3)) AskSeveralThings();
        else
            Key(dice.Pick({L"Inventory", L"StateInfo", L"MagicInfo", L"MissionInfo", L"Community", L"QuickMagic",
                L"VoiceChat", L"ShowMinimap", L"QuickSlotPageChange", L"Esc"}));
    }

    Monkey monkey;

private:
    // For when the monkey quits the game, which nobody heeds.
    Platform::Window& GetWindow() override { return screen.window; }
    Graphics::IGraphics& GetGraphics() override { return *screen.graphics; }
    Input::IInputSystem& GetInputSystem() override { return *screen.system.input; }
    Audio::IAudio& GetAudio() override { return *screen.system.audio; }
    void ChangeScreenState(bool) override {}
};

}
