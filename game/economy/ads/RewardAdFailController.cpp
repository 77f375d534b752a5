#include "game/economy/ads/RewardAdFailController.h"

#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/ads/RewardAdFailPopups.h"
#include "game/economy/lives/HeartPurchasePopup.h"

using namespace Engine;

DateTime RewardAdFailController::LastRewardAdFailDate() { return PlayerPrefsHelper::GetDateTime(LastRewardAdFailDateKey); }
bool RewardAdFailController::IsRewarded() { return LastRewardAdFailDate() == PlayerPrefsHelper::Today(); }
void RewardAdFailController::SetRewardedToday() { PlayerPrefsHelper::SetDateTime(LastRewardAdFailDateKey, PlayerPrefsHelper::Today()); }

void RewardAdFailController::ShowAdFailPopup(const std::string& zone)
{
    ++rewardAdFailedCount;
    if (!IsRewarded() && rewardAdFailedCount >= AdFailRewardPopupOpenCount)
        return PopupUtility::Show<RewardAdFailSorryPopup>(zone, [](Nothing) { OnReceiveReward(); });
    PopupUtility::Show<RewardAdFailPopup>();
}

void RewardAdFailController::OnReceiveReward()
{
    if (PopupUtility::IsOpening<HeartPurchasePopup>()) PopupUtility::Close<HeartPurchasePopup>();
    SetRewardedToday();
}
