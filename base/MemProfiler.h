#pragma once

#include <cstdint>

namespace Kesk::Debugging {

// Bytes that the process uses.
struct MemProfiler {
    static uint32_t GetUsedPhysicalMemory();
    static uint32_t GetUsedVirtualMemory();
};

}
