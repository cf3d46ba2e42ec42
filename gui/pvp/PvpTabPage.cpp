/*
 * Fills the pages beside the PvP lobby: lists of users, and the data of a room. A page is tied to
 * one tab button, and that button's Change event shows or hides it. SetUsers stores the list
 * before it shows the rows, because its row filler looks users up by index.
 */
#include "gui/pvp/PvpTabPage.h"

#include "base/Log.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/pvp/PvpStageTable.h"
#include "gui/pvp/Room.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void FillUserRow(View row, const TeamMember& user) {
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(user.ClassType));
    row.At(L"/Face").SetImage(look ? look->CharacterSmallFaceImage : L"");
    for (const auto& [part, text] : {std::pair{L"/Name", user.CharacterName}, {L"/Level", std::to_wstring(user.Level)},
             {L"/PvpLevel", std::to_wstring(user.PvpLevel)}}) {
        row.At(part).SetText(text);
        row.At(part).SetColor(IsLocalName(user.CharacterName) ? 0xFFFFCC00 : View::TextColor);
    }
}

PvpTabPage::PvpTabPage(View tabControl, const std::wstring& name, const std::wstring& layout)
    : Dialog(layout, {}, tabControl), tab(tabControl.At(name)) {
    // The handler holds copies of both views and not this, so it doesn't depend on the page
    // object.
    tab.Bind(On::Change, [tab = tab, page = GetRoot()] { page.SetVisible(tab.IsSelected()); });
}

void PvpTabPage::RemoveTab() const {
    // The page is hidden here as well, since otherwise only the tab's Change handler does it.
    tab.SetVisible(false);
    GetRoot().SetVisible(false);
}

void PvpTabPage::SelectTab() const {
    // A tab that was removed is invisible, so it has to come back before it is selected.
    AddTab();
    tab.SetSelected(true);
}

PvpUserListTab::PvpUserListTab(View tabControl, const std::wstring& name, UserMenu showMenu)
    : PvpTabPage(tabControl, name, L"PvpUserListTab"),
      rows(At(L"/List"), L"PvpUserRow.layout", {{L"", On::RightClick, std::move(showMenu)}}) {}

void PvpUserListTab::SetUsers(std::vector<TeamMember> newUsers, std::wstring newOwner) {
    users = std::move(newUsers);
    owner = std::move(newOwner);
    tab.SetText(users.empty() ? title : Format(L"%s[%d]", title, users.size()));
    auto fill = [this](View row, const std::wstring& name, int i) {
        FillUserRow(row, users[size_t(i)]);
        // This replaces the plain name that FillUserRow has just set, so it must come after that
        // call.
        if (name == owner)
            row.At(L"/Name").SetText(Locale::LocalizeText(L"[$UI.PvP.Label.PvPRoom_RoomOwner$] ") + owner);
    };
    rows.Show(users | std::views::transform(&TeamMember::CharacterName), std::identity(), fill);
}

void PvpRoomInfoTab::SetRoomInfo(const PvpRoomInfo& info) {
    const auto* stage = RetrievePvpStageInfo(info.Map);
    // An unknown map is only logged; the empty name and image below then clear what an earlier
    // room left.
    if (!stage) Log(Level::Error, L"Pvp - Not Exist PvpMap File");
    uint32_t perTeam = info.MaxNumberOfMembersPerTeam;
    At(L"/NumberOfPersonText").SetText(Format(L"%d vs %d", perTeam, perTeam));
    At(L"/MapName").SetText(stage ? Locale::LocalizeText(stage->Title) : L"");
    At(L"/MapImage").SetImage(stage ? stage->MapImage : L"");
    At(L"/Mode").SetText(GetModeLabel(info.GameType));
}

}
