#pragma once

#include "gui/drawing/ScreenAnimationList.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What clouds the whole view while the player has fainted or is blind.
class Veils : public Feature {
public:
    explicit Veils(StageGUIBase& gui);
    void Update(float seconds) override { faintOut.Update(seconds); }

private:
    void Draw();

    ScreenAnimationList faintOut{L"ui2/Animations/FaintOut/faintOutAni.xml", true};
    SpriteGroup blindScreen{UiResourceTables::Instance().blindSkin};
};

}
