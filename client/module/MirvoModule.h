#pragma once

#include "Framework/IApplication.h"
#include "Framework/LayerSystem.h"
#include "base/Exception.h"
#include "base/Timer.h"
#include "graphics/IRasterizer.h"
#include "layers/Listeners.h"
#include "runtime/input/InputBuffer.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk {

// Their messages are ready for the player.
struct GameScreenResolutionException : Exception {
    using Exception::Exception;
};
struct GarnoManagerLoginFailedException : Exception {
    using Exception::Exception;
};

}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {
class GuildGUI;
class PartyGUI;
}

namespace Kesk::Vorxen::Mirvo {

// The game: starts its services and layers, runs the frames, and moves the player between lobby, stages and PvP.
class MirvoModule : public Framework::IModule,
                    public Layers::ILobbyListener,
                    public Layers::IPvpListener,
                    public Layers::IStageListener,
                    Graphics::IRasterizer::IQueueListener {
public:
    // The publisher's pass from the command line. The clock has the least and the most that a frame counts.
    explicit MirvoModule(std::wstring passport, Timer<double> clock = {0, 5});
    ~MirvoModule() override;

    void Initialize(Framework::IApplication& application) override;
    void Run() override;
    bool OnMessage(const Platform::Message& message) override;

private:
    static constexpr float FadeSeconds = 1;

    enum class Switch { None, ToStage, ToLobby, WithinStage, ToPvpLobby };

    struct StageServer {
        std::string address;
        int port = 0;
        std::string key;
    };

    void LogIn();
    void AddDataForChildren();
    void LoadSounds();
    void CreateLayers();
    void CheckScreenSize() const;

    void UpdateServices(float seconds);
    void RunFrame(float seconds);
    void Render();
    void Request(Switch wanted);
    void CarryOut(Switch wanted);
    void ShowSwitchMessage();
    bool IsInPvp() const;

    // A layer by the class it has in this game; null, with a log line, when a script has deleted it.
    template <class Layer> Layer* Get(const wchar_t* name) const { return static_cast<Layer*>(layers->GetLayer(name)); }

    // ILobbyListener and IPvpListener
    void GameStart(const std::string& address, int port, const std::string& key) override;
    void CloseGame() override;
    void ShowStageNotice(const std::wstring& text) override;
    void SetPvpChannelList(const std::vector<PvpChannelInfo>& channels) override;
    void ConnectPvpServer(const std::string& address, int port, const std::wstring& key) override;
    void EnterPvPLobby() override;
    void ReturnToLobby(const std::wstring& reason) override;
    std::wstring GetChannelName() const override { return channelName; }
    void JoinChannel(const std::wstring& name) override { JoinPvPChannel(name); }
    void RequestChannelList() override { ListPvpChannels(); }
    void RequestSquareList() override { ListSquareStatus(); }
    void CallBackAllPlayer() override;

    // IStageListener, and IPvpListener's JoinSquare
    void GameOver(const std::wstring& message) override;
    void RenderLoadingFrame() override { Render(); }
    void QuickJoinStage(const StageLocation& stage) override;
    void CreateStage(const StageLocation& stage, const std::wstring& password) override;
    void JoinStage(const std::wstring& name) override;
    void JoinSquare(const std::wstring& name) override;
    void MoveStage(const std::string& address, int port, const std::string& key) override;
    void NextStage() override { Request(Switch::WithinStage); }
    void Whisper(const std::wstring& name, const std::wstring& text) override;
    void UpdateCharacter() override;
    void ListSquareStatus() override;
    void CharacterSlotsChanged(int count) override;
    void CharacterLicenseAcquired() override;
    void GoToPvpLobby() override { Request(Switch::ToPvpLobby); }
    void ListPvpChannels() override;
    void JoinPvPChannel(const std::wstring& name) override;

    void OnRenderQueue() override;

    const std::wstring passport;
    Framework::IApplication* application = nullptr;
    Framework::System system;
    Input::InputBuffer inputBuffer;
    com_ptr<MirvoCEGUI::IMirvoCEGUI> widgets;
    std::unique_ptr<VorxenUIForCEGUI::GUI::PartyGUI> partyGUI;
    std::unique_ptr<VorxenUIForCEGUI::GUI::GuildGUI> guildGUI;
    std::unique_ptr<Framework::LayerSystem> layers;

    Timer<double> clock;
    double frameTime = 0; // smoothed

    Switch pending = Switch::None;
    bool inLobby = false;
    bool stageEnds = false, stageBegins = false; // in the next frames
    StageServer stageServer;
    std::chrono::steady_clock::time_point gameStarted;
    std::wstring switchMessage, channelName;
};

}
