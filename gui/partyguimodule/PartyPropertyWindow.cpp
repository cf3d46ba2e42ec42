/*
 * Edits the rules of a party room in one dialog that serves both creating and changing. Open fills
 * the fields from a room, or from defaults without one, and remembers which of the two it is. The
 * check boxes show or hide the level and password fields that depend on them. Confirm gathers the
 * fields into a new record and hands it to OwnParty, whose answer decides whether the dialog
 * closes.
 */
#include "gui/partyguimodule/PartyPropertyWindow.h"

#include "community/RoomRules.h"
#include "gui/core/PartyLabels.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::CommunityRoomInfo;

constexpr int Categories = 4, FewestPlayers = 2, MostPlayers = 12;

// The base class is built before the View members, which look up their controls in its layout. The
// party is kept by reference and must outlive the dialog.
PartyPropertyWindow::PartyPropertyWindow(Community::OwnParty& party)
    : Dialog(L"PartyPropertyWindow",
          {{L"/LimitLevel.CheckButton", On::Change, [this] { ShowLevels(); }},
              {L"/SecretRoom.CheckButton", On::Change, [this] { ShowPassword(); }},
              {L"/Create.Button", On::Click, [this] { Confirm(); }},
              {L"/InfoChange.Button", On::Click, [this] { Confirm(); }}, {L"", On::Accept, [this] { Confirm(); }},
              {L"/Close.Button", On::Click, [this] { Hide(); }}},
          GetStageWindows()),
      party(party) {
    title.SetMaxLength(30);
    password.SetMaxLength(Community::MaxPasswordLength);
    for (View level : {low, high}) level.SetRange(1, Community::MaxLimitLevel);
    for (int i = 0; i < Categories; ++i) category.AddChoice(GetPartyCategoryLabel(i), i);
    for (int i = FewestPlayers; i <= MostPlayers; ++i) memberCount.AddChoice(std::to_wstring(i), i);
}

void PartyPropertyWindow::Open(const CommunityRoomInfo* room) {
    creating = !room;
    // Works on a copy, so the caller's room stays as it is. A new room starts with the fewest
    // members, 2.
    CommunityRoomInfo shown = room ? *room : CommunityRoomInfo{.maxUsers = FewestPlayers};
    GetRoot().SetText(Locale::LocalizeText(
        creating ? L"$UI.Global.Label.CreateParty_Title$" : L"$UI.Global.Label.CreateParty_ChangeRoomInfo_Label$"));
    At(L"/Create.Button").SetVisible(creating);
    At(L"/InfoChange.Button").SetVisible(!creating);
    title.SetText(shown.title);
    // A value that the box doesn't offer is moved to the nearest one that it does: category 7
    // becomes 3, and 20 members become 12.
    category.Choose(std::clamp(shown.category, 0, Categories - 1));
    memberCount.Choose(std::clamp(shown.maxUsers, FewestPlayers, MostPlayers));
    limited.SetSelected(shown.HasLevelLimit());
    // Must run before the two values are set, because it overwrites them with a range around the
    // player's level. The other way round, a room limited to 10 and 20 would open with 15 and 25
    // for a player of level 20.
    ShowLevels();
    low.SetValue(shown.lowLevel);
    high.SetValue(shown.highLevel);
    secret.SetSelected(shown.locked);
    password.SetText(shown.key);
    // Comes after the key is filled in, so that the key of a room that isn't locked is wiped
    // again.
    ShowPassword();
    Show();
    TakeKeyboard();
}

void PartyPropertyWindow::ShowLevels() {
    for (View part : {low, At(L"/Tilde"), high}) part.SetVisible(limited.IsSelected());
    // Ticking the box suggests five levels either way, so level 20 gives 15 to 25, and replaces
    // what was entered before.
    low.SetValue(party.GetLocalPlayer().level - 5);
    high.SetValue(party.GetLocalPlayer().level + 5);
}

void PartyPropertyWindow::ShowPassword() {
    password.SetVisible(secret.IsSelected());
    // Emptying the field keeps a hidden password out of the record that Confirm builds. The focus
    // moves only in a visible dialog; Open takes the keyboard itself after Show.
    if (!secret.IsSelected()) password.SetText(L"");
    else if (IsVisible()) password.Focus();
}

void PartyPropertyWindow::Confirm() {
    // Without a limit both levels are sent as 0, whatever the hidden spinners still hold.
    auto getLevel = [&](View level) { return limited.IsSelected() ? int(level.GetValue()) : 0; };
    CommunityRoomInfo wanted{.title = title.GetText(),
        .category = category.GetChoice(),
        .maxUsers = memberCount.GetChoice(),
        .key = password.GetText(),
        .locked = secret.IsSelected(),
        .lowLevel = getLevel(low),
        .highLevel = getLevel(high)};
    if (creating ? party.CreateRoom(wanted) : party.ChangeRoom(wanted)) Hide();
}

}
