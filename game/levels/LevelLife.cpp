/*
 * Keeps whether the level has cost a life, in a value stored on the phone, and whether it is a
 * maker's trial, in memory only. Begin clears the first, Pay decides it, and Shown picks its
 * picture and words from both.
 */
#include "game/levels/LevelLife.h"

#include "game/data/SavedValue.h"
#include "game/levels/CurrentGameData.h"

namespace Custom
{

using Q7NModule::HeartSystem::HeartSystemHelper, Q7NModule::HeartSystem::IHeartController;

static SavedValue<bool> isAtStake{"LEVEL_LIFE_AT_STAKE", OnPhone, true};
static bool isTrial = false; // none goes on after the program's end

void LevelLife::Begin(bool isMakersTrial)
{
    isAtStake = false;
    isTrial = isMakersTrial;
}

bool LevelLife::Pay(IHeartController& lives)
{
    // Decided before UseHeart: with one life left, a count read afterwards could already be 0.
    isAtStake = !lives.IsInfinityTime() && lives.GetCurrentHeartCount() > 0;
    lives.UseHeart(1);
    return isAtStake();
}

void LevelLife::End() { isTrial = false; }

bool LevelLife::IsAtStake() { return isAtStake(); }
bool LevelLife::IsTrial() { return isTrial; }

LevelLife::Loss LevelLife::Shown()
{
    if (isTrial) return {"BigHeart", "EXIT_TRIAL"};
    if (isAtStake()) return CurrentGameData::Kind().loss;
    return {HeartSystemHelper::IsInfinityTime() ? "heart_infinity" : "BigHeart", "EXIT_LOSES_NOTHING"};
}

}
