#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/ScrollView.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/rewards/RewardChests.h"
#include "game/ui/gauges/ProgressView.h"
#include "game/ui/Popup.h"

class StepPrize;

/// A door on the way down, and what is behind it. The parts of its template that say how it stands are switched on and off.
class PassDoorView final : public Component
{
    DESCRIBE(PassDoorView, Component, number, prize, contents, gained, plain, golden, ahead, needsPass, ready, taken, buttons, flare, lock,
             dens, OnClickTake, OnClickPass, OnClickGift)

public:
    void Draw(int doorIndex, PassEvent::Door state);
    void Change(PassEvent::Door state); // with a jump, if it is another
    bool IsReady() const { return shown == PassEvent::Door::Ready; }
    void OnClickTake();
    void OnClickPass();
    void OnClickGift(); // tells what is in it, or how to get there

private:
    using Parts = std::vector<Weak<Node>>;
    bool DrawGifts();
    void Show(PassEvent::Door state);
    void Appear(PassEvent::Door state);
    void TickOff();

    Weak<Text> number; // the treasure has none
    Weak<StepPrize> prize;
    Weak<RewardDrawerHolder> contents; // of the treasure's chest, beside it
    Weak<Node> gained; // where the gifts rise
    Parts plain, golden, ahead, needsPass, ready, taken;
    Parts buttons; // pop up when the player can do something new
    Weak<Node> flare; // bursts behind them
    Weak<Node> lock; // the treasure's, which a new pass takes off
    std::vector<Weak<Image>> dens; // beside it, where a wide window shows more of the hill

    int door = 0;
    float prizeScale = 1; // the treasure is larger
    PassEvent::Door shown = PassEvent::Door::Ahead;
};

/// The way down below the meadow. The hero's lift goes as deep as the keys reach; those that are new open their doors before the player's
/// eyes, and so does a new pass. Once the season is over, it is here that he takes what is left, or still buys the pass; leaving settles
/// it.
class SeasonPassMainPopup final : public Popup<>
{
    DESCRIBE(SeasonPassMainPopup, BasePopupHandler, scroll, head, lift, gauge, gaugeGlow, nextDoor, doorFlare, whileOn, onceOver, offer,
             bought, lockAnimation, chargedArea, price, claimAll, dusk, unclaimed, unclaimedCount, treasure, roomAbove, roomBelow,
             OnClickInfo, OnClickBuy, OnClickClaimAll, OnClickUnclaimed)

public:
    /// From any other screen: sells the pass, and shows its buyer the doors that it opens.
    static Task<> Sell();

    void OnWillEnter() override;
    void OnDidEnter() override { ShowNews().Start(); }
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;

    void OnClickInfo() { PassEvent::Instance().OpenStartPopup(); }
    void OnClickBuy();
    void OnClickClaimAll();
    void OnClickUnclaimed(); // leads to the first gift that is out of view above
    void TellOf(const Node& gift, const std::string& key);
    void OnTaken(); // a single gift; after the season, the last one closes the way down
    void OpenTreasure(); // once it is taken: shows the chest at the bottom with all that is in it

protected:
    void OnUpdate() override { ShowUnclaimed(); }

private:
    void MakeDoors();
    void ShowUnclaimed();
    bool IsAboveTheView(int door) const;
    void DrawHead();
    void FoldHead(); // while he scrolls down
    void LookAtTheDate(); // the season can end while he is here
    Task<> ClaimAll();
    Task<> CloseOnceAllIsSeen();
    void TurnToNextDoor();
    Vector2 ShareAt(int door) const;
    Task<> ScrollTo(int door, float duration);
    Task<> GoTo(int door, float duration);
    Task<> ShowNews();
    Task<> UseKeys();
    Task<> ShowPurchase();
    Task<> OpenGoldenDoors();
    Task<> GiveLesson();
    PassEvent::Door StateOf(int door) const { return PassEvent::Instance().StateOf(door, shownKeys, showsPass); }

    Weak<ScrollView> scroll;
    Animator head{"folding"};
    Weak<Node> lift, offer, bought; // the last two say whether the pass is still to be had
    Animator lockAnimation{"on"}; // a padlock that a new pass opens
    Animator chargedArea{"on"}; // the light in which it opens the golden doors
    Weak<ProgressView> gauge;
    Weak<Node> gaugeGlow; // while the lesson speaks of it
    Weak<Text> nextDoor; // its number, at the end of the gauge
    Weak<Node> doorFlare; // as it changes
    std::vector<Weak<Node>> whileOn, onceOver; // the parts of the head for the season, and for after its end
    Weak<Text> price, unclaimedCount;
    Weak<Node> claimAll, unclaimed; // the button for several gifts, and the badge for those out of view
    Weak<Image> dusk; // in front of which many gifts rise
    Weak<BoxRewardAnimator> treasure;
    float roomAbove = 0, roomBelow = 0; // the first door and the treasure

    std::vector<Weak<PassDoorView>> doors;
    int shownKeys = 0; // what the screen has shown so far
    bool showsPass = false, isBusy = false, isClosing = false;
};
