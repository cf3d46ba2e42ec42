#include "gui/slots/Cursor.h"

#include "gui/slots/Slot.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::Cursor {

namespace {

class DragIcon {
public:
    explicit DragIcon(const Drag& drag) : drag(drag) {
        MirvoCEGUI::MirvoCEGUIInstance().GetRoot().addChild(window.Get());
        window.SetSize(44, 44);
        window.SetAlpha(0.85f);
        window.Get()->setAlwaysOnTop(true);
        window.Get()->setMousePassThroughEnabled(true);
        window.Get()->subscribeEvent(CEGUI::Window::EventUpdated, [this] { Follow(); });
        slot.emplace(window).Show({.stack = drag.stack.WithCount(drag.count), .image = drag.image, .usable = drag.usable});
        Follow();
    }

    ~DragIcon() {
        slot.reset();
        MirvoCEGUI::DestroyWindow(window.Get());
    }

    const Drag drag;

private:
    void Follow() {
        auto mouse = window.Get()->getGUIContext().getMouseCursor().getPosition();
        CEGUI::UVector2 wanted{{0, mouse.d_x - 22}, {0, mouse.d_y - 22}};
        if (window.Get()->getPosition() != wanted) window.Get()->setPosition(wanted);
    }

    View window = MirvoCEGUI::CreateWindowFromLookNFeel(L"Slot/NormalSlotImage");
    std::optional<Slot> slot;
};

std::optional<DragIcon> icon;

}

void Begin(const Drag& drag) { icon.emplace(Drag(drag)); }
void End() { icon.reset(); }
const Drag* Get() { return icon ? &icon->drag : nullptr; }

}
