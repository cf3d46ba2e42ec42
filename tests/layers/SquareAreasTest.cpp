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
    for (auto [x, opens] :
        {std::pair(99.f, false), {100.f, true}, {95.f, false}, {150.f, false}, {240.f, false}, {199.f, true}}) {
        auto entered = areas.Update(square, {x, 0, 25});
        EXPECT_EQ(entered ? entered->command : L"", opens ? L"OpenShopArea 7" : L"") << x;
    }
}

}
