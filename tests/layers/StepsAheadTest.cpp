/*
 * Checks how the hero acts on a key before the server has answered. Begin records a step that is
 * shown at once, IsNews takes what the server tells and gives false for what needs no new showing,
 * and Update gives the way that leads the shown figure to the server's place. The fixture adds
 * that way to shown, so the tests can read both the answers and the path.
 */
#include "layers/StepsAhead.h"

#include "base/StringUtil.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;

struct StepsAheadTest : testing::Test {
    StepsAhead ahead;
    Vector3 shown;
    std::function<bool(Vector3)> isFloor = [](Vector3) { return true; };

    void Begin(const wchar_t* action, Vector3 direction = {1, 0, 0}) {
        ahead.Begin(StringUtil::Hash(action), direction, shown);
    }
    void Press(const wchar_t* action) { ahead.Begin(StringUtil::Hash(action), {1, 0, 0}, {}); } // the hero is busy
    bool IsNews(const wchar_t* action, float x = 0, Vector3 direction = {1, 0, 0}) {
        return ahead.IsNews({0, StringUtil::Hash(action), {x, 0, 0}, direction}, shown);
    }
    void Pass(float seconds) {
        for (; seconds > 0; seconds -= 0.1f)
            shown = shown + ahead.Update(0.1f, [this](Vector3 way) { return isFloor(shown + way); });
    }
};

TEST_F(StepsAheadTest, AnAnswerConfirmsItsStepAndThoseBefore) {
    for (auto action : {L"Run", L"Stand", L"AtkA1"}) Begin(action);
    EXPECT_FALSE(IsNews(L"Run"));
    EXPECT_FALSE(IsNews(L"AtkA1"));
    EXPECT_TRUE(IsNews(L"Stand")) << "the blow is over";
}

TEST_F(StepsAheadTest, WhatTheServerDoesItselfEndsAllThatWasShown) {
    for (auto action : {L"Run", L"AtkA1"}) Begin(action);
    EXPECT_FALSE(IsNews(L"Run", 0, {-1, 0, 0})) << "he met a wall before his key was known";
    // No open step matches, so all are dropped, and the same Run and AtkA1 are news from here on.
    EXPECT_TRUE(IsNews(L"HitFront"));
    EXPECT_TRUE(IsNews(L"Run"));
    EXPECT_TRUE(IsNews(L"AtkA1"));
}

TEST_F(StepsAheadTest, WhatWasPressedDuringABlowBreaksNoNewerStepOff) {
    Press(L"Stand");
    EXPECT_TRUE(IsNews(L"Run")) << "the blow ended before that was known";
    Press(L"Stand");
    EXPECT_TRUE(IsNews(L"Stand"));
    Press(L"Stand");
    Begin(L"AtkA1");
    EXPECT_FALSE(IsNews(L"Stand"));
    EXPECT_FALSE(IsNews(L"AtkA1"));
}

TEST_F(StepsAheadTest, HearingThatHeStillWalksAnswersNoNewerStep) {
    Begin(L"Run");
    EXPECT_FALSE(IsNews(L"Run"));
    for (auto action : {L"Stand", L"Run"}) Begin(action);
    // The first Run may only repeat that he still walks. Taken as the answer to the newer Run, it
    // would confirm the Stand as well, and the Stand told next would be news.
    for (auto told : {L"Run", L"Stand", L"Run"}) EXPECT_FALSE(IsNews(told));
    EXPECT_TRUE(IsNews(L"Run", 30)) << "and corrects him once all is answered";
}

TEST_F(StepsAheadTest, AStepThatIsNeverAnsweredHoldsNothingUp) {
    Begin(L"AtkA1");
    Pass(1.9f);
    EXPECT_FALSE(IsNews(L"Run"));
    Pass(0.3f);
    EXPECT_TRUE(IsNews(L"Run"));
}

TEST_F(StepsAheadTest, HeGetsToHisPlaceSoftlyUnlessItIsFar) {
    Begin(L"Run");
    Begin(L"Stand");
    EXPECT_FALSE(IsNews(L"Run", 30));
    EXPECT_EQ(shown.x, 0);
    Pass(0.1f);
    // A third of the 30 is made up in a tenth of a second; the 370 to the fall below are done in
    // one update.
    EXPECT_NEAR(shown.x, 10, 0.1);
    EXPECT_FALSE(IsNews(L"Stand", 30)) << "known since the step before";
    Pass(2);
    EXPECT_NEAR(shown.x, 30, 0.5);
    EXPECT_TRUE(IsNews(L"Fall", 400));
    Pass(0.1f);
    EXPECT_EQ(shown.x, 400);
}

TEST_F(StepsAheadTest, HeGoesRoundACornerAndNoWalkerThroughAWall) {
    isFloor = [](Vector3 at) { return at.x <= 20 || at.z >= 30; };
    Begin(L"Run");
    EXPECT_FALSE(IsNews(L"Run", 50));
    Pass(1);
    EXPECT_GT(shown.x, 10);
    EXPECT_TRUE(isFloor(shown)) << "he has met the wall at the server, too";
    ahead.Follow({0, 0, 40});
    // Past x 20 there is floor only from z 30 on, so he must first go along z. Each tenth of a
    // second is checked, as a cut through the corner wouldn't show in the last place.
    for (int i = 0; i < 20; ++i) {
        Pass(0.1f);
        EXPECT_TRUE(isFloor(shown));
    }
    EXPECT_NEAR(shown.x, 50, 1);

    isFloor = [](Vector3 at) { return at.x < 60 || at.x > 80; };
    Begin(L"Stand");
    // Told to stand, he crosses the gap from 60 to 80 that would hold a walker.
    EXPECT_FALSE(IsNews(L"Stand", 90));
    Pass(2);
    EXPECT_NEAR(shown.x, 90, 1) << "where he stands must be right";
}

}
