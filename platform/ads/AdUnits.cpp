/*
 * Builds banners, interstitials and videos through the creators that the networks have entered,
 * and connects the units to shared services. A network must have entered its creator before Create
 * is called, or the type counts as unknown. Close callbacks go on to the resolver for their kind
 * of ad, daily figures come from VideoLimitManager, and the default screen lock hands its calls to
 * the UI's ScreenLock.
 */
#include "platform/ads/AdUnits.h"

#include "platform/ads/ClosedCallbackSafeResolver.h"
#include "platform/ads/PromotionLog.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Vorteq::Promotion
{

using namespace Engine;

static bool AreUnitArgumentsGiven(const std::string& prefix, const std::string& stype, const std::string& key1)
{
    // The second check runs only if the first one passed, so a call that lacks both arguments
    // reports just stype.
    return Assertion::Check(!stype.empty(), prefix + "stype is null") && Assertion::Check(!key1.empty(), prefix + "key1 is null");
}

// No answers at all become null, which the Create methods report as an unknown type.
template <class Unit> static Ref<Unit> LastCreated(const std::vector<Ref<Unit>>& units) { return units.empty() ? nullptr : units.back(); }

Ref<Banner> Banner::Create(const std::string& stype, const std::string& key1, AdSize bannerSize, bool bannerOnBottom)
{
    if (!AreUnitArgumentsGiven("Fail - ", stype, key1)) return nullptr;
    // The creators take the position before the key and the size last, which is not the order of
    // Create's own parameters.
    const Ref<Banner> unit = LastCreated(CreateInstance.Answers(stype, bannerOnBottom, key1, bannerSize));
    if (!Assertion::Check(bool(unit), "Fail - UnknownType " + stype)) return nullptr;
    Banner& banner = *unit;
    // Set here as well, so the field is right even if the creator ignored the position it was
    // given.
    banner.bannerOnBottom = bannerOnBottom;
    Q7NLogger::Log("Banner :: {}] Banner.Create", ShortName(typeid(banner)));
    return unit;
}

Ref<Interstitial> Interstitial::Create(const std::string& stype, const std::string& key1, const PlacementIds& pID)
{
    if (!AreUnitArgumentsGiven("", stype, key1)) return nullptr;
    const Ref<Interstitial> unit = LastCreated(CreateInstance.Answers(stype, key1, pID));
    // The outcome of this check is not used: a missing unit is reported and still returned as
    // null, so the caller has to test for it.
    Assertion::Check(bool(unit), "Fail - UnknownType " + stype + " or key " + key1);
    return unit;
}

bool Interstitial::IsLoaded(const std::string& zone) const
{
    return Guard([&] { return IsLoadedImpl(zone); });
}

void Interstitial::RegisterClosedCallbackSafeResolver(CloseCallback callback, Result result, float delay)
{
    // The resolver is one object for all interstitials, so this arms it for the kind of ad and not
    // for a single unit.
    AdManagerInterstitialClosedCallbackSafeResolver::SetCallback(std::move(callback), result, delay);
}

Ref<Video> Video::Create(const std::string& stype, const std::string& key1, const PlacementIds& pID)
{
    if (!AreUnitArgumentsGiven("", stype, key1)) return nullptr;
    const Ref<Video> unit = LastCreated(CreateInstance.Answers(stype, key1, pID));
    if (!Assertion::Check(bool(unit), "Fail - UnknownType " + stype)) return nullptr;
    // Filled in only after the creator has run, so a network's constructor cannot count on it.
    unit->zoneId = key1;
    Q7NLogger::Log("Video :: {}:{}] Video.Create Done", stype, key1);
    return unit;
}

bool Video::IsLoaded() const
{
    return Guard([this] { return IsLoadedImpl(); });
}

void Video::RegisterClosedCallbackSafeResolver(CloseCallback callback, Result result, float delay)
{
    AdManagerVideoClosedCallbackSafeResolver::SetCallback(std::move(callback), result, delay);
}

AdShowStatusResult Video::StatusOfToday(AdShowStatus status)
{
    return Guard([&]
    {
        // The status is passed through as given and is not worked out from the counts;
        // IsVideoExposureLimitReached is what compares them.
        return AdShowStatusResult{VideoLimitManager::TodayVideoExposureCount(), VideoLimitManager::DailyAdViewLimit(), status,
                                  VideoLimitManager::GetTimeRemainingUntilMidnight()};
    });
}

void DefaultScreenLock::Lock(const std::string& displayMessage)
{
    Guard([&] { Q7NModule::Core::ScreenLock::Lock(displayMessage); });
}

void DefaultScreenLock::Unlock() { Guard(Q7NModule::Core::ScreenLock::Unlock); }

}
