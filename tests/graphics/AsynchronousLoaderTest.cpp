/*
 * Queues three jobs before the loader starts and checks that one that throws neither stops the
 * next nor disturbs the order.
 */
#include "graphics/Resource/AsynchronousLoader.h"

#include "base/Exception.h"

#include <future>
#include <gtest/gtest.h>

namespace Kesk::Graphics {

TEST(AsynchronousLoader, RunsItsJobsInOrder) {
    AsynchronousLoader loader;
    std::string order;
    std::promise<void> finished;
    loader.Enqueue([&] { order += '1'; });
    loader.Enqueue([] { throw Exception(L"a job that fails"); });
    loader.Enqueue([&] { order += '3', finished.set_value(); });
    loader.Stop(); // never started
    EXPECT_EQ(order, "");
    loader.Start();
    // Without this wait the test could read order while jobs still append to it.
    finished.get_future().wait();
    EXPECT_EQ(order, "13");
}

}
