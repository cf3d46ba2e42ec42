/*
 * Checks where the camera looks and how far away it stands while the hero runs, windows open,
 * blows land and events of the stage take it over. The fixture enters a stage first; a test then
 * tells the renderer what happens, lets the view settle and reads the point it looks at, from
 * which zoom and shake are worked out. The sequence of commands behind such moves is also tested
 * alone.
 */
#include "stagerenderer/wrapper/CameraMoves.h"
#include "tests/stagerenderer/RendererTest.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

struct CameraTest : RendererTest {
    CameraTest() { Enter(); }

    // Of the view at which it comes to rest.
    float GetZoom() {
        Run(1.1f);
        float distance = LookAt().z - Scene().GetCamera().GetPosition().z;
        // Turns the distance 540 * (1 + 0.55 * (zoom - 1))² back into the zoom: 540 gives 1 and
        // 698.71 gives 1.25. Rounding to hundredths lets the tests compare exactly.
        return std::round(((std::sqrt(distance / 540) - 1) / 0.55f + 1) * 100) / 100;
    }

    float GetShake(float seconds) {
        float least = 1e9f, most = -1e9f;
        for (float time = 0; time < seconds; time += 0.004f) {
            // Steps of 4 milliseconds, much shorter than a frame, catch the peaks of a quick
            // shake. The result is the whole way between them, so a camera at rest gives 0.
            renderer->Update(0.004f);
            least = std::min(least, LookAt().z);
            most = std::max(most, LookAt().z);
        }
        return most - least;
    }
};

TEST_F(CameraTest, FollowsTheHeroAndChangesItsView) {
    Act(Hero, L"Run");
    Run(1);
    // The first zoom is 1.25, which puts the camera 698.71 above the hero and as far before him.
    EXPECT_AT(Scene().GetCamera().GetPosition(), 830, 698.71f, -298.71f);
    EXPECT_AT(renderer->GetCameraPosition(), 830, 0, 400);
    renderer->ChangeAction(Hero, Hash(L"Stand"), Middle, East, 0);

    for (float zoom : {1.05f, 1.4f, 1.25f, 1.05f}) {
        renderer->NotifyObject(0, L"UserZoom");
        EXPECT_EQ(GetZoom(), zoom);
    }
    renderer->ShowInventory(true);
    EXPECT_EQ(GetZoom(), 0.85f);
    renderer->ShowTrade(true);
    // Closing the bag ends the view of the trade as well, though that was opened later.
    renderer->ShowInventory(false);
    EXPECT_EQ(GetZoom(), 1.05f);
    EXPECT_AT(LookAt(), 700, 0, 400);
    renderer->ShowTrade(true);
    Run(1.1f);
    EXPECT_AT(LookAt(), 730, 0, 400);
}

TEST_F(CameraTest, ShakesForWhatIsNear) {
    AddMonster({700, 0, 500});
    Act(Monster, L"DownAtk");
    EXPECT_EQ(GetShake(0.4f), 0) << "before the blow";
    EXPECT_NEAR(GetShake(0.4f), 3, 0.5f);
    EXPECT_EQ(GetShake(0.2f), 0);

    AddMonster({1200, 0, 400});
    Act(Monster, L"DownAtk");
    EXPECT_EQ(GetShake(0.8f), 0);

    Fire(L"Embers", Middle);
    Run(5);
    EXPECT_EQ(GetShake(0.2f), 2);
    for (float way : {600.f, -600.f}) {
        renderer->Shift(Shot, {way, 0, 0});
        EXPECT_EQ(GetShake(0.2f), way > 0 ? 0 : 2) << "it shakes where it is";
    }
    renderer->DestroyObject(Shot);
    EXPECT_EQ(GetShake(0.2f), 0);
    renderer->ShowInventory(true);
    Fire(L"Embers", Middle);
    Run(5);
    EXPECT_EQ(GetShake(0.2f), 0) << "who looks into his bag isn't disturbed";
}

TEST_F(CameraTest, LeansTheWayOfAMightyBlowAndBack) {
    AddPlayer(Hero, Middle, 1, Constants::Dore);
    renderer->SetLocalPlayer(Hero);
    Run(2.1f);
    auto lean = [&](float seconds) {
        Run(seconds);
        // Measured from the hero, so that his own steps during the blow don't count.
        return std::round(LookAt().x - Figure(Hero).GetPosition().x);
    };
    renderer->ChangeAction(Hero, Hash(L"Slam2"), Middle, West, 0);
    EXPECT_EQ(lean(0.6f), -16);
    EXPECT_EQ(lean(2), 0);

    renderer->ChangeAction(Hero, Hash(L"Slam2"), Middle, West, 0);
    Run(0.3f);
    renderer->ShowInventory(true);
    Run(1);
    EXPECT_EQ(GetZoom(), 0.85f) << "the blow's way back is forgotten";
}

TEST_F(CameraTest, EventsSendItAwayAndBack) {
    // With -1 the position is the point itself; 0 adds it to (220, 0, 380), and 2 to the hero at
    // (700, 0, 400). 1 finds nothing and falls back to the hero.
    const std::pair<int, Vector3> anchors[] = {
        {-1, {10, 0, 20}}, {0, {230, 0, 400}}, {2, {710, 0, 420}}, {1, {710, 0, 420}}}; // there is no other side
    for (auto [anchor, point] : anchors) {
        renderer->EventRaised({.Type = 8, .Serial = anchor, .DisplayType = 1, .Position = {10, 0, 20}});
        Run(Frame);
        EXPECT_TRUE(IsNear(LookAt(), point)) << anchor;
    }
    renderer->FreeCamera({1300, 0, 400});
    renderer->EventRaised({.Type = 8, .DataPath = L"600"});
    Run(0.5f);
    // 75 is half of 600 times 0.5 squared, the way made in half a second at a steady acceleration
    // of 600.
    EXPECT_NEAR(LookAt().x, 1300 - 75, 5);
    Run(2);
    EXPECT_AT(LookAt(), 700, 0, 400);

    // Position is no place here: z is the zoom, and for type 2 x moves the view along z, from 400
    // to 420.
    renderer->EventRaised({.Type = 8, .DisplayType = 3, .Position = {0, 0, 1.1f}});
    EXPECT_EQ(GetZoom(), 1.1f);
    renderer->EventRaised({.Type = 8, .DisplayType = 2, .Position = {20, 0, 0.7f}});
    EXPECT_EQ(GetZoom(), 0.7f);
    EXPECT_AT(LookAt(), 700, 0, 420);
    renderer->ShowInventory(false);

    renderer->DestroyObject(Hero);
    // Longer than a destroyed player takes to fade; the camera stays where he was.
    Run(4);
    EXPECT_AT(renderer->GetCameraPosition(), 700, 0, 400);
    EXPECT_THROW(renderer->SetCameraTargetAndPin(Hero), Exception);
    renderer->FreeCamera({900, 0, 300});
    Run(Frame);
    EXPECT_AT(LookAt(), 900, 0, 300);
    AddPlayer(Other, Middle);
    renderer->SetCameraTargetAndPin(Other);
    Run(Frame);
    EXPECT_AT(LookAt(), 700, 0, 400);
}

TEST(ControlSequence, PassesThroughItsCommandsAndReturns) {
    Wrapper::ControlSequence sequence;
    // The steps take 0.5, 0 and 0.5 seconds and the way back 0.25, so the four calls, 1.25 seconds
    // together, end it exactly.
    sequence.Start({{0.5f, 10, 0.8f}, {0, 15, 0.8f}, {0.5f, 20, -1}}, {0, 1.25f}, {0, 1.25f}, 0.25f);
    EXPECT_NEAR(sequence.Advance(0.25f).x, 5, 1);
    EXPECT_EQ(sequence.Advance(0.25f), (Vector2{15, 1})) << "a step without time ends at once";
    EXPECT_EQ(sequence.Advance(0.5f), (Vector2{20, 1}));
    EXPECT_EQ(sequence.Advance(0.25f), (Vector2{0, 1.25f}));
    EXPECT_FALSE(sequence.IsPlaying());

    sequence.Start({{1, 16, 1}, {1, 16, 1}}, {0, 1.25f}, {0, 1.25f}, 0.25f);
    EXPECT_EQ(sequence.Advance(1.5f).x, 16) << "the second step doesn't swing beyond the first";
}

}
