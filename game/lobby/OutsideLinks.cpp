/*
 * Opens a web address outside the game, after having one interstitial advertisement skipped.
 */
#include "game/lobby/OutsideLinks.h"

#include "engine/device/Phone.h"
#include "game/Prelude.h"
#include "platform/ads/AdManager.h"

void OutsideLinks::Open(const std::string& url)
{
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    Phone::Get().OpenURL(url);
}
