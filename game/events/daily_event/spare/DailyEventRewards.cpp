/*
 * Finds rewards in two ways: one drawn by weight from a fixed table, or a whole list looked up in
 * a season's data by weekday and place. Both lookups of a season end in Listed(), which turns the
 * written records into rewards.
 */
#include "game/events/daily_event/spare/DailyEventRewards.h"

// ---- by chance

auto DailyEventRewards::WeekRewards() -> const Portions&
{
    // The weights add up to 50 and need not make 100: the draw asks only for a sum of at least 1.
    static const Portions rewards{{20, RewardInfo::Line(1)}, {20, RewardInfo::Bomb(1)}, {10, RewardInfo::Rainbow(1)}};
    return rewards;
}

auto DailyEventRewards::DayOfWeekRewards() -> const Portions&
{
    static const Portions rewards{{30, RewardInfo::Line(1)},   {30, RewardInfo::Bomb(1)},      {17, RewardInfo::Rainbow(1)},
                                  {10, RewardInfo::Hammer(1)}, {5, RewardInfo::HoneyBrush(1)}, {5, RewardInfo::HoneyStick(1)},
                                  {3, RewardInfo::MiniBomb(1)}};
    return rewards;
}

RewardInfo DailyEventRewards::GetRandomByPortions(const Portions& infos, const Chance::Draw& random)
{
    int sum = 0;
    for (const auto& [portion, reward] : infos)
    {
        Assertion::Check(portion >= 0, "Probabilities should be a positive number!");
        sum += portion;
    }
    // An empty list or one of zeros skips the draw and falls through to the last entry, or to a
    // default reward when there is none.
    if (Assertion::Check(sum >= 1, "The probability sum should be bigger than the 0!")) return Chance::Calculate(infos, random);
    Assertion::Check(false, "You cannot arrive here!");
    return infos.empty() ? RewardInfo() : infos.back().second;
}

// ---- by the season

int DailyEventSeasonData::Index() const
{
    int index = 0;
    return FromText(index, indexString) ? index : 0;
}

RewardInfos DailyEventSeasonData::GetRewards(DailyEvent::Weekday dayOfWeek, int level) const
{
    // Levels count from 1 and places from 0, so level 2 reads place 1. Without the upper bound,
    // the level after the last would hand out the clear rewards.
    return level >= 1 && level <= DailyEvent::LevelCountPerWeek ? Listed(dayOfWeek, level - 1) : RewardInfos();
}

RewardInfos DailyEventSeasonData::GetClearRewards(DailyEvent::Weekday dayOfWeek) const
{
    return Listed(dayOfWeek, DailyEvent::LevelCountPerWeek);
}

RewardInfos DailyEventSeasonData::Listed(DailyEvent::Weekday dayOfWeek, int place) const
{
    using Data = DailyEventSeasonData;
    // A row for each weekday and a column for each place: the clear rewards of Wednesday are
    // lists[2][3]. The last column is reached through LevelCountPerWeek, which therefore has to be
    // 3.
    static constexpr Rewards Data::* lists[5][4]{
        {&Data::monday1stRewards, &Data::monday2ndRewards, &Data::monday3rdRewards, &Data::mondayClearRewards},
        {&Data::tuesday1stRewards, &Data::tuesday2ndRewards, &Data::tuesday3rdRewards, &Data::tuesdayClearRewards},
        {&Data::wednesday1stRewards, &Data::wednesday2ndRewards, &Data::wednesday3rdRewards, &Data::wednesdayClearRewards},
        {&Data::thursday1stRewards, &Data::thursday2ndRewards, &Data::thursday3rdRewards, &Data::thursdayClearRewards},
        {&Data::friday1stRewards, &Data::friday2ndRewards, &Data::friday3rdRewards, &Data::fridayClearRewards}};
    RewardInfos infos;
    // Must come before the lookup, since other days have no row. They bring an empty list.
    if (dayOfWeek < DailyEvent::Monday || dayOfWeek > DailyEvent::Friday) return infos;
    for (const RewardData& reward : this->*lists[dayOfWeek - DailyEvent::Monday][place])
        infos.push_back(RewardInfo::Create(NameOf(reward.item), reward.countOrTime));
    return infos;
}
