/*
 * Holds the numbers and words now rising on the stage, each with its place and age. Handlers add
 * at the back of the two queues, and Update takes off the front.
 */
#pragma once

#include "gui/drawing/ScreenAnimationList.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct Hit;

// The numbers and words that rise from who is hit or healed.
class NumberAnimationManager : public Feature {
public:
    // The values up to MonsterDot index the file list in ShowNumber, so a new kind needs a file at
    // the same position.
    enum Kind {
        PlayerDamage,
        PlayerHeal,
        PlayerMana,
        OwnBlow,
        OthersBlow,
        MonsterHeal,
        Critical,
        PlayerDot,
        MonsterDot,
        // Has no file in that list; a miss is shown as a word.
        Miss = 50
    };

    struct Place {
        Math::Vector3 position; // they stay where it happened
        // Taken off the projected position at drawing time, so it does not change with the camera.
        float lift;             // in pixels
        float elapsed = 0;
    };

    struct Number : Place {
        Kind kind;
        int value;
        AnimatedScreenSprite sprite;
    };

    struct Word : Place {
        ScreenAnimationList animation;
    };

    explicit NumberAnimationManager(StageGUIBase& gui);
    void Update(float seconds) override;

    std::deque<Number> numbers;
    std::deque<Word> words;

private:
    void ChangeStatus(const Hit& hit);
    void ShowNumber(Kind kind, int value, uint32_t serial);
    void ShowLabel(const std::wstring& name, float lift, uint32_t serial);
    Place Locate(uint32_t serial, float aboveName = 0) const;
    void Draw();

    StageGUIBase& gui;
};

}
