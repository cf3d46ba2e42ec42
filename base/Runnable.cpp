#include "base/Runnable.h"

#include "base/Exception.h"

namespace Kesk {

void Runnable::StartThread() {
    StopThread();
    running = true;
    try {
        thread = std::thread([this] {
            while (running) Run();
        });
    } catch (const std::system_error&) {
        running = false;
        throw Fail(L"failed to create thread");
    }
}

void Runnable::StopThread() {
    running = false;
    if (thread.joinable()) thread.join();
}

}
