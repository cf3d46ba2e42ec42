#pragma once

#include "displaydata/ObjectRecords.h"
#include "gui/core/Dialog.h"
#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "runtime/audio/IAudio.h"
#include "stagerenderer/Held.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The movie, music and flags for a class; the sounds are the same for all.
MirvoBase::Info::CinemaInfo ChooseVariant(const MirvoBase::Info::ClassCinemaInfo& cinema, size_t classType);

// Plays a stage's cinemas one after the other: those of its opening, of its events, of its end and of the campfire.
// A full one covers the game; a plain one plays over it.
class CinemaPlayer : public Feature {
public:
    explicit CinemaPlayer(StageGUIBase& gui);
    void Update(float) override;

private:
    using Sound = Mirvo::StageRenderer::Held<Audio::ISound>;

    struct Cinema {
        MirvoBase::Info::CinemaInfo info;
        int frame = 0; // 0 is the whole screen
    };

    // A running cinema, with all that ends with it.
    struct CinemaFlash {
        Cinema cinema;
        Dialog window;
        FlashBase movie = {};
        std::vector<Sound> sounds = {};
        std::shared_ptr<void> inputLock = {};
    };

    void Load();
    void EventRaised(const MirvoBase::EventManager::EventInfo& event);
    void QueueEndings(bool success);
    void PlayEndingCreditCinema(uint32_t stageGroupHash);
    void EnqueueOfStage(const std::vector<std::wstring>& ids); // a setting leaves out these, but no event's
    void Enqueue(const std::wstring& id, int frame = 0);

    void Start(const Cinema& cinema);
    void PlaySound(const std::wstring& name);
    void Stop();
    bool Skip();
    bool IsFullCinema() const { return current && current->cinema.info.EnableFullCinema; }
    void SetCinemaMode(bool on);

    StageGUIBase& gui;
    std::deque<Cinema> queue;
    std::unique_ptr<CinemaFlash> current;
    bool titleDue = false; // as soon as nothing covers the game
    Sound campfireSound;
    Locale::Parameters parameters;
};

}
