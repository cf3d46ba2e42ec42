/*
 * Adds the features for item labels, screen objects, rising numbers and special gauges to a stage
 * GUI, in this fixed order.
 */
#include "gui/stageguimodule/objects/AddObjects.h"

#include "gui/stageguimodule/objects/ItemLabelTable.h"
#include "gui/stageguimodule/objects/NumberAnimationManager.h"
#include "gui/stageguimodule/objects/ScreenObjects.h"
#include "gui/stageguimodule/objects/SpecialGauge.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void AddObjects(StageGUIBase& gui) {
    gui.Add<ItemLabelTable>();
    gui.Add<ScreenObjects>();
    gui.Add<NumberAnimationManager>();
    gui.Add<SpecialGauges>();
}

}
