/*
 * Keeps two recorded numbers: the road level at which the player last gave an answer, and how many
 * challenge levels he has begun. An offer needs a current level above the first number, a second
 * number below the count of levels, and a level that the initializer accepts. Skipping moves only
 * the first number, playing moves both.
 */
#include "game/events/challenge/ChallengeLevelManager.h"

#include "game/app/Director.h"
#include "game/data/SavedValue.h"

/// Declared for the cloud save. They are read and written through the recorder.
static const SavedValue<int> lastExhaust{"ChallengeLevel_LastExhaustNormalLevelIndex", InCloud, -1};
static const SavedValue<int> exhaustCount{"ChallengeLevel_ExhaustCount", InCloud};

Q7NModule::Recorder::IRecorder& ChallengeLevelManager::Recorder() const { return Director::CommonRecorder(); }

int ChallengeLevelManager::LastExhaustNormalLevelIndex() const { return Recorder().Get(lastExhaust.Key, -1); }

// The upper bound leaves room for the + 1 in ExhaustChance.
int ChallengeLevelManager::ExhaustCount() const { return Within<0, INT_MAX - 1>(Recorder().Get(exhaustCount.Key, 0)); }

bool ChallengeLevelManager::CanShowChance() const
{
    const int current = Initializer.GetCurrentNormalLevelIndex();
    return current > LastExhaustNormalLevelIndex() && ExhaustCount() < Initializer.ChallengeLevelCount() &&
           Initializer.CanBeCandidate(current);
}

void ChallengeLevelManager::SkipChance() { Recorder().Set(lastExhaust.Key, Initializer.GetCurrentNormalLevelIndex()); }

void ChallengeLevelManager::ExhaustChance()
{
    SkipChance();
    Recorder().Set(exhaustCount.Key, ExhaustCount() + 1);
}

void ChallengeLevelManager::TakeBackChance()
{
    // One below the current level is enough for CanShowChance to pass again: begun at 116, the
    // record goes from 116 to 115.
    Recorder().Set(lastExhaust.Key, Initializer.GetCurrentNormalLevelIndex() - 1);
    Recorder().Set(exhaustCount.Key, ExhaustCount() - 1);
}

void ChallengeLevelManager::SetExhaustCountForce(int count)
{
    SkipChance();
    Recorder().Set(exhaustCount.Key, std::clamp(count, 0, Initializer.ChallengeLevelCount()));
}

void ChallengeLevelManager::Reset()
{
    Recorder().Set(lastExhaust.Key, -1);
    Recorder().Set(exhaustCount.Key, 0);
}
