/*
 * Plays a lesson as a row of scenes. Begin clears the last scene and starts the delay, Update
 * counts it down and calls ShowScene, and once IsSceneOver agrees it begins nextStep. Moving to
 * another step only asks the popups to close, so the change itself happens in a later part of
 * Update.
 */
#include "gui/Tutorial/Tutorial.h"

#include "base/Log.h"
#include "gui/stageguimodule/frame/IStageGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

Tutorial::Tutorial(const Record& record, IStageGUI& gui, View parent) : record(record), gui(gui), parent(parent) {
    if (record.TutorialScenes.empty()) Log(Level::Info, L"Error : Tutorial Info isn't correct");
    Begin(0);
}

// Past the last scene, as after Stop or with an empty record, this gives an empty one, so callers
// need no check.
const Tutorial::Record::Info& Tutorial::GetScene() const {
    static const Record::Info none;
    return step < record.TutorialScenes.size() ? record.TutorialScenes[step] : none;
}

// Dropping the elements also gives back the input lock of the scene before.
void Tutorial::Begin(size_t scene) {
    balloon.reset();
    box.reset();
    flashes.clear();
    inputLock.reset();
    step = scene;
    nextStep = scene + 1;
    shown = closing = false;
    delay = GetScene().ShowTime;
}

void Tutorial::ShowScene() {
    const Record::Info& scene = GetScene();
    shown = true;
    if (scene.MsgBoxInfo.ShowTime) box = TutorialPopup::CreateTutorialMsgBox(scene.MsgBoxInfo, parent);
    for (const auto& flash : scene.FlashInfos)
        if (flash.ShowTime) flashes.emplace_back(flash, parent);
    if (scene.ToolTipInfo.ShowTime) balloon = TutorialPopup::CreateTooltipDlg(scene.ToolTipInfo, parent);
    if (scene.Lock) inputLock = gui.LockInput();
}

// Balloon and box decide if there are any, and both must have closed. Otherwise a request to close
// is enough, or one ended movie; a scene with nothing to show ends at the next update.
bool Tutorial::IsSceneOver() const {
    if (balloon || box) return (!balloon || balloon->IsClosed()) && (!box || box->IsClosed());
    return closing || (shown && (flashes.empty() || std::ranges::any_of(flashes, &TutorialFlash::HasEnded)));
}

Tutorial::Outcome Tutorial::Update(float seconds) {
    if (step >= record.TutorialScenes.size()) return Finished;
    if (box && box->skipped) Skip();
    for (TutorialPopup* popup : {balloon.get(), box.get()})
        if (popup) popup->Update(seconds);
    std::ranges::for_each(flashes, &TutorialFlash::Update);
    if (IsSceneOver()) {
        // After a skip the popups still fade out before the lesson reports it.
        if (skipping) return Skipped;
        Begin(nextStep);
    }
    if (step >= record.TutorialScenes.size()) return Finished;
    if (!shown && (delay -= seconds) < 0) ShowScene();
    return Running;
}

void Tutorial::GoToStep(size_t target) {
    nextStep = target;
    closing = true;
    for (TutorialPopup* popup : {balloon.get(), box.get()})
        if (popup) popup->Close();
    flashes.clear();
}

void Tutorial::Skip() {
    skipping = true;
    Next();
}

void Tutorial::SetPosition(std::optional<Math::Vector2> base) {
    if (!GetScene().MoveDlg) return;
    for (TutorialPopup* popup : {balloon.get(), box.get()})
        if (popup) popup->SetPosition(base);
    for (TutorialFlash& flash : flashes) flash.SetPosition(base);
}

}
