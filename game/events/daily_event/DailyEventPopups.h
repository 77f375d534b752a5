#pragma once

#include "engine/animation/Animation.h"
#include "game/events/daily_event/DailyEventMainPopup.h"
#include "game/flow/level_popups/ReadyPopupBase.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

class EventLockButton;

/// Invites the player to the show, tells which level opens it, or that it is over. True when he goes there.
class DailyEventInfoPopup final : public Popup<std::optional<int>, bool>
{
    DESCRIBE(DailyEventInfoPopup, BasePopupHandler, descriptionText, okButtonText, lockButton, okButton, OnClickPlay)

public:
    enum Type { Start, End };

    /// Once a day, for a player who has run out of lives: the show has its own.
    static Task<> ShowEventStartPopupIfCan();
    static void SkipToday(); // he has just been there

    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {Sample(Start), Sample(End)}; }
    void OnClickPlay() { Close(Param().value_or(End) == Start); }

private:
    Weak<Text> descriptionText, okButtonText;
    Weak<EventLockButton> lockButton;
    Weak<Node> okButton;
};

class DailyEventReadyPopup final : public ReadyPopupBase
{
    DESCRIBE(DailyEventReadyPopup, ReadyPopupBase)

public:
    Custom::LevelPlayMode Kind() const override { return Custom::LevelPlayMode::DailyEvent; }
    void OnDidEnter() override {} // no offers
    std::vector<Sample> Samples() const override;

private:
    bool DrawsEyeToBoosters() const override; // whoever has just played a level of the show
};

/// After a won level.
class DailyEventClearPopup final : public Popup<>
{
    DESCRIBE(DailyEventClearPopup, BasePopupHandler, titleText, levelsOfDay, nextButtonTfm)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Weak<Text> titleText;
    std::vector<Weak<LevelOfDay>> levelsOfDay;
    Weak<Node> nextButtonTfm;
};

class DailyEventTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(DailyEventTutorialPopup, SequentialTutorialPopup)
};

struct DailyEventPrize
{
    bool isTreasure = false;
    RewardInfos rewards; // booked, and pending
};

/// What a won day or ten wands bring, out of the hat or out of the box. A claim flies it home.
class DailyEventGainItemPopup final : public Popup<DailyEventPrize, Nothing, GainItemPopupBase>
{
    DESCRIBE(DailyEventGainItemPopup, GainItemPopupBase, ofDay, ofTreasure, treasureBoxAnimator, claimButtonTfm, rewardRoot, OnClickClaim)

public:
    // What is owed becomes the player's as the popup opens; they do nothing when nothing is.
    static Task<> ShowDayReward();
    static Task<> ShowTreasure();

    void OnWillEnter() override;
    void OnDidEnter() override { ShowEffectAsync().Start(); }
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;
    void OnClickClaim();

private:
    Task<> ShowEffectAsync();
    Task<> GainRewardsWithAnimation() override;

    std::vector<Weak<Node>> ofDay, ofTreasure;
    Weak<Animation> treasureBoxAnimator;
    Weak<Node> claimButtonTfm, rewardRoot;
};
