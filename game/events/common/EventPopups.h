#pragma once

#include "engine/interface/ScrollView.h"
#include "game/events/common/LadderGauge.h"
#include "game/ui/Popup.h"

class EventLockButton;

// An event's popups have these classes and templates of its own: "ApplesStartPopup", "ApplesMainPopup" and "ApplesEndPopup", by which
// they are known. Who needs more derives from them.

/// Explains the event, and begins the season that is on; or tells which level opens it.
class EventStartPopup : public Popup<>
{
    DESCRIBE(EventStartPopup, BasePopupHandler, event, gauge, playButton, lockButton)

public:
    std::string GetName() const override { return event + "StartPopup"; }
    std::vector<Sample> Samples() const override;
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }

private:
    std::string event;
    Weak<LadderGauge> gauge; // may be missing
    Weak<Node> playButton;
    Weak<EventLockButton> lockButton;
};

/// Tells that a season is over, or that all in it was reached, and settles it.
class EventEndPopup : public Popup<>
{
    DESCRIBE(EventEndPopup, BasePopupHandler, event, over, complete)

public:
    std::string GetName() const override { return event + "EndPopup"; }
    std::vector<Sample> Samples() const override;
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }

private:
    std::string event;
    Weak<Node> over, complete; // the words for either
};

/// One step in the list of all. The parts of its template that say where it stands and how far it is are switched on and off.
class LadderStepView : public Component
{
    DESCRIBE(LadderStepView, Component, number, reachedNumber, prize, first, last, butLast, reached, current, ahead)

public:
    void Draw(const LadderClimb& climb, int step);

private:
    Weak<Text> number, reachedNumber; // the second, which may be missing, has the colours of those behind the player
    Weak<StepPrize> prize;
    std::vector<Weak<Node>> first, last; // only at the lower end, and only at the upper one
    std::vector<Weak<Node>> butLast; // never at the upper end, however far the player is
    std::vector<Weak<Node>> reached, current, ahead; // behind the player, where he is, and beyond
};

/// The ladder of a season, from below upwards, with the player's place in it. Its steps are made of "ApplesStep".
class LadderPopup : public Popup<>
{
    DESCRIBE(LadderPopup, BasePopupHandler, event, gauge, scroll, roomBelow, roomAbove, OnClickInfo)

public:
    std::string GetName() const override { return event + "MainPopup"; }
    std::vector<Sample> Samples() const override;
    void OnWillEnter() override;
    void OnClickInfo();
    bool HandleClickOutside() const override { return true; }

private:
    std::string event;
    Weak<LadderGauge> gauge;
    Weak<ScrollView> scroll;
    float roomBelow = 0, roomAbove = 0; // the first and the last step
};
