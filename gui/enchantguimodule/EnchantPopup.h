#pragma once

#include "gui/clientlogic/item/EnchantSystem.h"
#include "gui/drawing/FlashBase.h"
#include "gui/slots/InputItemStackCount.h"
#include "gui/slots/ItemRow.h"
#include "gui/slots/Keeper.h"
#include "gui/slots/MoneyField.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct Workshop;

// The smithy, the laboratory and the alchemist's: a tab for each operation, and one that explains them.
class EnchantPopup : public StageDialog {
public:
    explicit EnchantPopup(StageGUIBase& gui);

    // Only asks to leave: the window goes when the server agrees.
    void Hide() override;

private:
    using Result = EnchantSystem::Result;

    void Update(float seconds) override;
    void Refresh() override;
    void ShowStuffList();
    void FollowVisit();
    void Open();
    void SelectTab();
    void Offer(const Drag& drag, bool asTarget);
    void PutOnAnvil(const HeldItem& item);
    std::optional<HeldItem> FindNextWork() const;

    void Confirm();
    void CancelWork();
    void StartProgress();
    void StopProgress();
    void ShowResult(const Result& outcome);

    void SetNpcChat(const std::wstring& key);
    void ShowRefusal(const std::wstring& message);
    void SetInfoText(const std::wstring& key);
    bool RefusesWhileWaiting();

    EnchantSystem& rules;
    const Workshop* workshop = nullptr; // while the player is in one
    std::optional<Keeper> keeper;
    Slot targetSlot, helperSlot, resultSlot;
    std::deque<ItemRow> stuffRows;
    MoneyField fee{At(L"/Work/Fee")};
    InputItemStackCount countInput;

    CoolDown progress;
    com_ptr<Audio::ISound> gaugeSound;
    std::optional<Result> result; // until something else is put on the anvil
    FlashBase movie;
};

}
