#pragma once

namespace Kesk::Graphics {
class IGraphics;
class IRender;
}
namespace Kesk::Input {
class IInputSystem;
class InputBuffer;
}
namespace Kesk::Audio {
class IAudio;
}

namespace Kesk::Vorxen {
struct Session;
}

namespace Kesk::Vorxen::Framework {

class IApplication;
class LayerSystem;

// The shared services, which the game module hands to every layer, window and renderer. It owns none of them.
struct System {
    Graphics::IRender* render = nullptr;
    Graphics::IGraphics* graphics = nullptr;
    Input::InputBuffer* inputBuffer = nullptr; // what the keys asked for in this frame
    Input::IInputSystem* input = nullptr;
    IApplication* application = nullptr;
    LayerSystem* layerSystem = nullptr; // from the moment on when it exists
    Audio::IAudio* audio = nullptr;
    Session* session = nullptr; // who plays
};

}
