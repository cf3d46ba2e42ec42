#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"
#include "gui/stageguimodule/social/ProgressTimer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The vote that is open: its question, then the wait for the others. The fight goes on meanwhile.
class VoteProgressPopup : public StageDialog {
public:
    explicit VoteProgressPopup(StageGUIBase& gui);

private:
    void Update(float seconds) override;
    void Ask(const std::wstring& question);
    void Answer(bool yes);
    void ShowVoteWait();
    void SetText(const std::wstring& text);

    bool asking = false;
    ProgressTimer timer;
};

// Where the player picks whom the party shall vote out.
class VoteApplicationPopup : public StageDialog {
public:
    explicit VoteApplicationPopup(StageGUIBase& gui);

private:
    void Refresh() override;
    void Choose();

    RowList<std::wstring> users{At(L"/UserListBox"), L"ItemEntry/TextItem"};
};

}
