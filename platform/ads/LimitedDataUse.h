#pragma once

#include "engine/core/Task.h"

#include <string>
#include <vector>

// Two outside SDKs are told to limit their use of data: for every player alike, once for each installation.

namespace Q7NPlatform::FacebookSDK
{

struct FacebookInitializer
{
    static constexpr std::string_view FacebookLduFlagEnabledKey = "Q7NPlatform_FacebookLduFlagEnabled";
    static Engine::Task<> BeforeSceneLoad(); // waits until somebody has started the SDK
    static Engine::Task<> Initialize();
};

/// Of the audience network. A failure is logged.
struct AdSettings
{
    static void SetDataProcessingOptions(const std::vector<std::string>& dataProcessingOptions);
    static void SetDataProcessingOptions(const std::vector<std::string>& dataProcessingOptions, int country, int state);
};

}

namespace Q7NPlatform::PromotionAdMob::AudienceNetwork
{

struct AdSettingSender
{
    static constexpr std::string_view AudienceNetworkLduFlagEnabledKey = "Q7NPlatform_AudienceNetworkLduFlagEnabled";
    static void BeforeSceneLoad();
};

}
