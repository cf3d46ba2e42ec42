#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"
#include "runtime/input/InputBuffer.h"

#include <map>
#include <set>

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
// "K_INPUT" moves and fights, "GLOBAL_INPUT", "UI_INPUT" and "LO_INPUT" are for windows.
class IInputSystem : public ReferenceCounted {
public:
    explicit IInputSystem(Platform::Window& window);
    ~IInputSystem() override;

    void ResetLayout() { bindings.clear(); }

    // A layout file holds <KeyInput Code="KEY_A" Phase="" Group="K_INPUT" CommandLine="..."/> for each key.
    void LoadLayout(const std::wstring& file);
    void UnloadLayout(const std::wstring& file) { bindings.erase(file); }

    void AddListener(const std::wstring& set, IInputListener* listener);
    void RemoveListener(const std::wstring& set, IInputListener* listener);

    // Once per frame: tells the listeners of every key that went down or up since, in that order. While the window
    // isn't active, no key is down.
    void Fill(InputBuffer& buffer);

    // After a time without frames: what was pressed meanwhile is dropped, and held keys are released.
    void Reacquire();

    // The direction of the pad, each part -1, 0 or 1, y down; nothing without a pad.
    bool HasPad() const { return pad; }
    Math::Vector2 GetPadDirection() const;

private:
    struct Binding {
        size_t key; // as SDL numbers it, or a button of the pad behind them
        bool onRelease;
        std::wstring set, command;
    };

    struct Stroke {
        size_t key;
        bool down;
    };

    static int Watch(void* self, SDL_Event* event);
    void Tell(const Binding& binding, InputBuffer& buffer);

    Platform::Window& window;
    std::map<std::wstring, std::vector<Binding>> bindings; // by file
    std::map<std::wstring, std::vector<IInputListener*>> listeners;
    std::vector<Stroke> strokes; // that nobody was told of yet
    std::set<size_t> held;       // as far as they were told
    _SDL_GameController* pad = nullptr;
};

com_ptr<IInputSystem> CreateInputSystem(Platform::Window& window);

}
