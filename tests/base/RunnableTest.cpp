/*
 * Checks that a Runnable repeats Run until StopThread, and can be started again.
 */
#include "base/Runnable.h"

#include <gtest/gtest.h>

namespace Kesk {

TEST(Runnable, RunsUntilItIsStopped) {
    struct Worker : Runnable {
        std::atomic<int> steps = 0;
        // The thread has to stop before steps is destroyed, which a base destructor would be too
        // late for.
        ~Worker() override { StopThread(); }
        void Run() override { ++steps, steps.notify_all(); }
    } worker;
    for (int start = 0; start < 2; ++start) {
        int before = worker.steps;
        worker.StartThread();
        worker.steps.wait(before);
        worker.StopThread();
        int after = worker.steps;
        EXPECT_GT(after, before);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_EQ(worker.steps, after);
    }
}

}
