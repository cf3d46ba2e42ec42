/*
 * Holds the one drag in progress and draws its icon at the mouse. Begin replaces an earlier drag,
 * and End or Escape destroys the icon together with its data, after which Get returns null.
 */
#include "gui/slots/Cursor.h"

#include "gui/slots/Slot.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::Cursor {

namespace {

class DragIcon {
public:
    explicit DragIcon(const Drag& drag) : drag(drag) {
        window.SetSize(44, 44);
        window.SetAlpha(0.85f);
        window.Get()->setAlwaysOnTop(true);
        // Without this the icon would catch the mouse itself, and the slot below would miss the
        // drop.
        window.Get()->setMousePassThroughEnabled(true);
        window.Get()->subscribeEvent(CEGUI::Window::EventUpdated, [this] { Follow(); });
        window.Bind(On::Escape, End);
        window.SetTurn(Turn::Question);
        slot.emplace(window).Show(
            {.stack = drag.stack.WithCount(drag.count), .image = drag.image, .usable = drag.usable});
        Follow();
    }

    ~DragIcon() {
        // The slot was built on the window, so it goes first.
        slot.reset();
        window.Destroy();
    }

    const Drag drag;

private:
    void Follow() { window.SetPosition(GetMousePosition().x - 22, GetMousePosition().y - 22); }

    View window = GetScreen().Add(L"Slot/NormalSlotImage");
    std::optional<Slot> slot;
};

std::optional<DragIcon> icon;

}

// The copy is made first, because drag may be the one inside icon that emplace destroys.
void Begin(const Drag& drag) { icon.emplace(Drag(drag)); }
void End() { icon.reset(); }
const Drag* Get() { return icon ? &icon->drag : nullptr; }

}
