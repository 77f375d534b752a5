/*
 * Turns one paid ad impression into an attribution record and a rise of the stored revenue totals.
 * ReportAdRevenue reads the ad's response and value, builds one parameter set, and starts
 * SendAdRevenueEvent as a task it doesn't wait for. On the Amazon store the same parameters also
 * go out as an event. AddToRevenueTotals then raises the totals in Platform and mirrors them into
 * user properties. A cap touches just the task's own copy of the revenue, so the parameters and
 * the totals keep the full amount.
 */
#include "platform/ads/admob/AdRevenue.h"

#include "engine/sdk/AppsFlyerSdk.h"
#include "platform/ads/PromotionLog.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/sdk/AppsFlyerAdRevenueHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper, Q7NPlatform::AnalyticsBase::ANALYTICS_TYPE;

/// What the publisher has priced himself counts only up to the servers' cap.
static Task<> SendAdRevenueEvent(GoogleMobileAds::PrecisionType precisionType, AdType adType, float revenue, std::string networkName,
                                 std::string currencyCode, AppsFlyerSdk::Values additionalParameters)
{
    constexpr int googleAdMob = 1; // among the attribution service's mediation networks
    // The cap is per thousand impressions, hence the division: a cap of 5 lets one impression
    // count for 0.005 at most. Without a cap, or with another precision, the revenue passes
    // unchanged. The wait can outlast the caller, which is why the arguments are taken by value.
    if (precisionType == GoogleMobileAds::PrecisionType::PublisherProvided)
        if (const std::optional<double> cap = co_await AppsFlyerSDK::AppsFlyerAdRevenueHelper::GetECPMCap(NameOf(adType)))
            revenue = std::min(revenue, float(*cap) / 1000);
    AppsFlyerSdk::Get().LogAdRevenue({networkName, googleAdMob, currencyCode, ShortDouble(revenue)}, additionalParameters);
}

static void AddToRevenueTotals(AdType adType, float revenue)
{
    // Each total is stored first and then read back, so the property carries the new sum and not
    // the increment.
    Platform::SetIAARevenue(Platform::IAARevenue() + revenue);
    AnalyticsHelper::SetUserProperty(Platform::IAA_REVENUE_KEY, fmt::to_string(Platform::IAARevenue()));
    Platform::SetLTV(Platform::LTV() + revenue);
    AnalyticsHelper::SetUserProperty(Platform::LTV_KEY, fmt::to_string(Platform::LTV()));
    // Video ads go on to raise a count and a revenue of their own; other types stop after the
    // first two totals.
    if (adType != AdType::VIDEO) return;
    Platform::SetIAARewardImp(Platform::IAARewardImp() + 1);
    AnalyticsHelper::SetUserProperty(Platform::IAA_REWARD_IMP_KEY, fmt::to_string(Platform::IAARewardImp()));
    Platform::SetIAARewardRevenue(Platform::IAARewardRevenue() + revenue);
    AnalyticsHelper::SetUserProperty(Platform::IAA_REWARD_REVENUE_KEY, fmt::to_string(Platform::IAARewardRevenue()));
}

void ReportAdRevenue(const PaidUnit& unit, const std::optional<GoogleMobileAds::AdValue>& adValue)
{
    const auto resInfo = unit.ad ? unit.ad->GetResponseInfo() : std::nullopt;
    Assertion::Check(resInfo.has_value(), unit.className + "] OnAdPaid : resInfo is null");
    Assertion::Check(adValue.has_value(), unit.className + "] OnAdPaid : adValue is null");
    // If the checks above return, empty defaults stand in, and missing texts become "unknown".
    const auto response = resInfo.value_or(GoogleMobileAds::ResponseInfo());
    const auto value = adValue.value_or(GoogleMobileAds::AdValue());
    const std::string currency = value.CurrencyCode.value_or("unknown"),
                      networkName = response.mediationAdapterClassName.value_or("unknown");
    // Micros to whole units: 12500 becomes 0.0125.
    const float revenue = float(value.Value) * 0.000001f;

    Q7NLogger::Log("{} received with ad value (in micros): {}, precision: {}, currency: {} from ad network adapter {}", unit.heading,
                   value.Value, NameOf(value.Precision), currency, networkName);
    AppsFlyerSdk::Values parameters;
    parameters["ad_status"] = "ilrd";
    parameters["ad_unit_network_name"] = networkName;
    parameters["ad_unit_precision"] = NameOf(value.Precision);
    parameters["mediation"] = "admob";
    parameters["ad_unit_format"] = NameOf(unit.adType);
    parameters["ad_imp_id"] = response.responseId.value_or("unknown");
    parameters["af_revenue"] = "0";
    parameters["imp_level_revenue"] = fmt::format("{:.7g}", revenue);
    parameters["af_currency"] = currency;
    SendAdRevenueEvent(value.Precision, unit.adType, revenue, networkName, currency, parameters).Start();
    if (Q7NPlatform::Core::ApplicationUtil::IsRuntimeAmazonStore())
        AnalyticsHelper::LogEvent("impression", ANALYTICS_TYPE::APPSFLYER, parameters);
    AddToRevenueTotals(unit.adType, revenue);
}

}
