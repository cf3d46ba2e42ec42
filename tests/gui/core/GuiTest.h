#pragma once

#include "tests/screen/GameScreen.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

// One screen for all tests of the program.
class GuiTest : public testing::Test {
protected:
    static GameScreen& GetScreen() {
        static GameScreen screen;
        return screen;
    }

    GameScreen& screen = GetScreen();
};

}
