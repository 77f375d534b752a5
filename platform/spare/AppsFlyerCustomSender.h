#pragma once

#include "platform/analytics/core/EventParameters.h"

/// Reports impressions and clicks of promotions for other apps that are paid by the install, without the SDK.
/// The caller names "appid", "af_siteid", "af_ad", "af_cost_value" and "c"; publisher and cost model are written into his map.
class AppsFlyerCustomSender
{
public:
    using Parameters = Q7NPlatform::AnalyticsBase::StringMap;

    /// False when a key is missing. Nobody waits for the answer.
    static bool SendCPImpressionEvent(Parameters& ps);
    static bool SendCPClickEvent(Parameters& ps);
    static bool ValidateParameters(const Parameters& param);

private:
    static bool Send(Parameters& ps, bool isImpression);
    static Engine::Task<> SendEventLog(std::string URL, std::string param);
};
