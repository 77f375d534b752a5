#pragma once

#include "engine/core/Cancellation.h"
#include "platform/analytics/commonlog/ChanceInfoLogger.h"

namespace Q7NModule::CommonLog
{

/// Sends how long a stay on a screen took, and at what frame rate. It is entered when it is made.
class PerformanceInfoLogger
{
public:
    /// Counts the day's starts.
    static void Initialize() { connectionOrder.Add(); }

    explicit PerformanceInfoLogger(std::string where) : where(std::move(where)) { Enter(); }
    void Enter();
    void Leave();

private:
    void SendLog(const char* timing, const std::string& elapsed, const std::string& fps) const;

    static constexpr DailyCount connectionOrder{"PERFORMANCE_INFO_LOGGER_CONNECTION_ORDER",
                                                "PERFORMANCE_INFO_LOGGER_CONNECTION_ORDER_DATE"};
    static inline int movementOrder = 0;

    std::string where;
    bool isEntered = false;
    ChanceClock clock;
    long startFrameCount = 0;
};

/// Sends a level's frame rate every ten seconds of game time, until it is finished or goes.
class PerformanceInfoPlayLogger
{
public:
    enum class FinishReason { EXIT = -1, NONE, CLEAR };
    static constexpr int LOGGING_SECONDS = 10;

    PerformanceInfoPlayLogger();
    void AddMoveCount(int count) { progress->moveCount += count; }
    void Finish(FinishReason reason);

private:
    struct Progress : Engine::Object
    {
        int moveCount = 0;
        FinishReason finishReason = FinishReason::NONE;
    };

    static Engine::Task<> StartLogging(Engine::Ref<Progress> progress, Engine::Cancellation::Token token);

    static constexpr DailyCount order{"PERFORMANCE_INFO_PLAY_LOGGER_ORDER", "PERFORMANCE_INFO_PLAY_LOGGER_ORDER_DATE"};

    Engine::Ref<Progress> progress = Engine::New<Progress>();
    Engine::Cancellation tokenSource;
};

}
