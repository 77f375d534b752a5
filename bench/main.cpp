#include <benchmark/benchmark.h>

#include "engine/core/Program.h"

int main(int argc, char** argv)
{
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    Engine::Program::Finish();
    return 0;
}
