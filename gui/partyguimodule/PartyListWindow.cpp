/*
 * Shows the party rooms as rows keyed by channel, and a short-lived preview of the players in a
 * room. SetRooms and AddOrUpdateRoom store rooms in one vector, from which ShowRooms draws those
 * that the chosen tab lets through. Joining a room or asking for its details looks it up by
 * channel and passes it to PartyGUI. The preview starts empty at ShowAt, grows with AddPlayer, and
 * closes once Update has counted enough seconds.
 */
#include "gui/partyguimodule/PartyListWindow.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/core/PartyLabels.h"
#include "gui/partyguimodule/PartyGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The handlers keep a reference to gui, so it must outlive this window.
PartyListWindow::PartyListWindow(PartyGUI& gui)
    : RollUpDialog(L"PartyListWindow",
          {{L"/Body/Refresh.Button", On::Click, [&] { gui.party.community.RequestRoomList(); }},
              {L"/Body/Create.Button", On::Click, [&] { gui.OpenCreateWindow(); }},
              {L"/Body/Join.Button", On::Click, [&] { gui.JoinRoom(FindRoom(rows.GetSelected().value_or(L""))); }},
              {L"/Body/ShowPvPChannelWindow.Button", On::Click, [&] { gui.pvpChannelsRequested(); }}}),
      rows(At(L"/Body/RoomList.ItemListBox"), L"PartyListRow.layout",
          {{L"", On::DoubleClick, [&](const std::wstring& channel) { gui.JoinRoom(FindRoom(channel)); }},
              {L"", On::RightClick, [&](const std::wstring& channel) {
                   rows.Select(channel);
                   gui.RequestRoomInfo(*FindRoom(channel));
               }}}) {
    At(L"/Body/TabControl").Choose(0);
    At(L"/Body/TabControl").Bind(On::Change, [this] {
        rows.Clear();
        ShowRooms();
    });
}

void PartyListWindow::SetRooms(std::vector<CommunityRoomInfo> listed) {
    rooms = std::move(listed);
    // A whole new list drops the selection, whereas AddOrUpdateRoom leaves it alone.
    rows.Unselect();
    ShowRooms();
}

void PartyListWindow::AddOrUpdateRoom(const CommunityRoomInfo& room) {
    auto known = std::ranges::find(rooms, room.channel, &CommunityRoomInfo::channel);
    if (known == rooms.end()) rooms.push_back(room);
    else *known = room;
    ShowRooms();
}

// The pointer leads into rooms, so use it at once: SetRooms replaces the vector, and a push_back
// in AddOrUpdateRoom may move its elements.
const CommunityRoomInfo* PartyListWindow::FindRoom(const std::wstring& channel) const {
    auto found = std::ranges::find(rooms, channel, &CommunityRoomInfo::channel);
    return found == rooms.end() ? nullptr : &*found;
}

static void FillRoomRow(View row, const CommunityRoomInfo& room) {
    constexpr uint32_t colors[] = {0xFFFFFFFF, 0xFF03E603, 0xFFFFFF00, 0xFFD74CD7, 0xFF00C7FF};
    // A reversed range such as 30 to 20 counts as no limit and leaves the level text empty.
    bool limited = room.HasLevelLimit() && room.lowLevel <= room.highLevel;
    row.At(L"/Lock").SetAlpha(room.locked ? 1 : 0.1f);
    row.At(L"/Category").SetText(GetPartyCategoryLabel(room.category));
    // Category 2 gets the third color. A category outside the table, such as 5, or -1 which the
    // cast makes huge, falls back to the first.
    row.At(L"/Category").SetColor(colors[size_t(room.category) < std::size(colors) ? room.category : 0]);
    row.At(L"/Title").SetText(room.title);
    row.At(L"/Levels").SetText(limited ? Format(L"LV.%d/%d", room.lowLevel, room.highLevel) : L"");
    row.At(L"/Count").SetText(Format(L"%d/%d", room.userCount, room.maxUsers));
}

void PartyListWindow::ShowRooms() {
    int category = At(L"/Body/TabControl").GetChoice(); // 0 is all
    // Choice 2 lists only rooms of category 2; a room of category 0 appears only under choice 0.
    auto isListed = [=](const CommunityRoomInfo& room) { return !category || room.category == category; };
    // The row keys come from rooms itself, which is why the result of FindRoom is used without a
    // null check.
    rows.Show(rooms | std::views::filter(isListed) | std::views::transform(&CommunityRoomInfo::channel),
        std::identity(), [this](View row, const std::wstring& channel) { FillRoomRow(row, *FindRoom(channel)); });
}

void PartyPlayerPreviewWindow::ShowAt(Math::Vector2 place) {
    players.clear();
    shownFor = 0;
    ShowPlayers();
    GetRoot().PlaceOnScreen(place);
    Show();
}

void PartyPlayerPreviewWindow::AddPlayer(const PlayerInfo& player) {
    // Players who arrive after the window has closed are dropped, and so is a name that is already
    // listed.
    if (!IsVisible() || std::ranges::count(players, player.name, &PlayerInfo::name)) return;
    players.push_back(player);
    ShowPlayers();
}

void PartyPlayerPreviewWindow::ShowPlayers() {
    constexpr float RowHeight = 28, Margins = 12;
    // An empty list still gets the height of one row, 28 + 12 = 40; three players give 96.
    GetRoot().SetSize(GetRoot().GetSize().x, RowHeight * float(std::max<size_t>(players.size(), 1)) + Margins);
    rows.Show(players, &PlayerInfo::name, FillPlayerRow);
}

void PartyPlayerPreviewWindow::Update(float seconds) {
    // Time counts only while the window is visible, and starts from zero at ShowAt. An empty
    // preview waits longer, 7 seconds instead of 3.5, to give the players time to arrive.
    if (IsVisible() && (shownFor += seconds) > (players.empty() ? 7 : 3.5)) Hide();
}

void FillPlayerRow(View row, const PlayerInfo& player) {
    const auto& character = FindOrEmpty(MirvoBase::DisplayDatabase::Instance().CharacterInfos, player.classType);
    row.At(L"/Face").SetImage(character.PartyRoomCharacterIcon);
    row.At(L"/Name").SetText(player.name);
    row.At(L"/Level").SetText(Format(L"Lv.%d", player.level));
}

}
