#include "gui/pvp/PvPRoomList.h"

#include "base/Log.h"
#include "gui/core/BoxOwner.h"
#include "gui/pvp/Prompts.h"
#include "gui/pvp/PvpStageTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::GetLocaleString, Locale::LocalizeText;
using Entry = PvPRoomList::RoomListEntry;

namespace {

std::wstring GetStageTitle(const Entry& room) {
    if (const auto* stage = RetrievePvpStageInfo(room.info.Map)) return stage->Title;
    Log(Level::Data, L"can not found stage Hash %d, Level %d", room.info.Map.StageGroupHash, room.info.Map.Level);
    return L"Error";
}

std::wstring GetPersonCount(const Entry& room) {
    return Format(L"%d/%d", room.players, 2 * room.info.MaxNumberOfMembersPerTeam);
}

std::wstring GetSpectatorCount(const Entry& room) {
    return Format(L"%d/%d", room.spectators, room.info.MaxNumberOfSpectator);
}

template <auto key> bool Less(const Entry& a, const Entry& b) { return key(a) < key(b); }
template <auto field> bool LessIn(const Entry& a, const Entry& b) { return a.info.*field < b.info.*field; }

// The counts sort as the texts that they are.
constexpr struct {
    const wchar_t* head;
    bool (*less)(const Entry&, const Entry&);
} Columns[] = {
    {L"/PrivateRoom", LessIn<&PvpRoomInfo::IsPrivateRoom>},
    {L"/Number", LessIn<&PvpRoomInfo::Id>},
    {L"/RoomName", LessIn<&PvpRoomInfo::Title>},
    {L"/Stage", Less<GetStageTitle>},
    {L"/PersonCount", Less<GetPersonCount>},
    {L"/SpectatorCount", Less<GetSpectatorCount>},
    {L"/Mode", LessIn<&PvpRoomInfo::GameType>},
    {L"/State", LessIn<&PvpRoomInfo::RoomStatus>},
};

void FillRoomRow(View row, const Entry& room) {
    constexpr struct {
        const wchar_t* text;
        uint32_t color, rowColor;
    } States[] = {
        {L"$UI.PvP.Label.PvPRoomList_WaitingGameStateText$", 0xFF00FF00, 0xFFFFFFFF},
        {L"$UI.PvP.Label.PvPRoomList_ClosedGameStateText$", 0xFF00FF00, 0xFFB7B7B7},
        {L"$UI.PvP.Label.PvPRoomList_PlayingGameStateText$", 0xFFFF6318, 0xFFB7B7B7},
    };
    const PvpRoomInfo& info = room.info;
    auto state = States[info.RoomStatus < std::size(States) ? info.RoomStatus : PvpRoomInfo::Closed];
    auto set = [&](const wchar_t* part, const std::wstring& text, uint32_t color) {
        View cell = row.At(part);
        cell.SetText(text);
        cell.SetColor(color);
    };
    row.At(L"/PrivateRoom").SetVisible(info.IsPrivateRoom);
    set(L"/Number", std::to_wstring(info.Id), state.rowColor);
    set(L"/RoomName", info.Title, state.rowColor);
    set(L"/Stage", GetLocaleString(GetStageTitle(room)), state.rowColor);
    set(L"/Mode", GetModeLabel(info.GameType), state.rowColor);
    set(L"/PersonCount", GetPersonCount(room), state.rowColor);
    set(L"/SpectatorCount", GetSpectatorCount(room), state.rowColor);
    set(L"/State", GetLocaleString(state.text), state.color);
}

}

PvPRoomList::PvPRoomList(View parent, IPvPGUI::IEventListener& listener, std::function<void()> openRoomCreate)
    : Dialog(L"PvPRoomList",
          {
              {L"/CreateRoom", On::Click, openRoomCreate},
              {L"/QuickJoinRoom", On::Click, [&listener] { listener.QuickJoin(); }},
              {L"/JoinRoom", On::Click, [this] { TryJoinRoom(); }},
              {L"/RoomListBox", On::Change, [this] { ShowChoice(); }},
          },
          parent),
      listener(listener), rows(At(L"/RoomListBox"), L"PvPRoomRow.layout",
                              {{L"", On::Click, [&listener](uint32_t id) { listener.RequestRoomInfo(id); }},
                                  {L"", On::DoubleClick, [this](uint32_t) { TryJoinRoom(); }}}) {
    for (size_t i = 0; i < std::size(Columns); ++i) At(Columns[i].head).Bind(On::Click, [this, i] { SortBy(i); });
}

void PvPRoomList::SetRoomList(
    const std::vector<PvpRoomInfo>& list, const std::vector<std::pair<uint32_t, uint32_t>>& counts) {
    rooms.clear();
    for (size_t i = 0; i < list.size(); ++i)
        rooms.push_back(i < counts.size() ? Entry{list[i], counts[i].first, counts[i].second} : Entry{list[i]});
    if (sortColumn) MarkHead({}); // the order is the server's again
    sortColumn.reset();
    Refresh();
}

void PvPRoomList::AddRoom(const PvpRoomInfo& info) {
    rooms.push_back({info});
    Refresh();
}

void PvPRoomList::RemoveRoom(uint32_t id) {
    if (std::erase_if(rooms, [&](const Entry& room) { return room.info.Id == id; })) Refresh();
}

void PvPRoomList::UpdateRoom(const PvpRoomInfo& info) {
    Change(info.Id, [&](Entry& room) { room.info = info; });
}

void PvPRoomList::SetRoomUserCount(uint32_t id, uint32_t players, uint32_t spectators) {
    Change(id, [&](Entry& room) { room = {room.info, players, spectators}; });
}

void PvPRoomList::SetRoomStatus(uint32_t id, uint32_t status) {
    Change(id, [&](Entry& room) { room.info.RoomStatus = status; });
}

const PvpRoomInfo* PvPRoomList::GetRoomInfo(uint32_t id) {
    const Entry* room = Find(id);
    return room ? &room->info : nullptr;
}

Entry* PvPRoomList::Find(uint32_t id) {
    auto room = std::ranges::find_if(rooms, [&](const Entry& room) { return room.info.Id == id; });
    return room == rooms.end() ? nullptr : &*room;
}

void PvPRoomList::Change(uint32_t id, const std::function<void(Entry&)>& change) {
    Entry* room = Find(id);
    if (!room) return;
    change(*room);
    Refresh();
}

void PvPRoomList::Refresh() {
    rows.Show(rooms | std::views::transform([](const Entry& room) { return room.info.Id; }), std::identity(),
        [this](View row, uint32_t id) { FillRoomRow(row, *Find(id)); });
    At(L"/NoRooms").SetVisible(rooms.empty());
    ShowChoice();
}

void PvPRoomList::ShowChoice() { At(L"/JoinRoom").SetEnabled(rows.GetSelected().has_value()); }

void PvPRoomList::SortBy(size_t column) {
    if (sortColumn) MarkHead({});
    descending = sortColumn == column && !descending;
    sortColumn = column;
    Log(Level::Info, L"SortMode %d", 2 * column + descending);
    std::ranges::stable_sort(rooms, [&, less = Columns[column].less](const Entry& a, const Entry& b) {
        return descending ? less(b, a) : less(a, b);
    });
    sortCaption = At(Columns[column].head).Find(L"/Text").GetText();
    MarkHead(LocalizeText(descending ? L"$UI.PvP.Label.PvPRoomList_DescendingStateText$"
                                     : L"$UI.PvP.Label.PvPRoomList_AscendingStateText$"));
    Refresh();
    At(L"/RoomListBox").Focus(); // for the arrow keys
}

void PvPRoomList::MarkHead(const std::wstring& mark) const {
    View head = At(Columns[*sortColumn].head);
    head.Find(L"/Text").SetText(sortCaption + mark);
    head.Find(L"/Icon").SetImage(descending && !mark.empty() ? L"Ring/unlocked" : L"Mirvo/glyph-lock");
    for (const wchar_t* part : {L"/Text", L"/Icon"}) head.Find(part).SetColor(mark.empty() ? 0xFFBCCCCD : 0xFFFFBA45);
}

void PvPRoomList::TryJoinRoom() {
    const Entry* room = rows.GetSelected() ? Find(*rows.GetSelected()) : nullptr;
    if (!room) return;
    const PvpRoomInfo& info = room->info;
    bool isFull = room->players >= 2 * info.MaxNumberOfMembersPerTeam;
    bool watches = info.GameType == DeathMatch ? isFull || info.RoomStatus == PvpRoomInfo::Playing
                                               : isFull && info.GameType == BattleGround;
    if (!HasStageLicense(listener.GetMyPlayerInfo().Licenses, info.Map))
        Ask({.text = LocalizeText(L"$UI.Pvp.Label.PvPRoomList_CannotEnterTheRoom$")});
    else if (watches && room->spectators >= info.MaxNumberOfSpectator)
        Ask({.text = LocalizeText(L"$UI.Pvp.Label.PvPRoomList_CannotEnterTheRoomBecauseSpectatorCountFull$")});
    else if (watches && !info.IsPrivateRoom) AskSpectate(info.Id);
    else Join(info);
}

void PvPRoomList::Join(const PvpRoomInfo& info) {
    if (info.IsPrivateRoom) AskPassword(info.Id);
    else listener.JoinRoom(info.Id);
}

void PvPRoomList::AskPassword(uint32_t id) {
    constexpr size_t LongestPassword = 32;
    auto box = TextQuestion(LocalizeText(L"$UI.PvP.Label.PvP_PleaseEnterPassword$"), LongestPassword,
        [this, id](const std::wstring& password) { listener.JoinRoomWithPassword(id, password); });
    box.masked = true;
    Ask(box);
}

void PvPRoomList::AskSpectate(uint32_t id) {
    Ask(IntrusionQuestion([this, id] { listener.JoinRoomAsSpectator(id); }));
}

}
