#pragma once

#include "gui/drawing/Text.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Something that draws itself over the scene. Its layout only says where.
class Overlay : public StageDialog {
protected:
    Overlay(StageGUIBase& gui, const std::wstring& layout) : StageDialog(gui, layout) {
        Hear(gui.draw[StageGUIBase::Hud], [this] { DrawContent({GetRoot().GetArea().left, GetRoot().GetArea().top}); });
    }

    // Centred, and no wider than the layout.
    Label MakeLabel(const std::wstring& font, const std::wstring& text) const {
        return {L"ui2/KeskFont/New/CommonFont.xml|" + font, text, Graphics::AlignCenter | Graphics::AlignMiddle,
            int(GetRoot().GetSize().x)};
    }

    virtual void DrawContent(Math::Vector2 corner) = 0;
};

}
