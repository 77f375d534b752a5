#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "game/data/Dated.h"
#include "game/data/SavedValue.h"

/// A week in which players are asked to fill in a form on the web, for 300 coins. The next survey is a new row of the calendar.
class SurveyHelper
{
public:
    static constexpr int MinClearedLevel = 50, RewardCoins = 300;

    static inline const Dated Week{"Survey"};
    static TimeSpan GetRemainTime();

    static inline SavedValue<bool> IsComplete{"IS_SURVEY_COMPLETED", InCloud}; // the form was opened
    static inline SavedValue<bool> IsRewarded{"HAVE_EVER_GET_SURVEY_REWARD", InCloud};
    static inline SavedValue<int> LastCheckedSeason{"SURVEY_INDEX", OnPhone};
    static bool CanShowSurvey();

    static void Initialize();
    static void ResetSurvey();

    static Task<> OnEnterLevelPage(); // asks once
    static Task<bool> ShowSurveyPopup(); // as often as the player likes; true when it was shown
    static void OnClickSurveyLink();

private:
    static Task<bool> TryGivePrevReward(); // to one whose game ended while he was at the form
    static Task<> ShowPopupInternal();
    static void GiveReward();
};
