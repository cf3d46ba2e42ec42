#pragma once

#include "base/serializer/Stream.h"

#include <numeric>

namespace Kesk {

// The weights of a random choice.
struct RandomByPortion {
    static constexpr auto TypeName = L"RandomByPortion";
    std::vector<float> portions;
    float total = 0;

    void Fields(auto& f) {
        f(L"portions", portions);
        if (f.reading) total = std::accumulate(portions.begin(), portions.end(), 0.0f);
    }
};

}
