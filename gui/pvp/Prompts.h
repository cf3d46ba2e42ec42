#pragma once

#include "gui/core/BoxOwner.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

inline void ShowPvpError(const std::wstring& code) {
    Boxes().Show({.text = Locale::LocalizeText(L"$UI.PvP.Error." + code + L'$')});
}

// Whether the player wants to watch a game, or to enter one that he was not in from its start.
inline MirvoCEGUI::MessageBox IntrusionQuestion(std::function<void()> enter) {
    using Locale::LocalizeText;
    return {.text = LocalizeText(L"$UI.PvP.Label.PvP_SpectatorIntrusiveStartGame$"),
        .answers = {{LocalizeText(L"$UI.PvP.Button.PvP_Cancel$")},
            {LocalizeText(L"$UI.PvP.Button.PvP_Connect$"), std::move(enter)}}};
}

}
