// What the ad manager learns from the device and from the servers.
#include "engine/device/AndroidBridge.h"
#include "engine/device/GraphicsChip.h"
#include "engine/store/Store.h"
#include "foundation/logging/CrashlyticsInitializer.h"
#include "platform/ads/AdManager.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/help/Help.h"
#include "platform/remote_config/Q7KXRemoteConfig.h"

using namespace Engine;
using Q7NPlatform::Core::ApplicationUtil;

/// A question to the device, whose failure is only worth a warning.
template <class T, class Probe> static T AskTheDevice(std::string_view warning, T otherwise, Probe probe)
{
    // T is taken from the fallback, so the probe's answer must convert to the fallback's type.
    // Only exceptions derived from std::exception end in the fallback; anything else still leaves
    // this function.
    try
    {
        return probe();
    }
    catch (const std::exception& error)
    {
        Q7NPlatform::Diagnostics::Q7NLogger::LogWarning("{}{}", warning, error.what());
        return otherwise;
    }
}

bool AdManager::IsASTCSupported()
{
    // One supported block size is enough, so true does not promise any particular size: a chip
    // that takes only 4 passes as well as one that takes them all.
    return std::ranges::any_of(std::array{4, 5, 6, 8, 10, 12}, [](int block) { return GraphicsChip::Get().SupportsAstc(block); });
}

std::string AdManager::GetWebViewVersion()
{
    if (ApplicationUtil::IsRuntimeAmazonStore()) return "amazon not supported";
    // A failed question and an empty answer both arrive here as an empty string, so the caller
    // gets "unknown" in either case and never an empty version.
    const std::string version = AskTheDevice("[WebView] GetWebViewVersion Error while checking: ", std::string(),
                                             [] { return AndroidPlugin::Get().GetWebViewVersion(); });
    return version.empty() ? "unknown" : version;
}

bool AdManager::IsAndroid10OrLower()
{
    return AskTheDevice("[promotion] AdManager.IsAndroid10OrLower Error while checking: ", false, []
    {
        if (!ApplicationUtil::IsRuntimeAndroid()) return false;
        const int apiLevel = Vorteq::NativeInterface::GetAndroidAPILevel();
        Q7NLogger::Log("[promotion] AdManager.IsAndroid10OrLower apiLevel:{0}", apiLevel);
        // API level 30 is Android 11, so 29 answers true and 30 answers false. False is also the
        // answer off Android and after a failure, so it does not prove a newer system.
        return apiLevel < 30;
    });
}

bool AdManager::IsLimitedDevice()
{
    return AskTheDevice("[promotion][exception] AdManager.IsLimitedDevice : ", false, []
    {
        if (!ApplicationUtil::IsRuntimeGoogleStore()) return false;
        // A memory size of 0 or less counts as not known and leaves the decision to the Android
        // version alone.
        return (SystemMemorySize() > 0 && SystemMemorySize() < LOW_MEMORY_THRESHOLD) || IsAndroid10OrLower();
    });
}

bool AdManager::IsLowMemory(std::string& memoryStr)
{
    // Written before the question, so that the caller has a text to show even when the probe
    // throws before it reaches the number.
    memoryStr = "unknown size";
    return AskTheDevice("[promotion][exception] AdManager.IsLowMemory : ", false, [&]
    {
        const float available = Vorteq::NativeInterface::GetAvailableMemoryByMegabytes();
        memoryStr = fmt::to_string(available);
        return available > 0 && available < RUNTIME_LOW_MEMORY_THRESHOLD;
    });
}

int AdManager::SystemMemorySize()
{
    // Asked once and kept for the life of the process. If the question throws, the static stays
    // uninitialised and the next call asks again.
    static const int systemMemorySize = Phone::Get().SystemMemory();
    return systemMemorySize;
}

void AdManager::SetCustomKeyToHelpshift(const std::string& key, const std::string& value)
{
    Q7NPlatform::Help::SetCustomMetaData(key, value);
}

void AdManager::SetFirebaseCustomKey(const std::string& key, const std::string& value)
{
    using namespace Q7NPlatform::Diagnostics;
    // The inner lambda copies key and value, because it may run after this method has returned and
    // the caller's strings are gone.
    Guard([&] { CrashlyticsInitializer::InvokeWithInitSafety([=](ICrashlytics& reports) { reports.SetCustomKey(key, value); }); });
}

int AdManager::InterstitialTriggerLevel() const
{
    const bool isVorteq = Vorteq::PlatformContext::ConfigurationTable().pubid == "vorteq";
    // The default is only handed back, not stored, so it keeps following the pubid until
    // SetInterstitialTriggerLevel writes a value.
    return Store::Main().GetInt(InterstitialTriggerLevelKey,
                                isVorteq ? DefaultVorteqInterstitialTriggerLevel : DefaultQ7NInterstitialTriggerLevel);
}

void AdManager::SetInterstitialTriggerLevel(int value) { Store::Main().SetInt(InterstitialTriggerLevelKey, value); }

bool AdManager::IsReached(int currentLevel) const
{
    // The trigger level itself counts as reached: with a trigger of 10, level 9 answers false and
    // level 10 true.
    return Guard([&] { return currentLevel >= InterstitialTriggerLevel(); });
}

int AdManager::RewardDailyLimit() const
{
    // -1 stands for "nothing stored". A limit stored through SetRewardDailyLimit, for instance by
    // GetRemotePromotion, therefore wins over the one that the ad configuration supplied.
    const int stored = Store::Main().GetInt(RewardDailyLimitKey, -1);
    return stored == -1 ? AdconfigRewardDailyLimit : stored;
}

void AdManager::SetRewardDailyLimit(int value) { Store::Main().SetInt(RewardDailyLimitKey, value); }

Task<> AdManager::WillChangeMediationAsync()
{
    auto& remote = Q7NPlatform::RemoteConfig::Q7KXRemoteConfig::GetInstance();
    // A value that already came from the server is used without another fetch. The value is read
    // again afterwards, since the fetch may have replaced it.
    if (remote.GetValue(RemotePromotionKey).Source != Q7NPlatform::RemoteConfig::ValueSource::RemoteValue)
        co_await remote.FetchAndActivateAsync(TimeSpan());
    GetRemotePromotion(remote.GetValue(RemotePromotionKey).StringValue);
}

void AdManager::GetRemotePromotion(const std::string& promotionJson)
{
    const auto say = [](std::string_view text) { Q7NLogger::Log("AdManager :: GetRemotePromotion :: {}", text); };
    const auto sayOf = [&](std::string_view name, bool isChanged, int value)
    { say(fmt::format("{} {}Changed by Remote Config: {}", name, isChanged ? "" : "not ", value)); };

    if (promotionJson.empty()) return say("Remote Promotion JSON is empty");
    if (!Q7NPlatform::Json::JsonValidator::Validate(promotionJson)) return;
    try
    {
        // Reading is finished before either setter runs, so JSON that cannot be read leaves both
        // stored values as they were.
        const auto promotion = Q7NPlatform::Q7KXConfig::JsonConverter::Read<Vorteq::Promotion::RemotePromotion>(promotionJson);
        say("Deserialized Remote Promotion from Remote Config: " + promotion.ToString());
        // 0 means "not given" and keeps the present value, so 0 cannot be set from remote. The log
        // line comes after the setter because it reports the value now in force: a trigger level
        // of 5 with a limit of 0 stores 5, then logs the limit as not changed.
        if (promotion.interstitialTriggerLevel != 0) SetInterstitialTriggerLevel(promotion.interstitialTriggerLevel);
        sayOf("Interstitial Trigger Level", promotion.interstitialTriggerLevel != 0, InterstitialTriggerLevel());
        if (promotion.rewardDailyLimit != 0) SetRewardDailyLimit(promotion.rewardDailyLimit);
        sayOf("Reward Daily Limit", promotion.rewardDailyLimit != 0, RewardDailyLimit());
    }
    catch (const JsonError& error)
    {
        Assertion::Check(false, fmt::format("AdManager :: GetRemotePromotion :: Promotion Setting ::  Exception : {}", error.what()));
    }
}
