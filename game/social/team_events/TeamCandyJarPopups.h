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
    Engine::Weak<EventStartRewardButton> startButton;
    Engine::Weak<Engine::Node> playButton;
    Engine::Weak<EventLockButton> lockButton;
    bool canShowStartButton = false;
};

/// The jars of the player's team, and who has brought how much. Once the event is over for him, he leaves it with all that is his.
class TeamCandyJarMainPopup final : public Popup<>
{
    DESCRIBE(TeamCandyJarMainPopup, BasePopupHandler, progressUI, memberList, teamBadge, teamName, teamCandyCount, descText, loadingUi,
             contentsUI, continueButton, viewProfileBubble, OnClickInfo, CompleteEvent)

public:
    enum class EventDescState {
        JoinedEventNormally,
        CompletedEventNormally, // all jars are full
        FinishedEventNormally, // the time is over
        AlreadyClaimedAtOtherTeam,
        NotContributed,
        CompletedWithoutContributed
    };
    static EventDescState GetEventDescState();

    void OnWillEnter() override;
    void OnWillLeave() override { memberList->Clear(); }
    void HandleEscapeKey() override;
    void OnClickClose() override;
    std::vector<Sample> Samples() const override { return {}; } // it closes when no event is on
    void OnClickInfo();
    void CompleteEvent();

private:
    Engine::Task<> Load();
    void RefreshUI();
    Engine::Task<> ShowProgress();
    Engine::Task<> TakeLeave();

    Engine::Weak<TeamCandyJarProgress> progressUI;
    Engine::Weak<RankedList> memberList;
    Engine::Weak<Engine::Image> teamBadge;
    Engine::Weak<Engine::Text> teamName, teamCandyCount, descText;
    Engine::Weak<Engine::Node> loadingUi, contentsUI, continueButton;
    Engine::Weak<HoverBubble> viewProfileBubble;

    Q7NPlatform::Band::Team teamData;
    Engine::Task<> showing = Engine::Task<>::Done(), leaving = Engine::Task<>::Done();
};

DESCRIBE_ENUM(TeamCandyJarMainPopup::EventDescState, JoinedEventNormally, CompletedEventNormally, FinishedEventNormally,
              AlreadyClaimedAtOtherTeam, NotContributed, CompletedWithoutContributed)

struct TeamCandyJarReward
{
    TeamEventRewards::Reward reward = {};
    int jar = 0; // for what a jar holds: which it is,
    Engine::Vector3 from = {}; // and where it stands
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
    Engine::Task<> PlayPublicReward();
    Engine::Task<> PlayPrivateReward();
    void OnFinishEffect();
    Engine::Task<> ReceiveReward();
    bool HasCoinsAmongTheRest() const override { return true; }
    Engine::Task<> GainRewardsWithAnimation() override;

    Engine::Weak<Engine::Node> publicRewardTitle, privateRewardTitle, rewardRoot;
    Engine::Weak<Engine::Button> claimButton;
    Engine::Weak<Engine::Text> privateDescText;
    Engine::Weak<Engine::Image> medal;
    std::vector<Engine::Weak<Engine::Animation>> jars;
    std::vector<Engine::Weak<Engine::Node>> candyJarDestParent; // where they stand: for up to two prizes, up to four, and more
};

}
