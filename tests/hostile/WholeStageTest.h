#pragma once

#include "gui/stageguimodule/all/CreateStageGUI.h"
#include "tests/gui/social/SocialTest.h"

namespace Kesk::Tests {

// A stage with every feature and the community's windows.
class WholeStageTest : public GUI::SocialTest, public testing::WithParamInterface<const char*> {
protected:
    WholeStageTest() : SocialTest(GUI::AddAll) {}

    void OpenWindows() {
        for (const wchar_t* command : {L"Inventory", L"StateInfo", L"MagicInfo", L"MissionInfo", L"Community",
                 L"GuildInfo", L"ShowMinimap", L"CashInventory"})
            gui->ProcessCommand(command);
    }
};

}
