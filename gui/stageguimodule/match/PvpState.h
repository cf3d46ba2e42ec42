#pragma once

#include "gui/core/RowList.h"
#include "gui/stageguimodule/frame/StageDialog.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Into the texts "/Gold", "/Silver" and "/Cooper" of a window.
void ShowMoney(View window, int money);

// Into "/GuildName" and "/GuildIcon".
void ShowGuild(View window, const PlayerData& player);

// The score board.
class PvpState : public StageDialog {
public:
    // While Tab is held.
    explicit PvpState(StageGUIBase& gui);

    // As a part of the result, where it stays as it was shown though players leave.
    PvpState(StageGUIBase& gui, View parent);

private:
    void Refresh() override;

    std::deque<RowList<uint32_t>> lists; // blue, red
    bool awaitsResult = false;           // from the match's end until the result is closed
};

}
