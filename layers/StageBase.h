#pragma once

#include "Framework/ILayer.h"
#include "layers/Listeners.h"
#include "layers/StagePlay.h"
#include "layers/Statistics.h"
#include "layers/Wait.h"
#include "net/protocol/StageClient.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Display {
class Library;
}

namespace Kesk::Vorxen::Mirvo::Layers {

// The way into a stage and out of it: connects, loads, waits for the server and leaves.
class StageBase : public Framework::ILayer,
                  Net::StageClient::IEventListener,
                  GUI::IStageGUI::IEventListener,
                  Resource::IEventListener {
public:
    StageBase(const std::wstring& name, const Framework::System& system, IStageListener& listener, CreateGUI createGUI);
    ~StageBase() override;

    const std::wstring& GetName() const override { return name; }
    bool Update(Framework::System& system, float seconds) override;
    void Render(Framework::System& system) override;
    void OnShow() override;

    void StageStart(const std::string& address, int port, const std::string& key);
    void LoadStage(); // in the next frame
    void Leave(const std::wstring& message);
    void StageEnd();

    void ShowNotice(const std::wstring& text);

    // Somebody has left the PvP room: who isn't in the match yet goes back.
    void CallBackAllPlayer();

    // Null while none is loaded.
    StagePlay* GetPlay() const { return play.get(); }

private:
    enum Awaited {
        Nothing = -1,
        Connection,
        Way,
        StageReply,
        LoadEnd,
        LostConnection = 5,
        EndForLobby,
        EndForQuickJoin,
        EndForCreateStage,
        EndForJoinStage,
        EndForJoinSquare,
        EndForMoveStage,
    };

    void Bind();
    void LoadStageData();
    void OnProgress() override;
    void Arrived();
    void Errored(int32_t code, const std::wstring& text);

    void WaitEvent(Awaited event, float seconds = 15);
    void ClearWait();
    void Request(Awaited end, const std::wstring& reason, const std::wstring& message, std::function<void()> next);
    void EndConnection();
    void GiveUp(const std::wstring& message);
    void Release();

    // Net::StageClient::IEventListener
    void Connected() override;
    void WayReceived() override;
    void StageStarted(const std::wstring& characterName, const StageLocation& stage) override;
    void Disconnected() override;

    // IStageGUI::IEventListener
    void QuickJoin(const StageLocation& stage) override;
    void CreateStage(const StageLocation& stage, const std::wstring& password) override;
    void JoinStage(const std::wstring& stage) override;
    void JoinSquare(const std::wstring& square) override;
    void GoToLobby() override;
    void GoToPvpLobby() override { listener.GoToPvpLobby(); }
    void ExitGame() override;
    void ListSquareStatus() override { listener.ListSquareStatus(); }
    void ListPvpChannels() override { listener.ListPvpChannels(); }
    void JoinPvPChannel(const std::wstring& channel) override { listener.JoinPvPChannel(channel); }
    void UpdateCharacter() override { listener.UpdateCharacter(); }
    void RaiseLocalEvent() override { play->RaiseLocalEvent(); }

    const std::wstring name;
    const Framework::System& system;
    IStageListener& listener;
    const CreateGUI createGUI;
    Net::StageClient& client;
    Kesk::Net::Bindings bindings;
    Statistics statistics;

    std::unique_ptr<GUI::StageState> state;
    std::shared_ptr<Display::Library> library;              // keeps what was preloaded for the next stage
    std::unique_ptr<StageRenderer::StageRenderer> renderer; // stays for the fade
    std::unique_ptr<StagePlay> play;
    std::shared_ptr<void> heardArrival;
    bool loadRequested = false, terminateAfterLoad = false;
    std::chrono::steady_clock::time_point lastProgress, lastLoadingFrame;

    Awaited waitEvent = Nothing;
    Wait wait;
    int waitBox = 0;
    bool disconnectHandled = true;
    Wait pause; // after the connection's end, in which the server stores the character
    std::wstring leaveReason;
    std::function<void()> next; // where the player asked to go then
};

}
