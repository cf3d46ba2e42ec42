#pragma once

#include <functional>
#include <map>

namespace Kesk::Vorxen::Practice {

// What is to happen later, in the time of a stage.
class Timers {
public:
    void After(float seconds, std::function<void()> work) { due.emplace(now + seconds, std::move(work)); }

    void Step(float seconds) {
        now += seconds;
        while (!due.empty() && due.begin()->first <= now) due.extract(due.begin()).mapped()();
    }

    double GetTime() const { return now; }

private:
    double now = 0;
    std::multimap<double, std::function<void()>> due;
};

}
