#include "game/levels/LevelLife.h"

#include "game/data/SavedValue.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

using Q7NModule::HeartSystem::HeartSystemHelper;

static SavedValue<bool> isAtStake{"LEVEL_LIFE_AT_STAKE", OnPhone, true};

void LevelLife::Begin() { isAtStake = !HeartSystemHelper::IsInfinityTime() && HeartSystemHelper::GetCurrentHeartCount() > 0; }

bool LevelLife::Pay()
{
    Begin();
    HeartSystemHelper::UseHeart(1);
    return isAtStake();
}

bool LevelLife::IsAtStake() { return isAtStake(); }
void LevelLife::PayNone() { isAtStake = false; }

}
