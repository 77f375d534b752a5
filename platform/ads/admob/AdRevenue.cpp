#include "platform/ads/admob/AdRevenue.h"

#include "platform/ads/PromotionLog.h"
#include "platform/core/Platform.h"

namespace Vorteq::Promotion
{

using namespace Engine;

static void AddToRevenueTotals(AdType adType, float revenue)
{
    Platform::SetIAARevenue(Platform::IAARevenue() + revenue);
    Platform::SetLTV(Platform::LTV() + revenue);
    if (adType != AdType::VIDEO) return;
    Platform::SetIAARewardImp(Platform::IAARewardImp() + 1);
    Platform::SetIAARewardRevenue(Platform::IAARewardRevenue() + revenue);
}

void ReportAdRevenue(const PaidUnit& unit, const std::optional<GoogleMobileAds::AdValue>& adValue)
{
    const auto resInfo = unit.ad ? unit.ad->GetResponseInfo() : std::nullopt;
    Assertion::Check(resInfo.has_value(), unit.className + "] OnAdPaid : resInfo is null");
    Assertion::Check(adValue.has_value(), unit.className + "] OnAdPaid : adValue is null");
    const auto response = resInfo.value_or(GoogleMobileAds::ResponseInfo());
    const auto value = adValue.value_or(GoogleMobileAds::AdValue());
    const std::string currency = value.CurrencyCode.value_or("unknown"),
                      networkName = response.mediationAdapterClassName.value_or("unknown");
    const float revenue = float(value.Value) * 0.000001f;

    Q7NLogger::Log("{} received with ad value (in micros): {}, precision: {}, currency: {} from ad network adapter {}", unit.heading,
                   value.Value, NameOf(value.Precision), currency, networkName);
    AddToRevenueTotals(unit.adType, revenue);
}

}
