#pragma once

#include "engine/sdk/MobileAds.h"
#include "platform/ads/AdTypes.h"

namespace Vorteq::Promotion
{

/// What a unit says of itself when it reports a paid impression.
struct PaidUnit
{
    AdType adType;
    std::string className, heading; // the heading begins its line in the log
    Engine::Ptr<GoogleMobileAds::Ad> ad;
};

/// Tells attribution and analytics what an impression has earned, and adds it to the player's totals.
void ReportAdRevenue(const PaidUnit& unit, const std::optional<GoogleMobileAds::AdValue>& adValue);

}
