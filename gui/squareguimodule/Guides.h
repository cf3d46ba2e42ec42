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

// The pages of an item that can be read.
class ActivityMsgBox : public StageDialog {
public:
    explicit ActivityMsgBox(StageGUIBase& gui);

private:
    void OnShow(const std::wstring& key);
    void Turn(int step);
    void Refresh() override;

    std::vector<std::wstring> pages;
    int page = 0;
};

}
