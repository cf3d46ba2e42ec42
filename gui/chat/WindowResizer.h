#pragma once

#include "base/Math.h"
#include "gui/core/Dialog.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Dragging a button shows an outline, whose size the window takes at the end. It grows away from the edges of the
// screen that it keeps to.
class WindowResizer {
public:
    WindowResizer(View grip, View target, Math::Vector2 least, Math::Vector2 most);
    WindowResizer(const WindowResizer&) = delete;

private:
    void Follow();

    View target;
    Math::Vector2 least, most;
    Dialog preview{L"WireframeRect"};
    std::optional<Math::Vector2> start; // of the mouse
    std::shared_ptr<void> released;
};

}
