#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/core/Program.h"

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

int main(int argc, char** argv)
{
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    Engine::Program::Finish();
    return 0;
}
