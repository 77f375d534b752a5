/*
 * Measures two costs of tasks: awaiting one that finishes without a wait, and a clock step with
 * ten thousand tasks waiting on it.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Clock.h"

using namespace Engine;

namespace
{

struct Sweet : Object
{
    int taste = 1;
    Task<int> Taste() { co_return taste; }
};

Task<> Eat(Ref<Sweet> sweet, int count, int* sum)
{
    while (count-- > 0) *sum += co_await sweet->Taste();
}
Task<> Sleep(Clock* clock)
{
    while (true) co_await clock->Next();
}

void TaskThatDoesNotWait(benchmark::State& state)
{
    const Ref<Sweet> sweet = New<Sweet>();
    int sum = 0;
    for (auto _ : state) Eat(sweet, 1000, &sum).Start();
    benchmark::DoNotOptimize(sum);
    // One iteration awaits 1000 tasks, so the rate is per await, not per Eat.
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(TaskThatDoesNotWait);

void FrameWithTenThousandWaits(benchmark::State& state)
{
    Clock clock;
    // Started before the loop, so that only the steps are timed.
    for (int i = 0; i < 10'000; ++i) Sleep(&clock).Start();
    for (auto _ : state) clock.Step(1 / 60.f);
}
BENCHMARK(FrameWithTenThousandWaits)->Unit(benchmark::kMicrosecond);

}
