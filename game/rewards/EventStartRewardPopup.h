#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/rewards/GainItemAnimatePopup.h"

struct EventStartReward
{
    std::string title; // a key of the string tables
    RewardInfos singleRewards; // booked, and pending
    GainWhere where = GainWhere::Common;
    RewardInfos chestRewards; // those in a chest, which come by themselves
    bool isChestFirst = true;
    bool isChestByCount = false; // one for up to two rewards, one for three and one for more; else the purple one
    bool isLastTier = false; // the red one, whatever is in it
    bool isChestCalm = false; // it leaps no higher than for four rewards
};

/// What an event gives: for joining it, or at a goal that was long in sight. It waits for a tap to fly home.
class EventStartRewardPopup final : public Popup<EventStartReward, Nothing, GainItemPopupBase>
{
    DESCRIBE(EventStartRewardPopup, GainItemPopupBase, claimBtn, title, titleCanvasGroup, customCurtain, zoomRoot, chests, curtainSeconds,
             zoom, zoomOfOne, OnClickClaim)

public:
    /// Above a curtain of its own, until they have landed.
    static Task<> ShowBooked(EventStartReward reward, std::string popupName = "EventStartRewardPopup");

    std::string GetName() const override { return GetNode().Name(); } // some events have one with a look of its own
    void OnWillEnter() override;
    bool AutoSetSortingOrder() const override { return false; } // its template lays it above the lobby's curtain
    bool CountsAsSeen() const override { return false; }
    void OnClickClaim();
    std::vector<Sample> Samples() const override;

private:
    void ShowNext();
    bool HasCoinsAmongTheRest() const override { return bool(chest); }
    Task<> OpenChest();
    Task<> LiftLid();
    Task<> ShowAnimateGainAndClose() override;
    double DelayBeforeAnim() const override { return 0; }
    Task<> SetDrawerToNormalSize(std::vector<Weak<RewardDrawer>>) override { return Task<>::Done(); }

    Weak<Node> claimBtn, zoomRoot;
    Weak<Text> title;
    Weak<Opacity> titleCanvasGroup;
    Weak<Image> customCurtain;
    std::vector<Weak<Animation>> chests; // the purple one, then those by count
    float curtainSeconds = 0.3f; // in which the lobby's curtain lifts
    float zoom = 1, zoomOfOne = 1.4f; // of the rewards; one that is not out of a chest is shown larger
    Weak<Animation> chest; // that the rewards at hand come out of, if any
    std::vector<const RewardInfos*> left; // of the two lists, those that are still to be shown, the next one first
};

/// The join button of an event, which says for how long lives will be unlimited.
class EventStartRewardButton final : public Component
{
    DESCRIBE(EventStartRewardButton, Component, buttonText, heartText, button)

public:
    Event<>& onClick() const { return button->Clicked; }
    void SetText(std::string btnText, int minute);

private:
    Weak<Text> buttonText, heartText;
    Weak<Button> button;
};
