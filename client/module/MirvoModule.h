#pragma once

#include "Framework/IApplication.h"
#include "Framework/LayerSystem.h"
#include "base/Exception.h"
#include "base/Timer.h"
#include "client/module/Journey.h"
#include "graphics/IRasterizer.h"
#include "runtime/input/InputBuffer.h"
#include "session/Session.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk {

// Their texts are translated, and shown as they are.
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

// The game: starts its services and layers, and runs the frames.
class MirvoModule : public Framework::IModule, Graphics::IRasterizer::IQueueListener {
public:
    // `passport`: the publisher's, from the command line. `clock`: the least and the most seconds that a frame counts.
    explicit MirvoModule(std::wstring passport, Timer<double> clock = {0, 5});
    ~MirvoModule() override;

    void Initialize(Framework::IApplication& application) override;
    void Run() override;
    bool OnMessage(const Platform::Message& message) override;
    Journey& GetJourney() { return journey; }

private:
    void LogIn();
    void AddDataForChildren();
    void LoadSounds();
    void CreateLayers();
    void CheckScreenSize() const;

    void UpdateServices(float seconds);
    void RunFrame(float seconds);
    void Render();
    void OnRenderQueue() override;

    const std::wstring passport;
    Framework::IApplication* application = nullptr;
    Session session;
    Framework::System system;
    Input::InputBuffer inputBuffer;
    com_ptr<MirvoCEGUI::IMirvoCEGUI> widgets;
    std::unique_ptr<VorxenUIForCEGUI::GUI::PartyGUI> partyGUI;
    std::unique_ptr<VorxenUIForCEGUI::GUI::GuildGUI> guildGUI;
    Journey journey{system, [this] { Render(); }};
    std::unique_ptr<Framework::LayerSystem> layers;

    Timer<double> clock;
    double frameTime = 0; // smoothed
};

}
