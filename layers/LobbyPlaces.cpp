#include "base/Find.h"
#include "base/Log.h"
#include "gui/core/GUIManager.h"
#include "layers/LobbyRequest.h"
#include "net/protocol/lobby/Places.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using VorxenUIForCEGUI::GUIManager;

namespace {

constexpr LobbyRequest JoinStageRequest{
    12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"JoinStage : 전송"},
    CreateStageRequest{12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"CreateStage : 전송"},
    QuickJoinRequest{12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"QuickJoinStage : 전송"},
    JoinSquareRequest{13, 15, L"$UI.Global.MessageBox.Lobby_Connect_Square_Waiting$", L"JoinSquare : 전송"};

constexpr int32_t StageIsFull = 6;

constexpr ResultText JoinTexts[] = {
    {1, L"$UI.Global.MessageBox.Lobby_Failed_Join_UserAlreadyInGame$"},
    {2, L"$UI.Global.MessageBox.Lobby_Failed_Join_AlreadyExistingStageName$"},
    {3, L"$UI.Global.MessageBox.Lobby_Failed_Join_CannotFoundStageName$"},
    {4, L"$UI.Global.MessageBox.Lobby_Failed_Join_CannotFoundStage$"},
    {5, L"$UI.Global.MessageBox.Lobby_Failed_Join_StageIsLocked$"},
    {StageIsFull, L"$UI.Global.MessageBox.Lobby_Failed_Join_StageIsFull$"},
    {7, L"$UI.Global.MessageBox.Lobby_Failed_Join_UnableToAutodetect$"},
    {8, L"$UI.Global.MessageBox.Looby_Failed_Join_ServerNotFound$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_Join_UnIdentiedError$"},
};

constexpr ResultText ChannelTexts[] = {
    {1, L"$UI.Pvp.Error.ConnectionFailed_AlreadyConnected$"},
    {2, L"$UI.Pvp.Error.ConnectionFailed_WrongChannelName$"},
    {NoResponse, L"$UI.Pvp.Error.ConnectionFailed_NoResponse$"},
};

// In single mode the settings name the only stage.
StageLocation ChooseStage(const StageLocation& wanted) {
    if (Setting(L"single", L"enable", 0) != 1) return wanted;
    return {StringUtil::Hash(Setting(L"single", L"stageGroup", L"NormalScenario")),
        uint16_t(Setting(L"single", L"accessLevel", 1u))};
}

}

void Lobby3::CreateStage(const StageLocation& stage, const std::wstring& password) {
    Ask(CreateStageRequest, ToServer::CreateStage{ChooseStage(stage), password});
}

void Lobby3::JoinStage(const std::wstring& password) { Ask(JoinStageRequest, ToServer::JoinStage{password}); }

void Lobby3::QuickJoinStage(const StageLocation& stage) { SendQuickJoin({stage}); }

void Lobby3::SendQuickJoin(const QuickJoin& attempt) {
    if (Ask(QuickJoinRequest, ToServer::QuickJoinStage{ChooseStage(attempt.stage)})) quickJoin = attempt;
}

void Lobby3::JoinSquare(const std::wstring& square) {
    if (Ask(JoinSquareRequest, ToServer::JoinSquare{square})) GUIManager::Instance().squareName = square;
}

void Lobby3::ListSquareStatus() { client.Send(ToServer::ListSquareStatus{}); }

void Lobby3::ListPvpChannels() { client.Send(ToServer::ListPvpChannels{}); }

void Lobby3::JoinPvPChannel(const std::wstring& channel) {
    const TeamMember* player = FindCharacter(selected);
    const PvpChannelInfo* info = Find(pvpChannels, channel);
    if (!player) return Log(Level::Error, L"Character is not selected !!! ");
    if (!info) return ShowMessage(L"$UI.PvP.Error.ConnectionFailed_NotExistChannelName$");
    if (info->MinLevel && (player->Level < info->MinLevel || player->Level > info->MaxLevel))
        return ShowMessage(L"$UI.PvP.Error.ConnectionFailed_OutOfLevelRange$");
    wantedChannel = channel;
    channelDelay.Begin(0.6f); // the servers need half a second to notice that the player has left another one
}

void Lobby3::BindPlaces() {
    bindings.On<FromServer::Join>([&](const auto& m) {
        constexpr int MaxRetries = 5;
        if (joinGivenUp) return Log(Level::Info, L"Lobby::Join() - too late");
        auto attempt = quickJoin;
        bool isSquare = request == &JoinSquareRequest;
        EndWait();
        if (!m.Result) {
            Log(Level::Info, L"Lobby::Join() - GameStart()..");
            if (isSquare) GUIManager::Instance().SetLoadingPlace(GUIManager::Instance().squareName);
            return listener.GameStart(m.ServerIp, m.Port, m.KeyCode);
        }
        if (!attempt || attempt->retries == MaxRetries || m.Result == NoResponse) return JoinRefused(m.Result);
        ++attempt->retries;
        Log(Level::Trace, L"Lobby::Join() - Error(%d번째 재시도입니다.)", attempt->retries);
        SendQuickJoin(*attempt);
    });
    bindings.On<FromServer::ListSquareStatus>([&](const auto& m) {
        if (m.Result) return;
        gui->SetSquareList(m.SuqareList);
        GUIManager::Instance().SetSquareList(m.SuqareList);
    });
    bindings.On<FromServer::ListPvpChannels>([&](const auto& m) {
        if (m.Result) return;
        listener.SetPvpChannelList(m.Channels);
        for (const PvpChannelInfo& channel : m.Channels) pvpChannels[channel.Name] = channel;
    });
    bindings.On<FromServer::JoinPvpChannel>([&](const auto& m) {
        if (!m.Result) listener.ConnectPvpServer(m.ServerIp, m.Port, m.KeyCode);
        else if (auto* text = FindText(ChannelTexts, int32_t(m.Result))) ShowMessage(text);
    });
}

void Lobby3::JoinRefused(int32_t result) {
    const wchar_t* text = FindText(JoinTexts, result);
    Log(Level::Info, L"Lobby::Join() - Error(%s)", text);
    if (result == StageIsFull) ListSquareStatus();
    BringBack(text);
}

}
