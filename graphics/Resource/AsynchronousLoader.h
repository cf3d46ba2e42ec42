#pragma once

#include "base/Runnable.h"

#include <deque>
#include <functional>
#include <mutex>

namespace Kesk::Graphics {

// Runs jobs one after the other on a thread of its own. They must not touch the device, which belongs to the main
// thread. The game itself has none.
class AsynchronousLoader : Runnable {
public:
    static AsynchronousLoader& Instance();

    ~AsynchronousLoader() override { Stop(); }

    void Start();

    // Waits for the current job; the others stay in the queue.
    void Stop() { StopThread(); }

    void Enqueue(std::function<void()> job);

private:
    void Run() override;

    std::mutex lock;
    std::deque<std::function<void()>> jobs;
};

}
