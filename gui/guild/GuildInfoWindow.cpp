/*
 * Shows the guild with its members, and a second window for the member whose row is clicked. Rows
 * and questions keep a member's name and look the member up when needed, because the list may
 * change in between. Most actions first check the player's rights or role and refuse with a
 * message; what passes goes to the stage's listener. Refresh fills everything anew from the
 * guild's data.
 */
#include "gui/guild/GuildInfoWindow.h"

#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"
#include "gui/core/PartyLabels.h"
#include "gui/guild/GuildGUI.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;
using Text = const std::wstring&;

// The text holds minutes, and the division rounds down: 59 stays in minutes, 150 gives 2 hours,
// 1440 gives 1 day and so does 2879.
std::wstring GetLastLoginLabel(Text text) {
    constexpr int Hour = 60, Day = 24 * Hour;
    int minutes = StringUtil::ToInt(text);
    if (minutes < Hour) return std::to_wstring(minutes) + LocalizeText(L"$UI.Global.ToolTipLabel.Minute_Label$");
    if (minutes < Day) return std::to_wstring(minutes / Hour) + LocalizeText(L"$UI.Global.ToolTipLabel.Time_Label$");
    return std::to_wstring(minutes / Day) + LocalizeText(L"$UI.Global.ToolTipLabel.Day_Label$");
}

// The rows and the member's window both use these cells, so both layouts need the same paths. For
// a member who is online the presence takes the place of the last login.
static std::vector<Cell> Describe(const OwnGuild& guild, const OwnGuild::Member& member) {
    return {{L"/Name.Text", member.CharacterName}, {L"/Level.Text", std::to_wstring(member.Level)},
        {L"/Class.Text", GetClassLabel(int(member.Job))},
        {L"/LastLogin.Text",
            guild.IsOnline(member.CharacterName) ? GetOnlineLabel(true) : GetLastLoginLabel(member.LastLogin)}};
}

// The handlers read name when clicked, so they act on the member last given to OpenAt. They write
// this->gui because plain gui would mean the constructor's parameter, which they don't capture.
GuildMemberInfoWindow::GuildMemberInfoWindow(GuildGUI& gui)
    : Dialog(L"GuildMemberInfo_Kesk",
          {{L"/WhisperChat.Button", On::Click, [this] { GetMessenger().startWhisper(name); }},
              {L"/InviteParty.Button", On::Click, [this] { this->gui.listener->InviteToParty(name); }},
              {L"/AddFriend.Button", On::Click, [this] { GetMessenger().AddFriend(name); }},
              {L"/Profile.Button", On::Click, [this] { this->gui.listener->ShowMemberInfo(name); }},
              {L"/KickOut.Button", On::Click, [this] { Kick(); }},
              {L"/MasterGrade", On::Click, [this] { ShowMessage(L"Guild_ChangeGrade_Failed_MasterGrade"); }},
              {L"/SelectGrade.ComboBox", On::Change, [this] { ChooseGrade(); }}}),
      gui(gui) {}

void GuildMemberInfoWindow::OpenAt(const OwnGuild::Member& member, Math::Vector2 place) {
    // The name comes before the list of grades, since ChooseGrade finds the member by it when the
    // choice changes.
    name = member.CharacterName;
    for (const auto& [path, text] : Describe(gui.guild, member)) At(path).SetText(text);
    ListGrades(grades, gui.guild.info, member.Grade);
    At(L"/MasterGrade").SetVisible(member.Grade == 0); // covers the list of grades
    GetRoot().PlaceOnScreen(place);
    Show();
}

void GuildMemberInfoWindow::ChooseGrade() {
    const OwnGuild::Member* member = gui.guild.FindMember(name);
    int grade = grades.GetChoice();
    // Passes over changes made while the window is hidden and a choice equal to the present grade.
    // A negative choice becomes a huge size_t and fails the last test.
    if (!IsVisible() || !member || grade == member->Grade || size_t(grade) >= gui.guild.info.Grade.size()) return;
    Hide();
    // Grade 0 is the master's: it can neither be taken away nor given here. Passing it on is left
    // to ChangeMaster.
    if (member->Grade == 0) return ShowMessage(L"Guild_ChangeGrade_Failed_MasterGrade");
    if (grade == 0) return ShowMessage(L"Guild_ChangeGrade_Failed_ToMasterGrade");
    if (!gui.guild.May(KeskGuildInfo::ChangeGrade)) return ShowMessage(L"Guild_ChangeGrade_Failed_NonAuthority");
    Ask(Message(L"Guild_Ask_ChangeAuthority", {{L"Runtime.GradeName", gui.guild.info.Grade[size_t(grade)].GradeName}}),
        [this, name = name, grade = uint8_t(grade)] {
            // The member may have left the guild while the question was open, so the earlier
            // pointer isn't used again.
            OwnGuild::Member* member = gui.guild.FindMember(name);
            if (!member) return;
            member->Grade = grade;
            // The new grade is on show at once, without waiting for the server.
            gui.guild.changed();
            gui.listener->ChangeGrade(name, grade);
        });
}

void GuildMemberInfoWindow::Kick() {
    if (!gui.guild.May(KeskGuildInfo::Kick)) return ShowMessage(L"Guild_KickUser_Failed_NonAuthority");
    // The master can't be kicked, whoever has the right to kick.
    if (name == gui.guild.info.MasterName) return ShowMessage(L"Guild_MemberEjectCheck_Error_EqualMyCharacterName");
    Hide();
    gui.listener->AskKickMember(name);
}

// The handlers that capture by reference use the GUI and the grade window themselves, so both must
// outlive this window. GuildGUI declares the grade window first and thus destroys it last.
GuildInfoWindow::GuildInfoWindow(GuildGUI& gui, GuildGradeWindow& gradeWindow)
    : Dialog(L"GuildInfo_Kesk",
          {{L"/Invite.Button", On::Click, [this] { Invite(); }}, {L"/Leave.Button", On::Click, [this] { Leave(); }},
              {L"/ChangeIntroduce.Button", On::Click, [this] { ChangeMessage(); }},
              {L"/ChangeMaster.Button", On::Click, [this] { ChangeMaster(); }},
              {L"/ModifyAuthority.Button", On::Click, [&] { gradeWindow.Show(); }},
              {L"/Name.Button", On::Click, [&] { gui.guild.SortMembers(OwnGuild::ByName); }},
              {L"/Grade.Button", On::Click, [&] { gui.guild.SortMembers(OwnGuild::ByGrade); }},
              {L"/Level.Button", On::Click, [&] { gui.guild.SortMembers(OwnGuild::ByLevel); }},
              {L"/Class.Button", On::Click, [&] { gui.guild.SortMembers(OwnGuild::ByJob); }},
              {L"/LastLogin.Button", On::Click, [&] { gui.guild.SortMembers(OwnGuild::ByLastLogin); }}},
          GetStageWindows()),
      gui(gui), rows(At(L"/MemberList.TListBox"), L"GuildMemberRow.layout", [this] {
          // Both mouse buttons do the same: they mark the row and open the member's window at the
          // mouse. A name no longer in the guild only marks the row.
          auto open = [this](Text name) {
              rows.Select(name);
              if (auto* member = this->gui.guild.FindMember(name)) memberWindow.OpenAt(*member, GetMousePosition());
          };
          return std::vector<RowList<std::wstring>::Binding>{{L"", On::Click, open}, {L"", On::RightClick, open}};
      }()) {}

// Takes along all that was opened from here. The member's window hides itself before it asks about
// a grade, so its questions have to be closed even when it is no longer visible.
void GuildInfoWindow::Hide() {
    Dialog::Hide();
    CloseQuestions();
    memberWindow.CloseQuestions();
    memberWindow.Hide();
    messageBox.Hide();
}

void GuildInfoWindow::Refresh() {
    const OwnGuild& guild = gui.guild;
    View mark = At(L"/GuildMark.Image"), description = At(L"/GuildInfo.Text");
    mark.SetImage(gui.GetOwnMark());
    mark.SetSize(guild.info.GuildLevel > 3 ? 82 : 51, mark.GetSize().y);
    // The text starts 8 to the right of the mark, so the mark's width must be set before: with the
    // mark at x = 10, a guild of level 3 has its text at 10 + 51 + 8 = 69, one of level 4 at 100.
    description.SetPosition(mark.GetPosition().x + mark.GetSize().x + 8, description.GetPosition().y);
    description.SetText(DescribeGuild(guild.info) +
                        Format(L"\n%s : %d", LocalizeText(L"$UI.Guild.Label.GuildLevel$"), guild.info.GuildLevel));
    At(L"/Introduction/Text").SetText(guild.info.Message);

    auto fill = [&gui = gui](View row, Text name) {
        const OwnGuild::Member& member = *gui.guild.FindMember(name);
        std::vector<Cell> cells = Describe(gui.guild, member);
        cells.push_back({L"/Grade.Text", gui.guild.info.Grade[member.Grade].GradeName});
        FillPresenceRow(row, gui.guild.IsOnline(name), cells);
    };
    // The rows look up the grade's name by index, so a member whose grade the guild doesn't have
    // gets no row: with 5 grades, 0 to 4 pass.
    auto hasGrade = [&](const OwnGuild::Member& member) { return member.Grade < guild.info.Grade.size(); };
    rows.Show(guild.members | std::views::filter(hasGrade) | std::views::transform(&OwnGuild::Member::CharacterName),
        std::identity(), fill);
    // Counts all members who are online, even those without a row. The total beside it is the
    // guild's own MemberCount, not the length of the list.
    auto online = std::ranges::count_if(
        guild.members, [&](Text name) { return guild.IsOnline(name); }, &OwnGuild::Member::CharacterName);
    At(L"/GuildMember.Tab")
        .SetText(
            Format(L"%s(%d/%d)", LocalizeText(L"$UI.Global.Label.GuildPlayer_Label$"), online, guild.info.MemberCount));
}

// Asks for a name until take accepts it. From take, null means done, an empty text asks again in
// silence, and any other text is the key of a message to show as well. The question keeps copies
// of its arguments, as the answer comes after this call has returned.
void GuildInfoWindow::AskName(const wchar_t* question, std::function<const wchar_t*(Text)> take, Text typed) {
    auto box = NameQuestion(LocalizeText(question), [=, this](Text name) {
        const wchar_t* refusal = take(name);
        if (!refusal) return;
        // The question returns with the refused name filled in, so the player can correct it; the
        // message follows after it.
        AskName(question, take, name);
        if (*refusal) ShowMessage(refusal);
    });
    box.input = typed;
    Ask(std::move(box));
}

void GuildInfoWindow::Invite() {
    // Checked before asking, so nobody types a name in vain.
    if (!gui.guild.May(KeskGuildInfo::Invite)) return ShowMessage(L"Guild_Invite_Failed_NonAuthority");
    AskName(L"$UI.Global.InputMessageBox.Guild_InviteGuild_InputMessage$", [this](Text name) {
        return name.empty() ? L"Guild_Invite_Failed_NonInputPlayerName" : gui.listener->InvitePlayer(name);
    });
}

void GuildInfoWindow::Leave() {
    // A master can't leave in either case; the number of members only decides which reason is
    // shown.
    if (gui.IsGuildMaster())
        ShowMessage(gui.guild.info.MemberCount > 1 ? L"Guild_RequestLeave_Failed_Master"
                                                   : L"Guild_RequestLeave_Failed_OnlyMember");
    else gui.listener->AskLeaveGuild();
}

void GuildInfoWindow::ChangeMessage() {
    if (gui.guild.May(KeskGuildInfo::ChangeMessage)) messageBox.Open();
    else ShowMessage(L"Guild_ChangeGuildMsg_Failed_NonAuthority");
}

void GuildInfoWindow::ChangeMaster() {
    if (!gui.IsGuildMaster()) return ShowMessage(L"Guild_ChangeMaster_Failed_NoMaster");
    AskName(L"$UI.Global.InputMessageBox.ChangeGuildMaster$", [this](Text name) -> const wchar_t* {
        // Sends the name as the guild's list has it, not as it was typed. An empty name brings the
        // question back without a message.
        if (auto* heir = gui.guild.FindMember(name)) return gui.listener->RequestChangeGuildMaster(heir->CharacterName);
        return name.empty() ? L"" : L"Guild_ChangeMaster_Failed_NotMember";
    });
}

}
