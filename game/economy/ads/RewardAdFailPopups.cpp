#include "game/economy/ads/RewardAdFailPopups.h"

#include "game/economy/ads/RewardAdFailController.h"
#include "game/economy/rewards/RewardManager.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;

REGISTER(RewardAdFailPopup)
REGISTER(RewardAdFailSorryPopup)

Task<> RewardAdFailSorryPopup::OnClaimReward()
{
    if (!isClaimed)
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        isClaimed = RewardManager::Claim({{RewardAdFailController::AdFailSorryReward()}, Param() + "_showfail"},
                                         RewardAdFailController::SetRewardedToday);
        co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::Common);
    }
    Close();
}
