#include "session/Session.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen {

TEST(ServerClock, CountsFromTheServersTime) {
    DateTime now{{2019, 12, 31}, {23, 0, 0}};
    const DateTime moment{{2020, 1, 1}, {1, 0, 0}};
    EXPECT_NEAR(double(ServerClock(now).GetSecondsUntil(moment)), 2 * 3600, 60);
    EXPECT_LT(ServerClock().GetSecondsUntil(moment), 0) << "it is the machine's until it is known";
}

TEST(Session, AsksForTheSquaresOnceInAWhile) {
    Session session;
    EXPECT_TRUE(session.MayListSquares());
    EXPECT_FALSE(session.MayListSquares());
    *session.squaresAskedFor -= std::chrono::seconds(5);
    EXPECT_TRUE(session.MayListSquares());
}

}
