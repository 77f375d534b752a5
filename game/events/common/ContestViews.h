#pragma once

#include "engine/animation/Tween.h"
#include "game/events/common/Contest.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/rewards/RewardBubble.h"

// What every contest shows in the lobby. Their templates name it by its key, as the countdown to its end does:
//     <ContestTile contest="MerrikRush" titleKey="HERO_RUSH_TITLE" titleText="Title/Text" …/>
//     <CountdownText to="Contest" of="MerrikRush"/>
namespace Custom
{

/// In the tab of events.
class ContestTile : public TimedPlayableEventWidget
{
    DESCRIBE(ContestTile, TimedPlayableEventWidget, contest, titleKey)

public:
    std::string EventName() const override { return titleKey; }
    bool CanShow() const override { return Contest::Of(contest).HasTile(); }
    int UnlockLevel() const override { return Contest::Of(contest).UnlockLevel; }
    TimeSpan RemainTime() const override { return Contest::Of(contest).RemainTime(); }
    void OpenWhenUnlock() override { Contest::Of(contest).Open().Start(); }
    void OpenWhenLock() override { Contest::Of(contest).Open().Start(); }

    void OnWillLoad(IEventWidgetsRefresh& tab) override;
    void OnDidUnload() override;

private:
    std::string contest, titleKey;
};

/// At the edge of the lobby, with the player's place. After a win it shows the new one only when its animation has come to that.
class ContestIcon : public TimedSideBarIcon
{
    DESCRIBE(ContestIcon, TimedSideBarIcon, contest, place, sign, timer, prize, OnClick)

public:
    /// For IconGainAnimations::Icons.
    static Task<bool> ShowGain(Ref<IconGainAnimations> run, Ptr<ContestIcon> icon);

    bool CanShow() const override { return Ours().IsInSight(); }
    int UnlockLevel() const override { return Ours().UnlockLevel; }
    TimeSpan RemainTimeUntilEnd() const override { return Ours().RemainTime(); }
    Task<> RedrawAsync() override;
    void OnClick();

protected:
    void OnCreated() override;
    void OnDisabled() override { gain.Stop(true); }
    virtual Task<> AnimateGain() = 0; // with a ShowPlace() in it

    Contest& Ours() const { return Contest::Of(contest); }
    void ShowPlace();

    AnimationSlot gain;
    Task<> visit = Task<>::Done(); // what the last tap opened

private:
    void WritePlace(int rank);

    std::string contest, sign; // before the place: "#"
    Weak<Text> place; // with its ground, which goes with it
    Weak<Node> timer, prize; // the one gives way to the other; prize may be missing
};

NAMED_ENUM(ScreenSide, Left, Middle, Right)

/// What a place wins, in a bubble that stands so far over it, or hangs under it where the look lets it point up. At a side of the screen
/// it leans inwards. The look says also its colour, its seconds and how many columns it may have.
void ShowPrizes(const RewardInfos& prizes, Node& place, float distance, ScreenSide side, RewardBubbleLook look);

}
