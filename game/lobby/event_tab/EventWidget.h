#pragma once

#include "engine/core/DateTime.h"
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

class EventLockButton;

class IEventWidgetsRefresh
{
public:
    virtual ~IEventWidgetsRefresh() = default;
    virtual void RefreshWidgets() = 0;
};

/// A feature's tile in the event tab. Its template builds on "EventTile", "TallEventTile" or "DailyEventTile", and is entered in
/// TabEvent::Widgets. Who overrides one of the steps calls this class's first.
class EventWidget : public Component
{
public:
    NAMED_MEMBER_ENUM(Size, OneByOne, TwoByOne) // one row or two

    DESCRIBE(EventWidget, Component, size, titleText, openButton, lockButton, bgButton)

public:
    virtual bool CanShow() const = 0;
    virtual int UnlockLevel() const = 0; // so many levels must be cleared
    virtual std::string EventName() const = 0; // the key of its title
    virtual bool IsAvailableLevel() const;
    virtual void OpenWhenUnlock() = 0;
    virtual void OpenWhenLock() = 0;

    /// Its place among the open tiles of its size, the smallest first. A timed one has its seconds left.
    virtual int OrderWhenAvailable() const = 0;
    virtual bool DidFinishToday() const { return false; } // then it goes last

    virtual void OnWillLoad(IEventWidgetsRefresh& listener);
    virtual void SetView() {} // each time the tab is laid out with it
    virtual void Refresh();
    virtual void OnDidUnload();

    Size WidgetSize() const { return size; }
    void SetPos(Vector2 pos) { GetNode().SetAnchoredPosition({pos.x, pos.y, 0}); } // of its upper left corner
    void OnClickOpen();

protected:
    Ptr<IEventWidgetsRefresh> Listener() const { return listener; } // while the tab is loaded

    Size size = Size::OneByOne;
    Weak<Text> titleText;
    Weak<Button> openButton, bgButton;
    Weak<EventLockButton> lockButton;

private:
    Weak<IEventWidgetsRefresh> listener;
};

class TimedPlayableEventWidget : public EventWidget
{
    DESCRIBE(TimedPlayableEventWidget, EventWidget)

public:
    virtual TimeSpan RemainTime() const = 0;
    int OrderWhenAvailable() const override;
};

/// Of what can be done once a day: afterwards a timer takes the place of its button.
class DailyRewardableEventWidget : public TimedPlayableEventWidget
{
    DESCRIBE(DailyRewardableEventWidget, TimedPlayableEventWidget, timerButton)

public:
    bool DidFinishToday() const override = 0;
    virtual Task<> ShowUnlockPopupAsync() = 0;

    bool CanShow() const override { return true; }
    void OpenWhenUnlock() override { OpenWhenUnlockAsync().Start(); }
    void SetView() override;

protected:
    Weak<Button> timerButton;

private:
    Task<> OpenWhenUnlockAsync();
    void OnFinishToday();
};
