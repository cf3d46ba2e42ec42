#pragma once

#include "community/OwnGuild.h"
#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class GuildGUI;
using Community::OwnGuild;

// Name and introduction of a new guild. The server must have called the name free.
class GuildCreateWindow : public Dialog {
public:
    explicit GuildCreateWindow(GuildGUI& gui);

    void Show() override;
    void NameCheckResult(bool available);

private:
    void CheckName();
    void Create();

    GuildGUI& gui;
    View name = At(L"/GuildName.Editbox"), introduction = At(L"/GuildIntro.MultiEditbox");
    std::wstring askedName, confirmedName;
};

// Where guilds are founded and dissolved.
class GuildOffice : public Dialog {
public:
    GuildOffice(GuildGUI& gui, GuildCreateWindow& createWindow);
    void Refresh();

private:
    void Destroy();

    GuildGUI& gui;
};

// Name, master and size, a line each.
std::wstring DescribeGuild(const KeskGuildInfo& guild);

// What stands in a field of several lines, as one.
std::wstring GetOneLine(View field);

}
