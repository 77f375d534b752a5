#pragma once

#include "platform/time/TimerManager.h"

struct TeamTimerType
{
    static constexpr int RequestHeartMinutes = 240;
    static inline const Q7NModule::TimeUtility::TimerType TeamRequestHeartCooltime{6, "TeamRequestHeartCooltime"};
};

/// Keeps the teams' countdowns in the player's store.
class TimerDatasource : public Q7NModule::TimeUtility::ITimerDataSource
{
public:
    static std::string GetTimerKey(int timerType) { return fmt::format("TIMER_KEY_{}", timerType); }

    bool GetTimer(int key, Engine::DateTime& start, Engine::DateTime& end) override;
    void SaveTimer(int key, Engine::DateTime start, Engine::DateTime end) override;
    void ClearTimer(int key) override;
};
