#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// What an event lets hang into the popups around a level: how the player stands in it, and that a loss would cost it. Its template has
/// this on its root, hidden, and a place of its own in the popup.
class HangingBadge : public Component
{
    DESCRIBE(HangingBadge, Component)

public:
    virtual bool IsAtStake() const = 0; // whoever leaves the level loses something
    virtual Task<> Appear(bool showsNews) = 0; // with what has changed since it was last seen
    virtual Task<> ShowWarning() = 0;
    virtual Task<> Disappear() = 0;
};

/// A popup's badge, which comes down only when it is asked to. Without an event that has one, nothing happens.
class PopupBadge
{
public:
    /// Its template; the first has the place:
    ///     static const ListEntry hangs(PopupBadge::Badges, 10, [] { return "WinStreakHangingBadge"; });
    static inline OrderedList<std::string()> Badges;

    void HangIn(Node& popup);
    bool IsShown() const { return badge && badge->GetNode().IsActiveSelf(); }
    bool IsAtStake() const { return badge && badge->IsAtStake(); }
    Task<> Appear(bool showsNews = true) { return badge ? badge->Appear(showsNews) : Task<>::Done(); }
    Task<> ShowWarning() { return IsShown() ? badge->ShowWarning() : Task<>::Done(); }
    Task<> Disappear() { return IsShown() ? badge->Disappear() : Task<>::Done(); }

private:
    Weak<HangingBadge> badge;
};
