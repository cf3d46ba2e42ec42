#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Kesk {

// A sum that stays between zero and the most that its type holds.
template <class T> T SaturatedSum(T value, int64_t more) {
    return T(std::clamp<int64_t>(value + more, 0, std::numeric_limits<T>::max()));
}

}
