/*
 * Feeds hand-made square layouts and positions to SquareAreas and checks which command each call
 * of Update gives, and that a place just left doesn't count as entered again.
 */
#include "layers/SquareAreas.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo::Layers {

TEST(SquareAreasTest, AShopOpensAgainOnlyAfterThePlayerHasWalkedOff) {
    Database::Info::StageInfo square;
    auto& shop = square.Events[L"Alchemy"];
    shop.Type = 0;
    shop.Value = 7;
    shop.Area = {200, 50, 100, 0};
    SquareAreas areas;
    // One SquareAreas lives through the whole row, so each result depends on the steps before. The
    // area spans x 100 to 200: 95 is outside but too near to count as walked off, so 150 opens
    // nothing; 240 is far enough, and 199 opens again.
    for (auto [x, opens] :
        {std::pair(99.f, false), {100.f, true}, {95.f, false}, {150.f, false}, {240.f, false}, {199.f, true}}) {
        auto entered = areas.Update(square, {x, 0, 25});
        EXPECT_EQ(entered ? entered->command : L"", opens ? L"OpenShopArea 7" : L"") << x;
    }
}

TEST(SquareAreasTest, EachGateAsksWhereTo) {
    auto enter = [](const Database::Info::StageInfo& square) {
        // A fresh SquareAreas for each call, so no earlier gate is remembered.
        return SquareAreas().Update(square, {}).value_or(SquareAreas::Entered{});
    };
    constexpr const wchar_t* Commands[] = {L"SelectStage", L"SelectPvP", L"SelectSquare"};
    for (int gate = 0; gate < 3; ++gate) {
        Database::Info::StageInfo square;
        square.Events[L"Gate"].Type = gate + 1;
        square.Events[L"Gate"].Area = {0, 0, 1, 1};
        EXPECT_EQ(enter(square).command, Commands[gate]);
        square.Events.clear();
        square.ActivePoints[L"Gate"].Type = gate;
        square.ActivePoints[L"Gate"].Area = {0, 0, 1, 1};
        EXPECT_EQ(enter(square).command, gate < 2 ? Commands[gate] : L"");
        EXPECT_TRUE(enter(square).isActivePoint);
    }
}

}
