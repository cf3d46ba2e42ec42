/*
 * Runs the benchmarks and holds the timing tools they share. main picks measurements by name from
 * a table, and Print shows each resulting ratio beside the asked one. The clocks count processor
 * time, so sleeping or waiting adds nothing.
 */
#include "bench/Bench.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace Kesk::Bench {

static double Now(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return double(time.tv_sec) + 1e-9 * double(time.tv_nsec);
}

static double Time(const std::function<void()>& work, clockid_t clock) {
    double begin = Now(clock);
    work();
    return Now(clock) - begin;
}

// Counts the work of all threads in the process, whereas GetBestTime counts the calling thread
// alone.
double Time(const std::function<void()>& work) { return Time(work, CLOCK_PROCESS_CPUTIME_ID); }

double GetBestTime(const std::function<void()>& work) {
    double best = 1e9;
    for (int turn = 0; turn < 30; ++turn) best = std::min(best, Time(work, CLOCK_THREAD_CPUTIME_ID));
    return best;
}

double Compare(int turns, const std::function<void()>& first, const std::function<void()>& second) {
    double best[2] = {1e9, 1e9};
    for (int turn = 0; turn < turns; ++turn) {
        best[0] = std::min(best[0], Time(first));
        best[1] = std::min(best[1], Time(second));
    }
    // Below 1 means that the first work was faster.
    return best[0] / best[1];
}

double CompareMedians(
    const std::function<void()>& first, const std::function<void()>& second, const std::function<void()>& between) {
    std::vector<double> times[2];
    for (int turn = 0; turn < 50; ++turn) {
        times[0].push_back(Time(first));
        between();
        times[1].push_back(Time(second));
    }
    for (auto& list : times) std::ranges::sort(list);
    // Of fifty sorted times, index 25 is the upper of the two in the middle. What between does
    // lies outside both measured times.
    return times[0][25] / times[1][25];
}

void Print(const char* name, double ratio, const char* asked) {
    std::printf("%-52s %6.2f   asked: %s\n", name, ratio, asked);
}

}

int main(int count, char** words) {
    using namespace Kesk::Bench;
    // Those that start processes come before those that start threads.
    constexpr std::pair<std::string_view, void (*)()> all[] = {{"start", CompareStart}, {"journey", MeasureJourney},
        {"rooms", MeasureRooms}, {"lists", MeasureLists}, {"stages", CompareStages}, {"packets", ComparePackets},
        {"crowd", MeasureCrowd}, {"files", CompareFiles}, {"databases", CompareDatabases}, {"frames", CompareFrames},
        {"sprites", CompareSprites}, {"widgets", CompareWidgets}};
    // Without words every measurement runs. With words the table still sets the order: "widgets
    // start" runs start first. A word that is not in the table is passed over.
    for (auto [name, measure] : all)
        if (count == 1 || std::count(words + 1, words + count, name)) measure();
}
