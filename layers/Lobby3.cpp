#include "layers/Lobby3.h"

#include "Framework/IApplication.h"
#include "Info/InfoDatabase.h"
#include "base/Find.h"
#include "base/Log.h"
#include "base/cryption/MD5.h"
#include "base/fileio/FileIO.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Places.h"
#include "publisher/GarnoManager.h"
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"

#include <algorithm>
#include <span>

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using MirvoBase::DisplayDatabase, VorxenUIForCEGUI::GUIManager;
using PageType = Lobby3::GUI::PageType;
using MsgType = Lobby3::GUI::MsgType;

struct LobbyRequest {
    int code;
    float seconds;
    const wchar_t *waitText, *logText;
};

namespace {

constexpr LobbyRequest LogInRequest{0, 5, L"$UI.Global.MessageBox.Connect_Looby_Waiting$", L"Auth : 전송"},
    AuthRequest{2, 15, L"$UI.Global.MessageBox.Connect_TryLogin$", L"Auth"},
    ListRequest{3, 15, L"$UI.Global.MessageBox.Lobby_RecvCharacterList_Waiting$", L"ListCharacter"},
    CreateRequest{4, 15, L"$UI.Global.MessageBox.Lobby_CreateCharacter_Waiting$", L"CreateCharacter : 전송"},
    DeleteRequest{5, 15, L"$UI.Global.MessageBox.Lobby_DeleteCharacter_Waating$", L"DeleteCharacter : 전송"},
    SelectRequest{6, 15, L"$UI.Global.MessageBox.Lobby_SelectCharacter_Waiting$", L"SelectCharacter : 전송"},
    DeselectRequest{7, 15, L"$UI.Global.MessageBox.Lobby_DeSelectCharacter_Waiting$", L"DeselectCharacter : 전송"},
    JoinStageRequest{12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"JoinStage : 전송"},
    CreateStageRequest{12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"CreateStage : 전송"},
    QuickJoinRequest{12, 15, L"$UI.Global.MessageBox.Lobby_Connect_Stage_Waiting$", L"QuickJoinStage : 전송"},
    JoinSquareRequest{13, 15, L"$UI.Global.MessageBox.Lobby_Connect_Square_Waiting$", L"JoinSquare : 전송"},
    TerminateRequest{14, 5, L"$UI.Global.MessageBox.DisConnect_Lobby_Terminate_Waiting$", L"Terminate : 전송"};

constexpr int32_t AnyOther = -1, NoResponse = 255, StageIsFull = 6;

// What the player is told about the result of a request; without a text nothing.
struct ResultText {
    int32_t result;
    const wchar_t* text;
};

constexpr ResultText AuthTexts[] = {
    {1, L"$UI.Global.MessageBox.Lobby_Failed_Login_AccountNotExist$"},
    {2, L"$UI.Global.MessageBox.Lobby_Failed_Login_PasswordMismatch$"},
    {3, L"$UI.Global.MessageBox.Lobby_Failed_Login_DeletedAccount$"},
    {4, L"$UI.Global.MessageBox.Lobby_Failed_Login_BlockedAccount$"},
    {5, L"$UI.Global.MessageBox.Lobby_Faield_Login_AlreadyConnectedAtLobby$"},
    {6, L"$UI.Global.MessageBox.Lobby_Failed_Login_AlreadyConnectedAtStage$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_Login_UnIdentifiedError$"},
};

constexpr ResultText CreateTexts[] = {
    {1, L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter_ExistCharacterName$"},
    {2, L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter_ExistDeletedCharacterName$"},
    {3, L"$UI.Global.MessageBox.Lobby_Failed_CreateChracter_WrongCharacterName$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter$"},
};

constexpr ResultText DeleteTexts[] = {
    {1, L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharacter_NotExistingCharacter$"},
    {2, L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_GuildMasterCouldNotBeDeleted$"},
    {3, L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_GuildMemberCouldNotBeDeleted$"},
    {NoResponse, L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_NoResponse$"},
};

constexpr ResultText SelectTexts[] = {{2, L"$UI.Global.MessageBox.Lobby_Failed_SelectCharacter_Blocked$"}};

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

// Null when there is nothing to say.
const wchar_t* FindText(std::span<const ResultText> texts, int32_t result) {
    auto found =
        std::ranges::find_if(texts, [&](const auto& row) { return row.result == result || row.result == AnyOther; });
    return found == texts.end() ? nullptr : found->text;
}

// In single mode the settings name the only stage.
StageLocation ChooseStage(const StageLocation& wanted) {
    if (Setting(L"single", L"enable", 0) != 1) return wanted;
    return {StringUtil::Hash(Setting(L"single", L"stageGroup", L"NormalScenario")),
        uint16_t(Setting(L"single", L"accessLevel", 1u))};
}

}

Lobby3::Lobby3(const std::wstring& name, Framework::System& system, ILobbyListener& listener,
    decltype(VorxenUIForCEGUI::GUI::CreateLobbyGUI)& createGUI)
    : name(name), system(system), listener(listener), client(Net::ClientHolder::Instance().GetLobbyClient()),
      gui(createGUI(system, *this)) {
    client.SetListener(this);
    system.input->AddListener(L"LO_INPUT", this);
    BindConnection();
    BindCharacters();
    BindPlaces();
}

Lobby3::~Lobby3() {
    client.SetListener(nullptr);
    client.Close();
    system.input->RemoveListener(L"LO_INPUT", this);
    GarnoManager::GarnoManager::Instance().LogoutVirtual();
    LeaveCommunity();
    GUIManager::Instance().guildGUI->Reset();
}

bool Lobby3::Show() {
    Log(Level::Info, L"Lobby Shown");
    shown = true;
    system.input->ResetLayout();
    system.input->LoadLayout(L"KeyInput_MirvoLobby.xml");
    RequestUpdateCharacter();
    GUIManager::Instance().HideLoading();
    gui->Show();
    if (GUIManager::Instance().backToLobby) QuitSelectStage();
    if (!returnText.empty()) ShowError(std::exchange(returnText, L""));
    music.Play(*system.audio);
    return false;
}

bool Lobby3::Hide() {
    Log(Level::Info, L"Lobby Hidden");
    shown = false;
    music.Stop();
    gui->Hide();
    return false;
}

bool Lobby3::Update(Framework::System&, float seconds) {
    gui->Update(seconds);
    return false;
}

void Lobby3::OnInputEvent(const std::wstring&, const std::wstring& text) {
    if (text != L"Snapshot") return;
    std::wstring file = GUIManager::Instance().TakeScreenShot();
    Locale::Parameters parameters{{L"Runtime.SnapShotFileName", file}};
    if (file == L"ERROR") ShowMessage(L"$UI.Global.MessageBox.Lobby_Faield_Snapshot$");
    else if (!file.empty()) ShowMessage(L"$UI.Global.MessageBox.Lobby_SaveSnapshot$");
}

void Lobby3::Await(const LobbyRequest& next) {
    Log(Level::Trace, L"%s", next.logText);
    request = &next;
    wait.Begin(next.seconds);
    gui->ShowTimerMessageBox(next.waitText, next.seconds);
}

void Lobby3::EndWait() {
    wait.End();
    quickJoin.reset();
    gui->HideTimerMessageBox();
}

template <class Message> bool Lobby3::Ask(const LobbyRequest& next, const Message& message) {
    if (wait.IsOn() || !client.IsConnected()) return false;
    Await(next);
    client.Send(message);
    return true;
}

void Lobby3::UpdateWait(float seconds) {
    if (channelDelay.Update(seconds)) client.Send(ToServer::JoinPvpChannel{wantedChannel});
    if (!wait.Update(seconds)) return;
    Log(Level::Info, L"Lobby Connect TimeOut : waitEvent(%d)", request->code);
    EndWait();
    client.Send(ToServer::DeselectCharacter{});
    if (shown) gui->Show();
    BringBack(L"$UI.Global.MessageBox.Lobby_TimeOut_DisConnected$");
}

void Lobby3::BringBack(const std::wstring& text) {
    if (shown) return ShowError(text);
    returnText = text;
    listener.CloseGame();
}

void Lobby3::Auth(uint8_t serverCode, const std::wstring& account, const std::string& password) {
    if (!BeginLogIn(account)) return;
    const ServerInfo* server = Find(DisplayDatabase::Instance().ServerTable, serverCode);
    if (!server) return; // the player hears of it when the time is over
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
    if (account.empty()) Log(Level::Trace, L"Account is Empty");
    else Await(LogInRequest);
    return !account.empty();
}

void Lobby3::LogIn(const ServerInfo& server, const std::wstring& account, const std::string& password) {
    std::wstring address = Setting(L"loginInfo", L"gatewayIP", server.Addr);
    auto port = uint16_t(Setting(L"loginInfo", L"gatewayPort", int(server.Port)));
    Log(Level::Info, L"[Lobby3::Auth] Server %d, IP : %s / port : %d", server.Code, address, port);

    DisplayDatabase& display = DisplayDatabase::Instance();
    display.SelectedServerCode = server.Code;
    display.Account = {StringUtil::ToNarrow(account), StringUtil::GetMD5String(password)};
    GUIManager::Instance().partyGUI->SetServer(server.PartyServerAddr, int(server.PartyServerPort));

    constexpr auto History = L"./history.txt"; // of the patches, whose state the server may check
    std::string history = FileIO::Exists(History) ? FileIO::ReadWholeFile(History) : "";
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
    SocketDisconnected();
    ShowError(L"$UI.Global.MessageBox.Lobby_Socket_ConnectFailed$");
}

void Lobby3::SocketDisconnected() {
    Log(Level::Info, L"LobbyMessage : Lobby::SocketDisconnected()");
    EndWait();
    selected.clear();
    gui->ChangePage(PageType::SelectServer);
    LeaveCommunity();
    BringBack(L"$UI.Global.MessageBox.Lobby_Socket_DisConnectedFromServer$");
}

void Lobby3::LeaveCommunity() {
    GUIManager::Instance().guildGUI->DisconnectGuildChat();
    GUIManager::Instance().communityRelay->ResetMessenger();
}

void Lobby3::BindConnection() {
    bindings.On<FromServer::Head>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::Initialized(%s)", m.Result ? L"false" : L"true");
        EndWait();
        versionMismatch = m.Result;
        if (versionMismatch)
            return gui->ShowMessageBox(
                L"$UI.Global.MessageBox.Lobby_Error_DiffientClientVersion$", MsgType::ClientVersionMismatch);
        GUIManager::Instance().SetServerTime(m.ServerTime);
        Await(AuthRequest);
    });
    bindings.On<FromServer::Auth>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::Authorized(%d)", m.Result);
        EndWait();
        if (m.Result) {
            ShowError(FindText(AuthTexts, m.Result));
            return client.Close();
        }
        GUIManager::Instance().backToLobby = false;
        squareListWanted = true;
        Await(ListRequest);
    });
    bindings.On<FromServer::Error>([&](const auto& m) { LobbyError(m.Message, m.Parameter); });
    bindings.On<FromServer::Terminate>([&](const auto&) { EndWait(); });

    // The client has told of it, too: the server expects two answers.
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
    case 1: return end(L"$UI.Global.MessageBox.Lobby_Error_InvalidPCRoom$");
    case 2: return end(L"$UI.Global.MessageBox.Lobby_Error_OutOfIpAddress$");
    case 3: return ShowMessage(L"$UI.Global.MessageBox.Lobby_Error_NoticePcRoomTime$");
    case 4:
        if (StringUtil::ToInt(parameter) <= 0)
            return gui->ShowMessageBox(L"$UI.Global.MessageBox.Lobby_Error_NotEnoughPcRoomTime$", MsgType::Fatal);
        listener.ShowStageNotice(Locale::LocalizeText(Warning));
        return ShowMessage(Warning);
    case 6: return end(L"$UI.Global.MessageBox.OutOfCapacity$");
    }
}

void Lobby3::CreateCharacter(const std::wstring& character, int32_t classType) {
    Ask(CreateRequest, ToServer::CreateCharacter{character, classType});
}

void Lobby3::DeleteCharacter(const std::wstring& character) {
    Ask(DeleteRequest, ToServer::DeleteCharacter{character});
}

void Lobby3::SelectCharacter(const std::wstring& character) {
    if (!characters.empty()) Ask(SelectRequest, ToServer::SelectCharacter{character});
}

void Lobby3::QuitSelectStage() { Ask(DeselectRequest, ToServer::DeselectCharacter{}); }

void Lobby3::RequestUpdateCharacter() { client.Send(ToServer::UpdateCharacter{}); }

void Lobby3::BindCharacters() {
    bindings.On<FromServer::CharacterSlots>([&](const auto& m) {
        gui->SetNumberOfSlots(m.NumberOfSlots);
        GUIManager::Instance().characterLicenses = {m.CharacterLicenses.begin(), m.CharacterLicenses.end()};
        gui->UpdateCharacterMakeWindow();
    });
    bindings.On<FromServer::ListCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterListed(%d)", m.Characters.size());
        EndWait();
        characters = m.Characters;
        gui->SetCharacterList(characters);
        gui->ChangePage(PageType::SelectCharacter);
    });
    bindings.On<FromServer::CreateCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterCreated(%s)", m.CharacterInfo.CharacterName);
        EndWait();
        if (m.Result) return ShowError(FindText(CreateTexts, m.Result));
        characters.push_back(m.CharacterInfo);
        gui->SetCharacterList(characters);
        gui->ChangePage(PageType::SelectCharacter);
    });
    bindings.On<FromServer::DeleteCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterDeleted(%s)", m.DeletedCharacter);
        EndWait();
        if (!m.Result) CharacterDeleted(m.DeletedCharacter);
        else if (auto* text = FindText(DeleteTexts, m.Result)) ShowError(text);
    });
    bindings.On<FromServer::SelectCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterSelected(%d)", m.Result);
        EndWait();
        if (!m.Result) CharacterSelected(m.SelectedCharacter, m.CharacterStates & 1);
        else if (auto* text = FindText(SelectTexts, m.Result)) ShowError(text);
    });
    bindings.On<FromServer::DeselectCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterDeselected(%d)", m.Result);
        EndWait();
        if (!m.Result) CharacterDeselected();
    });
    bindings.On<FromServer::UpdateCharacter>([&](const auto& m) { UpdateCharacter(m.RecentInfo); });
}

TeamMember* Lobby3::FindCharacter(const std::wstring& character) {
    auto found = std::ranges::find(characters, character, &TeamMember::CharacterName);
    return found == characters.end() ? nullptr : &*found;
}

void Lobby3::CharacterDeleted(const std::wstring& character) {
    if (TeamMember* known = FindCharacter(character)) {
        bool erased = GarnoManager::GarnoManager::Instance().RemoveMyVirtualUser(known->VirtualIdCode);
        if (erased) Log(Level::Trace, L"Garno Messanger Character Erase Complete");
        else Log(Level::Data, L"Garno Messager Character Erase Failed");
        characters.erase(characters.begin() + (known - characters.data()));
    }
    gui->SetCharacterList(characters);
}

void Lobby3::CharacterSelected(const std::wstring& character, bool flag) {
    GUIManager& manager = GUIManager::Instance();
    manager.characterFlag = flag;
    selected = character;
    SetCharacterName(character);
    gui->ChangePage(PageType::SelectSquare);
    if (const TeamMember* known = FindCharacter(character)) manager.partyGUI->SetCharacter(*known);
    manager.communityRelay->SetCharacterName(character);
    if (!std::exchange(squareListWanted, false) && !manager.IsStartDelayOver()) return;
    ListSquareStatus();
    manager.ResetStartDelay();
}

// Whoever comes from a stage stays known until he chooses again.
void Lobby3::CharacterDeselected() {
    selected.clear();
    gui->ChangePage(PageType::SelectCharacter);
    if (std::exchange(GUIManager::Instance().backToLobby, false)) GUIManager::Instance().HideLoading();
    else SetCharacterName(L"");
    LeaveCommunity();
}

void Lobby3::SetCharacterName(const std::wstring& character) {
    Database::DatabaseInstance().characterName = character;
    DisplayDatabase::Instance().Account.CharacterName = character;
    DisplayDatabase::Instance().SelectCharacter(character);
    GUIManager::Instance().SetScreenShotFolder(character);
}

void Lobby3::UpdateCharacter(const TeamMember& recent) {
    TeamMember* known = FindCharacter(recent.CharacterName);
    if (!known) return;
    *known = recent;
    Log(Level::Info,
        L"Lobby::UpdateCharacter(%s) Level - %d, Exp - %d, PVPLevel - %d, PVPExp - %d, %d items, %d licenses",
        recent.CharacterName, recent.Level, recent.Exp, recent.PvpLevel, recent.PvpExp, recent.Equipments.size(),
        recent.Licenses.size());
    gui->SetCharacterList(characters);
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

void Lobby3::Whisper(const std::wstring& character, const std::wstring& text) {
    client.Send(ToServer::Chat{Constants::WhisperChat, character, text});
}

void Lobby3::OneToOneChat(const std::wstring& character, const std::wstring& text) {
    client.Send(ToServer::Chat{Constants::OneToOneChat, character, text});
}

void Lobby3::AddFriend(const std::wstring& character) { client.Send(ToServer::AddFriend{character}); }

void Lobby3::RemoveFriend(const std::wstring& character) { client.Send(ToServer::RemoveFriend{character}); }

void Lobby3::FriendMemo(const std::wstring& character, const std::wstring& memo) {
    client.Send(ToServer::FriendMemo{character, memo});
}

}
