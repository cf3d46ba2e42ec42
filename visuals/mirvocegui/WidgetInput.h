#pragma once

#include "platform/window/Window.h"
#include "visuals/mirvocegui/Event.h"

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// Hands the window's messages to the widgets, and to the screen's listeners what no widget takes.
class WidgetInput {
public:
    // True when somebody took it. A unit of the widgets' space is so many pixels.
    bool OnMessage(const Platform::Message& message, float scale);

    // Tells the window where the player types, and shows there the syllable that he is putting together.
    void FollowField(Platform::Window& window, float scale);

    const Event& GetEvent() const { return event; }

    ScreenEvents screen;

private:
    bool OnButton(Event::Button button, bool down);
    bool OnKey(int scanCode, bool down);
    bool OnCharacter(char16_t unit);
    bool Tell(const Signal<const Event&>& signal);

    Event event;
    CEGUI::Window* composition = nullptr;
    char16_t highSurrogate = 0;
};

}
