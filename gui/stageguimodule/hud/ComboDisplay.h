#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/ScreenAnimationList.h"
#include "gui/stageguimodule/hud/Overlay.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Counts the player's hits until he has made none for three seconds, and praises him.
class ComboDisplay : public Overlay {
public:
    explicit ComboDisplay(StageGUIBase& gui);
    void Update(float seconds) override;

    int GetCount() const { return count; }
    int GetDisplayedCount() const { return displayed; }

private:
    void CountHit();
    void ShowComment();
    void DrawContent(Math::Vector2 corner) override;

    int count = 0, displayed = 0;
    float idle = 100, rollTime = 0, popTime = 0;
    SpriteGroup back;
    AnimatedScreenSprite digits, specialDigits;
    ScreenAnimationList comment;
    std::optional<AnimatedScreenSprite> light;
};

// How often he has hit an enemy in the air, from five on.
class AirComboDisplay : public Overlay {
public:
    explicit AirComboDisplay(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    void SetCount(int wanted);
    void DrawContent(Math::Vector2 corner) override;

    int count = 0;
    Fade time;
    ScreenAnimationList attack{L"ui2/Animations/AirComboAttack/AirComboAttack.xml"};
    AnimatedScreenSprite digits{GetUiTable<UiNumberRecord>(L"ui2/Animations/AirComboAttack/AirComboNumber.xml"), 5};
};

}
