#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/social/team_events/TeamCandyJarProgress.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "platform/band/Records.h"

class EventLockButton;
class EventStartRewardButton;

namespace Custom
{

/// Tells what the jars are, and lets the player join where it is opened with true. Answers true when he has, and has his lives for it.
class TeamCandyJarStartPopup final : public Popup<std::optional<bool>, bool>
{
    DESCRIBE(TeamCandyJarStartPopup, BasePopupHandler, startButton, playButton, lockButton, OnClickPlay)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {std::optional(true), std::optional<bool>()}; }
    void OnClickPlay();

private:
    Weak<EventStartRewardButton> startButton;
    Weak<Node> playButton;
    Weak<EventLockButton> lockButton;
    bool canShowStartButton = false;
};

/// The jars of the player's team, and who has brought how much. Once the event is over for him, he leaves it with all that is his.
class TeamCandyJarMainPopup final : public Popup<>
{
    DESCRIBE(TeamCandyJarMainPopup, BasePopupHandler, progressUI, memberList, teamBadge, teamName, teamCandyCount, descText, loadingUi,
             contentsUI, continueButton, viewProfileBubble, OnClickInfo, CompleteEvent)

public:
    NAMED_MEMBER_ENUM(EventDescState, JoinedEventNormally,
                      CompletedEventNormally, // all jars are full
                      FinishedEventNormally, // the time is over
                      AlreadyClaimedAtOtherTeam, NotContributed, CompletedWithoutContributed)
    static EventDescState GetEventDescState();

    void OnWillEnter() override;
    void OnWillLeave() override { memberList->Clear(); }
    void HandleEscapeKey() override;
    void OnClickClose() override;
    std::vector<Sample> Samples() const override { return {}; } // it closes when no event is on
    void OnClickInfo();
    void CompleteEvent();

private:
    Task<> Load();
    void RefreshUI();
    Task<> ShowProgress();
    Task<> TakeLeave();

    Weak<TeamCandyJarProgress> progressUI;
    Weak<RankedList> memberList;
    Weak<Image> teamBadge;
    Weak<Text> teamName, teamCandyCount, descText;
    Weak<Node> loadingUi, contentsUI, continueButton;
    Weak<HoverBubble> viewProfileBubble;

    Q7NPlatform::Band::Team teamData;
    Task<> showing = Task<>::Done(), leaving = Task<>::Done();
};

struct TeamCandyJarReward
{
    TeamEventRewards::Reward reward = {};
    int jar = 0; // for what a jar holds: which it is,
    Vector3 from = {}; // and where it stands
};

/// Shows a reward: a jar jumps in and opens, or the player is told his place. The service is asked when he claims it. Answers true once it
/// is his.
class TeamCandyJarRewardedPopup final : public Popup<TeamCandyJarReward, bool, GainItemPopupBase>
{
    DESCRIBE(TeamCandyJarRewardedPopup, GainItemPopupBase, publicRewardTitle, privateRewardTitle, privateDescText, medal, jars,
             candyJarDestParent, rewardRoot, claimButton, OnClickClaim)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;
    void OnClickClaim();

private:
    bool IsOfTeam() const { return std::holds_alternative<Q7NPlatform::BandChest::PublicReward>(Param().reward); }
    Task<> PlayPublicReward();
    Task<> PlayPrivateReward();
    void OnFinishEffect();
    Task<> ReceiveReward();
    bool HasCoinsAmongTheRest() const override { return true; }
    Task<> GainRewardsWithAnimation() override;

    Weak<Node> publicRewardTitle, privateRewardTitle, rewardRoot;
    Weak<Button> claimButton;
    Weak<Text> privateDescText;
    Weak<Image> medal;
    std::vector<Weak<Animation>> jars;
    std::vector<Weak<Node>> candyJarDestParent; // where they stand: for up to two prizes, up to four, and more
};

}
