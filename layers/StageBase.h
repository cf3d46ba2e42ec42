#pragma once

#include "Framework/ILayer.h"
#include "layers/IJourney.h"
#include "layers/StagePlay.h"
#include "layers/Statistics.h"
#include "net/protocol/StageClient.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Display {
class Library;
}

namespace Kesk::Vorxen::Mirvo::Layers {

// The connection to a stage's server, and what is loaded on it. It takes each step of the way when the journey says so.
class StageBase : public Framework::ILayer,
                  Net::StageClient::IEventListener,
                  GUI::IStageGUI::IEventListener,
                  Resource::IEventListener {
public:
    StageBase(const std::wstring& name, const Framework::System& system, IJourney& journey, CreateGUI createGUI);
    ~StageBase() override;

    const std::wstring& GetName() const override { return name; }
    bool Update(Framework::System& system, float seconds) override;
    void Render(Framework::System& system) override;
    void OnShow() override;

    void StageStart(const StageServer& server);
    void LoadStage();    // in the next frame
    void Leave();        // when the server agrees, which then ends the connection
    void CloseWindows(); // the picture stays for the fade
    void StageEnd();

    void ShowNotice(const std::wstring& text);

    // Somebody has left the PvP room: a player who isn't in the match yet goes back there.
    void CallBackAllPlayer();

    // Null while none is loaded.
    StagePlay* GetPlay() const { return play.get(); }

private:
    void Bind();
    void LoadStageData();
    void OnProgress() override;
    void Arrived();
    void Errored(int32_t code, const std::wstring& text);

    void GiveUp(const std::wstring& message, const std::wstring& notice = {});
    void Release();

    // Net::StageClient::IEventListener
    void Connected() override;
    void WayReceived() override;
    void StageStarted(const std::wstring& characterName, const StageLocation& stage) override;
    void Disconnected() override;

    // IStageGUI::IEventListener
    void GoTo(const Destination& destination) override { journey.GoTo(destination); }
    void ExitGame() override;
    void ListSquareStatus() override;
    void RaiseLocalEvent() override { play->RaiseLocalEvent(); }

    const std::wstring name;
    const Framework::System& system;
    IJourney& journey;
    const CreateGUI createGUI;
    Net::StageClient& client;
    Kesk::Net::Bindings bindings;
    Statistics statistics;

    std::unique_ptr<GUI::StageState> state;
    std::shared_ptr<Display::Library> library;              // keeps what was preloaded for the next stage
    std::unique_ptr<StageRenderer::StageRenderer> renderer; // stays for the fade
    std::unique_ptr<StagePlay> play;
    std::shared_ptr<void> heardArrival;
    bool begun = false; // from StageStart until the connection ends
    bool loadRequested = false, terminateAfterLoad = false;
    bool sentAway = false; // the server ends the connection unasked
    std::chrono::steady_clock::time_point lastProgress, lastLoadingFrame;
};

}
