#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

class EventLockBanner;

/// A feature's icon at the edge of the lobby. Its template builds on "SideBarIcon" and is entered in SideBarController::Icons.
class SideBarIcon : public Component
{
public:
    NAMED_MEMBER_ENUM(Type, None, Left, Right)

    DESCRIBE(SideBarIcon, Component, iconType, activePriority, lockBanner)

public:
    /// Where it stands in its column: the smaller, the higher up.
    struct Order
    {
        enum Group : int { Top, AlwaysOpened, Timed, LockedTimed, Offers, Bottom, Last = INT_MAX };

        Group first = Last;
        int second = INT_MAX, third = INT_MAX;
        auto operator<=>(const Order&) const = default;
    };

    virtual bool CanShow() const = 0;
    virtual bool CanShowLockIcon() const { return false; }
    virtual int UnlockLevel() const { return 0; } // so many levels must be cleared
    virtual Order GetOrder() const { return {}; }
    virtual int ActivePriority() const { return activePriority; }
    Type IconType() const { return iconType; }

    virtual void Initialize() { GetNode().SetActive(false); } // at each entry into the lobby
    /// An icon that has more to draw awaits this one too, which shows or hides it a frame later.
    virtual Task<> RedrawAsync();
    virtual void OnDidEnterTask() {} // near the end of the first entry

    bool disableForced = false; // its column had no room for it

private:
    Type iconType = Type::Left;
    int activePriority = 0;
    Weak<EventLockBanner> lockBanner;
};

/// Of a feature that is always there.
class AlwaysOpenedSideBarIcon : public SideBarIcon
{
    DESCRIBE(AlwaysOpenedSideBarIcon, SideBarIcon)

public:
    virtual int FixedOrder() const = 0;
    Order GetOrder() const override { return {Order::AlwaysOpened, FixedOrder()}; }
};

/// Of one that ends: the sooner, the higher up.
class TimedSideBarIcon : public SideBarIcon
{
    DESCRIBE(TimedSideBarIcon, SideBarIcon)

public:
    virtual TimeSpan RemainTimeUntilEnd() const = 0;
    Order GetOrder() const override;
};
