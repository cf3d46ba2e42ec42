#pragma once

#include <functional>

namespace Kesk::Bench {

// Seconds of processor time, of all threads.
double Time(const std::function<void()>& work);

// The best of several turns, in seconds of this thread: where a graphics card fills the pixels, it decides how many
// frames there are.
double GetBestTime(const std::function<void()>& work);

// How many times as long as the second the first takes. They run in turns, and the best turn of each counts.
double Compare(int turns, const std::function<void()>& first, const std::function<void()>& second);

// The same for frames: the median of 50 counts. What is done between the two is not measured.
double CompareMedians(
    const std::function<void()>& first, const std::function<void()>& second,
    const std::function<void()>& between = [] {});

// How often this thread asks for memory meanwhile.
int CountAllocations(const std::function<void()>& work);

// One figure: its name, the ratio measured, the ratio asked for.
void Print(const char* name, double ratio, const char* asked);

void CompareStart();
void MeasureJourney();
void ComparePackets();
void MeasureCrowd();
void CompareFiles();
void CompareDatabases();
void CompareFrames();
void CompareSprites();
void CompareStages();
void CompareWidgets();
void MeasureRooms();
void MeasureLists();

}
