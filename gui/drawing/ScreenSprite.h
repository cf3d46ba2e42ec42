#pragma once

#include "gui/drawing/Sprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A number, or other pictures of equal size in a row that grows to the left.
class ScreenSprite : public SpriteGroup {
public:
    // The table has a picture for each digit, or one for "0" with the others right of it.
    ScreenSprite(const UiTableEntry& table, int count);

    void SetFrame(int quad, int frame);

    // As many of its last digits as there is room for.
    void SetNumber(int number);

    // Where the row stands, and how far it is from one picture to the next.
    void Place(Math::Vector2 to, int anchor);
    void SetPosition(Math::Vector2 to) { Place(to, anchor); }
    void SetOffset(Math::Vector2 to); // added to every place
    void SetSpacing(int pixels);
    void SetScale(Math::Vector2 to);
    int GetTotalWidth() const;

protected:
    // With one picture, which a derived class sets later.
    ScreenSprite() { AddQuad({}); }

    void Layout();

    std::map<std::wstring, SpriteRegion> frames;
    Math::Vector2 place, shift, offset, scale{1, 1};
    int anchor = RightTop, spacing = 0;

private:
    int GetStep() const;

    SpriteRegion first;
};

// A number or a picture that the steps of an animation move, scale, fade and change. It stands still at first.
class AnimatedScreenSprite : public ScreenSprite {
public:
    AnimatedScreenSprite(const UiNumberRecord& number, int count);
    explicit AnimatedScreenSprite(const UiTableRecord& animation);

    // From the first step on, or ends it.
    void SetLoop(bool run);
    bool IsRunning() const { return running; }
    void Update(float seconds);

private:
    void BeginStep(float seconds);
    void ShowStep();
    void End();

    Loop loop;
    std::vector<ActionInfo> steps;
    size_t step = 0;
    int passes = 0;
    float elapsed = 0, alpha = 255;
    bool running = false, isNumber;

    // As it was when the step began.
    Math::Vector2 formerPlace, formerScale;
    float formerAlpha = 255;
};

}
