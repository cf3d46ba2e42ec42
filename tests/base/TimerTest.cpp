/*
 * Checks that Tick gives the seconds since the previous call, raised to the lower bound or cut to
 * the upper one.
 */
#include "base/Timer.h"

#include <gtest/gtest.h>
#include <thread>

namespace Kesk {

TEST(Timer, KeepsWithinItsBounds) {
    Timer<double> timer(0.001, 5);
    EXPECT_EQ(timer.Tick(), 5) << "the first interval began with the clock";
    EXPECT_EQ(timer.Tick(), 0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    double pause = timer.Tick();
    EXPECT_TRUE(pause >= 0.02 && pause < 5) << pause;
}

}
