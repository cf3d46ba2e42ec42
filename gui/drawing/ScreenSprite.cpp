/*
 * Lays out a row of equal pictures, such as the digits of a number, and animates it step by step.
 * Setters store a value and call Layout, which derives the size and position of all quads from
 * place, shift, offset, scale and anchor. AnimatedScreenSprite changes these values over time:
 * SetLoop starts the first step, Update moves on when a step's Delay has passed, and ShowStep
 * blends from the step's start to its end.
 */
#include "gui/drawing/ScreenSprite.h"

#include <cmath>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

ScreenSprite::ScreenSprite(const UiTableEntry& table, int count) : frames(table.SpriteInfos) {
    SetMaterial(table.MaterialInfo.MaterialName);
    if (const SpriteRegion* zero = Find(frames, L"0")) first = *zero;
    // At least one quad, because the layout reads the first one.
    for (int i = 0; i < std::max(count, 1); ++i) AddQuad(first);
    spacing = int(first.Size.x);
}

void ScreenSprite::SetFrame(int quad, int frame) {
    SpriteRegion& source = GetQuad(quad).source;
    if (const SpriteRegion* own = Find(frames, std::to_wstring(frame))) source = *own;
    else {
        source = first;
        // A frame without an entry is taken to lie to the right of the first. With that at 10 and
        // 20 wide, frame 3 is at 70.
        source.Position.x += float(frame) * source.Size.x;
    }
}

void ScreenSprite::SetNumber(int number) {
    SetVisible(false);
    std::wstring digits = std::to_wstring(number);
    for (size_t i = 0; i < std::min(digits.size(), quads.size()); ++i) {
        // Quad 0 is the rightmost and takes the last digit. With three quads, 42 leaves the third
        // hidden, and 12345 shows 345. A minus sign takes a place but isn't drawn.
        wchar_t digit = digits[digits.size() - 1 - i];
        quads[i].visible = digit != L'-';
        if (quads[i].visible) SetFrame(int(i), digit - L'0');
    }
    Layout();
}

void ScreenSprite::Place(Vector2 to, int newAnchor) {
    place = to;
    anchor = newAnchor;
    Layout();
}

void ScreenSprite::SetOffset(Vector2 to) {
    offset = to;
    Layout();
}

void ScreenSprite::SetSpacing(int pixels) {
    spacing = pixels;
    Layout();
}

void ScreenSprite::SetScale(Vector2 to) {
    scale = to;
    Layout();
}

// Pictures that have grown need more room.
int ScreenSprite::GetStep() const { return spacing + int(quads[0].size.x - quads[0].source.Size.x); }

int ScreenSprite::GetTotalWidth() const {
    auto count = int(std::ranges::count(quads, true, &SpriteRect::visible));
    return count == 1 ? int(quads[0].size.x) : count * GetStep();
}

void ScreenSprite::Layout() {
    // An even size keeps the middle where it is.
    auto grow = [](float length, float by) { return by == 1 ? length : std::ceil(std::trunc(length * by) / 2) * 2; };
    // Sizes come first, as the step and the total width depend on them. A length of 17 at scale
    // 1.5 is 25.5, cut to 25 and raised to 26.
    for (SpriteRect& quad : quads) quad.size = {grow(quad.source.Size.x, scale.x), grow(quad.source.Size.y, scale.y)};

    Vector2 total{float(GetTotalWidth()), quads[0].size.y};
    Vector2 corner = place + shift + offset - GetAnchorPoint(anchor, total);
    // Runs from right to left in whole pixels. Three digits with a step of 10 and the corner at
    // 100 stand at 120, 110 and 100.
    for (size_t i = 0; i < quads.size(); ++i)
        quads[i].position = {std::trunc(corner.x + total.x) - float(int(i + 1) * GetStep()), std::trunc(corner.y)};
}

static std::vector<ActionInfo> GetSteps(const UiTableRecord& animation) {
    std::vector<ActionInfo> steps;
    for (const auto& [key, action] : animation.ActionTable) steps.push_back(action);
    return steps;
}

AnimatedScreenSprite::AnimatedScreenSprite(const UiNumberRecord& number, int count)
    : ScreenSprite(number, count), loop(number.LoopInfo), steps(GetSteps(number)), isNumber(true) {
    anchor = loop.PositionType;
    SetSpacing(number.NumberInfo.NumberWidth);
}

AnimatedScreenSprite::AnimatedScreenSprite(const UiTableRecord& animation)
    : loop(animation.LoopInfo), steps(GetSteps(animation)), isNumber(false) {
    anchor = loop.PositionType;
}

void AnimatedScreenSprite::SetLoop(bool run) {
    passes = 0;
    if (!run || steps.empty()) return End();
    running = true;
    SetVisible(true);
    step = 0;
    alpha = 255;
    scale = {1, 1};
    shift = {};
    // Comes after the resets, since it keeps the current values as the step's former ones. The
    // place isn't reset, so a new run begins where the last one left it.
    BeginStep(0);
}

void AnimatedScreenSprite::End() {
    running = false;
    if (loop.LoopType == 0 || loop.LoopType == 2) SetVisible(false);
}

void AnimatedScreenSprite::Update(float seconds) {
    if (!running) return;
    elapsed += seconds;
    // Shown before moving on, so that a step reaches its end values, from which the next may
    // start.
    ShowStep();
    float late = elapsed - steps[step].Delay;
    if (late <= 0) return;
    if (++step == steps.size()) {
        // A LoopMax of 2 ends after the second pass, and -1 never ends.
        if (++passes >= loop.LoopMax && loop.LoopMax != -1) return End();
        step = 0;
    }
    // The time left over counts for the next step: 0.13 seconds into a step of 0.1, the next
    // begins at 0.03. One call moves on by one step at most.
    BeginStep(late);
}

void AnimatedScreenSprite::BeginStep(float seconds) {
    elapsed = seconds;
    formerPlace = place;
    formerScale = scale;
    formerAlpha = alpha;
    const ActionInfo& action = steps[step];
    // A number keeps its digits, and a step without a material keeps the former picture.
    if (!isNumber && !action.Material.empty()) {
        SetMaterial(action.Material);
        quads[0].source = {action.SrcPos, action.SrcSize};
        quads[0].visible = true;
        spacing = int(action.SrcSize.x);
    }
    ShowStep();
}

void AnimatedScreenSprite::ShowStep() {
    const ActionInfo& action = steps[step];
    // A Delay of 0 gives 1 at once and is never divided by.
    float share = elapsed < action.Delay ? elapsed / action.Delay : 1;
    auto reach = [&](auto from, auto to) { return from + (to - from) * share; };

    if (!action.Material.empty() || action.AlphaType) {
        float end = action.AlphaType ? float(action.Alpha & 255) : 255;
        // Types 0 and 1 hold the end value, 2 starts from the former alpha, 3 from 0 and others
        // from 255. Type 3 with an Alpha of 200 is at 100 halfway.
        const float starts[] = {end, end, formerAlpha, 0};
        alpha = reach(size_t(action.AlphaType) < std::size(starts) ? starts[action.AlphaType] : 255, end);
        SetAlpha(action.Visible ? uint8_t(alpha) : 0);
    }

    // Each type, from 1 on, begins elsewhere; type 0 changes nothing.
    auto change = [&](Vector2& value, int type, std::initializer_list<Vector2> starts, Vector2 end) {
        if (type > 0 && size_t(type) <= starts.size()) value = reach(starts.begin()[type - 1], end);
    };
    change(scale, action.ScaleType, {action.ScaleValue, {1, 1}, {}, formerScale, action.ScaleFromValue},
        action.ScaleValue);
    // Types 1 to 4 move the place itself and so override SetPosition. Types 5 and 6 move only the
    // shift that is added to it.
    change(action.MoveType > 4 ? shift : place, action.MoveType,
        {action.MovePos, {}, formerPlace, action.MoveFrom, {}, action.MoveFrom}, action.MovePos);
    Layout();
}

}
