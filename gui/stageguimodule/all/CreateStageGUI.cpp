/*
 * Builds the stage's GUI in two steps: the bare frame, then each feature module adding its windows
 * to it. The caller gets the finished frame through its interface and owns it.
 */
#include "gui/stageguimodule/all/CreateStageGUI.h"

#include "gui/Tutorial/AddTutorial.h"
#include "gui/enchantguimodule/AddEnchant.h"
#include "gui/flashlayer/AddCinema.h"
#include "gui/squareguimodule/AddSquare.h"
#include "gui/stageguimodule/cash/AddCash.h"
#include "gui/stageguimodule/commerce/AddCommerce.h"
#include "gui/stageguimodule/hud/AddHud.h"
#include "gui/stageguimodule/items/AddItems.h"
#include "gui/stageguimodule/match/AddMatch.h"
#include "gui/stageguimodule/minimap/AddMinimap.h"
#include "gui/stageguimodule/objects/AddObjects.h"
#include "gui/stageguimodule/quests/AddQuests.h"
#include "gui/stageguimodule/result/AddResult.h"
#include "gui/stageguimodule/revive/AddRevive.h"
#include "gui/stageguimodule/skills/AddSkills.h"
#include "gui/stageguimodule/social/AddSocial.h"
#include "gui/stageguimodule/talk/AddTalk.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A feature joins the game by having its function in this list. They run in the order written,
// objects first and the tutorial last. All need the same signature, or the braced list has no
// single type to loop over.
void AddAll(StageGUIBase& gui) {
    for (auto add : {AddObjects, AddHud, AddMinimap, AddItems, AddCommerce, AddCash, AddSkills, AddQuests, AddTalk,
             AddRevive, AddSocial, AddMatch, AddResult, AddEnchant, AddSquare, AddCinema, AddTutorial})
        add(gui);
}

std::unique_ptr<IStageGUI> CreateStageGUI(const Framework::System& system, StageState& state,
    Mirvo::StageRenderer::StageRenderer& scene, IStageGUI::IEventListener& listener) {
    // Kept as the concrete type until the return, because AddAll() needs the frame and not just
    // the interface.
    auto gui = std::make_unique<StageGUIBase>(system, state, scene, listener);
    AddAll(*gui);
    return gui;
}

}
