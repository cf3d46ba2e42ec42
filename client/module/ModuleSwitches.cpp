// The ways between lobby, stages and PvP, and what these ask of each other.
#include "client/module/MirvoModule.h"
#include "gui/core/Ask.h"
#include "gui/core/GUIManager.h"
#include "layers/Lobby3.h"
#include "layers/PvP.h"
#include "layers/StageBase.h"
#include "net/protocol/ClientHolder.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Mirvo {

using Layers::Lobby3, Layers::PvP, Layers::StageBase;
using VorxenUIForCEGUI::GUIManager, VorxenUIForCEGUI::ScreenFade;

// The first wish wins: while one is pending, others are dropped and the screen isn't darkened
// anew. The layers stay as they are until CarryOut. GameStart and CloseGame get past this rule by
// setting `pending` themselves.
void MirvoModule::Request(Switch wanted) {
    if (pending != Switch::None) return;
    pending = wanted;
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
}

void MirvoModule::CarryOut(Switch wanted) {
    if (wanted == Switch::ToStage) {
        // Must be read before `inLobby` is cleared below; otherwise a stage would be marked as
        // ending even when the player comes from the lobby.
        stageEnds = !inLobby;
        stageBegins = true;
        inLobby = false;
    } else if (wanted == Switch::WithinStage) {
        if (auto* stage = Get<StageBase>(L"stage")) stage->LoadStage();
    } else {
        // The lobby's connection may be lost on the way to PvP, where nobody can stay without it.
        bool toLobby = wanted == Switch::ToLobby || !Net::ClientHolder::Instance().GetLobbyClient().IsConnected();
        // True whenever the stage layer exists, whether or not it is shown.
        stageEnds = layers->GetLayer(L"stage");
        stageBegins = false; // a way there that is called off
        layers->Hide(L"stage");
        layers->Hide(toLobby ? L"pvp" : L"lobby");
        layers->Show(toLobby ? L"lobby" : L"pvp");
        // Must come before ShowSwitchMessage, which decides by it where the text appears.
        inLobby = toLobby;
        ShowSwitchMessage();
        auto* pvp = Get<PvP>(L"pvp");
        // A way to PvP that was turned towards the lobby above also ends here, and gives up its
        // PvP connection.
        if (toLobby && pvp && pvp->IsConnected()) pvp->Disconnect();
        GUIManager::Instance().HideLoading();
    }
}

// The message is taken out first, so it appears once at most, even if there is no place to show
// it. It is the middle of a text key: `Name` becomes `$UI.Global.MessageBox.Name$`.
// `SelectCharacter` is the exception: in the lobby it quits the stage selection and shows no text.
void MirvoModule::ShowSwitchMessage() {
    std::wstring message = std::exchange(switchMessage, L"");
    auto* lobby = Get<Lobby3>(L"lobby");
    if (message.empty() || !lobby) return;
    const std::wstring text = L"$UI.Global.MessageBox." + message + L"$";
    if (!inLobby) {
        if (IsInPvp()) VorxenUIForCEGUI::Ask(Locale::LocaleInstance().Translate(text));
    } else if (message == L"SelectCharacter") lobby->QuitSelectStage();
    else lobby->ShowMessage(text);
}

// Goes by the connection, not by the layer on screen, so it also holds during a stage as long as
// the PvP server stays connected. GameOver relies on that to find the way back.
bool MirvoModule::IsInPvp() const {
    auto* pvp = Get<PvP>(L"pvp");
    return pvp && pvp->IsConnected();
}

// Only notes the server and starts the darkening. Both lobbies are hidden at once, without waiting
// for the dark, while `inLobby` stays as it was until CarryOut.
void MirvoModule::GameStart(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"MirvoMoudle::GameStarted(Fade이팩트시작)");
    layers->Hide(L"lobby");
    layers->Hide(L"pvp");
    stageServer = {address, port, key};
    gameStarted = std::chrono::steady_clock::now();
    pending = Switch::ToStage; // in place of any other
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
}

void MirvoModule::CloseGame() {
    // On the way to a stage `inLobby` may still be true, since CarryOut clears it later; the
    // second test lets that way be called off as well.
    if (inLobby && pending != Switch::ToStage) return;
    Log(Level::Info, L"MirvoMoudle::CloseGame(로비오류로 인한 호출)");
    if (auto* stage = Get<StageBase>(L"stage")) stage->Leave(L"LobbyError");
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->Disconnect();
    pending = Switch::ToLobby; // in place of any other
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
    // Set before the switch is carried out, so that a second CloseGame or a late GameOver returns
    // early and changes nothing.
    inLobby = true;
    // Also drops a text that an earlier GameOver left for the arrival.
    switchMessage.clear();
}

void MirvoModule::ShowStageNotice(const std::wstring& text) {
    if (auto* stage = Get<StageBase>(L"stage")) stage->ShowNotice(text);
}

void MirvoModule::SetPvpChannelList(const std::vector<PvpChannelInfo>& channels) {
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->SetChannelList(channels);
}

// Changes no layer itself; the switch of screens is asked for through EnterPvPLobby.
void MirvoModule::ConnectPvpServer(const std::string& address, int port, const std::wstring& key) {
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->ConnectServer(address, port, key);
}

void MirvoModule::EnterPvPLobby() {
    Request(Switch::ToPvpLobby);
    switchMessage.clear();
}

// The reason is replaced even when Request drops the wish, and is then shown at the end of the
// switch already pending.
void MirvoModule::ReturnToLobby(const std::wstring& reason) {
    Request(Switch::ToLobby);
    switchMessage = reason;
}

void MirvoModule::CallBackAllPlayer() {
    if (auto* stage = Get<StageBase>(L"stage")) stage->CallBackAllPlayer();
}

// Sends the player back where he can stay: to the PvP lobby if its server is still connected,
// otherwise to the lobby. If another switch is already pending, that one goes on and merely takes
// the new message along.
void MirvoModule::GameOver(const std::wstring& message) {
    Log(Level::Info, L"MirvoMoudle::GameOver(%s)", message);
    if (inLobby) return;
    switchMessage = message;
    if (pending == Switch::WithinStage) pending = Switch::None; // which would never end
    if (pending != Switch::None) return;
    // When the way leads to the lobby, this makes a repeated call return at the top; on the way to
    // the PvP lobby, `pending` prevents a second switch.
    inLobby = !IsInPvp();
    Request(inLobby ? Switch::ToLobby : Switch::ToPvpLobby);
}

// A move is a new start: CarryOut finds `inLobby` false and marks the old stage to end as well as
// the new one to begin.
void MirvoModule::MoveStage(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"MirvoModule::MoveStage() - GameStart()..");
    GameStart(address, port, key);
}

// This and the wishes below go to the lobby layer, whether it is shown or hidden. Without that
// layer they are dropped silently.
void MirvoModule::QuickJoinStage(const StageLocation& stage) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->QuickJoinStage(stage);
}

void MirvoModule::CreateStage(const StageLocation& stage, const std::wstring& password) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CreateStage(stage, password);
}

void MirvoModule::JoinStage(const std::wstring& name) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->JoinStage(name);
}

// From the PvP lobby, too, whose server is left then.
void MirvoModule::JoinSquare(const std::wstring& name) {
    if (auto* pvp = Get<PvP>(L"pvp"); pvp && pvp->IsConnected()) pvp->Disconnect();
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->JoinSquare(name);
}

void MirvoModule::Whisper(const std::wstring& name, const std::wstring& text) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->Whisper(name, text);
}

void MirvoModule::UpdateCharacter() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->RequestUpdateCharacter();
}

void MirvoModule::ListSquareStatus() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->ListSquareStatus();
}

void MirvoModule::CharacterSlotsChanged(int count) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CharacterSlotsChanged(count);
}

void MirvoModule::CharacterLicenseAcquired() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CharacterLicenseAcquired();
}

void MirvoModule::ListPvpChannels() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->ListPvpChannels();
}

void MirvoModule::JoinPvPChannel(const std::wstring& name) {
    auto* lobby = Get<Lobby3>(L"lobby");
    // The channel's name is kept only for a request that really goes out, so a refused one doesn't
    // overwrite it.
    if (IsInPvp() || !lobby) return;
    channelName = name;
    lobby->JoinPvPChannel(name);
}

}
