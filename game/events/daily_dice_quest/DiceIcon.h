/*
 * Declares the event's two entrances in the lobby, an icon at its edge and a tile in the event
 * tab. Both answer the questions of their base classes from the event itself and keep no copy of
 * its state. The icon also listens for quest progress between OnEnabled() and OnDisabled(), so
 * that its badge stays right.
 */
#pragma once

#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/ui/CountBadge.h"

namespace Custom::DailyDiceQuest
{

/// At the edge of the lobby. It says when there is something to do, and how many quests are done.
class DailyDiceQuestIcon final : public TimedSideBarIcon
{
    DESCRIBE(DailyDiceQuestIcon, TimedSideBarIcon, badge, OnClick)

public:
    bool CanShow() const override;
    bool CanShowLockIcon() const override;
    int UnlockLevel() const override;
    TimeSpan RemainTimeUntilEnd() const override;
    Task<> RedrawAsync() override;
    void OnClick();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void SetBadge();

    Weak<CountBadge> badge;
};

class DailyDiceQuestEventWidget final : public DailyRewardableEventWidget
{
    DESCRIBE(DailyDiceQuestEventWidget, DailyRewardableEventWidget)

public:
    bool CanShow() const override;
    int UnlockLevel() const override;
    std::string EventName() const override { return "Daily Dice Quest"; }
    TimeSpan RemainTime() const override;
    bool DidFinishToday() const override;
    void OpenWhenLock() override;
    Task<> ShowUnlockPopupAsync() override;
};

}
