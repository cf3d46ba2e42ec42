#pragma once

#include "gui/core/Ask.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

inline void ShowPvpError(const std::wstring& code) { Ask(Locale::LocalizeText(L"$UI.PvP.Error." + code + L'$')); }

// Whether the player wants to enter a game that he was not in from its start.
inline MirvoCEGUI::MessageBox IntrusionQuestion(std::function<void()> enter) {
    return {.text = Locale::LocalizeText(L"$UI.PvP.Label.PvP_SpectatorIntrusiveStartGame$"),
        .answers = {{Locale::LocalizeText(L"$UI.PvP.Button.PvP_Cancel$")},
            {Locale::LocalizeText(L"$UI.PvP.Button.PvP_Connect$"), std::move(enter)}}};
}

}
