#pragma once

#include <cstdlib>
#include <random>
#include <ranges>

namespace Kesk::Tests {

// The same fortune in every run. By hand, MIRVO_SEED gives another and MIRVO_LENGTH makes a test so many times longer.
class Dice {
public:
    static int Length(int usual) { return usual * FromEnvironment("MIRVO_LENGTH", 1); }

    uint32_t Below(size_t count) { return uint32_t(random() % count); }
    bool OneIn(uint32_t count) { return !Below(count); }
    auto Pick(const auto& all) { return all[Below(std::size(all))]; }
    template <class T> T Pick(std::initializer_list<T> all) { return all.begin()[Below(all.size())]; }

private:
    static int FromEnvironment(const char* name, int otherwise) {
        return getenv(name) ? std::atoi(getenv(name)) : otherwise;
    }

    std::mt19937 random{uint32_t(FromEnvironment("MIRVO_SEED", 1))};
};

}
