/*
 * Turns shop packages into rewards, and rewards into the short text that is shown for them.
 */
#include "game/data/RewardInfo.h"

#include "game/Prelude.h"

RewardInfos RewardInfo::FromPackages(const std::vector<Package>& packages)
{
    RewardInfos rewards;
    for (const Package& package : packages) rewards.push_back(Create(package.itemId, package.count));
    return rewards;
}

std::string RewardInfo::Caption() const
{
    // The type is asked before the id, because count means minutes here and must not be shown as a
    // number of things.
    if (type == RewardInfoType::TIME) return DurationCaption(count);
    if (itemId == "dailySpin") return Localized("{0} Spin", count);
    return IsCoin() ? std::to_string(count) : fmt::format("x{0}", count);
}

std::string DurationCaption(int minutes) { return DurationCaption(minutes, Localized("hh"), Localized("mm")); }

std::string DurationCaption(int minutes, std::string_view hourSign, std::string_view minuteSign)
{
    // 90 gives 1 hour and 30 left over, so both parts are shown; 120 shows only hours, 45 only
    // minutes, and 0 comes out as zero minutes.
    const int hours = minutes / 60, rest = minutes % 60;
    if (hours == 0) return fmt::format("{0}{1}", rest, minuteSign);
    if (rest == 0) return fmt::format("{0}{1}", hours, hourSign);
    return fmt::format("{0}{1} {2}{3}", hours, hourSign, rest, minuteSign);
}
