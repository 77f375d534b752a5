#pragma once

#include "engine/core/Describe.h"
#include "platform/badges/BadgeManager.h"

struct BadgeTypeImpl
{
    static constexpr Q7NModule::Badge::BadgeType RedDot{0, "RedDot"}; // may have a number
    static constexpr Q7NModule::Badge::BadgeType RedBang{1, "RedBang"};
};

struct BadgeSizeImpl
{
    static constexpr Q7NModule::Badge::BadgeSize Small{0, "Small"};
};

/// The places that can have news. A feature says how its place stands, again in each run, and every mark that listens shows it:
///     BadgeMediator::UpdateBadge(gifts > 0, BadgeMediator::BadgeType::ReceivedHeart, gifts);
///     <node use="NewsMark" places="ReceivedHeart" counts="true"/>
class BadgeMediator
{
public:
    NAMED_MEMBER_ENUM(BadgeType, StoreRoot, HomeRoot, EventRoot, DailyCoin, DailyEvent, ReceivedHeart, Community, MarshmallowCup,
                      DailyReward = 16)

    static void Initialize();
    static bool IsInitialized() { return isInitialized; }

    static std::string_view GetPath(BadgeType badgeType); // empty for a value that is no place
    static bool HasBadge(Q7NModule::Badge::BadgeType badgeType, BadgeType customBadgeType);

    /// Each replaces what the place had of its kind.
    static void UpdateBadge(bool isActive, BadgeType badgeType, int count = 1)
    {
        Replace(BadgeTypeImpl::RedDot, badgeType, isActive ? count : 0);
    }
    static void UpdateBadgeBang(bool isActive, BadgeType badgeType) { Replace(BadgeTypeImpl::RedBang, badgeType, isActive); }

private:
    static void Replace(Q7NModule::Badge::BadgeType kind, BadgeType place, int count);

    static inline bool isInitialized = false;
};
