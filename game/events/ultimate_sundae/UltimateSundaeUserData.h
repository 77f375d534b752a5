#pragma once

#include "game/events/common/LadderEvent.h"

/// How the player stands in the sundae: one record in his store, for the season that he has begun last. Seasons are counted in two periods,
/// the three weeks of the first summer and all since then.
struct UltimateSundaeUserData
{
    DESCRIBE_RECORD(UltimateSundaeUserData, playingSeasonNumber, playingPeriodNumber, hasReservedReset, totalCollectCount,
                    deltaCollectCount, iconTotalCollectCount, popupTotalCollectCount, hasEverSeenStartPopup, hasEverSeenEndPopup,
                    rewardStatusList)
    int playingSeasonNumber = 0, playingPeriodNumber = 0; // from 1 on
    bool hasReservedReset = false; // settled
    int totalCollectCount = 0, deltaCollectCount = 0; // scoops, and those of the last win while the lobby has not shown them
    int iconTotalCollectCount = 0, popupTotalCollectCount = 0; // as far as they were shown there
    bool hasEverSeenStartPopup = false, hasEverSeenEndPopup = false;
    enum RewardStatus { None, Reserve, Claim }; // a chest that was not counted yet, was counted, was opened
    std::vector<int> rewardStatusList{None, None, None};

    /// One that cannot be read counts as none.
    static void ReportDamage();

    /// That of the season, by its number on the event's calendar.
    static UltimateSundaeUserData Of(int season);
    static void Change(int season, const std::function<void(UltimateSundaeUserData&)>& change);

    // ---- the same as the event knows it
    static SeasonRecord::Kept Seasons();
    static LadderProgress ProgressOf(int season);
};
