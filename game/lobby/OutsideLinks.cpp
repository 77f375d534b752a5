#include "game/lobby/OutsideLinks.h"

#include "engine/device/Phone.h"
#include "platform/ads/AdManager.h"

void OutsideLinks::Open(const std::string& url)
{
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    Engine::Phone::Get().OpenURL(url);
}
