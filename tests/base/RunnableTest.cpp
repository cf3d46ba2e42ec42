#include "base/Runnable.h"
#include "base/Random.h"
#include "base/RandomByPortion.h"
#include "base/Timer.h"
#include "base/serializer/BinaryStream.h"

#include <gtest/gtest.h>

namespace Kesk {

TEST(Runnable, RunsUntilItIsStopped) {
    struct Worker : Runnable {
        std::atomic<int> steps = 0;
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

TEST(Timer, KeepsWithinItsBounds) {
    Timer<double> timer(0.001, 5);
    EXPECT_EQ(timer.Tick(), 5) << "the first interval began with the clock";
    EXPECT_EQ(timer.Tick(), 0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    double pause = timer.Tick();
    EXPECT_TRUE(pause >= 0.02 && pause < 5) << pause;
}

TEST(Random, StaysBelowTheMaximum) {
    EXPECT_EQ(Random(5489).Next(), 3499211612u);
    Random random;
    std::set<uint32_t> seen;
    for (int i = 0; i < 1000; ++i) seen.insert(random.Next(10, 13));
    EXPECT_EQ(seen, (std::set<uint32_t>{10, 11, 12}));
    EXPECT_EQ(Random::GlobalNext(0, 0), 0u);
}

TEST(RandomByPortion, AddsUpItsWeights) {
    Serializer::BinaryStreamWriter writer;
    writer.Write(L"", RandomByPortion{{1, 2, 3.5f}});
    EXPECT_EQ(Serializer::BinaryStreamReader(writer.Bytes()).Read<RandomByPortion>(L"").total, 6.5f);
}

}
