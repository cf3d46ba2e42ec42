#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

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
