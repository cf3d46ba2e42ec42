#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

namespace Kesk {

// Measures the seconds between calls of Tick, kept within bounds. The first call only starts it.
template <class T> class Timer {
public:
    Timer(T minimum, T maximum) : minimum(minimum), maximum(maximum) {}

    T Tick() {
        auto now = std::chrono::steady_clock::now();
        std::chrono::duration<T> passed = now - std::exchange(last, now);
        return std::max(std::min(passed.count(), maximum), minimum);
    }

private:
    T minimum, maximum;
    std::chrono::steady_clock::time_point last;
};

}
