/*
 * Claims the unlimited lives that come with the start of an event, and opens their popup only if
 * the claim succeeds.
 */
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rewards/RewardManager.h"

Task<> LevelPageEnterTask::ShowStartReward(std::string title, GainWhere where, int heartRewardMin)
{
    const RewardInfos rewards{RewardInfo::HeartInfinite(heartRewardMin)};
    if (RewardManager::Claim({rewards, std::string(where.Name), where}))
        co_await EventStartRewardPopup::ShowBooked({title, rewards, where});
}
