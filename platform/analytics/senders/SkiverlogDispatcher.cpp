/*
 * Drains the queue in a loop that runs while the database lives and the token is not cancelled.
 * Each round waits its interval, holds while the server's time is unknown, and then sends a batch
 * if there is a network. Requests are started but not awaited, so a slow server does not hold up
 * the loop.
 */
#include "platform/analytics/senders/SkiverlogDispatcher.h"

#include "engine/device/Phone.h"
#include "engine/net/Http.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"

namespace Q7NPlatform::AnalyticsStrannic
{

using Diagnostics::Q7NLogger;

Engine::Task<> SkiverlogDispatcher::Start()
{
    using Engine::Frame;
    const Engine::Cancellation::Token token = cancelTokenSrc.GetToken();
    try
    {
        co_await Frame.Until(SkiverlogDataBuilder::HasFinishedInit, token);
        Q7NLogger::Log("AnalyticsStrannicSender.Condition:: True True");
        ClearExpiredData();
        while (database)
        {
            // The interval is read anew each round, so a changed pace counts from the next one.
            // With 1000 and more than 100 records waiting, the pause is 333 ms.
            if (pace.Interval < 1) co_await Frame.Next(token);
            else co_await Frame.Delay(double(database->IsExceedMaxCount() ? pace.Interval / 3 : pace.Interval) / 1000, token);
            if (dataBuilder && !dataBuilder->IsValidServerTime())
                co_await Frame.Until([this] { return !dataBuilder || dataBuilder->IsValidServerTime(); }, token);
            if (database && Engine::Phone::Get().InternetReachability() != Engine::NetworkReachability::NotReachable) RequestLogs();
        }
    }
    catch (const Engine::Cancelled&)
    {
        // A cancellation that did not come from this dispatcher's own token ends the loop without
        // a log.
        if (!token.IsCancelled()) co_return;
        Q7NLogger::LogWarning("AnalyticsStrannicSender.SkiverlogDispatcher:: Stopped due to cancellation :disposed");
        Q7NLogger::LogError(std::current_exception());
    }
}

void SkiverlogDispatcher::ClearExpiredData()
{
    const Engine::DateTime oldest = Engine::DateTime::UtcNow().AddDays(-3);
    if (const int count = database->DeleteMany([&](const LogSchema& record) { return record.TimeStamp < oldest; }))
        Q7NLogger::Log("AnalyticsStrannicSender.ClearExpiredData:: Deleted Log Count {0}", count);
}

void SkiverlogDispatcher::RequestLogs()
{
    // At 10 a batch, 25 waiting records go as 10, 10 and 5. TakeOldest needs a queue that is not
    // empty, hence the count.
    for (int sent = 0; sent < pace.RequestCountAtOnce && database->Count() > 0; ++sent) SendLogImmediately(database->TakeOldest());
}

void SkiverlogDispatcher::SendLogImmediately(const LogSchema& logSchema) const
{
    // Start catches only a cancellation, so any other exception leaving here would end its loop.
    try
    {
        const std::string url =
            AnalyticsBase::AnalyticsUtils::AddDict2Uri(StrannicLogUrl, SkiverlogDataBuilder::CreateStrannicLogLoadingData(logSchema));
        Q7NLogger::Log("AnalyticsStrannicSender.SendLog::url: {} ({})", StrannicLogUrl, logSchema.EventName); // the query is full of ids
        Engine::Http::Send({.url = url, .timeout = 3}).Start();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("AnalyticsStrannicSender.SendLog:: Exception: {}", failure.what());
    }
}

}
