/*
 * Two lobby widgets, a tile and a side-bar icon, that keep little more than the event's name. Each
 * answer looks the event up through SeasonEvent::Of when it is asked, so a change of phase or date
 * is seen at the next question. Both lead to the main popup, or to the start popup while the event
 * is locked.
 */
#pragma once

#include "game/events/common/SeasonEvent.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/side_bar/SideBarIcon.h"

// What every event shows in the lobby. Their templates name the event:
//     <EventTile event="Apples" titleKey="APPLES" titleText="Title/Text" …/>
//     <CountdownText to="Event" of="Apples"/>

class EventTile : public TimedPlayableEventWidget
{
    DESCRIBE(EventTile, TimedPlayableEventWidget, event, titleKey)

public:
    bool CanShow() const override { return SeasonEvent::Of(event).IsShown(); }
    int UnlockLevel() const override { return SeasonEvent::Of(event).UnlockLevel; }
    std::string EventName() const override { return titleKey; }
    TimeSpan RemainTime() const override { return SeasonEvent::Of(event).Season.RemainTime(); }
    void OpenWhenUnlock() override { SeasonEvent::Of(event).OpenMainPopup(); }
    void OpenWhenLock() override { SeasonEvent::Of(event).OpenStartPopup(); }

private:
    std::string event, titleKey;
};

class EventIcon : public TimedSideBarIcon
{
    DESCRIBE(EventIcon, TimedSideBarIcon, event, OnClick)

public:
    // A locked event gives false here even when IsShown is true, and CanShowLockIcon answers for
    // it instead, so the two are not true together.
    bool CanShow() const override { return !CanShowLockIcon() && SeasonEvent::Of(event).IsShown(); }
    bool CanShowLockIcon() const override { return SeasonEvent::Of(event).Phase() == SeasonPhase::Locked; }
    int UnlockLevel() const override { return SeasonEvent::Of(event).UnlockLevel; }
    TimeSpan RemainTimeUntilEnd() const override { return SeasonEvent::Of(event).Season.RemainTime(); }
    void OnClick();

protected:
    std::string event;
};
