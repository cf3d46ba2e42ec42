#pragma once

#include "runtime/resource/Resource.h"
#include "tests/screen/GameScreen.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

// One screen for all tests of the program, with layouts and looks of their own.
class GuiTest : public testing::Test {
protected:
    // The last test's last click is no first half of a double click here.
    GuiTest() {
        for (int tenth = 0; tenth < 4; ++tenth) screen.widgets->Update(0.1f);
    }

    static GameScreen& GetSharedScreen() {
        static GameScreen screen;
        static bool isNew = true;
        if (std::exchange(isNew, false)) {
            Resource::ResourceInstance().AddSearchPath((SourceFolder() / "tests/gui/core").wstring());
            for (const wchar_t* scheme : {L"Test", L"Lobby"}) Vorxen::MirvoCEGUI::LoadScheme(scheme);
        }
        return screen;
    }

    GameScreen& screen = GetSharedScreen();
};

}
