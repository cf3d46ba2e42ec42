#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/quests/DetailQuestDlg.h"
#include "gui/stageguimodule/quests/QuestProgressDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The player's quests under the headings of their categories, and the stage's mission.
class CQuestListDlg : public StageDialog {
public:
    CQuestListDlg(StageGUIBase& gui, CDetailQuestDlg& details, CQuestProgressDlg& tracker);

private:
    struct Row {
        std::wstring category;
        uint32_t quest = 0; // none for the heading, which has the category

        bool operator==(const Row&) const = default;
    };

    void Refresh() override;
    void FillRow(View view, const Row& row) const;
    void ShowObjectives();
    void Fold(const Row& row);
    void Tick(const Row& row);
    void OpenDetail();
    const QuestSystem::QuestInfo* GetSelectedQuest() const;

    CDetailQuestDlg& details;
    CQuestProgressDlg& tracker;
    RowList<Row> rows;
    std::set<std::wstring> folded;
};

}
