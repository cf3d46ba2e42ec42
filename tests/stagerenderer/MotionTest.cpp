/*
 * Checks where objects and their figures are after a given time: running under changed states,
 * turning, jumping, freezing and the flight of shots. ChangeAction or Fire sets a motion going,
 * Run lets it go on in frames of 0.02 seconds, and the expected places follow from speed times
 * time. Get tells the logical position and Figure the shown one, which may lag behind or have a
 * height of its own.
 */
#include "tests/stagerenderer/RendererTest.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

struct MotionTest : RendererTest {
    // Puts the hero back to Middle first, so the result is the way of exactly one second. Rounding
    // removes the error that fifty added frames leave, which lets the callers compare with ==.
    float Sprint() {
        renderer->ChangeAction(Hero, Hash(L"Run"), Middle, East, 0);
        Run(1);
        return std::round(Get(Hero).position.x - Middle.x);
    }
};

TEST_F(MotionTest, RunsAsFastAsStatesAndGroundAllow) {
    Enter();
    EXPECT_EQ(Sprint(), 130);
    EXPECT_AT(Figure(Hero).GetPosition(), 830, 0, 400);
    EXPECT_EQ(audio->CountPlaying(L"Step.Run"), 1);

    const struct {
        const wchar_t* bundle;
        bool on;
        // The changes build on each other, and their shares are added before they are applied:
        // Slow alone gives 130 * 0.6 = 78, Slow with Haste 130 * (1 - 0.4 + 0.3) = 117, Haste
        // alone 130 * 1.3 = 169. The repeated Slow doesn't count twice.
        float way;
    } changes[] = {{L"Slow", true, 78}, {L"Slow", true, 78}, {L"Haste", true, 117}, {L"Stun", true, 0},
        {L"Stun", false, 117}, {L"Slow", false, 169}, {L"Frozen", true, 0}, {L"Frozen", false, 169}};
    for (auto [bundle, on, way] : changes) {
        Switch(Hero, bundle, on);
        EXPECT_EQ(Sprint(), way) << StringUtil::ToUtf8(bundle) << on;
    }
    renderer->SetFrozen(Hero, true);
    EXPECT_EQ(Sprint(), 0);
    renderer->SetFrozen(Hero, false);

    renderer->ChangeAction(Hero, Hash(L"Run"), Middle, {0, 0, 1}, 0);
    // Haste is still on, so three seconds would carry him 507 units if nothing stopped him.
    Run(3);
    EXPECT_NEAR(Get(Hero).position.z + Get(Hero).radius, 555, 6) << "the edge of the meadow";
    Act(Hero, L"Stand");
    EXPECT_EQ(audio->CountPlaying(L"Step.Run"), 0);
    renderer->ChangeAction(Hero, Hash(L"Dash"), Middle, East, 0);
    EXPECT_EQ(audio->CountPlaying(L"Step.Dash"), 1);

    renderer->ChangeAction(Hero, Hash(L"Run"), {700, 0, 500}, East, 0);
    AddMonster({760, 0, 500});
    Act(Monster, L"Run");
    for (const wchar_t* heard : {L"Step.RunGrass", L"Step.Paws"}) EXPECT_EQ(audio->CountPlaying(heard), 1);
}

TEST_F(MotionTest, TheLocalPlayerMakesUpForOneFrame) {
    Load();
    AddPlayer(Hero, Middle);
    renderer->SetLocalPlayer(Hero);
    Act(Hero, L"Run");
    Run(2 * Frame);
    // At 130 a second a frame is 2.6 units: two frames were run, and the third is the one made up
    // for.
    EXPECT_AT(Get(Hero).position, 700 + 3 * 2.6f, 0, 400);

    renderer->EventRaised({.Type = 14, .DisplayType = 1});
    Run(1);
    EXPECT_AT(Get(Hero).position, 700 + 3 * 2.6f, 0, 400);
}

TEST_F(MotionTest, SpeedsDoNotRunAwayWithoutALocalPlayer) {
    Load();
    AddPlayer(Other, Middle);
    Switch(Other, L"Haste", true);
    Act(Other, L"Run");
    Run(1);
    EXPECT_AT(Get(Other).velocity, 169, 0, 0);
    renderer->ChangeAction(Other, Hash(L"Run"), Middle, {0, 0, 1}, 0);
    Run(3);
    EXPECT_NEAR(Get(Other).position.z + Get(Other).radius, 555, 6) << "the edge of the meadow";
}

TEST_F(MotionTest, FiguresTurnJumpAndCatchUp) {
    Enter();
    renderer->ChangeAction(Hero, Hash(L"Stand"), Middle, {0, 0, 1}, 120);
    Run(0.1f);
    // From east towards +z the figure turns 1 radian in 0.1 seconds. The factor 10 tightens the
    // tolerance of EXPECT_AT to 0.01 for a direction.
    EXPECT_AT(Figure(Hero).GetDirection() * 10, 10 * std::cos(1.0f), 0, 10 * std::sin(1.0f));
    Run(0.9f);
    EXPECT_AT(Figure(Hero).GetPosition(), 700, 60, 400);
    Switch(Hero, L"Frozen", true);
    Run(1);
    EXPECT_AT(Figure(Hero).GetPosition(), 700, 60, 400);
    Switch(Hero, L"Frozen", false);
    Run(1.1f);
    EXPECT_AT(Figure(Hero).GetPosition(), 700, 0, 400);
    renderer->ChangeAction(Hero, Hash(L"Stand"), {700, 10, 400}, East, -50);
    // 10 - 50 * 0.1 = 5, the next step reaches 0, and the ground holds him there.
    for (float height : {5.f, 0.f, 0.f}) {
        Run(0.1f);
        EXPECT_AT(Figure(Hero).GetPosition(), 700, height, 400);
    }

    renderer->ChangeAction(Hero, Hash(L"Run"), {710, 0, 400}, East, 0);
    Run(Frame);
    // The object was set 10 ahead of its figure. The figure follows with twice the running step, 2
    // * 2.6 = 5.2, instead of jumping.
    EXPECT_AT(Figure(Hero).GetPosition(), 705.2f, 0, 400);
    renderer->ChangeAction(Hero, Hash(L"Stand"), {800, 0, 400}, East, 0);
    Run(Frame);
    EXPECT_AT(Figure(Hero).GetPosition(), 800, 0, 400);
    renderer->Shift(Hero, {30, 0, 0});
    for (Vector3 place : {Get(Hero).position, Figure(Hero).GetPosition()}) EXPECT_AT(place, 830, 0, 400);
}

TEST_F(MotionTest, WhoIsFrozenStandsStillUntilHeThaws) {
    Enter();
    auto moves = [&] {
        const Vector3 hand = renderer->GetObjectPointPosition(Hero, L"Hand");
        Run(0.3f);
        return renderer->GetObjectPointPosition(Hero, L"Hand") != hand;
    };
    for (bool frozen : {false, true, false}) {
        Switch(Hero, L"Frozen", frozen);
        EXPECT_EQ(moves(), !frozen);
    }
}

TEST_F(MotionTest, AFamiliarLeapsInDust) {
    Enter();
    AddMonster(Middle);
    for (int dust : {0, 2}) {
        // The index operator inserts an empty entry, which is enough to make the monster a
        // familiar. The database is shared by the whole process, hence the erase at the end.
        if (dust) display.FamiliarNpcInfos[L"Thornback"];
        renderer->ChangeAction(Monster, Hash(L"Stand"), Get(Monster).position + East * 20, East, 0);
        Run(Frame);
        EXPECT_EQ(Effects(L"Vire/HideDust/HideDust.xml"), dust);
    }
    display.FamiliarNpcInfos.erase(L"Thornback");
}

TEST_F(MotionTest, ShotsFlyAsTheirTypeSays) {
    Enter();
    AddMonster({900, 0, 500});

    Fire(L"Arrow", Middle);
    Run(0.5f);
    EXPECT_AT(Figure(Shot).GetPosition(), 940, 42, 400);

    Fire(L"Embers", Middle);
    Run(0.5f);
    EXPECT_AT(Get(Shot).position, 700, 0, 400);

    Fire(L"Bomb1", Middle, {960, 0, 400});
    Run(0.5f);
    // Halfway in time is halfway along the 260 units to the goal, with the figure high above the
    // ground.
    EXPECT_AT(Figure(Shot).GetPosition(), 830, 15 * 6.4f, 400);
    Run(0.5f);
    EXPECT_AT(Get(Shot).position, 960, 0, 400);

    Fire(L"MagicBolt", Middle, {}, Monster);
    Run(0.6f);
    EXPECT_LT(Math::Length(Get(Shot).position - Get(Monster).position), 15);
    renderer->DestroyObject(Monster);
    Vector3 velocity = Get(Shot).velocity;
    Run(0.2f);
    EXPECT_EQ(Get(Shot).velocity, velocity) << "it has lost its target";

    Fire(L"Wisp", {770, 42, 400}, {}, Hero);
    renderer->ChangeAction(Hero, Hash(L"Stand"), {600, 0, 400}, East, 0);
    renderer->Update(90.5f / 140);
    // The wisp began 70 east of the hero and is now 70 to the +z side of his new place: it circles
    // him at that distance and comes along when he moves.
    EXPECT_AT(Figure(Shot).GetPosition(), 600, 42, 470);

    ProjectileInfo stuck = *game.projectileInfoManager.Retrieve(L"Bomb1");
    stuck.Speed = 0;
    renderer->CreateProjectile(Shot, stuck, Middle, East, {960, 0, 400}, 0);
    Run(0.2f);
    EXPECT_AT(Get(Shot).position, 700, 0, 400);
    // The renderer belongs to the fixture and would outlive stuck, which is a local of this test.
    renderer.reset();
}

}
