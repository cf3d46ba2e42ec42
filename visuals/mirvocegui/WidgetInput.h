#pragma once

#include "platform/window/Window.h"
#include "runtime/System.h"
#include "visuals/mirvocegui/Event.h"

#include <algorithm>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// Decides whose a key or a click is. Whoever takes a press is the only one to hear of it until it is released.
class WidgetInput {
public:
    explicit WidgetInput(const Framework::System& system) : system(system) {}

    // True when somebody took it. A unit of the widgets' space is so many pixels.
    bool OnMessage(const Platform::Message& message, float scale);

    // For double clicks. A slow frame counts little, since the player hasn't yet seen what the first click changed.
    void PassTime(float seconds) { press.age += std::min(seconds, 0.1f); }

    // The window is destroyed, and another one may get its address.
    void Forget(const CEGUI::Window& window) {
        if (press.window == &window) press.window = nullptr;
    }

    // Tells the window where the player types, and shows there the syllable that he is putting together.
    void FollowField(Platform::Window& window, float scale);

    const Event& GetEvent() const { return event; }

    ScreenEvents screen;

private:
    // What a button went down on, as it looked then.
    struct Press {
        Event::Button button = Event::NoButton;
        Math::Vector2 position = {};
        const CEGUI::Window* window = nullptr;
        Math::Rect area = {};
        std::wstring text = {};
        float age = 0;
    };

    bool OnButton(Event::Button button, bool down);
    bool CountsPress(Event::Button button);
    bool OnKey(int scanCode, bool down, bool repeated);
    bool Ask(int scanCode);
    bool AskWindows(Turn turn);
    bool OnCharacter(char16_t unit);
    bool Tell(const Signal<const Event&>& signal);

    const Framework::System& system;
    Event event;
    Press press;                              // the last one that counted
    Event::Button ignored = Event::NoButton;  // until it is released
    const CEGUI::Window* repeatsTo = nullptr; // the window that took the last key press
    bool muted = false;                       // drops the characters of the last key
    CEGUI::Window* composition = nullptr;
    char16_t highSurrogate = 0;
};

}
