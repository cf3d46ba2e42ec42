/*
 * Shows the lines of chat in a stage and keeps the window's size and see-through mode in the
 * session's hero, from which the constructor restores them. Earlier lines are put into the tabs
 * before the window listens to state.notices.line for new ones. SetSeeThrough switches the tabs
 * and the edit box area at once, while Update moves the frame's opacity towards the mode.
 */
#include "gui/stageguimodule/talk/CChattingDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CChattingDlg::CChattingDlg(StageGUIBase& gui)
    : StageDialog(gui, L"ChattingDlg",
          {{L"/ToggleButton", On::Click, [this] { SetSeeThrough(!state.session.hero.seeThroughChat); }}}) {
    if (auto size = state.session.hero.chatSize) GetRoot().SetSize(size->x, size->y);
    GetRoot().Bind(On::Sized, [this] { state.session.hero.chatSize = GetRoot().GetSize(); });
    for (const ChatLine& line : state.session.hero.chatLines) tabs.AddChatting(line);
    Hear(state.notices.line, [this](const ChatLine& line) { tabs.AddChatting(line); });
    Hear(gui.commands[L"ChattingTabChange"], [this](const auto&) { tabs.NextTab(); });
    Hear(gui.draw[StageGUIBase::Top], [this] {
        if (!GetRoot().IsOnScreen()) tabs.HideSettings();
    });
    SetSeeThrough(state.session.hero.seeThroughChat);
    Show();
}

void CChattingDlg::SetSeeThrough(bool on) {
    state.session.hero.seeThroughChat = on;
    tabs.SetFadeMode(on);
    At(L"/EditBoxArea").SetVisible(!on);
}

// Once the stage is seen, and it is known whether the player only watches.
void CChattingDlg::Greet() {
    if (!state.place.IsPvp()) {
        const std::wstring hint = SystemChatText(L"Discription_WhisperChat"); // once: the chat outlasts a stage
        if (!std::ranges::count(state.session.hero.chatLines, hint, &ChatLine::text))
            state.notices.ServerMessage(hint, false);
        return;
    }
    state.notices.ServerMessage(LabelText(state.place.spectator ? L"PvP_SpectatorTeamChatHelp" : L"PvP_TeamChatHelp"));
    if (state.place.spectator) state.notices.Chat(Constants::SystemChat, LabelText(L"Pvp_SpectatorTeamSectionHelp"));
}

void CChattingDlg::Update(float seconds) {
    if (!std::exchange(greeted, true)) Greet();
    tabs.Update(seconds);
    // A full fade takes a third of a second: at 3 per second, a frame of 0.1 s brings 1 to 0.7.
    // The clamp ends at exactly 0 or 1, so the comparison below can stop the work once the fade is
    // over.
    float former =
        std::exchange(alpha, std::clamp(alpha + (state.session.hero.seeThroughChat ? -3 : 3) * seconds, 0.f, 1.f));
    if (alpha == former) return;
    for (const wchar_t* part : {L"/Back", L"/ChattingTab", L"/SettingButton", L"/SizeButton"}) {
        At(part).SetAlpha(alpha);
        // At zero the parts are hidden as well, because a transparent button could still be
        // clicked.
        At(part).SetVisible(alpha > 0);
    }
}

}
