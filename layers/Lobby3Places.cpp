#include "base/Log.h"
#include "layers/LobbyRequest.h"
#include "net/protocol/lobby/Places.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;

namespace {

constexpr ResultText JoinTexts[] = {
    {FromServer::Join::Playing, L"$UI.Global.MessageBox.Lobby_Failed_Join_UserAlreadyInGame$"},
    {FromServer::Join::NameTaken, L"$UI.Global.MessageBox.Lobby_Failed_Join_AlreadyExistingStageName$"},
    {FromServer::Join::WrongName, L"$UI.Global.MessageBox.Lobby_Failed_Join_CannotFoundStageName$"},
    {FromServer::Join::NoStage, L"$UI.Global.MessageBox.Lobby_Failed_Join_CannotFoundStage$"},
    {FromServer::Join::Locked, L"$UI.Global.MessageBox.Lobby_Failed_Join_StageIsLocked$"},
    {FromServer::Join::Full, L"$UI.Global.MessageBox.Lobby_Failed_Join_StageIsFull$"},
    {FromServer::Join::NoneFree, L"$UI.Global.MessageBox.Lobby_Failed_Join_UnableToAutodetect$"},
    {FromServer::Join::NoServer, L"$UI.Global.MessageBox.Looby_Failed_Join_ServerNotFound$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_Join_UnIdentiedError$"},
};

constexpr const wchar_t* JoinErrors[] = {L"UserAlreadyInGame", L"AlreadyExistingStage", L"WrongStageName",
    L"StageNotFound", L"StageIsLocked", L"StageIsFull", L"UnableToAutodetect", L"ServerNotFound", L"UnIdentied Error"};

constexpr ResultText ChannelTexts[] = {
    {FromServer::JoinPvpChannel::AlreadyConnected, L"$UI.Pvp.Error.ConnectionFailed_AlreadyConnected$"},
    {FromServer::JoinPvpChannel::WrongName, L"$UI.Pvp.Error.ConnectionFailed_WrongChannelName$"},
    {FromServer::JoinPvpChannel::NoResponse, L"$UI.Pvp.Error.ConnectionFailed_NoResponse$"},
};

// In single mode the settings name the only stage.
StageLocation ChooseStage(const StageLocation& wanted) {
    if (Setting(L"single", L"enable", 0) != 1) return wanted;
    return {StringUtil::Hash(Setting(L"single", L"stageGroup", L"NormalScenario")),
        uint16_t(Setting(L"single", L"accessLevel", 1u))};
}

}

void Lobby3::Join(const Destination& destination) {
    const std::wstring& name = destination.name;
    auto ask = [&](const wchar_t* wish, const auto& message) {
        Log(Level::Trace, L"%s : 전송", wish);
        client.Send(message);
    };
    switch (destination.place) {
    case Destination::Square: session.hero.square = name; return ask(L"JoinSquare", ToServer::JoinSquare{name});
    case Destination::Stage: return ask(L"QuickJoinStage", ToServer::QuickJoinStage{ChooseStage(destination.stage)});
    case Destination::NewStage: return ask(L"CreateStage", ToServer::CreateStage{ChooseStage(destination.stage), name});
    case Destination::OpenStage: return ask(L"JoinStage", ToServer::JoinStage{name});
    default: return;
    }
}

void Lobby3::ListSquareStatus() { client.Send(ToServer::ListSquareStatus{}); }

void Lobby3::JoinPvPChannel(const std::wstring& channel) {
    const TeamMember* player = FindCharacter(session.hero.name);
    const auto& channels = session.pvpChannels;
    auto info = std::ranges::find(channels, channel, &PvpChannelInfo::Name);
    if (!player) Log(Level::Error, L"Character is not selected !!! ");
    if (!player || info == channels.end())
        return void(journey.Refused(L"$UI.PvP.Error.ConnectionFailed_NotExistChannelName$"));
    if (info->MinLevel && (player->Level < info->MinLevel || player->Level > info->MaxLevel))
        return void(journey.Refused(L"$UI.PvP.Error.ConnectionFailed_OutOfLevelRange$"));
    wantedChannel = channel;
    channelDelay.Begin(0.6f); // the servers need half a second to notice that the player has left another one
}

void Lobby3::BindPlaces() {
    bindings.On<FromServer::Join>([&](const auto& m) {
        if (!m.Result) {
            Log(Level::Info, L"Lobby::Join() - GameStart()..");
            return journey.Admitted({m.ServerIp, int(m.Port), m.KeyCode});
        }
        if (journey.Refused(FindText(JoinTexts, m.Result), m.Result != m.NoResponse)) return; // he tries again
        Log(Level::Info, L"Lobby::Join() - Error(%s)",
            JoinErrors[std::min<size_t>(uint32_t(m.Result) - 1, std::size(JoinErrors) - 1)]);
        if (m.Result == m.Full) ListSquareStatus();
    });
    bindings.On<FromServer::ListSquareStatus>([&](const auto& m) {
        if (m.Result) return;
        session.squares = m.SuqareList;
        session.placesListed();
        gui->Refresh();
    });
    bindings.On<FromServer::ListPvpChannels>([&](const auto& m) {
        if (m.Result) return;
        session.pvpChannels = m.Channels;
        session.placesListed();
    });
    bindings.On<FromServer::JoinPvpChannel>([&](const auto& m) {
        if (!m.Result) return journey.AdmittedToPvp(m.ServerIp, m.Port, m.KeyCode);
        const wchar_t* text = FindText(ChannelTexts, int32_t(m.Result));
        journey.Refused(text ? text : L"");
    });
}

}
