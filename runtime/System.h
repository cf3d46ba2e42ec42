#pragma once

namespace Kesk::Graphics {
class IGraphics;
class IRender;
}
namespace Kesk::Input {
class IInputSystem;
}
namespace Kesk::Audio {
class IAudio;
}

namespace Kesk::Vorxen::Framework {

class IApplication;
class LayerSystem;

// The shared services, which the game module hands to every layer, window and renderer. It owns none of them.
struct System {
    Graphics::IRender* render = nullptr;
    Graphics::IGraphics* graphics = nullptr;
    Input::IInputSystem* input = nullptr;
    IApplication* application = nullptr;
    LayerSystem* layerSystem = nullptr; // from the moment on when it exists
    Audio::IAudio* audio = nullptr;
};

}
