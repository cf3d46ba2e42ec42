/*
 * Checks that a hero shown by a client on a delayed line obeys his keys at once and still ends
 * where the server has him. Play turns a short script into key events and frames; in each frame
 * Watch compares the shown hero with his earlier place and raises back, on and blows, which the
 * tests reset and read. Begin must come first, as it enters the stage and sets Watch to run. Me()
 * is the hero at the server and GetShown() the one that is drawn, so many tests end with the
 * distance between the two.
 */
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Shop.h"
#include "layers/StageBase.h"
#include "layers/StagePlay.h"
#include "practice/stage/Match.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

#include <random>

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;
using StringUtil::Hash;

// The hero of a client whose connection is slow, as he is seen in each frame.
struct DistanceTest : Tests::StageTest {
    DistanceTest() { line.emplace(server.GetStagePort()); }

    void Begin(const std::wstring& stage = L"000101") {
        Enter(stage);
        // Whatever has a mind could attack the hero and so change his action or his place, which
        // are just what is measured.
        for (Practice::Actor* other : Me().stage.GetActors())
            if (other != &Me() && other->mind) Me().stage.Remove(*other, true);
        Run(1);
        // Set after the stage has run for a while, since Watch looks the hero up in the scene
        // without asking whether he is there yet.
        eachFrame = [this](float) { Watch(); };
    }

    // "+R" and "-R" press and release a key, numbers are frames.
    void Play(const std::wstring& steps) {
        for (const std::wstring& step : StringUtil::Split(steps, L' ')) {
            // The sign is skipped before the number is read: "55" runs 55 frames, while "+R"
            // leaves "R", which is no number, and goes on below as a key. A step of "0" would be
            // taken for a key as well.
            if (const int frames = StringUtil::ToInt(step.substr(step[0] == L'+' || step[0] == L'-')); frames) {
                for (int frame = 0; frame < frames; ++frame) Run(0.001f);
                continue;
            }
            const bool pressed = step[0] == L'+';
            const std::wstring key = step.substr(1);
            if (key == L"Slash") state->skills.CheckUseSkill(Hash(key));
            else layer->GetPlay()->OnInputEvent(L"K_INPUT", key + (pressed ? L" pressed" : L" released"));
            // Blows and the skill aren't held, as they give no direction. Whether held is empty
            // decides what Watch measures: going backwards while a key is down, sliding on when
            // none is.
            if (key != L"A" && key != L"B" && key != L"Slash") pressed ? void(held.insert(key)) : void(held.erase(key));
            from = GetShown().display->GetPosition();
            if (held.empty()) continue;
            // With an empty way the next Watch finds another direction and starts a new stretch
            // from the place where the hero is then.
            way = {};
            furthest = 0;
        }
    }

    const StageRenderer::Object& GetShown() { return *gui->scene.FindObject(state->player.serial); }

    void Watch() {
        // The order of the conditions matters: frames counts on only while tellsHimself is set,
        // and every thirtieth of them sends a report if he is walking just then.
        if (tellsHimself && ++frames % 30 == 0 && StepsAhead::IsWalk(Me().GetAction()->actionName.hash)) Me().Report();
        const StageRenderer::Object& hero = GetShown();
        const Vector3 place = hero.display->GetPosition();
        // Only a change of action is looked at, so a blow that lasts for many frames is counted
        // once, at its first.
        if (hero.action != action) {
            action = hero.action;
            blows += !StepsAhead::IsFree(action);
        }
        // Without keys, from is the place where the last one was let go, so this is the longest
        // distance that he slid on.
        if (held.empty()) return void(on = std::max(on, Math::Length(place - from)));
        // A turn begins a new stretch; otherwise the way he goes after turning round would count
        // as going backwards.
        if (way != hero.direction) way = hero.direction, from = place, furthest = 0;
        const float walked = Math::Dot(place - from, way);
        // Progress is taken along the way alone. If he had come 40 and is now at 31, furthest
        // stays 40 and back becomes 9. Raising furthest first keeps the difference from being
        // negative.
        furthest = std::max(furthest, walked);
        back = std::max(back, furthest - walked);
    }

    std::set<std::wstring> held;
    Vector3 from, way;
    uint32_t action = 0;
    float furthest = 0;
    bool tellsHimself = false; // as some servers do, twice a second
    int frames = 0;

    // What was seen: how far the hero went backwards at most, and on after the keys; the blows that began.
    float back = 0, on = 0;
    int blows = 0;
};

// Fourteen scripts are played on eight kinds of line, 112 runs in all, and each has to pass the
// same limits. The number beside a script is how many blows must be seen to begin.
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
        {L"+R 30 +B -B 4 -R", 1},
        {L"+R 30 +Slash 4 -R", 1},
        {L"+B -B 3 +L 3 -L 13 +L 80 -L", 1},
    };
    Begin();
    // The fixed seed gives the same delays in each run of the test, so a failure can be repeated.
    std::mt19937 dice(1);
    const Vector3 middle = Me().position;
    for (auto [delay, jitter, told] : {std::tuple(0, 0, false), {2, 0, false}, {6, 0, false}, {12, 0, false},
             {6, 2, false}, {0, 0, true}, {6, 2, true}, {12, 0, true}})
        for (const auto& [steps, expected] : scenes) {
            SCOPED_TRACE(StringUtil::ToUtf8(Format(L"%s at %d+%d, told %d", steps, delay, jitter, told)));
            tellsHimself = told;
            // A delay of 6 with a jitter of 2 gives 6, 7 or 8. The added one also keeps the
            // remainder defined when the jitter is 0. Delay and jitter are copied, as the line
            // keeps the function beyond this turn of the loop.
            line->delay = [&, delay, jitter] { return delay + int(dice() % (jitter + 1)); };
            Me().position = middle;
            Me().Report();
            // The jump back to the middle must reach the client before the measures are cleared,
            // or it would count as sliding on.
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

TEST_F(DistanceTest, EachBlowBeginsAtItsKey) {
    Begin();
    line->delay = [] { return 12; };
    for (bool rooted : {false, true})
        for (const wchar_t* key : {L"+A -A 3", L"+B -B 3", L"+Slash 3"}) {
            Play(L"200");
            if (rooted) Me().AddBundle(L"Stun", Me());
            Play(L"20");
            // Cleared after the waits, which let the former blow run out and the client hear that
            // he is rooted.
            blows = 0;
            Play(key);
            // Only three frames follow the key, so the client has to begin the blow by itself
            // instead of waiting for word over the slow line.
            EXPECT_EQ(blows, 1) << StringUtil::ToUtf8(key) << rooted;
        }
}

TEST_F(DistanceTest, WhoTurnsAfterABlowStrikesThatWay) {
    Begin();
    for (int delay : {0, 2, 6, 12})
        for (int wait = 30; wait < 70; wait += 4) {
            SCOPED_TRACE(Format("%d at %d", wait, delay));
            line->delay = [=] { return delay; };
            Play(L"120");
            blows = 0;
            Play(Format(L"+R 20 +A -A %d -R +L 8 +A -A 20", wait));
            EXPECT_LT(GetShown().direction.x, 0);
            Play(L"-L 60");
            // One blow may be missing, if its key came too early, but a third would mean that the
            // server's word started one again.
            EXPECT_LE(blows, 2) << "none begins twice";
        }
}

// What happens to a runner at the server, of which his client hears late.
TEST_F(DistanceTest, WhatOthersDoToHimStillMovesHim) {
    Begin();
    const Vector3 middle = Me().position;
    // These happen at the server between two frames, so the client goes on running until the news
    // has crossed the line.
    const std::pair<const char*, std::function<void()>> events[] = {
        {"flinches", [&] { Me().Act(L"HitFront"); }},
        {"falls", [&] { Me().Act(L"HitDown"); }},
        {"is slowed", [&] { Me().AddBundle(L"Slow", Me()); }},
        {"is rooted", [&] { Me().AddBundle(L"Stun", Me()); }},
        {"freezes", [&] { Me().AddBundle(L"Frozen", Me()); }},
        {"is dazed", [&] { Me().AddBundle(L"Dazed", Me()); }},
        {"is pulled away", [&] { Me().position.x -= 300, Me().Report(); }},
    };
    for (int delay : {2, 6, 12})
        for (const auto& [name, happen] : events) {
            SCOPED_TRACE(Format("%s at %d", name, delay));
            line->delay = [=] { return delay; };
            Me().position = middle;
            Me().Report();
            // The 200 frames let the former event wear off before he runs again.
            Play(L"200 +R 40");
            happen();
            Play(L"30 -R 2 +D 30 -D 60");
            EXPECT_EQ(GetShown().action, Hash(L"Stand"));
            EXPECT_LT(Math::Length(GetShown().display->GetPosition() - Me().position), 3);
        }
}

TEST_F(DistanceTest, WhoUsesWhatHeCarriesInABattlegroundRunsOn) {
    auto stage = OpenStage(L"Breakwater");
    stage->rules = std::make_unique<Practice::Match>(*stage, Practice::Match::Limits(), std::set<std::wstring>());
    stage->Bring(Practice::Bram, {GUI::Match::Red});
    Enter(stage, Veteran(), {GUI::Match::Blue});
    // This takes the place of what Begin sets, and keeps the stage peaceful in each frame besides
    // watching.
    eachFrame = [&](float) { stage->peaceful = true, Watch(); };
    Vector3 item;
    // The place is taken from the client's scene when the item appears there; until then item is
    // zero, which the wait below tests.
    auto seen = state->objects.added.Connect([&](const GUI::ObjectData& object) {
        if (object.type == Constants::Item) item = gui->scene.GetObjectPosition(object.serial);
    });
    ASSERT_TRUE(Comes([&] { return item != Vector3(); }));
    line->delay = [] { return 6; };
    Play(L"60 +R 30");
    Me().position = item; // he picks it up before his first key arrives, and hears of it later
    // R stays pressed through both uses, so he must be running again after each, and still have an
    // item after the second.
    for (int use : {1, 2}) {
        Play(L"+B -B 60");
        EXPECT_EQ(GetShown().action, Hash(L"Run")) << use;
        ASSERT_TRUE(FindOrEmpty(state->match.fighters, Me().serial).item);
    }
    Play(L"-R 60");
    EXPECT_LT(Math::Length(GetShown().display->GetPosition() - Me().position), 3);
}

TEST_F(DistanceTest, AKeyThatMeetsHimDazedLeadsTheOtherWay) {
    Begin();
    line->delay = [] { return 6; };
    Play(L"+R 40");
    Me().AddBundle(L"Dazed", Me());
    // L is pressed, yet both heroes must face right: dazed keys are reversed, and the client has
    // to follow although it ran the other way at first.
    Play(L"-R +L 30");
    EXPECT_GT(Me().direction.x, 0.9f);
    EXPECT_GT(GetShown().direction.x, 0.9f);
}

TEST_F(DistanceTest, WhoFreezesInTheMomentOfHisBlowRunsOnAfterwards) {
    Begin();
    line->delay = [] { return 6; };
    Play(L"+R 40");
    // The client doesn't know of this yet when the blow's key comes in the next step, so it begins
    // what the server won't allow.
    Me().AddBundle(L"Frozen", Me());
    Play(L"+A -A 120");
    EXPECT_EQ(GetShown().action, Hash(L"Run"));
}

TEST_F(DistanceTest, NobodyIsDrawnThroughAWall) {
    Begin(L"square");
    line->delay = [] { return 12; };
    Me().position = {915, 0, 497}; // in a corner, with room behind it
    Me().Report();
    Play(L"60 +RU 200");
    // The key is still down here, so the limit is wider than the 3 that is asked of a hero who has
    // come to rest.
    EXPECT_LT(Math::Length(GetShown().display->GetPosition() - Me().position), 12);

    Play(L"-RU 90");
    Me().position = {1032, 0, 765}; // below a wall, which ends the walk after it
    Me().Report();
    Play(L"60 +RU 14 -RU +RU 24 -RU +R 42 -R 20");
    EXPECT_TRUE(gui->scene.IsWalkable(state->player.serial, GetShown().position));
}

TEST_F(DistanceTest, AtAWallThatTurnsHimTheServerLeads) {
    Begin();
    line->delay = [] { return 6; };
    Play(L"+RU 200 -RU 60");
    EXPECT_LT(on, 25);
    EXPECT_LT(Math::Length(GetShown().display->GetPosition() - Me().position), 3);
}

TEST_F(DistanceTest, HeObeysHisKeysWhileTheLineStandsStill) {
    Begin();
    line->delay = [] { return 6; };
    int complaints = 0;
    auto heard = state->link.timedOut.Connect([&](auto) { ++complaints; });
    line->standsStill = true;
    // R isn't pressed, so this gives a release without a walk and then waits long enough for a
    // timeout to show.
    Play(L"-R 700");
    EXPECT_EQ(complaints, 0) << "who stands and stops may be told nothing";
    line->standsStill = false;
    Play(L"60 +R 30");
    line->standsStill = true;
    Play(L"6 -R 150");
    // This test doesn't reset on, so it covers each time without keys since the beginning.
    EXPECT_LT(on, 1);
    Play(L"+L 10 -L 30");
    EXPECT_LT(on, 1);
    line->standsStill = false;
    Play(L"90");
    EXPECT_LT(Math::Length(GetShown().display->GetPosition() - Me().position), 3);
}

TEST_F(DistanceTest, AShopOpensOnceForWhoStepsIntoIt) {
    Begin(L"square");
    int opened = 0;
    auto heard = gui->commands[L"OpenShopArea"].Connect([&](const auto& number) {
        ++opened;
        state->shop.RequestEnterShop(StringUtil::ToInt(number));
    });
    line->delay = [] { return 12; };
    const float edge = state->place.info->Events.at(L"Bank").Area.x;
    Me().position = {edge - 60, 0, 465};
    Me().Report();
    // He starts 60 before the edge. These 22 frames must bring him less far than that, and the 20
    // of the next walk must carry him over it.
    Play(L"60 +R 22 -R 60");
    EXPECT_EQ(opened, 0) << "he stopped before it";
    Play(L"+R 20 -R 60");
    EXPECT_EQ(opened, 1);
    ASSERT_TRUE(state->doing.shopping);
    state->shop.RequestLeaveShop();
    // Four frames each way keep him within the area; that the shop was closed isn't enough to open
    // it again.
    Play(L"60 +R 4 -R 60 +L 4 -L 60");
    EXPECT_EQ(opened, 1) << "he hasn't left it";
    Play(L"+L 40 -L 60 +R 40 -R 60");
    EXPECT_EQ(opened, 2);
}

TEST_F(DistanceTest, OthersAreSeenToWalkSteadily) {
    Begin();
    std::mt19937 dice(1);
    line->delay = [&] { return 6 + int(dice() % 3); };
    Practice::Player& other = Me().stage.Join(Newcomer(L"Fenn"));
    Me().stage.Enter(other);
    Play(L"30");
    auto place = [&] { return gui->scene.FindObject(other.serial)->display->GetPosition(); };
    Vector3 last = place();
    float least = 0, most = 0;
    // Takes the place of Watch and measures the other player's step in each frame. It is set after
    // he has been seen, because place() needs him in the scene.
    eachFrame = [&](float) {
        float step = place().x - last.x;
        last = place();
        least = std::min(least, step);
        most = std::max(most, step);
    };
    other.Steer({1, 0, 0});
    Play(L"100");
    other.Steer({});
    Play(L"30");
    // A step below zero is a jerk backwards and a large one a leap to catch up; both have narrow
    // limits although the delay varies from 6 to 8.
    EXPECT_GT(least, -3);
    EXPECT_LT(most, 8);
    EXPECT_LT(Math::Length(place() - other.position), 3);
}

}
