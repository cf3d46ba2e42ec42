/*
 * Checks that a Signal calls its listeners in the order they connected, for as long as their
 * connections are kept, and returns whether it had one.
 */
#include "base/Signal.h"

#include <gtest/gtest.h>

using namespace Kesk;

TEST(Signal, TellsThoseWhoKeepTheirConnectionInTheirOrder) {
    Signal<int> signal;
    EXPECT_FALSE(signal(0));
    std::vector<int> heard;
    auto first = signal.Connect([&](int value) { heard.push_back(value); });
    auto second = signal.Connect([&](int value) { heard.push_back(10 * value); });
    EXPECT_TRUE(signal(1));
    first.reset();
    signal(2);
    second.reset();
    EXPECT_FALSE(signal(3));
    EXPECT_EQ(heard, (std::vector{1, 10, 20}));
}

TEST(Signal, ListenersMayComeAndGoWhileItIsRaised) {
    Signal<> signal;
    std::string heard;
    std::shared_ptr<void> first, second, third, late;
    // The listener drops its own connection and goes on using its captures, so the signal must
    // keep it alive until it returns. The first raise gives 13, as second is already gone and late
    // has to wait; the next gives 3l.
    first = signal.Connect([&] {
        first.reset();
        second.reset();
        late = signal.Connect([&] { heard += 'l'; });
        heard += '1';
    });
    second = signal.Connect([&] { heard += '2'; });
    third = signal.Connect([&] { heard += '3'; });
    signal();
    signal();
    EXPECT_EQ(heard, "133l");
}
