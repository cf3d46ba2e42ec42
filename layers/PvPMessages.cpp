// What the PvP server tells.
#include "base/Log.h"
#include "gui/core/GUIManager.h"
#include "layers/PvP.h"
#include "net/protocol/Errors.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Pvp;
using VorxenUIForCEGUI::GUIManager;

// Why the server refuses a request: the reasons of the results from `first` on. Request and reason name the text.
constexpr struct {
    std::wstring_view request;
    uint32_t first;
    std::array<const wchar_t*, 7> reasons;
} Refusals[] = {
    {L"ConnectionFailed", 1,
        {L"NotRegistered", L"AlreadyConnected", L"ReservedAsDifferentChannel", L"OutOfLevelRange"}},
    {L"ConnectionFailed", 255, {L"NoResponse"}},
    {L"CreateRoom", 1, {L"Error", L"AlreadyInRoom"}},
    {L"JoinRoom", 1, {L"InvalidPassword", L"NotExistRoom", L"Banned", L"Playing", L"Full", L"AlreadyInRoom"}},
    {L"QuitRoom", 1, {L"Banned", L"Kicked", L"NotInRoom", L"NotAllowed", L"TimeOut"}},
    {L"ChangeTeam", 1,
        {L"Full", L"NotExistTeam", L"NotExistUser", L"NotInRoom", L"GotReady", L"AlreadyDone", L"NotAllowed"}},
    {L"ChangeRoomOwner", 1, {L"NotInRoom", L"NotAllowed", L"NotExistUser"}},
    {L"ChangeRoomInfo", 1, {L"NotInRoom", L"NotAllowed", L"ExceedMemberCount"}},
    {L"Ready", 1, {L"NotAllowed"}},
    {L"StartGame", 1,
        {L"AvailableServerNotFound", L"AvailableRoomNotFound", L"UnableToJoin", L"NotAllowed", L"NotReady",
            L"MemberMismatched", L"AlreadyPlaying"}},
    {L"StartGame", 11, {L"IntrusiveGameIsNotPlaying", L"IntrusiveNotAllowed"}},
    {L"StartGame", 91, {L"IntrusivePasswordError", L"IntrusiveServerNameError"}},
    {L"StartGame", 255, {L"Noresponse"}},
};

std::wstring PvP::GetRefusal(const std::wstring& request, uint32_t result) {
    for (const auto& [known, first, reasons] : Refusals)
        if (known == request && result - first < reasons.size() && reasons[result - first])
            return Format(L"$UI.PvP.Error.%s_%s$", request, reasons[result - first]);
    return Format(L"$UI.PvP.Error.%s_Unknown$\nErrorCode(%d)", request, result);
}

void PvP::ShowRefusal(const std::wstring& request, uint32_t result) {
    gui->ShowMessageBox(GetRefusal(request, result));
}

void PvP::BindChannel() {
    bindings.On<FromServer::RoomList>([&](const auto& m) { gui->SetRoomList(m.Rooms, m.Users, m.Counts); });
    bindings.On<FromServer::RoomCreated>([&](const auto& m) { gui->AddRoom(m.Info); });
    bindings.On<FromServer::RoomRemoved>([&](const auto& m) { gui->RemoveRoom(m.RoomId); });
    bindings.On<FromServer::RoomStatusChanged>([&](const auto& m) {
        if (m.RoomId == room.info.Id) room.info.RoomStatus = m.Status;
        gui->SetRoomStatus(m.RoomId, m.Status);
    });
    bindings.On<FromServer::RoomMemberCountChanged>(
        [&](const auto& m) { gui->SetRoomMemberCount(m.RoomId, m.NumberOfMembers, m.NumberOfSpectators); });
    bindings.On<FromServer::UserEntered>([&](const auto& m) { gui->UserEntered(m.User, m.RoomId); });
    bindings.On<FromServer::UserLeaved>([&](const auto& m) { gui->InformedUserLeaved(m.CharacterName, m.RoomId); });
    bindings.On<FromServer::Chat>([&](const auto& m) { gui->Chat(m.CharacterName, m.Text, m.Type); });
    bindings.On<FromServer::GarnoGuild::SetPlayer>(
        [&](const auto& m) { gui->SetGuildPlayer(m.GuildInfo, m.CharacterName); });
    bindings.On<FromServer::GarnoGuild::SetPlayers>([&](const auto& m) {
        for (const auto& [characterName, guild] : m.GuildInfos) gui->SetGuildPlayer(guild, characterName);
    });
    bindings.On<FromServer::GarnoGuild::ListMembers>([&](const auto& m) {
        Log(Level::Info, L"#$#$#$# PvP::GarnoGuild::ListMembers.");
        if (m.Result == 0) gui->SetGuildMembers(m.Members);
        if (m.Result == 1) ShowError(Errors::ToString(Errors::ErrorCode(L"GuildInvalidUser")));
        if (m.Result == 2) ShowError(Errors::ToString(Errors::ErrorCode(L"GuildGetListMembersFailed")));
    });
}

void PvP::EnterRoom(const PvpRoomInfo& info, const GUI::Teams& teams, const std::vector<TeamMember>& spectators) {
    room = {}; // nobody is ready yet
    room.Initialize(info, teams, spectators);
    gui->TurnPage();
}

// These change `room`, which the windows show.
void PvP::BindRooms() {
    bindings.On<FromServer::CreateRoom>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"CreateRoom", m.Result);
        EnterRoom(m.Info, {}, {});
        room.AddUser(localMember, m.Team);
        gui->RefreshRoom();
    });
    bindings.On<FromServer::JoinRoom>([&](const auto& m) {
        if (!m.Result) return EnterRoom(m.Info, m.Teams, m.Spectator);
        if (m.Result == m.NoneWaits) return gui->ShowQuickJoinFailed();
        if (m.Result == m.OnlyToWatch) return gui->AskSpectatorIntrusion(lastRoom);
        if (m.Result == m.WrongPassword) gui->AskRoomPassword(lastRoom);
        ShowRefusal(L"JoinRoom", m.Result);
    });
    bindings.On<FromServer::QuitRoom>([&](const auto& m) {
        if (m.Result <= m.Kicked || m.Result == m.TimeOut) {
            room = {};
            gui->TurnPage();
        }
        if (m.Result) ShowRefusal(L"QuitRoom", m.Result);
    });
    bindings.On<FromServer::RoomInfo>([&](const auto& m) {
        if (m.Result) return;
        if (room.joined && m.Info.Id == room.info.Id) room.Initialize(m.Info, m.Teams, m.Spectator);
        gui->ShowRoomInfo(m.Info, m.Teams, m.Spectator);
    });
    bindings.On<FromServer::ChangeRoomInfo>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"ChangeRoomInfo", m.Result);
        if (m.ChangedInfo.Id == room.info.Id) room.info = m.ChangedInfo;
        gui->ChangeRoomInfo(m.ChangedInfo);
    });
    bindings.On<FromServer::ChangeRoomOwner>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"ChangeRoomOwner", m.Result);
        room.InitOwner(m.NewOwner);
        gui->RefreshRoom();
    });
    bindings.On<FromServer::UserJoinedRoom>([&](const auto& m) {
        room.AddUser(m.UserInfo, m.Team);
        gui->RefreshRoom();
    });
    bindings.On<FromServer::UserQuitedRoom>([&](const auto& m) {
        auto plays = [&](const std::wstring& name) {
            const auto* member = room.Find(name);
            return member && member->team != Spectator;
        };
        // A battleground needs no full teams.
        if (room.IsPlaying() && !room.IsBattleGround() && plays(m.CharacterName) && plays(localMember.CharacterName))
            journey.CallBackAllPlayer();
        room.RemoveUser(m.CharacterName);
        gui->RefreshRoom();
    });
    bindings.On<FromServer::ChangeTeam>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"ChangeTeam", m.Result);
        room.InitPlayerTeam(m.CharacterName, m.Team);
        gui->RefreshRoom();
    });
    bindings.On<FromServer::Ready>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"Ready", m.Result);
        if (auto* member = room.Find(m.CharacterName)) member->ready = m.IsReady;
        gui->RefreshRoom();
    });
    bindings.On<FromServer::ReadyReseted>([&](const auto&) {
        for (auto& member : room.members) member.ready = false;
        gui->RefreshRoom();
    });
}

void PvP::BindGame() {
    bindings.On<FromServer::StartGame>([&](const auto& m) {
        if (m.Result) return ShowRefusal(L"StartGame", m.Result);
        GUIManager::Instance().SetPvpTeams(m.Teams);
        GUIManager::Instance().SetLoadingPvp(true);
        gui->SetGameStarted();
        Log(Level::Info, L"Pvp::GameStarted() - GameStart()..");
        journey.MoveTo({m.IpAddress, int(m.Port), m.KeyCode});
    });
    bindings.On<FromServer::RequestIntrusiveGame>([&](const auto&) { gui->AskRoomSpectatorIntrusion(); });
    bindings.On<FromServer::PvpMissionCleared>([&](const auto&) { gui->SetMissionCleared(); });
    // Known, but unused.
    bindings.On<FromServer::Error>([](const auto&) {});
    bindings.On<FromServer::RequestReady>([](const auto&) {});
}

}
