#pragma once

#include "engine/core/Cancellation.h"
#include "platform/analytics/senders/MemoryDataBase.h"

namespace Q7NPlatform::AnalyticsStrannic
{

/// Sends what waits, batch by batch, while there is a network and the server's time is known. Each record is tried once.
class SkiverlogDispatcher final : public Engine::Object
{
public:
    struct Pace
    {
        int Interval = 1000; // milliseconds between batches
        int RequestCountAtOnce = 10;
    };

    SkiverlogDispatcher(std::string url, MemoryDataBase& database, SkiverlogDataBuilder& dataBuilder, Pace pace)
        : pace(pace), StrannicLogUrl(std::move(url)), database(&database), dataBuilder(&dataBuilder)
    {}

    Pace pace;

    Engine::Task<> Start();
    void Dispose() { cancelTokenSrc.Cancel(); }
    /// Whatever the clock and the network say. The record stays where it is.
    void SendLogImmediately(const LogSchema& logSchema) const;

private:
    void ClearExpiredData();
    void RequestLogs();

    std::string StrannicLogUrl;
    Engine::Weak<MemoryDataBase> database;
    Engine::Weak<SkiverlogDataBuilder> dataBuilder;
    Engine::Cancellation cancelTokenSrc;
};

}
