#pragma once

#include "game/Prelude.h"
#include "platform/time/TimerManager.h"

/// How the time that is left is written, from a day on and below.
enum class TimerFormat {
    Default, // "1D 05:03:09", "05:03:09"
    Event, // "1D 05h", "05:03:09"
    Bundle, // the same
    Reward, // "3 Days" and "2d 5h", "5h 07m"
    Heart // "1D 05:03:09", and "03:09" without an hour
};

struct TeamTimerType
{
    static std::string Words(TimeSpan left, TimerFormat format = TimerFormat::Default);

    static constexpr int RequestHeartMinutes = 240;
    static inline const Q7NModule::TimeUtility::TimerType TeamRequestHeartCooltime{6, "TeamRequestHeartCooltime"};
};

/// Keeps the teams' countdowns in the player's store.
class TimerDatasource : public Q7NModule::TimeUtility::ITimerDataSource
{
public:
    static std::string GetTimerKey(int timerType) { return fmt::format("TIMER_KEY_{}", timerType); }

    bool GetTimer(int key, DateTime& start, DateTime& end) override;
    void SaveTimer(int key, DateTime start, DateTime end) override;
    void ClearTimer(int key) override;
};
