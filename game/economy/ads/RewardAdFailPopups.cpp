#include "game/economy/ads/RewardAdFailPopups.h"

#include "game/economy/ads/RewardAdFailController.h"
#include "game/rewards/RewardManager.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(RewardAdFailPopup)
REGISTER(RewardAdFailSorryPopup)

void RewardAdFailSorryPopup::Book()
{
    const RewardClaim gift{
        .rewards = {RewardAdFailController::AdFailSorryReward()}, .where = Param() + "_showfail", .isUploadedAtOnce = true};
    isBooked = isBooked || RewardManager::Claim(gift, RewardAdFailController::SetRewardedToday);
}

Task<> RewardAdFailSorryPopup::OnClaimReward()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        Book(); // if it could not be given before
        co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Common);
    }
    Close(); // also without a gift, or nobody could leave; the next failure offers it again
}
