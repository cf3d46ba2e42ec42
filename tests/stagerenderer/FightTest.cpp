/*
 * Checks what a blow does to its target and to the screen: when the effect appears, which flinch
 * follows, how the screen filter, glow and heartbeat answer hits and danger, and what a destroyed
 * object leaves behind. The tests drive the renderer through Act, Hit and Switch, then read the
 * logical object with Get, the shown one with Figure, and count effects and sounds. Time passes in
 * Run, so a check directly after Hit sees what is shown at once.
 */
#include "tests/stagerenderer/RendererTest.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

struct FightTest : RendererTest {
    FightTest() { Enter(); }

    // Of a blow that has begun a while ago.
    uint32_t Strike(const wchar_t* action = L"AtkA1") {
        // AtkA1 lands between 0.16 and 0.26 seconds after it began. With 0.24 behind it the Hit
        // takes effect at once, and the action can be read without another Run.
        Act(Hero, action);
        Run(0.24f);
        Hit(Monster, Hero, action);
        return Get(Monster).action;
    }
};

TEST_F(FightTest, AHitWaitsForItsBlow) {
    AddMonster({760, 0, 400});
    Act(Hero, L"AtkA1");
    EXPECT_EQ(Effects(L"Actions.xml|Swing"), 1);
    AddPlayer(Other, Middle);
    // One of the two swings is the hero's own. When the other player flinches, his goes and the
    // hero's stays.
    for (auto [action, swings] : {std::pair(L"AtkA1", 2), {L"HitFront", 1}}) {
        Act(Other, action);
        EXPECT_EQ(Effects(L"Actions.xml|Swing"), swings) << "a flinch breaks the swing off";
    }
    Hit(Monster, Hero, L"AtkA1");
    Run(0.16f);
    EXPECT_EQ(Effects(L"hit"), 0);
    EXPECT_TRUE(Figure(Monster).IsPlaying(L"Stand"));
    Run(0.1f);
    EXPECT_EQ(Effects(L"hit"), 1);
    EXPECT_EQ(audio->CountPlaying(L"Effect.hit"), 1);
    EXPECT_TRUE(Figure(Monster).IsPlaying(L"Hit"));

    Run(1);
    Act(Hero, L"AtkA2");
    Hit(Monster, Hero, L"AtkA2", true);
    EXPECT_EQ(Effects(L"hit"), 1) << "a killing blow is seen at once";

    Run(1);
    Act(Hero, L"AtkA1");
    Hit(Monster, Hero, L"AtkA1");
    // The hitter goes before his blow lands, so the waiting effect is dropped; the 0.26 seconds
    // below would have been enough to show it.
    renderer->DestroyObject(Hero);
    Run(0.26f);
    EXPECT_EQ(Effects(L"hit"), 0);
}

TEST_F(FightTest, WhoFlinchesAndHow) {
    const std::pair<Vector3, const wchar_t*> sides[] = {
        {West, L"HitFront"}, {East, L"HitBack"}, {{0, 0, 1}, L"HitLeft"}, {{0, 0, -1}, L"HitRight"}};
    AddMonster({760, 0, 400});
    // The hero stands at 700 and the monster at 760, so the blow comes from the west: facing west
    // takes it in front, facing east from behind.
    for (auto [facing, flinch] : sides) {
        renderer->ChangeAction(Monster, Hash(L"Stand"), {760, 0, 400}, facing, 0);
        EXPECT_EQ(Strike(), Hash(flinch)) << StringUtil::ToUtf8(flinch);
    }
    Act(Monster, L"Fall");
    EXPECT_EQ(Strike(), Hash(L"HitDown"));

    Act(Monster, L"Stand", 120);
    EXPECT_EQ(Strike(), Hash(L"Stand")) << "in the air";
    AddMonster({760, 0, 400});
    Switch(Monster, L"Frozen", true);
    EXPECT_EQ(Strike(), Hash(L"Stand"));

    Hit(Monster, Hero, L"Arrow");
    EXPECT_EQ(Get(Monster).action, Hash(L"HitBack")) << "a shot moves even the frozen";

    AddMonster({760, 0, 400}, L"Colossus");
    Run(1);
    // The new position is taken over while the action runs on: its time stays near the 1 second
    // already run instead of starting at 0.
    renderer->ChangeStatus(Monster, {765, 0, 400}, West, Hero, Hash(L"Arrow"), false, 0);
    EXPECT_AT(Get(Monster).position, 765, 0, 400);
    EXPECT_NEAR(Get(Monster).actionTime, 1, 0.01f) << "a boss goes on with what he does";

    AddMonster({760, 0, 400}, L"Colossus");
    EXPECT_EQ(Strike(), Hash(L"Stand"));
    // The figure jerks 3 units away from the hitter, 760 to 763, and is back four frames later.
    EXPECT_AT(Figure(Monster).GetPosition(), 763, 0, 400);
    Run(0.08f);
    EXPECT_AT(Figure(Monster).GetPosition(), 760, 0, 400);

    Act(Hero, L"Stand");
    Act(Hero, L"HitFront");
    EXPECT_TRUE(Figure(Hero).IsPlaying(L"Stand"));
    renderer->MissionClear();
    Act(Hero, L"HitFront");
    EXPECT_TRUE(Figure(Hero).IsPlaying(L"Hit"));
}

TEST_F(FightTest, TheScreenAndTheFigureFlash) {
    AddMonster({760, 0, 400});
    // No Run lies between these hits, so they add up, by less each time: 0.4, then 0.25 more, then
    // 0.1 more.
    for (float intensity : {0.4f, 0.65f, 0.75f}) {
        Hit(Hero, Monster, L"AtkA1");
        EXPECT_FLOAT_EQ(Scene().GetScreenFilter().alpha, intensity);
    }
    Run(Frame);
    EXPECT_GT(Figure(Hero).GetGlow().w, 0.3f);
    Run(1);
    EXPECT_EQ(Figure(Hero).GetGlow().w, 0);
    EXPECT_NEAR(Scene().GetScreenFilter().alpha, 0.44f, 0.02f);
    EXPECT_AT(Scene().GetScreenFilter().color, 1, 0, 0);

    Hit(Monster, Hero, L"AtkA1");
    EXPECT_FLOAT_EQ(Scene().GetScreenFilter().alpha, 0.4f);
    EXPECT_AT(Scene().GetScreenFilter().color, 1, 1, 1);
    Run(0.14f);
    EXPECT_EQ(Scene().GetScreenFilter().alpha, 0);

    Load(Steps, true);
    AddPlayer(Other, Middle);
    renderer->SetCameraTargetAndPin(Other);
    for (auto [watched, intensity] : {std::pair<uint32_t, float>{Other, 0.4f}, {0, 0}}) {
        renderer->SetTargetSpectator(watched, true, 1, false);
        Hit(Other, Other, L"AtkA1");
        EXPECT_FLOAT_EQ(Scene().GetScreenFilter().alpha, intensity);
        Run(2);
    }
    for (bool inDanger : {true, false}) {
        renderer->SetTargetSpectator(Other, false, 1, inDanger);
        EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), inDanger) << "of whom he watches";
    }
}

TEST_F(FightTest, DangerGlowsAndBeatsUntilItsOwnEnd) {
    AddPlayer(Other, Middle);
    // Moves time on by 0.3 seconds before it looks, so calling it twice is not the same as calling
    // it once.
    auto glows = [&](uint32_t serial) { return Run(0.3f), Figure(serial).GetGlow().w > 0; };
    renderer->ChangeStatus(Hero, Middle, East, 0, 0, true, 0);
    renderer->ResetStageObjects();
    EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), 0) << "the stage begins again";
    renderer->SetHp(Other, 0);
    // Danger reported twice must not start a second heartbeat.
    for (int twice : {0, 1}) renderer->ChangeStatus(Hero, Middle, East, 0, 0, true, twice);
    EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), 1);
    EXPECT_TRUE(glows(Other));

    Run(5);
    EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), 1) << "on and on";
    for (bool inDanger : {false, true}) {
        renderer->ChangeStatus(Hero, Middle, East, 0, 0, inDanger, 0);
        EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), inDanger);
    }

    renderer->LevelUp(Other);
    EXPECT_FALSE(glows(Other));
    EXPECT_TRUE(glows(Hero));

    renderer->PvpPlayerDie(Hero, true, true, false);
    renderer->ChangeStatus(Hero, Middle, East, 0, 0, true, 0);
    EXPECT_FALSE(glows(Hero));
    EXPECT_EQ(audio->CountPlaying(L"Temp.Heart"), 0);
    Run(0.5f);
    EXPECT_FLOAT_EQ(Figure(Hero).GetAlpha(), 0.3f);
    for (auto [action, lights] : {std::pair{L"Ghost", 1}, {L"GhostRun", 1}, {L"Stand", 0}}) {
        Act(Hero, action);
        EXPECT_EQ(Effects(L"States.xml|Ghost"), lights);
    }
    // Shadow changes the alpha as well; switching it off has to lead back to the ghost's 0.3 and
    // not to full.
    for (bool on : {true, false}) Switch(Hero, L"Shadow", on), Run(Frame);
    EXPECT_FLOAT_EQ(Figure(Hero).GetAlpha(), 0.3f) << "he is still a ghost";
}

TEST_F(FightTest, WhatIsDestroyedLeavesItsEffects) {
    AddMonster({760, 0, 400});
    renderer->DestroyObject(Monster);
    EXPECT_EQ(Scene().CountJewels(), 0u) << "it was taken away alive";
    Run(3);
    AddMonster({760, 0, 400});
    EXPECT_EQ(Effects(L"appears"), 1);
    Hit(Monster, Hero, L"AtkA1", true);
    renderer->DestroyObject(Monster);
    EXPECT_EQ(Effects(L"dies"), 1);
    EXPECT_EQ(Scene().CountJewels(), 4u);

    Fire(L"Fireball1", Middle);
    EXPECT_EQ(Effects(L"Shots.xml|Fire"), 1);
    renderer->DestroyObject(Shot);
    EXPECT_EQ(Effects(L"Shots.xml|Fire"), 0);
    EXPECT_EQ(Effects(L"explosion"), 1);

    Run(3);
    // Counted after three seconds, when the earlier objects are gone, so that whatever comes on
    // top belongs to the loop.
    size_t objects = Scene().CountObjects();
    // The crate is still there after 0.1 seconds and gone by 0.6; the lantern is gone at the first
    // look.
    for (auto [name, lingers] : {std::pair{L"Crate", 1u}, {L"Lantern", 0u}}) {
        renderer->CreateMisc(Thing, *game.miscInfoManager.Retrieve(name), Middle, East);
        renderer->DestroyObject(Thing);
        Run(0.1f);
        EXPECT_EQ(Scene().CountObjects(), objects + lingers);
        Run(0.5f);
        EXPECT_EQ(Scene().CountObjects(), objects);
    }
    EXPECT_EQ(Scene().CountJewels() + Effects(L"dies") + Effects(L"explosion"), 0u);

    Set(L"stagerenderer", L"enableEffect", L"0");
    // The setting is followed by a new renderer, so the shot below is fired by one created with
    // extra effects off.
    Load();
    Fire(L"Fireball1", Middle);
    renderer->DestroyObject(Shot);
    EXPECT_EQ(Effects(L"explosion"), 1) << "it isn't an extra";
}

}
