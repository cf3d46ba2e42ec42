#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Something that draws itself over the scene. Its layout only says where.
class Overlay : public StageDialog {
protected:
    Overlay(StageGUIBase& gui, const std::wstring& layout) : StageDialog(gui, layout) {
        Hear(gui.draw[StageGUIBase::Hud], [this] { DrawContent({GetRoot().GetArea().left, GetRoot().GetArea().top}); });
    }

    virtual void DrawContent(Math::Vector2 corner) = 0;
};

}
