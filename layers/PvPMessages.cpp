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

// Why the server refuses a request. Together they name the error's text; any other result is "Unknown".
constexpr struct {
    const wchar_t* request;
    uint32_t result;
    const wchar_t* reason;
} Refusals[] = {
    {L"ConnectionFailed", 1, L"NotRegistered"},
    {L"ConnectionFailed", 2, L"AlreadyConnected"},
    {L"ConnectionFailed", 3, L"ReservedAsDifferentChannel"},
    {L"ConnectionFailed", 4, L"OutOfLevelRange"},
    {L"ConnectionFailed", 255, L"NoResponse"},
    {L"CreateRoom", 1, L"Error"},
    {L"CreateRoom", 2, L"AlreadyInRoom"},
    {L"JoinRoom", 1, L"InvalidPassword"},
    {L"JoinRoom", 2, L"NotExistRoom"},
    {L"JoinRoom", 3, L"Banned"},
    {L"JoinRoom", 4, L"Playing"},
    {L"JoinRoom", 5, L"Full"},
    {L"JoinRoom", 6, L"AlreadyInRoom"},
    {L"QuitRoom", 1, L"Banned"},
    {L"QuitRoom", 2, L"Kicked"},
    {L"QuitRoom", 3, L"NotInRoom"},
    {L"QuitRoom", 4, L"NotAllowed"},
    {L"QuitRoom", 5, L"TimeOut"},
    {L"ChangeTeam", 1, L"Full"},
    {L"ChangeTeam", 2, L"NotExistTeam"},
    {L"ChangeTeam", 3, L"NotExistUser"},
    {L"ChangeTeam", 4, L"NotInRoom"},
    {L"ChangeTeam", 5, L"GotReady"},
    {L"ChangeTeam", 6, L"AlreadyDone"},
    {L"ChangeTeam", 7, L"NotAllowed"},
    {L"ChangeRoomOwner", 1, L"NotInRoom"},
    {L"ChangeRoomOwner", 2, L"NotAllowed"},
    {L"ChangeRoomOwner", 3, L"NotExistUser"},
    {L"ChangeRoomInfo", 1, L"NotInRoom"},
    {L"ChangeRoomInfo", 2, L"NotAllowed"},
    {L"ChangeRoomInfo", 3, L"ExceedMemberCount"},
    {L"Ready", 1, L"NotAllowed"},
    {L"StartGame", 1, L"AvailableServerNotFound"},
    {L"StartGame", 2, L"AvailableRoomNotFound"},
    {L"StartGame", 3, L"UnableToJoin"},
    {L"StartGame", 4, L"NotAllowed"},
    {L"StartGame", 5, L"NotReady"},
    {L"StartGame", 6, L"MemberMismatched"},
    {L"StartGame", 7, L"AlreadyPlaying"},
    {L"StartGame", 11, L"IntrusiveGameIsNotPlaying"},
    {L"StartGame", 12, L"IntrusiveNotAllowed"},
    {L"StartGame", 91, L"IntrusivePasswordError"},
    {L"StartGame", 92, L"IntrusiveServerNameError"},
    {L"StartGame", 255, L"Noresponse"},
};

std::wstring PvP::GetRefusal(const std::wstring& request, uint32_t result) {
    auto known = std::ranges::find_if(
        Refusals, [&](const auto& refusal) { return refusal.request == request && refusal.result == result; });
    if (known != std::end(Refusals)) return Format(L"$UI.PvP.Error.%s_%s$", request, known->reason);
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

// Ends the wait for an answer; one that names a player must name the local one.
void PvP::BindAnswers() {
    auto bind = [this]<class... Answers>() {
        (bindings.On<Answers>([this](const auto& m) {
            if constexpr (requires { m.CharacterName; })
                if (!m.Result && m.CharacterName != localMember.CharacterName) return;
            awaited.erase(Answers::TypeName);
        }),
            ...);
    };
    bind.operator()<FromServer::CreateRoom, FromServer::JoinRoom, FromServer::QuitRoom, FromServer::ChangeTeam,
        FromServer::ChangeRoomInfo, FromServer::Ready, FromServer::StartGame>();
}

void PvP::LeaveRoom() {
    room = {};
    roomPassword.clear();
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
        enum { Joined, InvalidPassword, NoRoomForQuickJoin = 7, OnlyAsSpectator = 8 };
        wantsToWatch = wantsToWatch && m.Result == Joined && m.Info.RoomStatus == PvpRoomInfo::Playing;
        if (m.Result == Joined) return EnterRoom(m.Info, m.Teams, m.Spectator);
        if (m.Result == NoRoomForQuickJoin) return gui->ShowQuickJoinFailed();
        if (m.Result == OnlyAsSpectator) return gui->AskSpectatorIntrusion(lastRoom);
        if (m.Result == InvalidPassword) gui->AskRoomPassword(lastRoom);
        ShowRefusal(L"JoinRoom", m.Result);
    });
    bindings.On<FromServer::QuitRoom>([&](const auto& m) {
        enum { Left, Banned, Kicked, TimeOut = 5 };
        if (m.Result <= Kicked || m.Result == TimeOut) {
            LeaveRoom();
            gui->TurnPage();
        }
        if (m.Result != Left) ShowRefusal(L"QuitRoom", m.Result);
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
        Log(Level::Info, L"Pvp::GameStarted() - GameStart()..");
        GUIManager::Instance().SetPvpTeams(m.Teams);
        GUIManager::Instance().SetLoadingPvp(true);
        gui->SetGameStarted();
        journey.MoveTo({m.IpAddress, int(m.Port), m.KeyCode});
    });
    bindings.On<FromServer::RequestIntrusiveGame>(
        [&](const auto&) { std::exchange(wantsToWatch, false) ? IntrusiveGame() : gui->AskRoomSpectatorIntrusion(); });
    bindings.On<FromServer::PvpMissionCleared>([&](const auto&) { gui->SetMissionCleared(); });
    // Known, but unused.
    bindings.On<FromServer::Error>([](const auto&) {});
    bindings.On<FromServer::RequestReady>([](const auto&) {});
}

}
