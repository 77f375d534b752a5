#pragma once

#include "game/data/SavedValue.h"
#include "game/events/challenge/ChallengeLevelManager.h"

/// Levels beside the road. At some points of the map the player is offered the next one, to play or to skip. Each is played once, however
/// it ends.
class ChallengeLevelHelper
{
public:
    static ChallengeLevelManager& Manager();

    static bool CanShowChance();
    static void UseLevel();
    static void SkipLevel();
    static int NextLevel() { return std::min(Manager().ExhaustCount() + 1, Manager().Initializer.ChallengeLevelCount()); }
    static RewardInfos Rewards() { return Manager().Initializer.Rewards(); }

    static void Reset();
    static void SetLevelOnCheat(int level);
    static inline bool EnabledByCheat = false; // opens one chance, wherever the player is

    enum class Result { Skip, Clear, Fail };
    static void SendCustomLog(Result result, float narrowness);

    static inline SavedValue<bool> HasShownTutorial{"ChallengeLevelShownTutorial", InCloud};
};
