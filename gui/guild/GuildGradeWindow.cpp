/*
 * Edits a copy of the guild's grades and sends only what differs. Show takes the copy, a change in
 * the combo box stores the fields of the grade that is left and shows the chosen one, and Apply
 * compares the copy with the guild's grades one by one. The guild's own record isn't written here,
 * so closing without Apply drops the edits.
 */
#include "gui/guild/GuildGradeWindow.h"

#include "gui/core/BoxOwner.h"
#include "gui/guild/GuildGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr std::pair<const wchar_t*, KeskGuildInfo::Right> Rights[] = {{L"/InviteMember.Check", KeskGuildInfo::Invite},
    {L"/SetGuildMsg.Check", KeskGuildInfo::ChangeMessage}, {L"/KickOutMember.Check", KeskGuildInfo::Kick},
    {L"/SetMemberGrade.Check", KeskGuildInfo::ChangeGrade}};

GuildGradeWindow::GuildGradeWindow(GuildGUI& gui)
    : Dialog(L"GuildGrade_Kesk",
          {{L"/LeftButton", On::Click, [this] { Apply(); }}, {L"/RightButton", On::Click, [this] { Hide(); }},
              {L"", On::No, [this] { Hide(); }},
              {L"/Grade.ComboBox", On::Change,
                  [this] {
                      // Here shown is still the grade being left; ShowGrade then moves it on, so
                      // the order matters.
                      StoreGrade();
                      ShowGrade(size_t(choice.GetChoice()));
                      if (IsVisible()) name.Focus();
                  }}},
          GetStageWindows()),
      gui(gui) {}

void GuildGradeWindow::Show() {
    grades.clear(); // what was typed last time is not stored
    ListGrades(choice, gui.guild.info, 0);
    grades = gui.guild.info.Grade;
    ShowGrade(0);
    Dialog::Show();
    name.Focus();
}

void GuildGradeWindow::ShowGrade(size_t grade) {
    // Set even when out of range, which makes StoreGrade skip the fields.
    shown = grade;
    if (shown >= grades.size()) return;
    name.SetText(grades[shown].GradeName);
    name.MoveCaretToEnd();
    for (auto [path, right] : Rights) {
        At(path).SetSelected(grades[shown].Authority & right);
        // The rights of grade 0 are locked, even for the master.
        At(path).SetEnabled(shown && gui.IsGuildMaster());
    }
}

void GuildGradeWindow::StoreGrade() {
    if (shown >= grades.size()) return;
    // The rights start from 0 and gain a bit for each ticked box, so an unticked box takes its
    // right away.
    grades[shown] = {name.GetText(), 0};
    for (auto [path, right] : Rights)
        if (At(path).IsSelected()) grades[shown].Authority |= right;
}

void GuildGradeWindow::Apply() {
    if (!gui.IsGuildMaster()) return ShowMessage(L"Guild_ModifyAuthority_Failed_NoMaster");
    // The grade on show has had no change of choice to store it yet.
    StoreGrade();
    Hide();
    if (!gui.guild.chat.IsJoined()) return; // the other members would never hear of the change
    const auto& known = gui.guild.info.Grade;
    // The guild's grades may have changed in number while the window was open.
    for (size_t i = 0; i < std::min(grades.size(), known.size()); ++i) {
        if (grades[i].GradeName != known[i].GradeName) gui.listener->ChangeGradeName(uint8_t(i), grades[i].GradeName);
        if (grades[i].Authority != known[i].Authority) gui.listener->ChangeGradeAuth(uint8_t(i), grades[i].Authority);
    }
}

void ListGrades(View comboBox, const KeskGuildInfo& guild, int chosen) {
    comboBox.ClearChoices();
    // The ids count from 0 in the order of Grade, so GetChoice gives an index into it.
    for (int id = 0; const auto& grade : guild.Grade) comboBox.AddChoice(grade.GradeName, id++);
    comboBox.Choose(chosen);
}

}
