/*
 * Shows the local player's item with its remaining uses and lets the box be dragged. A left press
 * over it stores the grip, Update moves the box by it, and releasing a mouse button ends the drag.
 */
#include "gui/stageguimodule/match/PvpItemPopup.h"

#include "base/Find.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvpItemPopup::PvpItemPopup(StageGUIBase& gui) : StageDialog(gui, L"PvpItemPopup") {
    Hear(GetScreenEvents().anyMouseDown, [this](const Event& event) {
        Math::Rect area = GetRoot().GetArea();
        if (event.button == Event::LeftButton && GetRoot().IsUnderMouse())
            grip = event.position - Math::Vector2{area.left, area.top};
    });
    Hear(GetScreenEvents().anyMouseUp, [this](const Event&) { grip.reset(); });
    Watch(state.match.changed);
    Show();
}

void PvpItemPopup::Update(float) {
    // With a grip of (10,5) and the mouse at (110,205) the box's left top goes to (100,200).
    if (grip) GetRoot().PlaceOnScreen(GetMousePosition() - *grip);
}

void PvpItemPopup::Refresh() {
    const Match::Fighter& local = FindOrEmpty(state.match.fighters, state.player.serial);
    slot.Show({.stack = ItemStack{local.item}.WithCount(local.itemUses), .selected = local.item != nullptr});
}

}
