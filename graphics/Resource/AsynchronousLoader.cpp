/*
 * Queues jobs from callers and hands them out in order of arrival, at most one for each call of
 * Run.
 */
#include "graphics/Resource/AsynchronousLoader.h"

#include "base/Exception.h"

namespace Kesk::Graphics {

AsynchronousLoader& AsynchronousLoader::Instance() {
    static AsynchronousLoader loader;
    return loader;
}

void AsynchronousLoader::Start() {
    Log(Level::Info, L"starting asynchronous loader for graphics");
    StartThread();
}

void AsynchronousLoader::Enqueue(std::function<void()> job) {
    std::lock_guard hold(lock);
    jobs.push_back(std::move(job));
}

void AsynchronousLoader::Run() {
    std::function<void()> job;
    {
        // Held only while taking the job out, so that Enqueue needn't wait for a running one.
        std::lock_guard hold(lock);
        if (!jobs.empty()) {
            job = std::move(jobs.front());
            jobs.pop_front();
        }
    }
    if (!job) return std::this_thread::sleep_for(std::chrono::milliseconds(200));
    try {
        // A job that fails with an Exception is logged and not queued again.
        job();
    } catch (const Exception& error) { Log(Level::Data, L"async loading failed, %s", error.What()); }
}

}
