#include "layers/StageBase.h"
#include "layers/StagePlay.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

#include <random>

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;
using StringUtil::Hash;

// The hero behind a line that takes its time, as he is seen in each frame.
struct DistanceTest : Tests::StageTest {
    DistanceTest() { line.emplace(server.GetStagePort()); }

    void Begin(const std::wstring& stage = L"000101") {
        Enter(stage);
        for (Practice::Actor* other : Me().stage.GetActors())
            if (other != &Me() && other->mind) Me().stage.Remove(*other, true);
        Run(1);
        eachFrame = [this](float) { Watch(); };
    }

    // "+R" and "-R" press and release a key, numbers are frames.
    void Play(const std::wstring& steps) {
        for (const std::wstring& step : StringUtil::Split(steps, L' ')) {
            if (const int frames = StringUtil::ToInt(step.substr(step[0] == L'+' || step[0] == L'-')); frames) {
                for (int frame = 0; frame < frames; ++frame) Run(0.001f);
                continue;
            }
            const bool pressed = step[0] == L'+';
            const std::wstring key = step.substr(1);
            layer->GetPlay()->OnInputEvent(L"K_INPUT", key + (pressed ? L" pressed" : L" released"));
            if (key != L"A") pressed ? void(held.insert(key)) : void(held.erase(key));
            from = GetShown().display->GetPosition();
            if (held.empty()) continue;
            way = {};
            furthest = 0;
        }
    }

    const StageRenderer::Object& GetShown() { return *gui->scene.FindObject(state->player.serial); }

    void Watch() {
        const StageRenderer::Object& hero = GetShown();
        const Vector3 place = hero.display->GetPosition();
        if (hero.action != action) {
            action = hero.action;
            blows += action == Hash(L"AtkA1");
        }
        if (held.empty()) return void(on = std::max(on, Math::Length(place - from)));
        if (way != hero.direction) way = hero.direction, from = place, furthest = 0;
        const float walked = Math::Dot(place - from, way);
        furthest = std::max(furthest, walked);
        back = std::max(back, furthest - walked);
    }

    std::set<std::wstring> held;
    Vector3 from, way;
    uint32_t action = 0;
    float furthest = 0;

    // What was seen: the longest way against his direction, and after the keys; the blows that began.
    float back = 0, on = 0;
    int blows = 0;
};

TEST_F(DistanceTest, TheHeroGoesAsHisKeysSay) {
    const struct {
        const wchar_t* steps;
        int blows = 0;
    } scenes[] = {
        {L"+R 55 -R"},
        {L"+R 4 -R"},
        {L"+R 4 -R 15 +R 4 -R 15 +R 4 -R"},
        {L"+R 5 -R 6 +R 40 -R"},
        {L"+R 30 +L 2 -R 40 -L"},
        {L"+R 30 +D 20 -R 20 -D"},
        {L"+R 5 -R 6 +R 20 +L -R 30 -L"},
        {L"+R 3 +A -A 90 -R", 1},
        {L"+R 30 -R +L 3 +A -A 90 -L", 1},
        {L"+R 30 -R 2 +A -A", 1},
        {L"+R 30 +A 4 -R", 1},
    };
    Begin();
    std::mt19937 dice(1);
    const Vector3 middle = Me().position;
    for (auto [delay, jitter] : {std::pair(0, 0), {2, 0}, {6, 0}, {12, 0}, {6, 2}})
        for (const auto& [steps, expected] : scenes) {
            SCOPED_TRACE(StringUtil::ToUtf8(Format(L"%s at %d+%d", steps, delay, jitter)));
            line->delay = [&, delay, jitter] { return delay + int(dice() % (jitter + 1)); };
            Me().position = middle;
            Me().Report();
            Play(L"90");
            back = on = 0;
            blows = 0;
            Play(steps);
            Play(L"90");
            EXPECT_LT(back, 12);
            EXPECT_LT(on, 25);
            EXPECT_EQ(blows, expected);
            EXPECT_LT(Math::Length(GetShown().position - Me().position), 3);
        }
}

}
