#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "game/data/PlayerPrefsHelper.h"

/// A week in which players are asked to fill in a form on the web, for 300 coins. The next survey takes new dates and the next season.
class SurveyHelper
{
public:
    static constexpr int CURRENT_SEASON = 1, MinClearedLevel = 50, RewardCoins = 300;
    static constexpr std::string_view CompletedKey = "IS_SURVEY_COMPLETED", RewardedKey = "HAVE_EVER_GET_SURVEY_REWARD",
                                      SeasonKey = "SURVEY_INDEX";

    // In local time; both belong to the week.
    static Engine::DateTime StartTime() { return {2024, 8, 12}; }
    static Engine::DateTime EndTime() { return {2024, 8, 19}; }
    static Engine::TimeSpan GetRemainTime();

    static bool IsComplete() { return PlayerPrefsHelper::GetBool(CompletedKey); } // the form was opened
    static bool IsRewarded() { return PlayerPrefsHelper::GetBool(RewardedKey); }
    static int LastCheckedSeason() { return PlayerPrefsHelper::GetInt(SeasonKey); }
    static bool CanShowSurvey();

    static void Initialize();
    static void ResetSurvey();

    static Engine::Task<> OnEnterLevelPage(); // asks once
    static Engine::Task<bool> ShowSurveyPopup(); // as often as the player likes; true when it was shown
    static void OnClickSurveyLink();

private:
    static Engine::Task<bool> TryGivePrevReward(); // to one whose game ended while he was at the form
    static Engine::Task<> ShowPopupInternal();
    static void GiveReward();
};
