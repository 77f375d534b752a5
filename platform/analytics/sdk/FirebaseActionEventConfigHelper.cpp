/*
 * Loads the action event settings as JSON text from Remote Config and parses them into Configs.
 * Init hands the work to FirebaseInitializer, so it begins only after a successful start of
 * Firebase; then defaults, fetch and evaluation run strictly one after the other. A successful
 * fetch also leaves its text in the local store, which serves as the source when a later fetch
 * fails. Listeners learn of the result through OnFetchComplete.
 */
#include "platform/analytics/sdk/FirebaseActionEventConfigHelper.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/SimpleJsonConverter.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/json/JsonValidator.h"

namespace Q7NPlatform::AnalyticsFirebase
{

using AnalyticsBase::ActionEventConfig;
using Diagnostics::Q7NLogger;
using Engine::FirebaseRemoteConfig, Engine::Task;

void FirebaseActionEventConfigHelper::Init()
{
    Q7NLogger::Log("FirebaseActionEventConfigHelper Init!");
    // The action may wait in the initializer's queue, so it holds a Ref that keeps this helper
    // alive until then.
    FirebaseInitializer::InvokeWithInitSafety([self = Engine::Ref<FirebaseActionEventConfigHelper>(this)]
    { self->InitWithFirebaseRemoteConfig().Start(); });
}

Task<> FirebaseActionEventConfigHelper::InitWithFirebaseRemoteConfig()
{
    // With this default, a key that the server does not have reads as an empty list and not as
    // invalid JSON.
    co_await FirebaseRemoteConfig::Get().SetDefaults({{CONFIG_DATASET_KEY, "[]"}});
    co_await FetchDataAsync();
    co_await FetchComplete();
}

Task<> FirebaseActionEventConfigHelper::FetchDataAsync()
{
    Q7NLogger::Log("Fetching data...");
    try
    {
        // A zero time span accepts no cached values, so each start asks the server.
        co_await FirebaseRemoteConfig::Get().Fetch(Engine::TimeSpan()).OrThrow();
        Q7NLogger::Log("Fetch completed successfully!");
    }
    catch (const Engine::Cancelled&)
    {
        Q7NLogger::Log("Fetch canceled.");
    }
    catch (const std::exception&)
    {
        Q7NLogger::Log("Fetch encountered an error.");
    }
}

Task<> FirebaseActionEventConfigHelper::FetchComplete()
{
    using Reason = FirebaseRemoteConfig::FailureReason;
    // FetchDataAsync swallows its exceptions, so the outcome is read here from Info.
    Engine::Store& store = Engine::Store::Main();
    const FirebaseRemoteConfig::ConfigInfo info = FirebaseRemoteConfig::Get().Info();
    if (info.LastFetchStatus == FirebaseRemoteConfig::FetchStatus::Pending) co_return Q7NLogger::Log("Latest Fetch call still pending.");

    if (info.LastFetchStatus == FirebaseRemoteConfig::FetchStatus::Success)
    {
        // Fetched values become visible to GetValue only once they are activated.
        co_await FirebaseRemoteConfig::Get().Activate().OrThrow();
        const std::string text = FirebaseRemoteConfig::Get().GetValue(CONFIG_DATASET_KEY);
        Q7NLogger::Log("Remote data loaded : " + text);
        Configs = SafeDeserialize(text);
        store.SetString(CONFIG_DATASET_KEY, text);
        co_return OnFetchComplete(*this);
    }

    // Without a stored copy Configs keeps what it had, and the listeners are told all the same.
    if (store.HasKey(CONFIG_DATASET_KEY))
    {
        const std::string text = store.GetString(CONFIG_DATASET_KEY);
        Q7NLogger::Log("playerPrefs data loaded : " + text);
        Configs = SafeDeserialize(text);
    }
    OnFetchComplete(*this);
    if (info.LastFetchFailureReason == Reason::Throttled) Q7NLogger::Log("Fetch throttled until " + info.ThrottledEndTime.ToString());
    else if (info.LastFetchFailureReason == Reason::Error) Q7NLogger::Log("Fetch failed for unknown reason");
}

// Text that the validator rejects gives nullopt; text that passes it but does not fit the type
// gives an empty list.
std::optional<std::vector<ActionEventConfig>> FirebaseActionEventConfigHelper::SafeDeserialize(const std::string& jsonStr)
{
    if (!Q7NPlatform::Json::JsonValidator::Validate(jsonStr)) return std::nullopt;
    try
    {
        return Q7NModule::SimpleJsonBase::SimpleJsonConverter::Deserialize<std::vector<ActionEventConfig>>(jsonStr);
    }
    catch (const std::exception& failure)
    {
        Engine::Log::Error(fmt::format("fail deserialize config : {}", failure.what()));
        return std::vector<ActionEventConfig>();
    }
}

}
