#pragma once

#include "base/Math.h"
#include "base/Signal.h"

#include <cstdint>

namespace Kesk::Vorxen::MirvoCEGUI {

// What the player did, as far as it is known.
struct Event {
    enum Button { NoButton, LeftButton, RightButton };

    // Scan codes; those of the other keys come as well.
    enum Key {
        Escape = 0x01,
        One = 0x02, // up to nine, then zero
        Backspace = 0x0E,
        Tab = 0x0F,
        Enter = 0x1C, // either of them
        Space = 0x39,
        F1 = 0x3B,
        F2 = 0x3C, // up to F10
        Home = 0xC7,
        Up = 0xC8,
        PageUp = 0xC9,
        Left = 0xCB,
        Right = 0xCD,
        End = 0xCF,
        Down = 0xD0,
        PageDown = 0xD1,
        Delete = 0xD3,
    };

    Math::Vector2 position = {}; // of the mouse, in the widgets' space
    Button button = NoButton;
    bool isPressed = false; // or released
    float wheel = 0;        // notches, above 0 away from the player
    int key = 0;
    char32_t character = 0;
    bool shift = false, control = false, alt = false;

    // Keys, characters and the wheel go on as if nobody had listened, unless they are taken.
    void Take() const { taken = true; }
    mutable bool taken = false;
};

// F1 to F10 and Esc reach a window also while it doesn't have the keyboard: the questions before the others, the
// lessons behind them, and of a kind the front one first.
enum class Turn { Window, Question, Lesson };

// What happens beside the windows.
struct ScreenEvents {
    // A button on the bare scene. While something is carried, `carrying` hears of it first and takes it.
    Signal<const Event&> carrying;
    Signal<const Event&> mouseDown, mouseUp, mouseMove, wheel;

    // Wherever the mouse is, after the window there has heard of it: the end of a drag. A key likewise.
    Signal<const Event&> anyMouseDown, anyMouseUp, anyKeyDown;

    // The widgets' space has another size.
    Signal<> resized;

    // The widgets are about to be drawn.
    Signal<> drawing;
};

}
