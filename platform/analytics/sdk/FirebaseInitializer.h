#pragma once

#include "engine/sdk/FirebaseSdk.h"
#include "platform/consent/ump/UmpHelper.h"

namespace Q7NPlatform
{

NAMED_ENUM(FirebaseType, Mock, Implemented)

struct FirebaseHelper
{
    static constexpr const char* ImplementationType = "Implemented";
};

struct FirebaseMessageArgs
{
    std::string NotificationTitle, NotificationBody;
    std::map<std::string, std::string> Data;
};

/// Starts Firebase with the platform, tells it of the player's consent, and holds back the work that needs it.
/// Its start always ends, also when a step fails or the SDK stays silent.
class FirebaseInitializer
{
public:
    using ConsentStatus = Engine::FirebaseAnalytics::ConsentStatus;
    static constexpr double DependencyCheckSeconds = 10;

    static FirebaseType Type() { return type; }
    static bool FinishedCheckFirebase() { return finishedCheckFirebase; } // however it ended
    static bool CheckAndFixedFirebase() { return checkAndFixedFirebase; } // it can be used
    static const std::string& FirebaseDeviceToken() { return firebaseDeviceToken; }

    [[clang::no_destroy]] static inline Engine::Event<std::string> OnTokenReceived;
    [[clang::no_destroy]] static inline Engine::Event<const FirebaseMessageArgs&> OnMessageReceived;

    /// Now, or when the start has succeeded; never after it has failed. Waiting user properties go before the other work.
    static void InvokeWithInitSafety(std::function<void()> action);
    static void SetUserPropertyWithInitSafety(std::string key, std::string value);

    /// For all four kinds of consent, once the start has ended.
    static Engine::Task<> SetConsent(ConsentStatus status);
    static void OnChangeConsent(const Ump::UmpResult& result);
    static Engine::Task<std::string> GetAnalyticsInstanceIdAsync(); // empty when there is none

    /// Part of the start, before the first scene.
    static void BindEvents();
    static void Dispose();

private:
    using Actions = std::vector<std::function<void()>>;

    static Engine::Task<> Init();
    static Engine::Task<bool> CheckDependencies();
    static void OnSuccessInitialize();
    static void OnFailInitialize();
    static void InitAnalyticsCollectionEnabled();
    static void SafeInvoke(const std::function<void()>& action);
    static void PublishOnFinishInitEvents();

    static void Platform_OnShowPushPermission();
    static void RegisterForMessages();
    static void AskForNotificationsOnce();
    static void RegisterTokenIfNotExists();
    static Engine::Task<> SendDeviceTokenDaily();
    static void OnFIRTokenReceived(std::string token);
    static void OnFIRMessageReceived(const Engine::FirebaseMessaging::Message& message);
    static void ReportToken(const std::string& token);

    static inline FirebaseType type = FirebaseType::Mock;
    static inline bool checkAndFixedFirebase = false, finishedCheckFirebase = false;
    static inline std::string firebaseDeviceToken;
    [[clang::no_destroy]] static inline Actions SetUserPropertyAfterInit, OnFinishInitialize;
    [[clang::no_destroy]] static inline Engine::Ref<Engine::Object> messagingSubscriber;
};

}
