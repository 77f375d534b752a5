#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"
#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::RemoteConfig
{

inline constexpr Q7KXConfig::ServiceConfig RemoteConfigSettings{Q7KXConfig::ConfigKey::RemoteConfig};

NAMED_ENUM(LastFetchStatus, Failure, Pending, Success)

NAMED_ENUM(FetchFailureReason, Invalid, Error, Throttled)

using FetchedValues = Engine::OrderedMap<std::string, std::optional<std::string>>;

/// How the last fetch went. Its times are universal.
struct ConfigInfo
{
    Engine::DateTime FetchTime; // of any outcome, so a failure begins a cache period too
    FetchFailureReason LastFetchFailureReason = FetchFailureReason::Invalid;
    RemoteConfig::LastFetchStatus LastFetchStatus = LastFetchStatus::Failure;
    Engine::DateTime ThrottledEndTime;
    std::optional<FetchedValues> Data; // waiting to be activated

    std::string ToString() const;
};

struct FetchResponse : Talvor::Q7KXCommon::Q7KXResponse
{
    struct FetchData
    {
        std::optional<std::string> name, value;
        DESCRIBE_RECORD(FetchData, name, value)
    };
    std::optional<std::vector<FetchData>> data;

    /// Throws std::runtime_error when there is no list, or a name is missing or there twice.
    FetchedValues Values() const;

    DESCRIBE(FetchResponse, Q7KXResponse, data)
};

/// Decides whether the service is asked, asks it, and keeps the outcome. It reads its settings once.
class InternalServer : public Engine::Object
{
public:
    static constexpr uint64_t DefaultFetchTimeoutInMilliseconds = 8000, DefaultMinimumFetchIntervalInMilliseconds = 3000;

    const ConfigInfo& Info() const { return info; }
    Engine::Task<bool> GetFetchAsync(Engine::TimeSpan cacheExpiration, std::string platform);

private:
    void ReadSettings();
    bool MayFetch(Engine::TimeSpan cacheExpiration);
    Engine::Task<FetchResponse> CallRestApi(std::string platform);
    void UpdateConfigInfo(std::optional<FetchedValues> data, FetchFailureReason reason);

    ConfigInfo info;
    std::string ServerUrl;
    double MinimumFetchIntervalSec = 0;
    Engine::Ref<Talvor::Q7KXCommon::Q7KXBackend> backend;
};

}
