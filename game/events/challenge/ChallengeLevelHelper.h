#pragma once

#include "game/data/RewardInfo.h"
#include "game/data/SavedValue.h"
#include "game/levels/GameEndResult.h"

/// Levels beside the road. At some points of the map the player is offered the next one, to play or to skip. Each is played once, however
/// it ends.
class ChallengeLevelHelper
{
public:
    static constexpr int UnlockLevel = 100, ChallengeLevelCount = 10; // as many as are drawn: one for each point of the road so far

    /// At the sixteenth level of an episode. Beyond level 2000 they come every forty levels.
    static bool CanBeCandidate(int clearedLevel);
    static bool CanShowChance();
    static void UseLevel();
    static void SkipLevel();
    static int NextLevel() { return std::min(ExhaustCount() + 1, ChallengeLevelCount); }
    static RewardInfos Rewards();

    static void Reset();
    static void SetLevelOnCheat(int level);
    static inline bool EnabledByCheat = false; // opens one chance, wherever the player is

    enum class Result { Skip, Clear, Fail };
    static void SendCustomLog(Result result, float narrowness);

    static inline SavedValue<bool> HasShownTutorial{"ChallengeLevelShownTutorial", InCloud};
    static inline SavedValue<int> LastExhaustNormalLevelIndex{"ChallengeLevel_LastExhaustNormalLevelIndex", InCloud, -1}; // the last answer
    static inline SavedValue<int> ExhaustCount{"ChallengeLevel_ExhaustCount", InCloud, 0, Within<0, ChallengeLevelCount>}; // levels begun
};
