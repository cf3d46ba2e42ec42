#pragma once

#include "gui/Tutorial/TutorialElements.h"

#include <list>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class IStageGUI;

// One lesson, scene by scene. A scene is over when its balloon and box have closed; one of movies only, when the first
// of them has ended.
class Tutorial {
public:
    using Record = MirvoBase::Info::Tutorial;
    enum Outcome { Running, Finished, Skipped };

    Tutorial(const Record& record, IStageGUI& gui, View parent);
    Outcome Update(float seconds);

    // Each lets the scene close first.
    void Next() { GoToStep(closing ? nextStep : step + 1); }
    void Previous() { GoToStep(step ? step - 1 : 0); }
    void GoToStep(size_t target);
    void Skip();

    // Closes everything at once; the lesson counts as finished.
    void Stop() { Begin(record.TutorialScenes.size()); }

    // Where the scene's elements are, if it follows something.
    void SetPosition(std::optional<Math::Vector2> base);

    size_t GetCurrentStep() const { return step; }
    const Record::Info& GetScene() const;

private:
    void Begin(size_t scene);
    void ShowScene();
    bool IsSceneOver() const;

    const Record& record;
    IStageGUI& gui;
    const View parent;
    size_t step = 0, nextStep = 1;
    float delay = 0;
    bool shown = false, closing = false, skipping = false;
    std::unique_ptr<TutorialPopup> balloon, box;
    std::list<TutorialFlash> flashes;
    std::shared_ptr<void> inputLock;
};

}
