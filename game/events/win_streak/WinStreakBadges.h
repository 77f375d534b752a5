#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/flow/level_popups/HangingBadge.h"
#include "game/ui/EventLocks.h"

/// The player's streak: a cone with a scoop for each tier, and the number.
class WinStreakBadge final : public Component
{
    DESCRIBE(WinStreakBadge, Component, tierRoots, winStreakCount, specialBg, lockBanner, OnClick)

public:
    void Show(int streak, bool isOpen = true); // or with a lock
    void ShowCurrent(); // with a lock, when none can be won yet
    Task<> ChangeFrom(int earlier); // to the streak of now
    void OnClick();

private:
    Task<> ChangeTier(int earlier);
    void ShowParticle(bool isUpgrade);
    Tween& ScaleFace(float root, float count, float duration, EaseKind ease);

    std::vector<Weak<Node>> tierRoots;
    Weak<Text> winStreakCount;
    Weak<Node> specialBg;
    Weak<EventLockBanner> lockBanner;
    Weak<Node> currentRoot;
};

/// Hangs from the top of the screen, on a row of flags.
class WinStreakHangingBadge final : public HangingBadge
{
    DESCRIBE(WinStreakHangingBadge, HangingBadge, row, badge, bubbleRoot, warning, alert, rowLength, HandleWarningBubble)

public:
    bool IsAtStake() const override;
    Task<> Appear(bool showsNews) override;
    Task<> ShowWarning() override;
    Task<> AppearWithShowWarningIfCan(); // both in one go, when there is a streak
    Task<> Disappear() override;
    void HandleWarningBubble(); // a touch of the bubble, or of what stays of it

private:
    Task<> ComeDown(bool hasNews);
    Task<> Drop(float seconds);
    Task<> MoveRow(float height, float seconds, EaseKind ease);
    float GetRowLength() const;

    Weak<Node> row;
    Weak<WinStreakBadge> badge;
    Weak<Node> bubbleRoot, alert; // the warning, and its sign once it has been waved away
    Weak<Text> warning;
    float rowLength = 275; // from the top of the screen to the badge's foot
};
