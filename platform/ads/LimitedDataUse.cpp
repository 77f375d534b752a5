/*
 * Sets the LDU option on the Facebook SDK and on the audience network before the first scene, each
 * behind its own stored key. The Facebook part is a task that waits for the SDK to be initialized,
 * while the other runs straight through. The presence of a key ends the work at once, whatever its
 * value.
 */
#include "platform/ads/LimitedDataUse.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/sdk/AudienceNetwork.h"
#include "engine/sdk/FacebookSdk.h"
#include "engine/store/Store.h"

using namespace Engine;
using Q7NPlatform::FacebookSDK::AdSettings, Q7NPlatform::FacebookSDK::FacebookInitializer;
using Q7NPlatform::PromotionAdMob::AudienceNetwork::AdSettingSender;

static const AtStart limitsFacebook(StartStage::BeforeFirstScene, [] { FacebookInitializer::BeforeSceneLoad().Start(); });
static const AtStart limitsTheAudienceNetwork(StartStage::BeforeFirstScene, AdSettingSender::BeforeSceneLoad);

Task<> FacebookInitializer::BeforeSceneLoad()
{
    if (Engine::Store::Main().HasKey(FacebookLduFlagEnabledKey)) co_return Log::Info("FacebookSDK LDU already enabled");
    if (!FacebookSdk::Get().IsInitialized())
    {
        Log::Info("FacebookSDK ready for FB.Init");
        // Nothing in this task starts the SDK. If the program ends during the wait, no key has
        // been written and the next launch tries again.
        co_await Frame.Until([] { return FacebookSdk::Get().IsInitialized(); });
    }
    FacebookSdk::Get().SetDataProcessingOptions({"LDU"}, 0, 0);
    Engine::Store::Main().SetInt(FacebookLduFlagEnabledKey, 1);
    Log::Info("FacebookSDK LDU enabled");
}

Task<> FacebookInitializer::Initialize()
{
    // ActivateApp needs a started SDK, so a failed Init has to throw here before that call is
    // reached.
    if (!FacebookSdk::Get().IsInitialized()) co_await FacebookSdk::Get().Init().OrThrow();
    FacebookSdk::Get().ActivateApp();
}

void AdSettings::SetDataProcessingOptions(const std::vector<std::string>& dataProcessingOptions)
{
    Guard([&] { Engine::AudienceNetwork::Get().setDataProcessingOptions(dataProcessingOptions); });
}

void AdSettings::SetDataProcessingOptions(const std::vector<std::string>& dataProcessingOptions, int country, int state)
{
    Guard([&] { Engine::AudienceNetwork::Get().setDataProcessingOptions(dataProcessingOptions, country, state); });
}

void AdSettingSender::BeforeSceneLoad()
{
    if (Engine::Store::Main().HasKey(AudienceNetworkLduFlagEnabledKey)) return Log::Info("Promotion LDU already enabled");
    AdSettings::SetDataProcessingOptions({"LDU"}, 0, 0);
    Engine::Store::Main().SetInt(AudienceNetworkLduFlagEnabledKey, 1);
    Log::Info("Promotion LDU enabled");
}
