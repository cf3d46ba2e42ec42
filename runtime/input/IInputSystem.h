#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"
#include "runtime/input/InputBuffer.h"
#include "runtime/input/KeyLayout.h"

#include <map>

struct _SDL_GameController;
union SDL_Event;

namespace Kesk::Platform {
class Window;
}

namespace Kesk::Input {

class IInputListener {
public:
    virtual ~IInputListener() = default;

    // The text is what the layout binds to the key: "L pressed", "Cast Slash", "Snapshot".
    virtual void OnInputEvent(const std::wstring& set, const std::wstring& text) = 0;
};

// Turns keys and the pad into the commands that layout files bind to them. Each binding belongs to a set:
// "K_INPUT" moves and fights, "GLOBAL_INPUT" and "UI_INPUT" are for windows, "OPEN_INPUT" for them also while a stage
// locks its input. "ALWAYS_INPUT" and the lobby's "LO_INPUT" are told even when somebody else has taken the key.
class IInputSystem : public ReferenceCounted {
public:
    explicit IInputSystem(Platform::Window& window);
    ~IInputSystem() override;

    void ResetLayout() { bindings.clear(); }

    // A layout file holds <KeyInput Code="KEY_A" Phase="" Group="K_INPUT" CommandLine="..."/> for each key.
    std::vector<KeyBinding> LoadLayout(const std::wstring& file);
    void UnloadLayout(const std::wstring& file) { bindings.erase(file); }

    void AddListener(const std::wstring& set, IInputListener* listener);
    void RemoveListener(const std::wstring& set, IInputListener* listener);

    // A key by its scan code, at once. Whoever has taken its press has its release, too.
    void OnKey(int scanCode, bool down, bool taken = false);

    // Once per frame: the pad, and the actions that keys and buttons asked for since.
    void Fill(InputBuffer& buffer);

    // In a time without frames: what is pressed until the next one is dropped, and held keys are released.
    void Reacquire();

    // The direction of the pad, each part -1, 0 or 1, y down; nothing without a pad or in the background.
    Math::Vector2 GetPadDirection() const;

private:
    struct Binding {
        int key; // a scan code, or a pad's button, numbered behind those
        bool onRelease;
        std::wstring set, command;
    };

    struct Stroke {
        int key;
        bool down, taken = false;
    };

    static int WatchPad(void* self, SDL_Event* event);
    void FindPad();
    void TellStrokes();
    void Tell(const Binding& binding);

    Platform::Window& window;
    std::map<std::wstring, std::vector<Binding>> bindings; // by file
    std::map<std::wstring, std::vector<IInputListener*>> listeners;
    std::vector<Stroke> strokes; // that nobody was told of yet
    std::map<int, bool> held;    // and whether somebody else has taken the press
    std::vector<InputAction> actions;
    bool deaf = false; // until the next frame
    bool padsChanged = true;
    _SDL_GameController* pad = nullptr;
};

com_ptr<IInputSystem> CreateInputSystem(Platform::Window& window);

}
