#pragma once

#include "engine/core/Describe.h"

namespace Const
{

NAMED_ENUM(ConstantTextKey, ZurIvoreStart, ZurIvoreEnd, ZurIvoreAchieveAll, DailyEventCurtainClosed, DailyEventOnGoing, DailyEventStart,
           DailyEventEnd, DailyEventAchieveDayOfWeek, DailyEventAchieveWeekly, DailyEventTutorial1, DailyEventTutorial2,
           SeasonPassTutorial1, SeasonPassTutorial2, SeasonPassTutorial3, SeasonPassGuideCollectKeys, SeasonPassGuideBuyPremiums,
           DailySpinEventItemNormal, DailySpinEventItemOnOver, DailySpinPopupFreeSpin, DailySpinPopupOnOver, ChallengeLevelTutorial1,
           ChallengeLevelTutorial2, TeamTutorial, VideoContinueDesc1, VideoContinueDesc2, VideoContinueDesc3, BalloonRaceFirstStart,
           BalloonRaceRestart, BalloonRaceIsClosed, BalloonRaceCanClaim, BalloonRaceIconLead, BalloonRaceIconAlmostThere,
           BalloonRaceIconRankDown, HeroRushTutorial, HeroRushRewardDesc, MarshmallowCupTutorial, MarshmallowCupEventItemJoined,
           MarshmallowCupEventItemNotJoined, EventItemLocked, EventStartSoon, AlarmPopupDescText, TeamCandyJarStartTeamJoin)

/// The fixed texts of the features. A feature words and translates its own in its string table, under the key's name; where it has not,
/// the text of assets/ConstantTextData.json stands in.
struct Text
{
    static std::string GetLocalizedString(ConstantTextKey key);
};

}
