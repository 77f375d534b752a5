/*
 * Turns the game's badge places into slash-separated paths and keeps the marks at those paths in
 * BadgeManager. UpdateBadge and UpdateBadgeBang both end in Replace, which clears one kind of mark
 * at a place and adds the new number.
 */
#include "game/badges/BadgeMediator.h"

#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"

using Q7NModule::Badge::BadgeManager;

static const ListEntry loadsBadges(Director::WithPlatform, Director::Late::Badges, BadgeMediator::Initialize);

void BadgeMediator::Initialize()
{
    if (isInitialized) return;
    BadgeManager::Instance().Initialize();
    // Set after the manager's own start, so if that throws, a later call tries again.
    isInitialized = true;
}

std::string_view BadgeMediator::GetPath(BadgeType badgeType)
{
    switch (badgeType)
    {
    case BadgeType::StoreRoot: return "store";
    case BadgeType::HomeRoot: return "home";
    case BadgeType::EventRoot: return "event";
    case BadgeType::DailyCoin: return "store/dailycoin";
    case BadgeType::DailyEvent: return "dailyevent";
    case BadgeType::ReceivedHeart: return "heart/received";
    case BadgeType::Community: return "community";
    case BadgeType::MarshmallowCup: return "marshmallowcup";
    case BadgeType::DailyReward: return "dailyreward";
    }
    return "";
}

bool BadgeMediator::HasBadge(Q7NModule::Badge::BadgeType badgeType, BadgeType customBadgeType)
{
    return BadgeManager::Instance().HasBadge(badgeType, GetPath(customBadgeType));
}

void BadgeMediator::Replace(Q7NModule::Badge::BadgeType kind, BadgeType place, int count)
{
    const std::string_view path = GetPath(place);
    if (path.empty()) return LogHelper::SendAssertLog("BadgeMediator.AddBadgeIf", fmt::format("{0} Type doesn't have key!", int(place)));

    BadgeManager& badges = BadgeManager::Instance();
    badges.RemoveBadge(kind, path, false);
    // A single mark sits on the path itself, several sit below it: a count of 3 for DailyCoin
    // gives "store/dailycoin/0" to "store/dailycoin/2". A count of 0 adds none, which leaves the
    // place cleared.
    for (int i = 0; i < count; ++i) badges.AddBadge(kind, count == 1 ? std::string(path) : fmt::format("{0}/{1}", path, i), false, false);
    Guard([&] { badges.UpdateAllBadges(); });
}
