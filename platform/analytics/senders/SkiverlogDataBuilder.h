#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Object.h"
#include "platform/analytics/core/EventParameters.h"

namespace Q7NPlatform::AnalyticsStrannic
{

/// An event on its way to the log server.
struct LogSchema
{
    std::string LogSchemaId; // sent as "log_guid", by which the server knows one that comes twice
    Engine::DateTime TimeStamp; // by the device's clock
    std::string EventName;
    AnalyticsBase::StringMap Log; // the query
};

/// Makes the log server's query: 27 fixed pairs as they are at the event's moment, then the event's own.
class SkiverlogDataBuilder final : public Engine::Object
{
public:
    static constexpr const char* TalvorId_Key = "TalvorId";

    SkiverlogDataBuilder();

    bool IsValidServerTime() const { return isValidServerTime; }
    static bool HasFinishedInit();

    /// Nothing, logged, when a parameter has the name of a fixed pair.
    static std::optional<LogSchema> TryCreateStrannicLogSavingData(const std::string& eventName,
                                                                   const AnalyticsBase::StringMap& eventParam);
    /// The query with its date moved onto the server's time.
    static AnalyticsBase::StringMap CreateStrannicLogLoadingData(const LogSchema& queriedLog);

private:
    static AnalyticsBase::StringMap CreateStrannicLogData(const LogSchema& record);

    bool isValidServerTime = false;
};

}
