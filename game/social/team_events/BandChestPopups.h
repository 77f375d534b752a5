#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/social/team_events/BandChestManager.h"
#include "game/social/team_events/TeamEventRewards.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "game/ui/GaugeWithText.h"

class CountdownText;

namespace Custom
{

/// The picture of a team's chest, by its tier.
struct BandChestHolder
{
    static std::string SpriteName(int tier) { return fmt::format("chest_team_badge_{}", std::clamp(tier, 1, 3)); }
};

/// The time that is left: whole days, then the clock.
void CountDownToChest(CountdownText& timer, DateTime end);

/// The chest of the player's team, the stars that open it, and who has brought how many.
class BandChestPopup final : public Popup<>
{
    DESCRIBE(BandChestPopup, BasePopupHandler, messageText, chestLevelText, teamNameLabel, btnLabel, chest, badgeImage, gauge, members,
             timer, chestLevelInfoBubble, viewProfileBubble, btn, alertNode, contents, loadingLabel, loadFailUI, OnClickChestLevel,
             OnClickClaimOrContinue)

public:
    void OnWillEnter() override;
    void OnWillLeave() override { members->Clear(); }
    std::vector<Sample> Samples() const override { return {}; } // it asks for an event
    void OnClickChestLevel();
    void OnClickClaimOrContinue() { ClaimOrContinue().Start(); }

private:
    using BandChestProgress = BandChestManager::BandChestProgress;

    Task<> UpdateBandChestProgress();
    void RefreshUIs(const BandChestProgress& progress);
    void SetButton(const BandChestProgress& progress);
    std::string Message(const BandChestProgress& progress) const;
    static std::vector<TeamEventRewards::Reward> Claimable();
    Task<> ClaimOrContinue();

    Weak<Text> messageText, chestLevelText, teamNameLabel, btnLabel;
    Weak<Image> chest, badgeImage;
    Weak<GaugeWithText> gauge;
    Weak<RankedList> members;
    Weak<CountdownText> timer;
    Weak<HoverBubble> chestLevelInfoBubble, viewProfileBubble;
    Weak<Node> btn, alertNode, contents, loadingLabel, loadFailUI;
    bool isOver = false; // when the service was asked: only then it knows his place
};

/// The chest opens with a tap, and closes with the next. What is in it is the player's already.
class BandChestRewardPopup final : public Popup<RewardInfos, Nothing, GainItemPopupBase>
{
    DESCRIBE(BandChestRewardPopup, GainItemPopupBase, chests, rewardRoot, openButton, claimButton, OnClickOpen, OnClickClaim)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;
    void OnClickOpen() { OpenRewards().Start(); }
    void OnClickClaim();

private:
    Task<> OpenRewards();

    std::vector<Weak<Animation>> chests; // by tier
    Weak<Node> rewardRoot, openButton, claimButton;
};

/// For who has no team yet. Answers true when he wants to join one.
class BandChestTutorialPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(BandChestTutorialPopup, BasePopupHandler, OnClickJoin)

public:
    void OnClickJoin() { Close(true); }
};

}
