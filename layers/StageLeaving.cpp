/*
 * Ends a stage's connection and then carries out what the player wanted. Request keeps the
 * follow-up in `next`, sends Terminate and waits; EndConnection runs that follow-up, or without
 * one gives up with a message or waits for the connection to be lost. `disconnectHandled` marks
 * the end as dealt with, after which new requests are dropped.
 */
#include "Framework/IApplication.h"
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/StageState.h"
#include "gui/core/Ask.h"
#include "gui/core/GUIManager.h"
#include "layers/StageBase.h"
#include "net/protocol/stage/Connection.h"
#include "stagerenderer/StageRenderer.h"

// StageBase's ways out of a stage. Whoever goes elsewhere asks the server to end the connection, and goes on after
// that.
namespace Kesk::Vorxen::Mirvo::Layers {

using VorxenUIForCEGUI::GUIManager;

void StageBase::QuickJoin(const StageLocation& stage) {
    Request(EndForQuickJoin, L"SelectQuickJoinStage", L"JoinStage", [=, this] { listener.QuickJoinStage(stage); });
}

void StageBase::CreateStage(const StageLocation& stage, const std::wstring& password) {
    Request(
        EndForCreateStage, L"SelectCreateStage", L"CreateStage", [=, this] { listener.CreateStage(stage, password); });
}

void StageBase::JoinStage(const std::wstring& stage) {
    Request(EndForJoinStage, L"SelectJoinStage", L"JoinStage", [=, this] { listener.JoinStage(stage); });
}

void StageBase::JoinSquare(const std::wstring& square) {
    Request(EndForJoinSquare, L"SelectJoinSquare", L"JoinSquare", [=, this] { listener.JoinSquare(square); });
}

void StageBase::GoToLobby() {
    Request(EndForLobby, L"GoToLobby", L"GoToLobby", [this] {
        // Leave reads this flag too, and then closes the connection right after its Terminate.
        GUIManager::Instance().backToLobby = true;
        listener.GameOver(L"");
    });
}

void StageBase::ExitGame() { system.application->GetWindow().PostQuitMessage(); }

void StageBase::Request(
    Awaited end, const std::wstring& reason, const std::wstring& message, std::function<void()> then) {
    // Indexed by the distance from EndForLobby, so the names must keep the order of the Awaited
    // values.
    static constexpr const wchar_t* Names[] = {
        L"GoToLobby", L"QuickJoin", L"CreateStage", L"JoinStage", L"JoinSquare", L"MoveStage"};
    // One request at a time: a second one during the wait is dropped together with its follow-up.
    if (waitEvent != Nothing || disconnectHandled) return;
    leaveReason = reason;
    next = std::move(then);
    client.Send(ToServer::Terminate{});
    WaitEvent(end);
    GUIManager::Instance().HideMsgBox();
    waitBox = VorxenUIForCEGUI::Boxes().Show({.text = VorxenUIForCEGUI::Message(message), .busy = true});
    Log(Level::Trace, L"%s : 전송 (%s)", Names[end - EndForLobby], reason);
}

void StageBase::Leave(const std::wstring& message) {
    ClearWait();
    pause.End();
    // Without a follow-up, EndConnection goes by `leaveReason`, which takes the message below.
    next = {};
    if (disconnectHandled) return listener.GameOver(message);
    leaveReason = message;
    client.Send(ToServer::Terminate{});
    if (GUIManager::Instance().backToLobby) client.Close();
}

void StageBase::CallBackAllPlayer() {
    // With no state yet, the player counts as not created and the call goes on.
    if (disconnectHandled || (state && (state->place.spectator || state->player.IsCreated()))) return;
    Log(Level::Info, L"StageLayer:Player Disconnect - in PvPGame");
    terminateAfterLoad = true;
    // Before there is a play, the flag alone records the wish to leave.
    if (play) client.Send(ToServer::Terminate{});
}

void StageBase::Disconnected() {
    Log(Level::Info, L"call : StageBase::Disconnected(msg:%s)", leaveReason);
    if (disconnectHandled) return;
    if (!state) return GiveUp(L"GameOver_ConnectServer_Failed");
    disconnectHandled = true;
    loadRequested = false;
    waitEvent = LostConnection; // no request counts any more
    wait.End();
    pause.Begin(2);
    // A request's box that is still open stays, instead of a second one on top.
    if (!waitBox)
        waitBox = VorxenUIForCEGUI::Boxes().Show({.text = VorxenUIForCEGUI::Message(L"GoToLobby"), .busy = true});
}

void StageBase::EndConnection() {
    play.reset();
    if (next) {
        ClearWait();
        // Emptied before the call, so that a follow-up which ends in GiveUp or Release can clear
        // `next` without destroying the function that is running.
        std::exchange(next, {})();
    } else if (leaveReason == L"LobbyError") GiveUp(L"GameOver_Lobby_Error");
    else if (leaveReason == L"SentAway") GiveUp(L"GameOver_SentAway");
    else WaitEvent(LostConnection, 5);
}

// The windows go with the stage's end: this may be called below them.
void StageBase::GiveUp(const std::wstring& message) {
    client.Close();
    disconnectHandled = true;
    loadRequested = false;
    next = {};
    ClearWait();
    // The listener hears of it last, when a call back into this object already finds the end
    // handled.
    listener.GameOver(message);
}

void StageBase::StageEnd() {
    if (disconnectHandled) Log(Level::Info, L"StageBase::StageEnd() - 스테이지가 종료되었습니다.");
    else {
        Log(Level::Info, L"StageBase::StageEnd() - 서버 접속을 해제합니다.");
        client.Send(ToServer::Terminate{});
        client.Close();
    }
    Release();
}

void StageBase::Release() {
    ClearWait();
    pause.End();
    disconnectHandled = true;
    loadRequested = terminateAfterLoad = false;
    leaveReason.clear();
    next = {};
    // The play goes first, because StagePlay holds references to its renderer and its state.
    play.reset();
    renderer.reset();
    if (state) Database::DatabaseInstance().localPlayerSerial = 0;
    state.reset();
}

}
