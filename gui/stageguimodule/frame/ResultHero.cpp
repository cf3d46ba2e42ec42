/*
 * Builds the figure for the player's class, loads its animation for success or failure, dresses it
 * in his equipment and starts it. If the class has no data or the loading fails, the reason is
 * logged and hero stays empty, so callers must test it before use.
 */
#include "gui/stageguimodule/frame/ResultHero.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void CreateHero(ResultHero& hero, const StageState& state, View place, bool won) {
    hero.reset();
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(state.player.classType));
    if (!look) return Log(Level::Data, L"Do Not Setting Mission Clear Character Animation File");
    const std::wstring& file = won ? look->MissionClearSuccessAnimationFile : look->MissionClearFailedAnimationFile;
    try {
        hero.emplace(*GUIManager::Instance().system, L"ResultHero", place.GetSize());
        hero->LoadRenderInfo(file);
    } catch (const Exception& error) {
        // The figure already exists when LoadRenderInfo throws, so it is removed here rather than
        // left half made.
        hero.reset();
        return Log(Level::Data, L"Mission Clear : Create Animation Character Failed %s: %s", file, error.What());
    }
    if (place) hero->ShowIn(*place.Get());
    hero->SetClassType(state.player.classType);
    std::vector<uint32_t> worn;
    for (const auto& piece : state.player.equipment) worn.push_back(piece.info->Id.hash);
    hero->Equip(worn);
    hero->PlayAnimationList(0);
}

}
