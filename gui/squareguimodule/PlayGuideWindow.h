#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The letter that comes with a new level, and the hint when a non-player has no quest to give.
class PlayGuideWindow : public StageDialog {
public:
    explicit PlayGuideWindow(StageGUIBase& gui);

private:
    struct Paragraph {
        const std::wstring &text, &font, &color;
    };

    void ShowLetter();
    void ShowQuestGuide(int mark);
    void Relayout(const std::wstring& title, const std::wstring& image, Paragraph lead, Paragraph detail);
};

}
