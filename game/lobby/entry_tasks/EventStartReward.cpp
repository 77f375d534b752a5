#include "game/app/CurtainHelper.h"
#include "game/economy/lives/HeartStatusBarHandler.h"
#include "game/economy/rewards/EventStartRewardPopup.h"
#include "game/economy/rewards/RewardManager.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"

using namespace Engine;

Task<> LevelPageEnterTask::ShowStartReward(std::string title, GainWhere where, int heartRewardMin)
{
    if (!CurtainHelper::IsShowing()) CurtainHelper::ShowAsync(Camera::Main(), 0, 1).Start();
    const RewardInfos rewards{RewardInfo::HeartInfinite(heartRewardMin)};
    if (!RewardManager::Claim({rewards, std::string(where.Name), where})) co_return;
    co_await PopupUtility::ShowAsync<EventStartRewardPopup>({title, rewards, where});
    GainAnimateHelper::ClearCachedRewardInfos(where);
    HeartStatusBarHandler::RefreshAll();
}
