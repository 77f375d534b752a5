#pragma once

#include "platform/analytics/commonlog/CommonLog.h"

namespace Q7NModule::CommonLog
{

/// Sends how long it took to the first page, if the terms were agreed before this run.
class BootTimeLogger
{
public:
    static void RegisterEvent();

private:
    static void OnDidEnter();

    static inline bool hasEnteredFirstScene = false;
};

/// Counts the start, and sends once how long it took; but not when the player has been away meanwhile.
class LoadingTimeLogger final : public ICommonLogger
{
public:
    LoadingTimeLogger();
    void SendLog();
    void OnApplicationPause(bool isPaused) override { hasBeenPaused |= isPaused; }

private:
    static constexpr const char* totalRunCountKey = "LOADING_TIME_LOGGER_TOTAL_RUN_COUNT";
    static constexpr DailyCount dailyRunCounter{"LOADING_TIME_LOGGER_DAILY_RUN_COUNT", "LOADING_TIME_LOGGER_SEND_DATE"};

    bool hasBeenPaused = false, hasBeenSent = false;
};

}
