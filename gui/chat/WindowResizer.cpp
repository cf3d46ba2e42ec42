/*
 * Resizes a window by dragging a grip. While the button is held only an outline follows the mouse;
 * the window keeps its old size, from which each step is computed afresh, until the release hands
 * it the outline's. A set start position means that a drag is going on.
 */
#include "gui/chat/WindowResizer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

WindowResizer::WindowResizer(View grip, View target, Vector2 least, Vector2 most)
    : target(target), least(least), most(most) {
    // A button keeps the mouse as long as it is held.
    grip.Bind(On::ButtonDown, [this](const Event& event) {
        if (event.button != Event::LeftButton) return;
        start = event.position;
        // Gives the outline its size and place before it is first seen.
        Follow();
        preview.Show();
    });
    grip.Bind(On::MouseMove, [this] { Follow(); });
    released = GetScreenEvents().anyMouseUp.Connect([this](const Event&) {
        // This hears every mouse release on the screen; without a drag there is nothing to finish.
        if (!std::exchange(start, {})) return;
        preview.Hide();
        this->target.SetSize(preview.GetRoot().GetSize().x, preview.GetRoot().GetSize().y);
    });
}

void WindowResizer::Follow() {
    if (!start) return;
    bool leftwards = target.GetProperty(L"HorizontalAlignment") == L"Right";
    bool upwards = target.GetProperty(L"VerticalAlignment") == L"Bottom";
    Vector2 way = GetMousePosition() - *start, size = target.GetSize();
    // A window aligned right grows to the left: 300 wide and pulled 40 leftwards, it gets 300 + 40
    // = 340, and its right edge stays.
    size = {std::clamp(size.x + (leftwards ? -way.x : way.x), least.x, most.x),
        std::clamp(size.y + (upwards ? -way.y : way.y), least.y, most.y)};
    Math::Rect area = target.GetArea();
    preview.GetRoot().SetSize(size.x, size.y);
    preview.GetRoot().SetPosition(
        leftwards ? area.right - size.x : area.left, upwards ? area.bottom - size.y : area.top);
}

}
