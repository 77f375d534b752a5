#include "game/app/CurtainHelper.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"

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
