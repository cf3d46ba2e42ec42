#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/quests/DetailQuestDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct ObjectData;

// The quests that a non-player offers or takes back. A click on him opens it, walking away closes it.
class CNpcQuestDlg : public StageDialog {
public:
    CNpcQuestDlg(StageGUIBase& gui, CDetailQuestDlg& details);
    void Update(float) override;

private:
    void ShowNpcQuestList(const ObjectData& npc);
    bool IsNear(uint32_t serial) const;
    std::vector<QuestSystem::QuestInfo> ListQuests(uint32_t hash) const;
    void Refresh() override;
    void Completed(const QuestSystem::QuestInfo& quest);

    CDetailQuestDlg& details;
    RowList<uint32_t> rows;
    uint32_t npcSerial = 0, npcHash = 0;
};

}
