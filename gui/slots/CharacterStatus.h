#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The name, level and numbers of a player. It takes 252 x 276 pixels at the left top of its parent.
class CharacterStatus {
public:
    explicit CharacterStatus(View parent);
    void Show(const GUI::PlayerData& player) const;

    // "(100+25+5)": the base, then what equipment and bundles add. Empty when they add nothing.
    static std::wstring GetBonusText(const Database::Info::Stat& stat, int base);

private:
    void ShowStat(const std::wstring& row, const std::wstring& value, const std::wstring& bonus = {},
        bool negative = false) const;

    Dialog page;
};

}
