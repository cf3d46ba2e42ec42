#pragma once

#include <atomic>
#include <thread>

namespace Kesk {

// A thread that calls Run again and again until it is stopped.
class Runnable {
public:
    virtual ~Runnable() { StopThread(); }

    void StartThread();

    // Waits for the current Run to end. A derived class calls this in its own destructor, since the thread uses its
    // members until then.
    void StopThread();

    bool IsRunning() const { return running; }

protected:
    // One step of the work, of limited length.
    virtual void Run() = 0;

private:
    std::atomic<bool> running = false;
    std::thread thread;
};

}
