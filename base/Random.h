#pragma once

#include <cstdint>
#include <ctime>
#include <random>

namespace Kesk {

// Random numbers from a Mersenne Twister; the clock's second is the usual seed. For one thread.
class Random {
public:
    explicit Random(uint32_t seed = uint32_t(std::time(nullptr))) : generator(seed) {}

    // From min up to max, max excluded; min when there is nothing to choose from.
    uint32_t Next(uint32_t min, uint32_t max) { return max > min ? min + Next() % (max - min) : min; }
    uint32_t Next(uint32_t max) { return Next(0, max); }
    uint32_t Next() { return uint32_t(generator()); }

    // From the generator that the main thread shares.
    static uint32_t GlobalNext(uint32_t min, uint32_t max) {
        static Random random;
        return random.Next(min, max);
    }

private:
    std::mt19937 generator;
};

}
