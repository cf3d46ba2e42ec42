#pragma once

#include "gui/chat/ChatTabs.h"
#include "gui/chat/WindowResizer.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The chat of a stage. When it is see-through only its newest lines are left.
class CChattingDlg : public StageDialog {
public:
    explicit CChattingDlg(StageGUIBase& gui);
    void Update(float seconds) override;

    ChatTabs tabs{GetRoot(), L"ChattingTabInfo.xml", L"ChattingSettingDlgInfo.xml"};

private:
    void SetSeeThrough(bool on);
    void Greet();

    WindowResizer resizer{At(L"/SizeButton"), GetRoot(), {200, 100}, {800, 500}};
    float alpha = 1;
    bool greeted = false;
};

}
