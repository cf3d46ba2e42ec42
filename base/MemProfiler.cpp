#include "base/MemProfiler.h"

#include <algorithm>
#include <fstream>
#include <unistd.h>

namespace Kesk::Debugging {

// A column of the process's memory figures, which count pages.
static uint32_t ReadMemoryFigure(int column) {
    std::ifstream figures("/proc/self/statm");
    uint64_t pages = 0;
    for (int i = 0; i <= column; ++i) figures >> pages;
    return uint32_t(std::min<uint64_t>(pages * sysconf(_SC_PAGESIZE), UINT32_MAX));
}

uint32_t MemProfiler::GetUsedVirtualMemory() { return ReadMemoryFigure(0); }
uint32_t MemProfiler::GetUsedPhysicalMemory() { return ReadMemoryFigure(1); }

}
