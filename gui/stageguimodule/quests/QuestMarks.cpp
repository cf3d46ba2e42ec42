/*
 * Keeps the marks over figures in step with the state of the quests. Signals only set due, and the
 * next Update works out all marks at once, however many signals came before. A completed quest
 * marks the player at once, with two sounds.
 */
#include "gui/stageguimodule/quests/QuestMarks.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/QuestSystem.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The renderer's numbers, by QuestSystem::Mark.
constexpr uint8_t Kinds[] = {0, 3, 1, 2, 4, 3, 6}, CompletedKind = 7;

QuestMarks::QuestMarks(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Hear(state.quests.changed, [this] { due = true; });
    Hear(state.objects.added, [this](const auto&) { due = true; });
    Hear(state.objects.removed, [this](const ObjectData& object) { shown.erase(object.serial); });
    Hear(state.quests.completed, [&gui](const auto&) {
        gui.scene.SetQuestMark(gui.state.player.serial, CompletedKind);
        gui.system.audio->Play(L"Quest", L"Quest_Success");
        gui.system.audio->Play(L"Quest", L"Quest_Window");
    });
}

void QuestMarks::Update(float) {
    if (!std::exchange(due, false)) return;
    for (const ObjectData& object : state.objects.All()) {
        if (object.type != Constants::NonPlayer && object.type != Constants::Misc) continue;
        uint8_t kind = Kinds[state.quests.CalculateQuestMark(object.hash)];
        // Only a changed mark reaches the renderer. A serial not seen before starts at 0, so a
        // figure with kind 0 causes no call.
        if (std::exchange(shown[object.serial], kind) != kind) gui.scene.SetQuestMark(object.serial, kind);
    }
}

}
