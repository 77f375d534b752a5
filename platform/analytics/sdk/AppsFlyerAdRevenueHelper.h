#pragma once

#include "engine/core/Task.h"

namespace AppsFlyerSDK
{

struct AppsFlyerAdRevenueHelper
{
    static constexpr double TimeoutSeconds = 5;

    /// The most that a thousand ads of this type can bring in here, as the server has it. Nothing when it does not say.
    static Engine::Task<std::optional<double>> GetECPMCap(std::string adType);
};

}
