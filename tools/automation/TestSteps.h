#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedList.h"

namespace TestRecorder
{

NAMED_ENUM(StepResult, Pass, Execute, Fail, Aborted)

struct StepReport
{
    DESCRIBE_RECORD(StepReport, result, comment)
    StepResult result = StepResult::Fail;
    std::string comment;
};

/// What recorded tests call by name, beside their taps.
struct CommonTestHelper
{
    DESCRIBE(CommonTestHelper, void, StartSolver, LoseLevel, WriteName)

public:
    static inline Engine::Handlers<Engine::Task<StepReport>(), std::string> Steps;

    static Engine::Task<StepReport> StartSolver(); // plays the level on the screen until the popup at its end
    static Engine::Task<StepReport> LoseLevel(); // as if its moves were used up
    static Engine::Task<StepReport> WriteName(); // into the field of the popup on top
};

}

/// Holds the main thread up, so that the watchdog can be tried.
struct ANRLoggerTester
{
    DESCRIBE(ANRLoggerTester, void, Launch)

public:
    static constexpr double DelayInSeconds = 5;
    static void Launch();
};
