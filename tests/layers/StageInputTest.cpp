#include "layers/StageInput.h"

#include "base/StringUtil.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo::Layers {

// Steps are "+L" and "-L" for a key, "pad-1" and "pad0" for a joypad's left and middle, hundredths of a second for a
// frame, "off" and "on", "bound" and "free" for who may not walk, "stop". Gives "code:text ...".
static std::string Play(const std::wstring& steps) {
    std::wstring told;
    StageInput input(
        [&](auto code, const auto& text) { told += Format(text == L"dummy" ? L"%d " : L"%d:%s ", code, text); });
    input.Disable(false);
    Math::Vector2 pad;
    for (const std::wstring& step : StringUtil::Split(steps, L' '))
        if (step[0] == L'+') input.OnInputEvent(step.substr(1) + L" pressed");
        else if (step[0] == L'-') input.OnInputEvent(step.substr(1) + L" released");
        else if (step[0] == L'o') input.Disable(step == L"off");
        else if (step == L"stop") input.StopMoving();
        else if (step == L"bound" || step == L"free") input.movementAllowed = step == L"free";
        else if (step[0] == L'p') pad.x = StringUtil::ToFloat(step.substr(3));
        else input.Update(StringUtil::ToFloat(step) / 100, pad);
    return StringUtil::ToUtf8(told);
}

TEST(StageInput, TurnsKeysIntoCommands) {
    const std::pair<const wchar_t*, const char*> cases[] = {
        {L"+R 2 +U 2 -R 2 -U 2", "0:6 0:9 0:8 2 "}, {L"+L +R 2", "2 "}, {L"+L +RD 2", "0:3 "},
        {L"+L 5 -L 5 +L 2 2 30 -L 2", "0:4 2 1:4 2 "},                             // a double tap
        {L"+L 90 -L 15 +L 5 5", "0:4 2 1:4 "}, {L"+L 5 -L 25 +L 5", "0:4 2 0:4 "}, // from the release on
        {L"+U +L 5 -U -L 5 +U +L 5", "0:7 2 1:7 "},                                // two at once
        {L"+U +L 5 -U -L 5 +U 2 +L 5", "0:7 2 1:7 "},                              // or nearly
        {L"+U +D 5 -U -D 5 +U +D 5", "2 2 1:8 "},                                  // opposite keys give the first
        {L"+L +LD 2 -L -LD 2 +LD +L 5", "0:1 2 0:1 "},                             // a diagonal stays what it is
        {L"+L 5 -L 5 +L -L 5 2", "0:4 2 2 1:4 2 "},                                // over before the dash begins
        {L"+R 30 +DASH -DASH 30 +DASH -DASH -R 2", "0:6 1:6 0:6 2 "},              // the dash key switches
        {L"+R 30 -R 2 +DASH -DASH 30 +DASH -DASH", "0:6 2 1:6 2 2 "},              // shortly after a direction
        {L"+L 5 -L 5 +L off on 30 -L 2", "0:4 2 0:4 2 "},                          // a lock forgets the first tap
        {L"30 +DASH", ""}, {L"+A -A +B -B +DOWNATTCK", "3 5 6 7 "},
        {L"pad-1 30 5 pad0 5 pad-1 1 5 pad0 5", "0:4 2 1:4 2 "}, {L"pad-1 5 pad0 25 pad-1 5", "0:4 2 0:4 "},
        {L"+LD 2 -LD +LU 2 -LU +RU 2 -RU +D 2", "0:1 0:7 0:9 0:2 "}, {L"+Cast +UserZoom", "9:pressed 30:UserZoom "},
        {L"+R 2 stop 2 +U 2", "0:6 2 0:8 "}, // as at a gate, whatever is held
        {L"bound +R 2 +DASH +A free +R 2 bound -R 2", "3 0:6 2 "}, {L"bound off +R on 2", ""},
        {L"+R 2 off -R +A 2 on 30 +U 2", "0:6 2 0:8 "}, // no key stays held
        {L"+R 2 off +U 2 on 2 -R 2", "0:6 2 0:9 0:8 "}, // but one that is counts again
    };
    for (auto [steps, told] : cases) EXPECT_EQ(Play(steps), told) << StringUtil::ToUtf8(steps);
}

}
