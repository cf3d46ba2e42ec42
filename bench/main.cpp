#include "bench/Bench.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace Kesk::Bench {

double Time(const std::function<void()>& work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
        return time.tv_sec + 1e-9 * time.tv_nsec;
    };
    double begin = now();
    work();
    return now() - begin;
}

double Compare(int turns, const std::function<void()>& first, const std::function<void()>& second) {
    double best[2] = {1e9, 1e9};
    for (int turn = 0; turn < turns; ++turn) {
        best[0] = std::min(best[0], Time(first));
        best[1] = std::min(best[1], Time(second));
    }
    return best[0] / best[1];
}

void Print(const char* name, double ratio, const char* asked) {
    std::printf("%-52s %6.2f   asked: %s\n", name, ratio, asked);
}

}

int main() {
    Kesk::Bench::ComparePackets();
    Kesk::Bench::MeasureCrowd();
    Kesk::Bench::CompareFiles();
    Kesk::Bench::CompareDatabases();
    Kesk::Bench::CompareSprites();
    Kesk::Bench::CompareWidgets();
}
