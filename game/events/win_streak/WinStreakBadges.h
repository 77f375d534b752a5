#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/flow/level_popups/HangingBadge.h"
#include "game/ui/EventLocks.h"

/// The player's streak: a cone with a scoop for each tier, and the number.
class WinStreakBadge final : public Engine::Component
{
    DESCRIBE(WinStreakBadge, Component, tierRoots, winStreakCount, specialBg, lockBanner, OnClick)

public:
    void Show(int streak, bool isOpen = true); // or with a lock
    void ShowCurrent(); // with a lock, when none can be won yet
    Engine::Task<> ChangeFrom(int earlier); // to the streak of now
    void OnClick();

private:
    Engine::Task<> ChangeTier(int earlier);
    void ShowParticle(bool isUpgrade);
    Engine::Tween& ScaleFace(float root, float count, float duration, Engine::EaseKind ease);

    std::vector<Engine::Weak<Engine::Node>> tierRoots;
    Engine::Weak<Engine::Text> winStreakCount;
    Engine::Weak<Engine::Node> specialBg;
    Engine::Weak<EventLockBanner> lockBanner;
    Engine::Weak<Engine::Node> currentRoot;
};

/// Hangs from the top of the screen, on a row of flags.
class WinStreakHangingBadge final : public HangingBadge
{
    DESCRIBE(WinStreakHangingBadge, HangingBadge, row, badge, bubbleRoot, alert, rowLength, HandleWarningBubble)

public:
    bool IsAtStake() const override;
    Engine::Task<> Appear(bool showsNews) override;
    Engine::Task<> ShowWarning() override;
    Engine::Task<> AppearWithShowWarningIfCan(); // both in one go, when there is a streak
    Engine::Task<> Disappear() override;
    void HandleWarningBubble(); // a touch of the bubble, or of what stays of it

private:
    Engine::Task<> ComeDown(bool hasNews);
    Engine::Task<> Drop(float seconds);
    Engine::Task<> MoveRow(float height, float seconds, Engine::EaseKind ease);
    float GetRowLength() const;

    Engine::Weak<Engine::Node> row;
    Engine::Weak<WinStreakBadge> badge;
    Engine::Weak<Engine::Node> bubbleRoot, alert; // the warning, and its sign once it has been waved away
    float rowLength = 275; // from the top of the screen to the badge's foot
};
