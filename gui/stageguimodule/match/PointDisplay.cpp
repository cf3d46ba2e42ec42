/*
 * Draws the scores as digit pictures and redraws them when the match changes. Clearing the mission
 * freezes the display, so later changes leave the last numbers standing.
 */
#include "gui/stageguimodule/match/PointDisplay.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static void ShowDigits(View window, const wchar_t* color, int number) {
    // A window without a hundreds picture stops at 99, so 120 shows as 99 there and not as 20.
    // Negative numbers show as 0.
    number = std::clamp(number, 0, window.Find(L"/Score100Unit") ? 999 : 99);
    for (int unit : {100, 10, 1})
        window.Find(Format(L"/Score%dUnit", unit)).SetImage(Format(L"Ring/%s-%d", color, number / unit % 10));
}

PointDisplay::PointDisplay(StageGUIBase& gui)
    : StageDialog(gui, gui.state.place.IsBattleGround() ? L"PvpPointDisplayBattleGround" : L"PvpPointDisplay") {
    Watch(state.match.changed);
    Hear(state.mission.cleared, [this](bool) { Freeze(); });
    Hear(gui.windowShown, [this](const std::wstring& layout, bool) {
        if (layout == L"PvPResult") GetRoot().BringToFront();
    });
    Show();
}

void PointDisplay::Refresh() {
    if (frozen) return;
    ShowDigits(At(L"/BlueTeamScore"), L"blue", state.match.GetTeamScore(Match::Blue));
    ShowDigits(At(L"/RedTeamScore"), L"red", state.match.GetTeamScore(Match::Red));
    if (!state.place.IsBattleGround()) return;
    ShowDigits(At(L"/GrayTeamScore"), L"gray", state.match.goal);
    const bool hasGoal = state.match.goal > 0;
    At(L"/GrayTeamScore").SetVisible(hasGoal);
    At(L"/Label").SetText(Locale::LocalizeText(hasGoal ? L"$UI.PvP.Label.Goal$" : L"$UI.PvP.Label.Kills$"));
    At(L"/Label").SetPosition(88, hasGoal ? 4 : 14);
}

void PointDisplay::Freeze() {
    // The last score has to be drawn before the flag is set, because Refresh returns at once
    // afterwards.
    Refresh();
    frozen = true;
}

}
