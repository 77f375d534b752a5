#include <benchmark/benchmark.h>

#include "engine/core/Log.h"
#include "engine/core/Program.h"

int main(int argc, char** argv)
{
    // The game says these whenever a board has played out again, and when a level begins anew before its end, as it does here all the time.
    Engine::Log::Sink = [](Engine::LogLevel level, std::string_view text)
    {
        if (text.find("Previous Job Exist!!!") != text.npos || text.find("stageEvent can only one at a time") != text.npos) return;
        Engine::Log::ToStandardError(level, text);
    };
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    Engine::Program::Finish();
    return 0;
}
