/*
 * Counts failed videos and answers each with a plain notice and a log entry, or with the sorry
 * gift. The count lives in memory, the gift's date is saved.
 */
#include "game/economy/ads/RewardAdFailController.h"

#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/economy/ads/RewardAdFailPopups.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "platform/ads/AdManager.h"

bool RewardAdFailController::IsRewarded() { return LastRewardAdFailDate() == PlayerPrefsHelper::Today(); }
void RewardAdFailController::SetRewardedToday() { LastRewardAdFailDate = PlayerPrefsHelper::Today(); }

void RewardAdFailController::ShowAdFailPopup(const std::string& zone)
{
    ++rewardAdFailedCount;
    // The first failure makes the count 1 and shows the plain popup; the second makes it 2 and
    // offers the gift. Later ones offer it again until today's date is stored.
    if (!IsRewarded() && rewardAdFailedCount >= AdFailRewardPopupOpenCount)
        return PopupUtility::Show<RewardAdFailSorryPopup>(zone, [](Nothing)
        {
            if (PopupUtility::IsOpening<HeartPurchasePopup>()) PopupUtility::Close<HeartPurchasePopup>();
        });
    PopupUtility::Show<RewardAdFailPopup>();
    SendAdFailLog(zone);
}

void RewardAdFailController::SendAdFailLog(const std::string& zone) const
{
    const Ptr<AdManager> ads = AdManager::Instance();
    // Left empty when there is no manager or video object to ask, which the log can tell from a
    // plain false.
    std::optional<bool> isPossible, isLoaded;
    if (ads) isPossible = ads->IsPossibleToShowVideo();
    if (ads && ads->VideoInst()) isLoaded = ads->VideoInst()->IsLoaded();
    LogHelper::SendCustomLog("reward_ad_failed", {fmt::format("{}_{}_ad_showfail", zone, rewardAdFailedCount), Director::IsNetworkOK(),
                                                  bool(ads), isPossible, isLoaded});
}
