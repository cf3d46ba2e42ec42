#include "tests/practice/TopicTest.h"

namespace Kesk::Vorxen::Practice {
namespace {

using SquareTest = TopicTest;

TEST_F(SquareTest, NobodyArrivesInsideSomebody) {
    for (int number = 0; number < 8; ++number) Enter(Hero(Format(L"Ori%d", number)), L"Square");
    for (const Player* one : stage->players)
        for (const Player* other : stage->players)
            EXPECT_TRUE(one == other || Math::Length(one->position - other->position) > 40);
}

}
}
