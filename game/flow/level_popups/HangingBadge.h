#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Node.h"

/// What an event lets hang into the popups around a level: how the player stands in it, and that a loss would cost it. Its template has
/// this on its root, hidden, and a place of its own in the popup.
class HangingBadge : public Engine::Component
{
    DESCRIBE(HangingBadge, Component)

public:
    virtual bool IsAtStake() const = 0; // whoever leaves the level loses something
    virtual Engine::Task<> Appear(bool showsNews) = 0; // with what has changed since it was last seen
    virtual Engine::Task<> ShowWarning() = 0;
    virtual Engine::Task<> Disappear() = 0;
};

/// A popup's badge, which comes down only when it is asked to. Without an event that has one, nothing happens.
class PopupBadge
{
public:
    /// Its template; the first has the place:
    ///     static const ListEntry hangs(PopupBadge::Badges, 10, [] { return "WinStreakHangingBadge"; });
    static inline Engine::OrderedList<std::string()> Badges;

    void HangIn(Engine::Node& popup);
    bool IsShown() const { return badge && badge->GetNode().IsActiveSelf(); }
    bool IsAtStake() const { return badge && badge->IsAtStake(); }
    Engine::Task<> Appear(bool showsNews = true) { return badge ? badge->Appear(showsNews) : Engine::Task<>::Done(); }
    Engine::Task<> ShowWarning() { return IsShown() ? badge->ShowWarning() : Engine::Task<>::Done(); }
    Engine::Task<> Disappear() { return IsShown() ? badge->Disappear() : Engine::Task<>::Done(); }

private:
    Engine::Weak<HangingBadge> badge;
};
