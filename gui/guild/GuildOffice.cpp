#include "gui/guild/GuildOffice.h"

#include "displaydata/ForbiddenWords.h"
#include "gui/core/BoxOwner.h"
#include "gui/guild/GuildGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;
using namespace MirvoBase;

constexpr int MaxGuildNameLength = 14, MaxIntroductionLength = 100;

static bool IsValidName(const std::wstring& name) {
    return IsAllowedName(name) && IsValidTextLength(name, 4, MaxGuildNameLength) &&
           IsAllowedCharacters(name, AllCharacters);
}

GuildCreateWindow::GuildCreateWindow(GuildGUI& gui)
    : Dialog(L"GuildCreate_Kesk",
          {{L"/GuildNameCheck.Button", On::Click, [this] { CheckName(); }},
              {L"/GuildName.Editbox", On::Accept, [this] { CheckName(); }},
              {L"/GuildName.Editbox", On::Change, [this] { confirmedName.clear(); }},
              {L"/GuildCreate.Button", On::Click, [this] { Create(); }},
              {L"/Cancel.Button", On::Click, [this] { Hide(); }}, {L"", On::No, [this] { Hide(); }}},
          GetStageWindows()),
      gui(gui) {
    name.SetMaxLength(MaxGuildNameLength);
    introduction.SetMaxLength(MaxIntroductionLength);
}

void GuildCreateWindow::Show() {
    name.SetText(L"");
    introduction.SetText(L"");
    confirmedName.clear();
    Dialog::Show();
    TakeKeyboard();
}

void GuildCreateWindow::CheckName() {
    askedName = name.GetText();
    if (IsValidName(askedName)) gui.listener->ValidateName(askedName);
    else ShowMessage(L"Guild_CreateGuild_Failed_WrongGuildName");
}

void GuildCreateWindow::NameCheckResult(bool available) {
    confirmedName = available ? askedName : L"";
    ShowMessage(available ? L"Guild_CreateGuildNameCheck_Possible" : L"Guild_CreateGuildNameCheck_Impossible_Used");
}

void GuildCreateWindow::Create() {
    std::wstring words = GetOneLine(introduction);
    if (confirmedName.empty() || name.GetText() != confirmedName)
        ShowMessage(L"Guild_CreateGuild_Failed_HaveNotCheckGuildName");
    else if (gui.HasGuild()) ShowMessage(L"Guild_CreateGuild_Failed_JoinedGuild");
    else if (!IsAllowedName(words) || !IsValidTextLength(words, 0, MaxIntroductionLength + 1))
        ShowMessage(L"Guild_CreateGuild_Failed_WrongIntroduceGuild");
    else if (gui.listener->RequestCreateGuild(confirmedName, words)) Hide();
}

GuildOffice::GuildOffice(GuildGUI& gui, GuildCreateWindow& createWindow)
    : Dialog(L"GuildOffice_Kesk",
          {{L"/Create.Button", On::Click, [&] { createWindow.Show(); }},
              {L"/Destroy.Button", On::Click, [this] { Destroy(); }}},
          GetStageWindows()),
      gui(gui) {}

void GuildOffice::Refresh() {
    bool joined = gui.HasGuild();
    At(L"/DefaultGuildImage").SetImage(gui.GetOwnMark());
    At(L"/GuildInfo.Text").SetText(joined ? DescribeGuild(gui.guild.info) : L"");
    At(L"/GuildInfoNotJoin.Text").SetVisible(!joined);
    At(L"/Introduction/Text")
        .SetText(joined ? gui.guild.info.Message : LocalizeText(L"$UI.Global.Label.NotJoinGuildIntroduceText_Label$"));
    At(L"/Create.Button").SetVisible(!joined);
    At(L"/Destroy.Button").SetVisible(joined);
}

void GuildOffice::Destroy() {
    if (!gui.IsGuildMaster()) ShowMessage(L"Guild_RequestLockOut_Failed_NonMaster");
    else if (gui.guild.info.MemberCount != 1) ShowMessage(L"Guild_RequestLockOut_Failed_HaveGuildUser");
    else gui.listener->AskDestroyGuild();
}

std::wstring DescribeGuild(const KeskGuildInfo& guild) {
    return Format(L"%s : %s\n%s : %s\n%s : %d", LocalizeText(L"$UI.Global.Label.GuildName_Label$"), guild.GuildName,
        LocalizeText(L"$UI.Global.Label.GuildMaster_Label$"), guild.MasterName,
        LocalizeText(L"$UI.Global.Label.GuildMaxUser_Label$"), guild.MemberCount);
}

std::wstring GetOneLine(View field) {
    std::wstring text = field.GetText();
    StringUtil::Replace(text, L'\n', L' ');
    if (text.ends_with(L' ')) text.pop_back(); // such a field ends in a line break
    return text;
}

}
