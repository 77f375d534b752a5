#include <benchmark/benchmark.h>

#include "bench/Allocations.h"

#include <cstdlib>

static long allocations = 0;
long Allocations() { return allocations; }

void* operator new(size_t size)
{
    ++allocations;
    if (void* const memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

BENCHMARK_MAIN();
