#pragma once

#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"
#include "net/protocol/PlayerRecords.h"
#include "net/protocol/PvpRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using UserMenu = std::function<void(const std::wstring& characterName)>;

// Face, name and levels, as all lists of the lobby show them.
void FillUserRow(View row, const TeamMember& user);

// A page at the right of the lobby, shown while its tab is chosen.
class PvpTabPage : public Dialog {
public:
    void AddTab() const { tab.SetVisible(true); }
    void RemoveTab() const;
    void SelectTab() const;

protected:
    PvpTabPage(View tabControl, const std::wstring& name, const std::wstring& layout);

    View tab;
};

class PvpUserListTab : public PvpTabPage {
public:
    PvpUserListTab(View tabControl, const std::wstring& name, UserMenu showMenu);

    // The room's owner is marked.
    void SetUsers(std::vector<TeamMember> newUsers, std::wstring newOwner = {});
    void ClearUsers() { SetUsers({}); }

    const std::wstring title = tab.GetText();

private:
    std::wstring owner;
    std::vector<TeamMember> users;
    RowList<std::wstring> rows;
};

class PvpRoomInfoTab : public PvpTabPage {
public:
    explicit PvpRoomInfoTab(View tabControl) : PvpTabPage(tabControl, L"PvpRoomInfoTab", L"PvpRoomInfoTab") {}

    void SetRoomInfo(const PvpRoomInfo& info);
};

}
