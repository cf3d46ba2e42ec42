/*
 * Drives the network from the test's own thread, at most 9,999 updates, checking once more after
 * the last.
 */
#include "tests/support/Network.h"

#include "base/net/NetworkSystem.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

void PollUntil(const std::function<bool()>& done) {
    int tries = 10'000;
    while (!done() && --tries) Net::NetworkSystem::Instance().Update(0.001f);
    ASSERT_TRUE(tries) << "nothing came over the network";
}

}
