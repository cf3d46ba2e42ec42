#pragma once

#include "platform/window/Window.h"

namespace Kesk::Graphics {
class IGraphics;
}
namespace Kesk::Input {
class IInputSystem;
}
namespace Kesk::Audio {
class IAudio;
}

namespace Kesk::Vorxen::Framework {

// What the game module may ask of the application that runs it.
class IApplication {
public:
    virtual Graphics::IGraphics& GetGraphics() = 0;
    virtual Input::IInputSystem& GetInputSystem() = 0;
    virtual Audio::IAudio& GetAudio() = 0;
    virtual Platform::Window& GetWindow() = 0;

    // In a square a full-screen game is a window without frame; in other stages the device itself fills the screen.
    virtual void ChangeScreenState(bool toSquare) = 0;

protected:
    ~IApplication() = default;
};

class IModule {
public:
    virtual ~IModule() = default;
    virtual void Initialize(IApplication& application) = 0;

    virtual void Run() = 0;

    // True when nobody else needs the message.
    virtual bool OnMessage(const Platform::Message& message) = 0;
};

}
