#include "game/flow/level_popups/FreeMovesHelper.h"

#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/ui/time/TimerManager.h"

bool AdviceLimit::IsOpen() const
{
    return RewardAdHelper::IsPossibleToShowVideo() && NoThanksCount < 2 &&
           ::Utility::TimerManager::Now() - LastShownTime >= Engine::TimeSpan::FromMinutes(30);
}

void AdviceLimit::OnAfterVideo() { LastShownTime = ::Utility::TimerManager::Now(); }

bool FreeMovesHelper::CanShow(int levelIndex) { return limit.IsOpen() && Custom::FailCount::Get(levelIndex) >= NeededFailCount; }

void FreeMovesHelper::OnAfterVideo()
{
    freeMovesReserved = true;
    limit.OnAfterVideo();
}
