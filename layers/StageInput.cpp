#include "layers/StageInput.h"

#include "base/Log.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// The bindings of the directions, by digit.
constexpr std::wstring_view Directions[] = {{}, L"LD", L"D", L"RD", L"L", {}, L"R", L"LU", L"U", L"RU"};

static int ToDigit(int right, int down) { return 5 + right - 3 * down; }

void StageInput::OnInputEvent(const std::wstring& binding) {
    size_t blank = binding.find(L' ');
    std::wstring name = binding.substr(0, blank), word = blank == binding.npos ? L"" : binding.substr(blank + 1);
    bool pressed = word == L"pressed";
    auto direction = std::ranges::find(Directions, name);
    bool isDirection = !name.empty() && direction != std::end(Directions);
    if (disabled) {
        if (isDirection) keys[size_t(direction - Directions)].held = pressed && movementAllowed;
        return;
    }

    if (name == L"A" && pressed) Tell(AttackA);
    else if (name == L"B") Tell(pressed ? AttackB : AttackBReleased);
    else if (name == L"DOWNATTCK" && pressed) Tell(DownAttack);
    else if (name == L"Cast") listener(Cast, word);
    else if (name == L"Rehash" || name == L"UserZoom") listener(Other, name);
    else if (name == L"DASH" && movementAllowed) OnDash(pressed);
    else if (isDirection) OnDirection(int(direction - Directions), pressed);
}

int StageInput::GetHeldDirection() const {
    for (int diagonal : {9, 3, 7, 1})
        if (keys[size_t(diagonal)].held) return diagonal;
    return ToDigit(keys[6].held - keys[4].held, keys[2].held - keys[8].held);
}

void StageInput::OnDash(bool pressed) {
    int held = GetHeldDirection();
    if (!pressed) {
        if (held == NoDirection) Tell(Stop);
        return;
    }
    if (held != lastDashDirection || tapTimer < DoubleTapWindow) dashToggle = false;
    tapTimer = 0;
    if (held != NoDirection) lastDashDirection = held;
    else if (sinceDirectionChange > DoubleTapWindow || lastDashDirection == NoDirection) return;
    dashToggle = !dashToggle;
    Tell(dashToggle ? Dash : Move, lastDashDirection);
}

void StageInput::OnDirection(int digit, bool pressed) {
    if (pressed && !movementAllowed) return;
    Key& key = keys[size_t(digit)];
    key.held = pressed;
    if (pressed) {
        lastDashDirection = GetHeldDirection();
        if (key.sinceRelease < DoubleTapWindow) return OnDoubleTap(digit);
    } else key.sinceRelease = 0;
    directionPending = true;
    sinceDirectionChange = 0;
}

void StageInput::OnDoubleTap(int digit) {
    int first = std::exchange(armedDirection, NoDirection);
    bool isDiagonal = digit % 2;
    if (first == NoDirection) {
        armedDirection = digit;
        tapTimer = 0;
    } else if (isDiagonal) Tell(Dash, digit);
    else if (first != digit && first % 2 == 0) {
        int sum = first + digit - NoDirection;
        Tell(Dash, sum == NoDirection ? first : sum);
    } else directionPending = true;
}

void StageInput::Update(float seconds, Math::Vector2 pad) {
    if (disabled) return;
    if (pad != std::exchange(lastPad, pad)) {
        int digit = ToDigit(int(pad.x), int(pad.y));
        for (Key& key : keys)
            if (std::exchange(key.held, false) && digit == NoDirection) key.sinceRelease = 0;
        if (digit != NoDirection) OnDirection(digit, true);
        else Tell(Stop);
    }
    sinceDirectionChange += seconds;
    tapTimer += seconds;
    for (Key& key : keys) key.sinceRelease += seconds;

    int held = GetHeldDirection();
    if (std::exchange(directionPending, false)) Tell(held == NoDirection ? Stop : Move, held);
    if (armedDirection != NoDirection && tapTimer >= ComboWindow) {
        Tell(Dash, std::exchange(armedDirection, NoDirection));
        directionPending = held == NoDirection; // the key is up already, and nothing else would end the dash
    }
}

void StageInput::Disable(bool wanted) {
    if (wanted == std::exchange(disabled, wanted)) return;
    if (disabled && moving) Tell(Stop);
    directionPending = !disabled && GetHeldDirection() != NoDirection; // goes on with what is held by then
    armedDirection = NoDirection;
    Log(Level::Trace, L"Stage Input Disable : %s", disabled ? L"true" : L"false");
}

void StageInput::StopMoving() {
    Tell(Stop);
    ReleaseKeys();
}

void StageInput::Tell(Code code, int direction) {
    if (code <= Stop) moving = code != Stop;
    listener(code, direction == NoDirection ? L"dummy" : std::to_wstring(direction));
}

}
