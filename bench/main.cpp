#include <benchmark/benchmark.h>

#include "engine/core/Log.h"
#include "engine/core/Program.h"

using Engine::Log, Engine::LogLevel;

int main(int argc, char** argv)
{
    // A bench leaves in the middle what it begins again and again, and the game warns of it each time.
    if (Log::Shown == LogLevel::Warning) Log::Shown = LogLevel::Error;
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    Engine::Program::Finish();
    return 0;
}
