// What the standard loggers share: the way out, and the news of pauses.
#pragma once

#include "engine/core/Object.h"
#include "platform/analytics/core/EventParameters.h"

namespace Q7NModule::CommonLog
{

using Q7NPlatform::AnalyticsBase::EventValues;

struct Constants
{
    static constexpr const char *ChanceInfoEventName = "Chanceinfo", *ClearInfoEventName = "Clearinfo",
                                *ClearInfoNarrownessEventName = "Clearinfo_Narrowness", *MarrowbyInfoEventName = "Marrowby",
                                *PerformanceInfoEventName = "Performanceinfo", *LoadingTimeEventName = "Loadingtime",
                                *BootTimeEventName = "BootTime";
};

class IAnalyticsTemplate
{
public:
    virtual ~IAnalyticsTemplate() = default;
    virtual void LogEvent(const std::string& logName, const EventValues& parameters) = 0;
};

/// Keeps the last log, and sends nothing.
class MockAnalytics final : public IAnalyticsTemplate
{
public:
    struct LastLog
    {
        std::string logName;
        EventValues parameters;
    } lastLog;

    void LogEvent(const std::string& logName, const EventValues& parameters) override { lastLog = {logName, parameters}; }
};

struct LogHelper
{
    /// The parameters mean what their position says.
    static void Log(const std::string& logName, const EventValues& parameters);

    /// Hands them to the platform's analytics.
    static std::shared_ptr<IAnalyticsTemplate> analyticsTemplate;
};

class ICommonLogger : public Engine::Object
{
public:
    virtual void OnApplicationPause(bool isPaused) = 0;
};

/// Keeps the loggers that are at work, and tells them of pauses. After the quit nobody comes or goes.
struct CommonLogEventSender
{
    static void Register(ICommonLogger& logger);
    static void Unregister(const ICommonLogger& logger);
};

/// How often something has happened on this local day, kept in the store.
class DailyCount
{
public:
    constexpr DailyCount(const char* countKey, const char* dateKey) : countKey(countKey), dateKey(dateKey) {}
    void Add() const;
    int Get() const; // as of the last Add

private:
    const char *countKey, *dateKey;
};

}
