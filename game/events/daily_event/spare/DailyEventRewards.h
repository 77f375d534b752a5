#pragma once

#include "foundation/utility/ProbabilityCalculator.h"
#include "game/events/daily_event/DailyEvent.h"

/// Rewards other than those that each day brings now: single ones by chance, and lists of them for each season. Makers try them out.
struct DailyEventRewards
{
    using Portions = std::vector<std::pair<int, RewardInfo>>; // each with its weight
    static const Portions& WeekRewards();
    static const Portions& DayOfWeekRewards();

    using Chance = Q7NModule::Utility::ProbabilityCalculator;
    /// The last one when none has a weight.
    static RewardInfo GetRandomByPortions(const Portions& infos, const Chance::Draw& random = Chance::DrawByChance);
};

/// What each weekday of one season brings, as makers write it down.
struct DailyEventSeasonData
{
    /// By the id that the item has everywhere.
    NAMED_MEMBER_ENUM(RewardItem, coin, hammer, honey_stick, honey_brush, minibomb, rainbow, bomb, liner, heart, heart_infinity,
                      line_infinity, bomb_infinity, rainbow_infinity)
    struct RewardData
    {
        DESCRIBE_RECORD(RewardData, item, countOrTime)
        RewardItem item = RewardItem::coin;
        int countOrTime = 0; // minutes of what is unlimited for a time
    };
    using Rewards = std::vector<RewardData>;

    DESCRIBE_RECORD(DailyEventSeasonData, indexString, monday1stRewards, monday2ndRewards, monday3rdRewards, mondayClearRewards,
                    tuesday1stRewards, tuesday2ndRewards, tuesday3rdRewards, tuesdayClearRewards, wednesday1stRewards, wednesday2ndRewards,
                    wednesday3rdRewards, wednesdayClearRewards, thursday1stRewards, thursday2ndRewards, thursday3rdRewards,
                    thursdayClearRewards, friday1stRewards, friday2ndRewards, friday3rdRewards, fridayClearRewards)
    std::string indexString;
    Rewards monday1stRewards, monday2ndRewards, monday3rdRewards, mondayClearRewards;
    Rewards tuesday1stRewards, tuesday2ndRewards, tuesday3rdRewards, tuesdayClearRewards;
    Rewards wednesday1stRewards, wednesday2ndRewards, wednesday3rdRewards, wednesdayClearRewards;
    Rewards thursday1stRewards, thursday2ndRewards, thursday3rdRewards, thursdayClearRewards;
    Rewards friday1stRewards, friday2ndRewards, friday3rdRewards, fridayClearRewards;

    int Index() const; // 0 when it is no number
    RewardInfos GetRewards(DailyEvent::Weekday dayOfWeek, int level) const; // of the day's first, second or third
    RewardInfos GetClearRewards(DailyEvent::Weekday dayOfWeek) const; // of all three

private:
    RewardInfos Listed(DailyEvent::Weekday dayOfWeek, int place) const;
};

/// The whole list, as it lies in a file.
struct DailyEventData
{
    DESCRIBE_RECORD(DailyEventData, seasonDatas)
    std::vector<DailyEventSeasonData> seasonDatas;
};
