#pragma once

#include "Framework/IApplication.h"
#include "base/Exception.h"
#include "base/Process.h"
#include "base/com_ptr.h"

#include <chrono>
#include <memory>
#include <optional>

namespace Kesk::Graphics {
class FrameDriver;
}

namespace Kesk::Vorxen::Framework {

struct MutexDuplicatedException : Exception {
    using Exception::Exception;
};

struct RunFolderException : Exception {
    using Exception::Exception;
};

// Reads the settings, makes window, graphics, input and sound, and runs the game module.
class Application : public IApplication {
public:
    // With a settings file of its own, the two usual ones are not read.
    explicit Application(std::unique_ptr<IModule> module, const std::wstring& configFile = L"");
    ~Application();
    Application(const Application&) = delete;

    // Until the player quits.
    void MainLoop();

    // Handles a message or, when none waits, runs a frame. False once the player has quit.
    bool Step();

    Graphics::IGraphics& GetGraphics() override { return *graphics; }
    Input::IInputSystem& GetInputSystem() override { return *input; }
    Audio::IAudio& GetAudio() override { return *audio; }
    Platform::Window& GetWindow() override { return *window; }
    void ChangeScreenState(bool toSquare) override { SetScreenState(fullScreen, toSquare); }

private:
    bool LoadConfiguration(const std::wstring& configFile);
    void PrepareLog();
    std::wstring PrepareErrorReport();
    void CreateWindow();
    void LogSystemFacts();
    void CreateGraphicsSystem();
    void SetScreenState(bool full, bool inSquare);
    void HoldFrame();
    void OnMessage(const Platform::Message& message);

    std::optional<SingleInstance> instance;
    std::unique_ptr<Platform::Window> window;
    com_ptr<Graphics::IGraphics> graphics;
    std::unique_ptr<Graphics::FrameDriver> frameDriver;
    com_ptr<Input::IInputSystem> input;
    com_ptr<Audio::IAudio> audio;
    std::unique_ptr<IModule> module; // destroyed first
    bool fullScreen = false, square = true;
    bool hasClicked = false; // since the last frame
    std::chrono::steady_clock::time_point lastFrame;
};

}
