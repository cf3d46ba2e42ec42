/*
 * Replaces global new and delete to count allocations per thread; the count for a piece of work is
 * the difference across its call, without other threads' allocations.
 */
#include "bench/Bench.h"

#include <cstdlib>
#include <new>

static thread_local int allocations = 0;

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int Kesk::Bench::CountAllocations(const std::function<void()>& work) {
    int before = allocations;
    work();
    return allocations - before;
}
