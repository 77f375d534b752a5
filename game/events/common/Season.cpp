/*
 * Computes a regular calendar from ticks, so that moments and season numbers convert both ways
 * without a table.
 */
#include "game/events/common/Season.h"

Seasons Seasons::Every(DateTime firstStart, TimeSpan period, TimeSpan length)
{
    // The last period that ends within the range of DateTime, so that no later start can overflow.
    const int64_t last = (DateTime::MaxValue() - firstStart).Ticks() / period.Ticks() - 1;
    const auto of = [=](int64_t index) -> std::optional<Season>
    {
        if (index < 0 || index > last) return std::nullopt;
        const DateTime start = firstStart + TimeSpan(period.Ticks() * index);
        return Season{int(index), start, start + length};
    };
    const auto at = [=](DateTime moment) -> std::optional<Season>
    {
        // Needed because division rounds towards zero: a moment just before the first start would
        // otherwise fall into season 0.
        if (moment < firstStart) return std::nullopt;
        const std::optional<Season> season = of((moment - firstStart).Ticks() / period.Ticks());
        return season && moment < season->end ? season : std::nullopt;
    };
    return {at, of};
}
