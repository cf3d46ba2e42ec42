/*
 * A window about one other player, built around a stored copy of his data. Refresh hands that copy
 * to the guild page and the figures, while the equipment table asks for its items through
 * GetEquipped.
 */
#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/slots/CharacterStatus.h"
#include "gui/slots/EquipmentSlotTable.h"
#include "gui/slots/PlayerPages.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Another player's strength, equipment and guild: "PartnerInfo Ann".
class CPartnerInfoDlg : public StageDialog {
public:
    explicit CPartnerInfoDlg(StageGUIBase& gui);

private:
    void ShowPartnerInfo(const std::wstring& name);
    void Refresh() override;
    SlotContent GetEquipped(uint8_t position) const;

    PlayerData player; // as he was last seen
    // These members may call At in their initialisers because the StageDialog base is constructed
    // before them.
    GuildPage guild{At(L"/InfoTab.TabControl/TabPageBasicInfo.DefaultWindow/Guild")};
    CharacterStatus figures{At(L"/InfoTab.TabControl/TabPageBasicInfo.DefaultWindow/Figures")};
    EquipmentSlotTable equipment{At(L"/InfoTab.TabControl/TabPageItemInfo.DefaultWindow/Slots"),
        [this](uint8_t position) { return GetEquipped(position); }};
};

}
