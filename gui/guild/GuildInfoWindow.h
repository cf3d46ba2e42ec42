#pragma once

#include "gui/core/RowList.h"
#include "gui/guild/GuildGradeWindow.h"
#include "gui/guild/GuildOffice.h"
#include "gui/guild/MultiLineMsgBox.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// One member, and what can be done with him.
class GuildMemberInfoWindow : public Dialog {
public:
    explicit GuildMemberInfoWindow(GuildGUI& gui);
    void OpenAt(const OwnGuild::Member& member, Math::Vector2 place);

private:
    void ChooseGrade();
    void Kick();

    GuildGUI& gui;
    View grades = At(L"/SelectGrade.ComboBox");
    std::wstring name;
};

// The player's guild with all its members.
class GuildInfoWindow : public Dialog {
public:
    GuildInfoWindow(GuildGUI& gui, GuildGradeWindow& gradeWindow);

    void Hide() override;
    void Refresh();

private:
    // The box stays while the function refuses the name: with the key of a message, or silently with an empty one.
    void AskName(const wchar_t* question, std::function<const wchar_t*(const std::wstring&)> take,
        const std::wstring& typed = {});

    void Invite();
    void Leave();
    void ChangeMessage();
    void ChangeMaster();

    GuildGUI& gui;
    GuildMemberInfoWindow memberWindow{gui};
    MultiLineMsgBox messageBox{gui};
    RowList<std::wstring> rows;
};

// How long ago, from minutes as a text.
std::wstring GetLastLoginLabel(const std::wstring& minutes);

}
