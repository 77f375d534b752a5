#pragma once

#include "engine/core/OrderedList.h"
#include "game/rewards/GainTargets.h"
#include "platform/lives/HeartViews.h"

/// To the end of the unlimited lives that have flown in, or else to the next life.
class CustomHeartTimer final : public Q7NModule::HeartSystem::HeartTimer
{
    DESCRIBE(CustomHeartTimer, Q7NModule::HeartSystem::HeartTimer)

protected:
    TimeSpan GetRemainTime() override;
    std::string GetTimerText(TimeSpan remainTime) override;
};

/// The template HeartBar: the player's lives, less those that have still to fly in. A tap offers those that are missing.
class HeartStatusBarHandler final : public Component, public IGainAnimatable
{
    DESCRIBE(HeartStatusBarHandler, Component, heartIcon, countText, plusIcon, heartTimer, normalRoot, infinityRoot, maxText,
             TryOpenHeartPurchasePopup)

public:
    static inline OrderedList<void()> Wanted; // lives, by a player who lacks some
    static inline OrderedList<void(Node& bar)> TappedUnneeded; // by one who has enough
    static inline OrderedList<void()> Refreshed;

    static Ptr<HeartStatusBarHandler> GetLastOne() { return activeHandlers.Last(); }
    static void RefreshAll() { activeHandlers.ForEach(&HeartStatusBarHandler::Refresh); }
    static void UpdateAll() { RefreshAll(); }
    static int HeartCount();
    static bool IsInfinite();

    void Refresh();
    void TryOpenHeartPurchasePopup();
    void OnArrived() override;
    Vector3 GetDestPos() override { return heartIcon->Position(); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    [[clang::no_destroy]] static inline ActiveTargets<HeartStatusBarHandler> activeHandlers;
    Weak<Node> heartIcon, plusIcon, normalRoot, infinityRoot, maxText;
    Weak<Text> countText;
    Weak<Q7NModule::HeartSystem::HeartTimer> heartTimer;
};
