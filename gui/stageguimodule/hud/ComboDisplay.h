#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/ScreenAnimationList.h"
#include "gui/stageguimodule/hud/Overlay.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Shows how many hits the player has made in a row, and praises him.
class ComboDisplay : public Overlay {
public:
    explicit ComboDisplay(StageGUIBase& gui);
    void Update(float seconds) override;

    int GetDisplayedCount() const { return displayed; }

private:
    void ShowComment();
    void DrawContent(Math::Vector2 corner) override;

    int displayed = 0;
    float rollTime = 0, popTime = 0;
    SpriteGroup back;
    AnimatedScreenSprite digits, specialDigits;
    ScreenAnimationList comment;
    std::optional<AnimatedScreenSprite> light;
};

// How often the player has hit an enemy in the air, from five on.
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
