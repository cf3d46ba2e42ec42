#pragma once

#include "gui/core/Dialog.h"
#include "gui/drawing/UiTables.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Which kinds of chat a tab shows: a check box for each group of them. The choice outlasts the program.
class ChattingSettingDlg : public Dialog {
public:
    // The page shows the stored choice from now on.
    ChattingSettingDlg(const std::wstring& optionFile, ChattingTabPageInfo& page);

    void ShowAbove(View chat);

private:
    void ApplyStoredSettings();
    void Confirm();

    StringArrays options;
    ChattingTabPageInfo& page;
    std::vector<View> boxes;
};

}
