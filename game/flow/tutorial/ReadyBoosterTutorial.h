#pragma once

#include "game/data/SavedValue.h"

/// The lesson on the boosters that a level can begin with. The ready popup gives it, once.
struct ReadyBoosterTutorial
{
    static constexpr int Level = 7;

    static inline const ValueAt<bool> IsShownReadyBoosterTutorial{"LAST_CLEARED_TUTORIAL_INDEX@READY@7"};
    static bool CanShowReadyBoosterTutorial(int levelIndex);
    /// Marks it shown, and gives one of each booster that the player lacks.
    static void GainReadyBoosterTutorialReward();
    static void OnEndReadyBoosterTutorial();
};
