#include "Framework/IApplication.h"
#include "base/Find.h"
#include "base/Log.h"
#include "base/cryption/MD5.h"
#include "base/fileio/UserFile.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/Community.h"
#include "layers/LobbyRequest.h"
#include "publisher/GarnoManager.h"
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using MirvoBase::DisplayDatabase, VorxenUIForCEGUI::GetParty;
using PageType = Lobby3::GUI::PageType;
using MsgType = Lobby3::GUI::MsgType;

namespace {

constexpr LobbyRequest LogInRequest{0, 5, L"$UI.Global.MessageBox.Connect_Looby_Waiting$", nullptr, true},
    AuthRequest{2, 15, L"$UI.Global.MessageBox.Connect_TryLogin$", nullptr, true},
    ListRequest{3, 15, L"$UI.Global.MessageBox.Lobby_RecvCharacterList_Waiting$", nullptr, true},
    TerminateRequest{14, 5, L"$UI.Global.MessageBox.DisConnect_Lobby_Terminate_Waiting$", nullptr, true};

constexpr ResultText AuthTexts[] = {
    {FromServer::Auth::NoAccount, L"$UI.Global.MessageBox.Lobby_Failed_Login_AccountNotExist$"},
    {FromServer::Auth::WrongPassword, L"$UI.Global.MessageBox.Lobby_Failed_Login_PasswordMismatch$"},
    {FromServer::Auth::Deleted, L"$UI.Global.MessageBox.Lobby_Failed_Login_DeletedAccount$"},
    {FromServer::Auth::Blocked, L"$UI.Global.MessageBox.Lobby_Failed_Login_BlockedAccount$"},
    {FromServer::Auth::InLobby, L"$UI.Global.MessageBox.Lobby_Faield_Login_AlreadyConnectedAtLobby$"},
    {FromServer::Auth::InStage, L"$UI.Global.MessageBox.Lobby_Failed_Login_AlreadyConnectedAtStage$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_Login_UnIdentifiedError$"},
};

}

void Lobby3::Auth(uint8_t serverCode, const std::wstring& account, const std::string& password) {
    if (!BeginLogIn(account)) return;
    const ServerInfo* server = Find(DisplayDatabase::Instance().ServerTable, serverCode);
    // The player hears of it when the time is over.
    if (!server) return Log(Level::Info, L"Server Code = %d", serverCode);
    GarnoManager::GarnoManager::Instance().SetSelectServerCode(serverCode);
    LogIn(*server, account, password);
}

void Lobby3::Auth(const std::wstring& account, const std::string& password) {
    if (!BeginLogIn(account)) return;
    ServerInfo server;
    server.Addr = Setting(L"loginInfo", L"gatewayIP", L"localhost");
    server.Port = 15550;
    server.Code = uint8_t(StringUtil::ToInt(server.Addr.substr(server.Addr.rfind(L'.') + 1, 3)));
    server.PartyServerAddr = Setting(L"loginInfo", L"IRCIP", L"localhost");
    server.PartyServerPort = Setting(L"loginInfo", L"IRCPort", server.PartyServerPort);
    LogIn(server, account, password);
}

bool Lobby3::BeginLogIn(const std::wstring& account) {
    if (wait.IsOn()) return false;
    Log(Level::Trace, L"Auth : 전송");
    if (!account.empty()) Await(LogInRequest);
    else {
        Log(Level::Trace, L"Account is Empty");
        ShowMessage(L"$UI.Global.MessageBox.Lobby_Login_NoAccount$");
    }
    return !account.empty();
}

void Lobby3::LogIn(const ServerInfo& server, const std::wstring& account, const std::string& password) {
    std::wstring address = Setting(L"loginInfo", L"gatewayIP", server.Addr);
    int port = Setting(L"loginInfo", L"gatewayPort", int(server.Port));
    Log(Level::Info, L"Server Code = %d", server.Code);
    Log(Level::Info, L"[Lobby3::Auth] Server IP : %s / port : %d", address, port);

    session = {.account = StringUtil::ToNarrow(account),
        .passwordDigest = StringUtil::GetMD5String(password),
        .serverCode = server.Code};
    GetParty().SetServer(server.PartyServerAddr, int(server.PartyServerPort));

    constexpr auto History = L"./history.txt"; // of the patches, whose state the server may check
    std::string history = FileIO::LoadUserFile(History, [](std::string_view bytes) { return std::string(bytes); });
    client.SetChecksums({StringUtil::GetMD5String(history)});
    client.Connect(StringUtil::ToNarrow(address), port, account, password, false);
}

void Lobby3::Terminate() {
    if (wait.IsOn()) return;
    if (versionMismatch) system.application->GetWindow().PostQuitMessage();
    else Ask(TerminateRequest, ToServer::Terminate{});
}

void Lobby3::SocketConnected(bool ok) {
    Log(Level::Info, L"LobbyMessage : Lobby::SocketConnected(%s)", ok ? L"true" : L"false");
    if (ok) return;
    EndWait();
    LoggedOut();
    ShowError(L"$UI.Global.MessageBox.Lobby_Socket_ConnectFailed$");
}

void Lobby3::SocketDisconnected() {
    Log(Level::Info, L"LobbyMessage : Lobby::SocketDisconnected()");
    bool wished = IsLoggingOut();
    EndWait();
    LoggedOut();
    if (!wished && !versionMismatch) journey.LobbyLost(L"$UI.Global.MessageBox.Lobby_Socket_DisConnectedFromServer$");
}

bool Lobby3::IsLoggingOut() const { return wait.IsOn() && request == &TerminateRequest; }

void Lobby3::LoggedOut() {
    gui->ChangePage(PageType::SelectServer);
    LeaveCommunity();
}

void Lobby3::BindConnection() {
    bindings.On<FromServer::Head>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::Initialized(%s)", m.Result ? L"false" : L"true");
        EndWait();
        versionMismatch = m.Result;
        if (versionMismatch)
            return gui->ShowMessageBox(
                L"$UI.Global.MessageBox.Lobby_Error_DiffientClientVersion$", MsgType::ClientVersionMismatch);
        session.clock = ServerClock(m.ServerTime);
        Await(AuthRequest);
    });
    bindings.On<FromServer::Auth>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::Authorized(%d)", m.Result);
        EndWait();
        if (m.Result) {
            ShowError(FindText(AuthTexts, m.Result));
            return client.Close();
        }
        Await(ListRequest);
    });
    bindings.On<FromServer::Error>([&](const auto& m) { LobbyError(m.Message, m.Parameter); });
    bindings.On<FromServer::Terminate>([&](const auto&) {
        if (!IsLoggingOut()) return EndWait();
        client.Close();
        SocketDisconnected();
    });

    // The LobbyClient calls AliveReceived as well: the server expects two answers.
    bindings.On<FromServer::Alive>([&](const auto& m) { AliveReceived(m); });
}

void Lobby3::LobbyError(int32_t message, const std::wstring& parameter) {
    Log(Level::Info, L"LobbyMessage : Lobby::LobbyError(%d)", message);
    EndWait();
    Locale::Parameters parameters{{L"Runtime.Time", parameter}};
    auto end = [&](const wchar_t* text) {
        gui->ShowMessageBox(text, MsgType::Fatal);
        client.Close();
        SocketDisconnected();
    };
    constexpr auto Warning = L"$UI.Global.MessageBox.Lobby_Error_WarnPcRoomTime$";
    switch (message) {
    case FromServer::Error::InvalidCafe: return end(L"$UI.Global.MessageBox.Lobby_Error_InvalidPCRoom$");
    case FromServer::Error::NoCafeAddress: return end(L"$UI.Global.MessageBox.Lobby_Error_OutOfIpAddress$");
    case FromServer::Error::CafeTimeNotice: return ShowMessage(L"$UI.Global.MessageBox.Lobby_Error_NoticePcRoomTime$");
    case FromServer::Error::CafeTimeWarning:
        if (StringUtil::ToInt(parameter) <= 0)
            return gui->ShowMessageBox(L"$UI.Global.MessageBox.Lobby_Error_NotEnoughPcRoomTime$", MsgType::Fatal);
        journey.ShowStageNotice(Locale::LocalizeText(Warning));
        return ShowMessage(Warning);
    case FromServer::Error::Full: return end(L"$UI.Global.MessageBox.OutOfCapacity$");
    }
}

}
