// Firebase and the attribution SDK. What the real ones would upload goes into the Journal.
#include "engine/core/Clock.h"
#include "engine/sdk/AppsFlyerSdk.h"
#include "engine/sdk/FirebaseSdk.h"
#include "engine/store/Folders.h"
#include "foundation/logging/CrashlyticsInitializer.h"
#include "sandbox/Command.h"
#include "sandbox/Journal.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

/// The same for a phone from run to run.
std::string IdOfThisPhone(std::string_view kind, size_t length)
{
    // One hash gives 16 hex digits, so the loop appends until there are enough and the last line
    // cuts the rest: a length of 24 takes two rounds (32 digits), 150 takes ten (160). The id so
    // far goes into the next hash, or the blocks would repeat. The data folder is part of the
    // text, so two sandboxes with different folders are two phones.
    std::string id;
    while (id.size() < length)
        id += fmt::format("{:016x}", std::hash<std::string>()(fmt::format("{}{}{}", Folders::Data().string(), kind, id)));
    return id.substr(0, length);
}

class StandInFirebaseApp final : public FirebaseApp
{
    void CreateDefaultInstance() override { Journal::Add(Journal::Firebase, "(start)"); }
    void Dispose() override { Journal::Add(Journal::Firebase, "(end)"); }
};

// Events, user id and properties go through Collect, which drops them while collection is off. The
// switch itself and the consent are written straight to the Journal, so they show up even then.
class StandInFirebaseAnalytics final : public FirebaseAnalytics
{
    using Text = const std::string&;

    void LogEvent(Text name, const std::vector<Parameter>& parameters) override
    {
        JsonObject values;
        // A parameter's value is a variant; the visitor stores whichever type it holds, so numbers
        // stay numbers in the Journal. If a key comes twice, the later value wins.
        for (const auto& [key, value] : parameters) std::visit([&](const auto& held) { values[key] = held; }, value);
        Collect(name, values);
    }
    void SetUserId(Text id) override { Collect("(user)", {{"id", id}}); }
    void SetUserProperty(Text key, Text value) override { Collect("(property)", {{key, value}}); }
    void SetAnalyticsCollectionEnabled(bool enabled) override
    {
        isCollecting = enabled;
        Journal::Add(Journal::Firebase, "(collection)", {{"enabled", enabled}});
    }
    void SetConsent(const std::map<ConsentType, ConsentStatus>& consent) override
    {
        static constexpr const char* names[] = {"ad_storage", "ad_user_data", "ad_personalization", "analytics_storage"};
        JsonObject values;
        // The enum's number is the index into names, so the list has to follow the order of
        // ConsentType. A status other than Granted is written as false.
        for (const auto& [type, status] : consent) values[names[int(type)]] = status == ConsentStatus::Granted;
        Journal::Add(Journal::Firebase, "(consent)", values);
    }
    Task<std::string> GetAnalyticsInstanceId() override
    {
        co_await Frame.Next();
        co_return IdOfThisPhone("instance", 32);
    }

    void Collect(std::string_view what, const JsonObject& values) const
    {
        if (isCollecting) Journal::Add(Journal::Firebase, what, values);
    }

    bool isCollecting = true;
};

// Turns changes of two settings into incoming messages, and hands out a token that is the same
// whether it is asked for by GetToken or announced by Register.
class StandInFirebaseMessaging final : public FirebaseMessaging
{
public:
    StandInFirebaseMessaging()
    {
        // The object subscriber serves as the key of this subscription. An empty value is skipped,
        // so clearing a setting sends no message.
        Settings::OnChanged.Add(*subscriber, [this](const std::string& name)
        {
            if (name == "firebase-message" && !Settings::Get(name).empty())
                MessageReceived({Message::Notification{"Sandbox", Settings::Get(name)}});
            // This one has data and no notification, unlike the message above, so the receiver has
            // to tell it by its origin.
            if (name == "support-answer" && !Settings::Get(name).empty())
                MessageReceived({.Data = {{"origin", "helpshift"}, {"alert", Settings::Get(name)}}});
        });
    }

private:
    void SetTokenRegistrationOnInitEnabled(bool enabled) override
    {
        // Switching it off does nothing here. Offline, the request is dropped and not repeated
        // later: the game gets its TokenReceived only from another call made while online.
        if (enabled && !Settings::IsOffline()) Register().Start();
    }
    Task<std::string> GetToken() override
    {
        co_await Frame.Next();
        // The network is looked at after the wait, so what counts is the setting at the time of
        // the answer.
        if (Settings::IsOffline()) throw std::runtime_error("SERVICE_NOT_AVAILABLE");
        co_return Token();
    }

    static std::string Token() { return IdOfThisPhone("token", 150); }
    Task<> Register()
    {
        // The wait lets the caller return first, so TokenReceived does not fire in the middle of
        // its call.
        co_await Frame.Frames(2);
        TokenReceived(Token());
    }

    Ref<Object> subscriber = New<Object>();
};

class StandInFirebaseRemoteConfig final : public FirebaseRemoteConfig
{
    Task<> SetDefaults(std::map<std::string, std::string> values) override
    {
        defaults = std::move(values);
        co_await Frame.Next();
    }
    Task<> Fetch(TimeSpan) override
    {
        co_await Frame.Next();
        // The result is stored before the throw, so that Info can tell of the failure to whoever
        // catches it. The values themselves are not loaded here: GetValue reads them from the
        // settings.
        info = Settings::IsOffline() ? ConfigInfo{FetchStatus::Failure, FailureReason::Error} : ConfigInfo{FetchStatus::Success};
        if (Settings::IsOffline()) throw std::runtime_error("no network");
    }
    ConfigInfo Info() override { return info; }
    Task<> Activate() override { co_await Frame.Next(); }
    // A setting made by the command firebase-config goes before the default, and it counts at
    // once, without Fetch or Activate. A key that has no default gets an empty one.
    std::string GetValue(const std::string& key) override { return Settings::Get("firebase-config." + key, defaults[key]); }

    std::map<std::string, std::string> defaults;
    ConfigInfo info;
};

class StandInCrashlytics final : public Q7NPlatform::Diagnostics::ICrashlytics
{
    void SetUserId(const std::string& id) override { Journal::Add(Journal::Crashes, "user", {{"id", id}}); }
    void SetCustomKey(const std::string& key, const std::string& value) override { Journal::Add(Journal::Crashes, "key", {{key, value}}); }
    void Log(const std::string& text) override { Journal::Add(Journal::Crashes, "log", {{"text", text}}); }
    void LogException(const std::exception_ptr& failure) override
    {
        Journal::Add(Journal::Crashes, "failure", {{"text", Describe(failure)}});
    }
};

// InitSdk has to come before StartSdk, since it supplies both the app id that Collect asks for and
// the listener that is told of the conversion.
class StandInAppsFlyer final : public AppsFlyerSdk
{
    using Text = const std::string&;

    void InitSdk(Text devKey, Text appId, ConversionListener value) override
    {
        listener = std::move(value);
        // An empty key leaves app empty, and Collect then drops whatever comes.
        app = devKey.empty() ? "" : appId;
    }
    void EnableTcfDataCollection(bool) override {}
    void StartSdk() override
    {
        Collect("(start)", {{"app", app}});
        if (listener) TellConversion(listener).Start();
    }
    void StopSdk(bool value) override
    {
        // The entry has to be written before the flag is set, or Collect would drop it. A second
        // stop leaves no entry for the same reason, and resuming with false leaves none either.
        if (value) Collect("(stop)", {});
        isStopped = value;
    }
    std::string GetAppsFlyerId() override { return id; }
    // The Journal gets the length of the token, not the token.
    void UpdateServerUninstallToken(Text token) override { Collect("(uninstall-token)", {{"length", token.size()}}); }
    void SendEvent(Text name, const Values& values) override { Collect(name, With({}, values)); }
    void LogAdRevenue(const AdRevenue& ad, const Values& additional) override
    {
        Collect("(ad-revenue)", With({{"network", ad.monetizationNetwork},
                                      {"mediationNetwork", ad.mediationNetwork},
                                      {"currency", ad.currencyCode},
                                      {"revenue", ad.revenue}},
                                     additional));
    }
    void DebugLog(Text method, Text text) override { Collect("(debug)", {{method, text}}); }

    static JsonObject With(JsonObject object, const Values& values)
    {
        // The additional values are written last, so one named "currency", for example, replaces
        // the field of the ad.
        for (const auto& [key, value] : values) object[key] = value;
        return object;
    }
    // Static, with the listener passed by value: the half second of waiting does not depend on
    // this object or on what a later InitSdk puts into the field.
    static Task<> TellConversion(ConversionListener to)
    {
        co_await Frame.Delay(0.5);
        if (Settings::IsOffline()) to("onConversionDataFail", "no network");
        else to("onConversionDataSuccess", R"({"af_status":"Organic"})");
    }
    /// Without its keys the SDK has nowhere to send to.
    void Collect(std::string_view what, const JsonObject& values) const
    {
        if (!app.empty() && !isStopped) Journal::Add(Journal::Attribution, what, values);
    }

    std::string app, id = IdOfThisPhone("attribution", 24);
    ConversionListener listener;
    bool isStopped = false;
};

const Part standInAnalytics([]
{
    Service<FirebaseApp>::Install(std::make_shared<StandInFirebaseApp>());
    Service<FirebaseAnalytics>::Install(std::make_shared<StandInFirebaseAnalytics>());
    Service<FirebaseMessaging>::Install(std::make_shared<StandInFirebaseMessaging>());
    Service<FirebaseRemoteConfig>::Install(std::make_shared<StandInFirebaseRemoteConfig>());
    Service<Q7NPlatform::Diagnostics::ICrashlytics>::Install(std::make_shared<StandInCrashlytics>());
    Service<AppsFlyerSdk>::Install(std::make_shared<StandInAppsFlyer>());
});

// Writes the setting that GetValue looks up first. "firebase-config sale 1" answers "sale = 1";
// without a value an empty text is stored and the answer is "sale is not served".
const Command firebaseConfigCommand("firebase-config", "NAME [VALUE]", "sets a remote value of Firebase, or takes it away",
                                    [](const Words& words)
{
    Settings::Set("firebase-config." + words[0], words.size() > 1 ? words[1] : "");
    return words.size() > 1 ? words[0] + " = " + words[1] : words[0] + " is not served";
});

const Command firebaseMessageCommand("firebase-message", "TEXT", "sends a message to the games that are running", [](const Words& words)
{
    // The message travels through the setting: the handler in StandInFirebaseMessaging sees the
    // change and raises MessageReceived. "sent" means that the setting was written, not that a
    // game has heard it.
    Settings::Set("firebase-message", words[0]);
    return "sent";
});

}

}
