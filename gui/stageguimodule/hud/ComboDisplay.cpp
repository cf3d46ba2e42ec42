/*
 * Draws two counters over the stage: the hits in a row with a word of praise at certain counts,
 * and the hits on an enemy in the air. ComboDisplay reads the count from state.mission.combo in
 * each Update and lets its own number run after it, while the hit event only picks the praise.
 * AirComboDisplay takes its count from the hit itself and clears it when its time is over. Update
 * moves the values on, and DrawContent turns them into places and scales.
 */
#include "gui/stageguimodule/hud/ComboDisplay.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

constexpr float PopTime = 0.05f;
static const std::wstring CommentFolder = L"ui2/Animations/ComboMent/";

ComboDisplay::ComboDisplay(StageGUIBase& gui)
    : Overlay(gui, L"ComboDisplayWindow"), back(GetUiTable<UiTableEntry>(L"ui2/Stage/Numbers/comboback.xml")),
      digits(GetUiTable<UiNumberRecord>(L"ui2/Stage/Numbers/combonumber.xml"), 5),
      specialDigits(GetUiTable<UiNumberRecord>(L"ui2/Stage/Numbers/comboSpecialnumber.xml"), 5) {
    Hear(state.objects.hit, [this](const Hit& hit) {
        if (state.match.IsWatchedBlow(hit)) ShowComment();
    });
}

// The one whose threshold the count has just passed.
void ComboDisplay::ShowComment() {
    for (const auto& [name, info] : GetUiTable<ComboMentData>(CommentFolder + L"ComboMentData.xml").ComboMentInfos) {
        const SpriteInfo* word = FindOrDefault(GetUiTable<SpriteInfos>(CommentFolder + L"ComboInfo.xml"), name);
        // The threshold may be a fraction and is rounded up: 9.5 fits a count of 10. Only an equal
        // count fits, so going on to 11 doesn't start the same comment again.
        if (!word || std::ceil(info.SentinelCount) != float(state.mission.combo.count)) continue;
        std::wstring files = CommentFolder + (StringUtil::ToInt(name) < 4 ? L"Short" : L"Long");
        comment = {files + L"ComboMentAni.xml", *word};
        comment.SetPlay(true);
        light.emplace(GetUiTable<UiTableRecord>(files + L"ComboMentLight.xml")).SetLoop(true);
        state.notices.sound(info.SoundFileName);
    }
}

// The number rolls up to the count, the faster the longer that takes, and pops when it is there.
void ComboDisplay::Update(float seconds) {
    const int count = state.mission.combo.count;
    // When the count falls, the number falls with it at once. Only the way up is rolled.
    displayed = std::min(displayed, count);
    // A new row of hits starts at 1 without rolling, and popTime at zero lets that first number
    // pop.
    if (count && !displayed) displayed = 1, popTime = 0;
    popTime += seconds;
    if (displayed < count) {
        rollTime += seconds;
        // The step uses the whole rollTime so far, so it grows: nothing until 0.05 s have
        // gathered, then 1 per frame, and 2 per frame from 0.1 s on. Both times start anew on
        // arrival, for the next roll and for the pop.
        displayed = std::min(displayed + int(rollTime * 20), count);
        if (displayed == count) rollTime = popTime = 0;
    }
    comment.Update(seconds);
    if (light) light->Update(seconds);
}

void ComboDisplay::DrawContent(Vector2 corner) {
    constexpr Vector2 Places[] = {{240, 16}, {245, 12}, {339, 17}};
    constexpr float Edge = 445, Stagger = 0.15f, Slide = 0.4f;
    const auto [count, left] = state.mission.combo;
    for (size_t i = 0; i < std::size(Places); ++i) {
        // Once left is below zero, the strips slide to the right edge one after another. At left =
        // -0.35 the second has (0.35 - 0.15) / 0.4 = 0.5 behind it and stands at x = 345.
        float gone = std::clamp((-left - float(i) * Stagger) / Slide, 0.f, 1.f);
        back.GetQuad(i).position = corner + Vector2{std::lerp(Places[i].x, Edge, gone), Places[i].y};
        // The middle strip goes by the count alone, the other two vanish when their slide is done.
        back.GetQuad(i).visible = i == 1 ? count : gone < 1;
    }
    back.Draw();

    if (displayed) {
        ScreenSprite& number = displayed % 10 ? digits : specialDigits;
        // While rolling, the number stays at 1.8. After arrival it goes from 1 up to 1.8 at 0.05 s
        // and is back at 1 at 0.1 s.
        float scale = 1 + 0.8f * (displayed < count ? 1 : std::max(1 - std::abs(popTime / PopTime - 1), 0.f));
        number.SetNumber(displayed);
        number.SetScale({scale, scale});
        number.Place(corner + Vector2{displayed < 10 ? 330.f : 322, 38}, Right);
        number.Draw();
    }
    if (light) {
        light->SetOffset(corner);
        light->Draw();
    }
    comment.SetOffset(corner);
    comment.Draw();
}

AirComboDisplay::AirComboDisplay(StageGUIBase& gui) : Overlay(gui, L"AirComboDisplayWindow") {
    attack.SetPosition({17, 14});
    Hear(state.objects.hit, [this](const Hit& hit) {
        // The limit is applied while the count is still unsigned, so the cast to int can't
        // overflow.
        if (state.match.IsWatchedBlow(hit) && hit.airComboCount >= 5)
            SetCount(int(std::min(hit.airComboCount, 99'999u)));
    });
}

void AirComboDisplay::SetCount(int wanted) {
    // A hit that brings the same count again restarts neither the time nor the animation.
    if (std::exchange(count, wanted) == wanted) return;
    time = {1.3f};
    attack.SetPlay(true);
    digits.SetNumber(count);
}

void AirComboDisplay::Update(float seconds) {
    attack.Update(seconds);
    time.Update(seconds);
    // Zero stops the drawing, and it also lets SetCount accept the number that was shown last.
    if (time.IsOver()) count = 0;
}

void AirComboDisplay::DrawContent(Vector2 corner) {
    constexpr float Growing = 0.15f;
    if (!count) return;
    attack.SetOffset(corner);
    attack.Draw();
    // Grows from 0.8 to 1.6 within 0.15 s, then drops to 1 in one step.
    float scale = time.elapsed < Growing ? std::lerp(0.8f, 1.6f, time.elapsed / Growing) : 1;
    digits.SetScale({scale, scale});
    digits.Place(corner + Vector2{108, 26}, Left);
    digits.Draw();
}

}
