#pragma once

#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/slots/Slot.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// One quest in full, to accept it, give it up or hand it in. An item that begins a quest leads here too.
class CDetailQuestDlg : public StageDialog {
public:
    enum Mode { FromNpc, FromList, FromItem };

    explicit CDetailQuestDlg(StageGUIBase& gui);
    void OpenQuestDetail(uint32_t quest, Mode from);
    void OpenSoon(uint32_t quest); // the next of a chain, unless another is opened meanwhile; 0: none after all
    void Update(float seconds) override;
    bool IsFromNpc() const { return mode == FromNpc; }

private:
    void UseQuestItem(const HeldItem& item);
    void ShowQuestDetail(uint32_t quest, uint32_t result);

    void Refresh() override;
    void WriteDown(const QuestSystem::QuestInfo& quest, bool acceptable, bool handIn);
    void SetRewardItems(View panel, const std::vector<QuestSystem::Record::Reward::Item>& items, bool selectable);
    void SetMoneyAndExperience(const QuestSystem::Record::Reward& reward);

    void Accept();
    void AskDrop();
    void Complete();

    uint32_t hash = 0;
    Mode mode = FromNpc;
    bool wasWorking = false, refused = false; // when it was opened; refused by the server
    int selectedReward = -1;
    uint32_t next = 0;
    float untilNext = 0;
    std::deque<Slot> slots;

    std::optional<HeldItem> questItem;
    int waitBox = 0;
};

}
