/*
 * Holds the parts of the log server's channel, namely the queue, the query builder and the
 * dispatcher, and takes the pace settings at any time, before or after sending has begun.
 */
#pragma once

#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/analytics/senders/SkiverlogDispatcher.h"

namespace Q7NPlatform::AnalyticsStrannic
{

/// The channel of our own log server. Sending begins with the first event that finds a network.
class AnalyticsStrannicSender final : public AnalyticsBase::IAnalyticsRequestableSender
{
public:
    static std::string SkiverLogUrl();

    AnalyticsBase::ANALYTICS_TYPE AnalyticsType() const override { return AnalyticsBase::ANALYTICS_TYPE::STRANNIC; }
    void SendLog(const std::string& eventName, AnalyticsBase::EventParameters eventParameters, AnalyticsBase::ANALYTICS_TYPE) override;
    void SetInterval(int milliseconds) override { Pace().Interval = milliseconds; }
    void SetRequestCountAtOnce(int count) override { Pace().RequestCountAtOnce = count; }

private:
    // Until the dispatcher exists the settings go to firstPace, which is copied into it when it is
    // made. After that they reach the running loop, which reads its pace anew each round.
    SkiverlogDispatcher::Pace& Pace() { return dispatcher ? dispatcher->pace : firstPace; }

    Engine::Ref<MemoryDataBase> database = Engine::New<MemoryDataBase>();
    Engine::Ref<SkiverlogDataBuilder> dataBuilder = Engine::New<SkiverlogDataBuilder>();
    Engine::Ref<SkiverlogDispatcher> dispatcher;
    SkiverlogDispatcher::Pace firstPace;
};

}
