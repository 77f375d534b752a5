// Firebase's services besides storage and database, which are in FirebaseDataSdk.h, as is the check of its dependencies.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/device/Service.h"

#include <map>
#include <variant>

namespace Engine
{

// The other services stand on the default app, so creating it and disposing of it are calls of
// their own.
class FirebaseApp
{
public:
    static FirebaseApp& Get() { return Service<FirebaseApp>::Get(); }
    virtual ~FirebaseApp() = default;

    virtual void CreateDefaultInstance() = 0;
    virtual void Dispose() = 0;
};

class FirebaseAnalytics
{
public:
    static FirebaseAnalytics& Get() { return Service<FirebaseAnalytics>::Get(); }
    virtual ~FirebaseAnalytics() = default;

    using Parameter = std::pair<std::string, std::variant<std::string, double>>;
    enum class ConsentType { AdStorage, AdUserData, AdPersonalization, AnalyticsStorage };
    enum class ConsentStatus { Granted, Denied };

    // A parameter is a text or a double, so a count goes as a double too. The vector keeps their
    // order and would let a name occur twice.
    virtual void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& key, const std::string& value) = 0;
    virtual void SetAnalyticsCollectionEnabled(bool enabled) = 0;
    virtual void SetConsent(const std::map<ConsentType, ConsentStatus>& consent) = 0;
    virtual Task<std::string> GetAnalyticsInstanceId() = 0;
};

class FirebaseMessaging
{
public:
    static FirebaseMessaging& Get() { return Service<FirebaseMessaging>::Get(); }
    virtual ~FirebaseMessaging() = default;

    // A message need not show anything: without a notification it carries only Data.
    struct Message
    {
        struct Notification
        {
            std::string Title, Body;
        };
        std::optional<Notification> notification;
        std::map<std::string, std::string> Data;
    };

    Event<std::string> TokenReceived;
    // Handlers get a reference, so one that needs the message later must copy it.
    Event<const Message&> MessageReceived;

    virtual void SetTokenRegistrationOnInitEnabled(bool enabled) = 0;
    virtual Task<std::string> GetToken() = 0;
};

// Fetched values are not seen at once: Fetch brings them, Activate puts them in force, and
// GetValue then reads them, or the default where the service has none.
class FirebaseRemoteConfig
{
public:
    static FirebaseRemoteConfig& Get() { return Service<FirebaseRemoteConfig>::Get(); }
    virtual ~FirebaseRemoteConfig() = default;

    enum class FetchStatus { Success, Failure, Pending };
    enum class FailureReason { Invalid, Throttled, Error };
    struct ConfigInfo
    {
        FetchStatus LastFetchStatus = FetchStatus::Pending;
        // Tells something only while LastFetchStatus is Failure; Invalid is just what it starts
        // with.
        FailureReason LastFetchFailureReason = FailureReason::Invalid;
        DateTime ThrottledEndTime;
    };

    virtual Task<> SetDefaults(std::map<std::string, std::string> defaults) = 0;
    // Values younger than cacheExpiration are not fetched again, so zero asks the server each
    // time.
    virtual Task<> Fetch(TimeSpan cacheExpiration) = 0; // may fail, or be cancelled
    virtual ConfigInfo Info() = 0;
    virtual Task<> Activate() = 0;
    virtual std::string GetValue(const std::string& key) = 0;
};

}
