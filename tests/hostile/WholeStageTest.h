#pragma once

#include "Framework/IApplication.h"
#include "gui/stageguimodule/all/CreateStageGUI.h"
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

    // One deed of the monkey.
    void Act() {
        Dice& dice = monkey.dice;
        const uint32_t choice = dice.Below(20);
        const Math::Vector2 point = monkey.Aim();
        if (choice < 8) Click(point);
        else if (choice < 11) Click(point, true);
        else if (choice < 14) Drag(point, monkey.Aim());
        else if (choice < 16) Press(monkey.ChooseKey());
        else if (choice < 17) Type(monkey.ChooseText());
        else if (choice < 18) Tap(dice.Pick({L"A", L"B", L"L", L"R", L"U", L"D", L"DASH"}));
        else if (choice < 19) Key(Format(L"QuickSlot %d", dice.Below(10)));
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
