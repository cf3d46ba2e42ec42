#pragma once

#include "base/Wait.h"
#include "gui/clientlogic/ObjectData.h"
#include "gui/clientlogic/Party.h"
#include "gui/slots/StateBundleIconDisplay.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// One member: face, name, level, health and lives, and beside them the active buffs and debuffs.
class PartyObject : public Dialog {
public:
    explicit PartyObject(View list);

    // The player is null for one of the room who is not in this square.
    void Set(const Party::Member& member, const PlayerData* player, const Place& place);
    void Update(const PlayerData* player, bool showBuffs, bool explainPremium);

private:
    View panel = At(L"/Panel"), health = panel.At(L"/Health"), explanation = At(L"/PremiumExplain");
    View urgent = At(L"/Urgent"), buffs = At(L"/Buffs"); // always seen; and under the mouse or by the switch
    StateBundleIconDisplay urgentIcons{urgent, 24}, buffIcons{buffs.At(L"/Icons"), 18};
    bool premium = false;
};

// The others of the party at the left edge, a page at a time.
class PartyDisplay : public StageDialog {
public:
    explicit PartyDisplay(StageGUIBase& gui);

private:
    void Update(float seconds) override;
    void Refresh() override;
    void SelectPage(int wanted);
    int CountPages() const;
    const Party::Member* GetMember(size_t entry) const; // of this page

    std::deque<PartyObject> entries; // of one page
    std::vector<View> pageButtons;
    int page = 0;
    bool showBuffs = false;
    Wait explaining;
};

}
