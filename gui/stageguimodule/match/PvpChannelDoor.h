#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Opens the list of channels over a stage. The window is the PvP lobby's, and does the rest by itself.
class PvpChannelDoor : public Feature {
public:
    explicit PvpChannelDoor(StageGUIBase& gui) : Feature(gui.state) {
        Hear(gui.commands[L"PvpChannelSelect"], [](const auto&) { GetWindow().SetVisible(true); });
    }
    ~PvpChannelDoor() override { GetWindow().SetVisible(false); }

private:
    static View GetWindow() { return GetScreen().Find(L"PvPChannelSelect"); }
};

}
