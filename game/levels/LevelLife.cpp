#include "game/levels/LevelLife.h"

#include "game/data/SavedValue.h"
#include "game/levels/CurrentGameData.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

using Q7NModule::HeartSystem::HeartSystemHelper;

static SavedValue<bool> isAtStake{"LEVEL_LIFE_AT_STAKE", OnPhone, true};

bool LevelLife::Pay()
{
    isAtStake = !HeartSystemHelper::IsInfinityTime() && HeartSystemHelper::GetCurrentHeartCount() > 0;
    HeartSystemHelper::UseHeart(1);
    return isAtStake();
}

void LevelLife::PayNone() { isAtStake = false; }

bool LevelLife::IsAtStake()
{
    const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
    return isAtStake() && (!level || level->IsPlayersOwn());
}

}
