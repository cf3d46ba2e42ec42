#pragma once

#include "base/Math.h"

#include <CEGUI/Event.h>

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// What a box says and asks. Its texts are shown as they are: translate before, join names after.
struct MessageBox {
    struct Answer {
        std::wstring text = {};         // empty: "OK"
        std::function<void()> act = {}; // the box is gone then
    };

    std::wstring text;
    std::vector<Answer> answers = {}; // the last one is the main one; none: one that only closes
    float seconds = 0;                // above 0 the box closes by itself, and may have no answer at all
    std::function<void()> expired = {};
    bool busy = false;    // a bar runs until the box is hidden; it may have no answer, either
    size_t maxLength = 0; // above 0 it has a field for so many units
    std::function<void(const std::wstring& input)> typed = {}; // what stands there, with the main answer
    std::wstring input = {};                                   // what stands there at first
    bool masked = false;                                       // for passwords
    std::wstring title = {};
    std::optional<Math::Vector2> place = {}; // its middle, from that of the screen
    const void* owner = nullptr;             // when it ends, or fades, the box closes unanswered
    bool replaceable = false;                // the next such box takes its place
};

// The question boxes over all other windows; the newest keeps mouse and keyboard, whatever else is shown. F1 is the
// main answer, F2 and Esc are the first of several; Enter and Esc close a notice.
class MessageBoxManager {
public:
    ~MessageBoxManager();

    // A notice that is open already is not opened again.
    int Show(MessageBox box);

    // Another text; with seconds its time begins anew.
    void Renew(int id, const std::wstring& text, float seconds = 0);

    void Hide(int id);
    void HideOwned(const void* owner = nullptr); // null: anybody's
    void HideReplaceable();
    void HideAll();
    bool IsShown(int id) const { return boxes.contains(id); }
    int GetActiveMessageBoxCount() const { return int(boxes.size()); }

    void Update(float seconds);

    // Takes back what a window that came later has taken, and remembers it.
    void KeepInFront();

private:
    struct Shown {
        MessageBox box;
        CEGUI::Window* window;
        float passed = 0;
    };

    void ForgetFormer();
    void Arrange(const Shown& shown);
    void AddButtons(int id, CEGUI::Window& frame);
    void Answer(int id, size_t answer);
    bool OnKey(int id, int scanCode);

    std::map<int, Shown> boxes;
    CEGUI::Window *active = nullptr, *modal = nullptr; // the windows that were so before the boxes
    CEGUI::Event::ScopedConnection destroyed;
    int lastId = 0;
};

}
