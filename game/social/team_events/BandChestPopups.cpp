/*
 * Shows the team's chest, claims what the player may have from it and opens it before his eyes.
 * Entering BandChestPopup asks the service for the progress, which is stored in BandChestManager,
 * settled with TeamEventRewards and then drawn. The button claims from that stored progress, so it
 * must not be shown before the answer is in. The prizes then pass through BandChestRewardPopup in
 * portions, and the chest popup closes after the last.
 */
#include "game/social/team_events/BandChestPopups.h"

#include "engine/core/Clock.h"
#include "engine/text/AsWritten.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/Prelude.h"
#include "game/social/team_events/TeamEventMembers.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/TeamBadge.h"
#include "game/ui/time/TextTimer.h"
#include "platform/band/TeamDBController.h"
#include "platform/sound/VQSoundHelper.h"
#include "platform/team_events/Q7NBandchestServerConnector.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using namespace Q7NPlatform::BandChest;
using Connector = Server::Q7NBandchestServerConnector;
using Q7NModule::Core::ScreenMultiLock;
using Q7NPlatform::Band::TeamDBController;

REGISTER(BandChestPopup)
REGISTER(BandChestRewardPopup)
REGISTER(BandChestTutorialPopup)

static TimeSpan TimeUntil(DateTime end) { return end - Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime(); }

void CountDownToChest(CountdownText& timer, DateTime end)
{
    // The end is copied into the callback, which measures against the server's time and not the
    // device's clock. Days are cut to whole ones: 1 day and 23 hours reads as one day, and below
    // 24 hours the clock takes over.
    timer.CountDown([end] { return TimeUntil(end); }, [](TimeSpan left)
    {
        if (left.Days() == 0) return left.ToString("hh\\:mm\\:ss");
        return Localized(left.Days() == 1 ? "BAND_CHEST_DAY" : "BAND_CHEST_DAYS", left.Days());
    });
}

// ---- the chest and its team

void BandChestPopup::OnWillEnter()
{
    for (const Weak<Text>& text : {messageText, chestLevelText, teamNameLabel}) text->SetText("");
    // All of this stays hidden until an answer comes. RefreshUIs turns the contents on, and
    // SetButton decides on the button and the alert.
    for (const Weak<Node>& part : {contents, btn, alertNode, loadFailUI}) part->SetActive(false);
    loadingLabel->SetActive(true);
    CountDownToChest(*timer, BandChestManager::State().ChestEndTime);
    UpdateBandChestProgress().Start();
}

Task<> BandChestPopup::UpdateBandChestProgress()
{
    const Cancellation::Token token = WhileInUse();
    // Copied before the wait, so that the rewards are settled for the event that was asked about.
    const std::string event = BandChestManager::State().EventId;
    // Fixed at the moment of asking, with a remainder of exactly zero counted as over. A chest
    // that ends while the popup is open stays "not over" until the popup is entered again.
    isOver = TimeUntil(BandChestManager::State().ChestEndTime) <= TimeSpan();
    const auto result = co_await Connector::ClickBadgeAsync({event, TeamDBController::Instance().MyData().TeamId});
    token.ThrowIfCancelled();
    loadingLabel->SetActive(false); // also without an answer: none would come any more
    loadFailUI->SetActive(result.HasError());
    // After an error the contents stay hidden and the manager keeps its former progress.
    if (result.HasError()) co_return;
    BandChestManager::SetProgress(result.data);
    TeamEventRewards::Settle(event, result.data);
    RefreshUIs(result.data);
}

void BandChestPopup::RefreshUIs(const BandChestProgress& progress)
{
    contents->SetActive(true);
    teamNameLabel->SetText(AsWritten(progress.TeamName));
    badgeImage->SetSprite(TeamBadge::SpriteName(progress.BadgeIndex));
    chestLevelText->SetText(Localized("Chest Lvl.") + std::to_string(progress.Tier));
    chest->SetSprite(BandChestHolder::SpriteName(progress.Tier));
    chest->SetMaterial(progress.CanAccessPublicReward ? nullptr : Material::Named("Grey"));
    messageText->SetText(Message(progress));
    SetButton(progress);
    gauge->UpdateGauge(progress.TotalPoints, progress.LargestGoalCount(), true).Start();
    ShowTeamEventMembers(*members, progress, TeamDBController::Instance().TeamData(), viewProfileBubble, false);
}

// The order of the cases matters: a chest opened with another team hides everything else, and a
// reached goal counts also when the time is over. With a largest goal of 300 and 120 points the
// last message asks for 180. PublicRewards needs at least one entry, or at(0) throws.
std::string BandChestPopup::Message(const BandChestProgress& progress) const
{
    if (!progress.CanAccessPublicReward) return Localized("You already opened the chest on a different team!");
    if (progress.PublicRewards.at(0).DidAchieve) return Localized("Congratulations! You opened the chest!");
    if (isOver) return Localized("Cheer up! You can do better next time!");
    return Localized("Collect {0} stars as a team to open the chest!", progress.LargestGoalCount() - progress.TotalPoints);
}

void BandChestPopup::SetButton(const BandChestProgress& progress)
{
    const PublicReward& first = progress.PublicRewards.at(0);
    const TeamChestMember* mine = progress.Member(TeamDBController::Instance().MyData().UId);
    // This picks the label and nothing more. Either label leads to ClaimOrContinue, which works
    // out for itself what can be claimed.
    const bool canOpen = progress.CanAccessPublicReward && mine && mine->ContributedPointCount > 0 && !first.DidClaim;
    btn->SetActive(first.DidAchieve || progress.HasClaimablePrivateReward()); // his place has a prize also when no goal was reached
    btnLabel->SetText(Localized(canOpen ? "Open" : "Continue"));
    alertNode->SetActive(!first.DidAchieve && !isOver);
    Assertion::Check(!first.DidAchieve || mine, "My team's eventmembers DB is missing my id."); // the list is shown all the same
}

void BandChestPopup::OnClickChestLevel() { chestLevelInfoBubble->Show(); }

// ---- what is in it

std::vector<TeamEventRewards::Reward> BandChestPopup::Claimable()
{
    const BandChestProgress& progress = BandChestManager::Progress();
    const TeamChestMember* mine = progress.Member(TeamDBController::Instance().MyData().UId);
    std::vector<TeamEventRewards::Reward> rewards;
    // Shared rewards need a contribution of the player's own and access to them; the private one
    // has its own condition. The shared ones go in first, and so they are claimed and shown first.
    if (progress.CanAccessPublicReward && mine && mine->ContributedPointCount > 0)
        for (const PublicReward& reward : progress.GetClaimablePublicRewards()) rewards.emplace_back(reward);
    if (progress.HasClaimablePrivateReward()) rewards.emplace_back(*progress.MyPrivateReward);
    return rewards;
}

/// All is claimed first, and then shown, three things at a time.
Task<> BandChestPopup::ClaimOrContinue()
{
    constexpr size_t inAChest = 3;
    constexpr float aboveTheChest = 430;
    const std::string event = BandChestManager::State().EventId;
    // A copy, because the waits below must all work with the same progress even if the manager
    // gets a new one.
    const BandChestProgress progress = BandChestManager::Progress();
    RewardInfos won;
    bool hasAll = true;
    // Hidden before the first wait, so that a second tap cannot start another round of claims.
    btn->SetActive(false);
    {
        // The lock lasts for this block alone. It must be gone before the reward popups open, as
        // they wait for taps.
        const ScreenMultiLock lock({false, "", true});
        for (const TeamEventRewards::Reward& reward : Claimable())
        {
            const TeamEventRewards::Answer answer = co_await TeamEventRewards::Claim(event, progress, reward);
            // A failed claim does not stop the others. It keeps the event from being completed
            // below and brings up the message that a prize still waits.
            if (TeamEventRewards::IsHis(answer)) std::ranges::copy(TeamEventRewards::PrizesOf(reward), std::back_inserter(won));
            else hasAll = false;
            if (answer && answer->HasError() && std::holds_alternative<PrivateReward>(reward))
                Q7NLogger::Log("BandChestRewardPopup :: GetContributionReward :: GetRewardAsync :: result:{}", answer->ToString());
        }
        // The event is completed when every claim succeeded, something was won, and either the
        // time is over or all the goals are reached.
        if (hasAll && (isOver || progress.DidAchieveAllTheGoals()) && !won.empty()) // else there is more to come
            co_await Connector::CompleteEventAsync({progress.TeamId, event});
    }
    if (!hasAll) MessageBoxAnim::Show("BAND_CHEST_PRIZE_WAITS", 2500, 1, aboveTheChest, true);
    // Seven prizes come as 3, 3 and 1; the minimum keeps the last portion inside the vector. With
    // no prizes the loop is skipped and the popup just closes, which is the "Continue" case.
    for (size_t shown = 0; shown < won.size(); shown += inAChest)
    {
        const auto next = won.begin() + std::ptrdiff_t(shown);
        co_await PopupUtility::ShowAsync<BandChestRewardPopup>(
            RewardInfos(next, next + std::min<std::ptrdiff_t>(inAChest, won.end() - next)));
    }
    // Comes after the last reward popup, since those are prepared with the same origin.
    GainAnimateHelper::ClearCachedRewardInfos(TeamEventRewards::Origin);
    Close();
}

auto BandChestRewardPopup::Samples() const -> std::vector<Sample>
{
    return {RewardInfos{RewardInfo::Coin(500), RewardInfo::Rainbow(1), RewardInfo::HeartInfinite(60)},
            RewardInfos{RewardInfo::Coin(10), RewardInfo::Hammer(2), RewardInfo::Create("dailySpin", 3)}};
}

void BandChestRewardPopup::OnWillEnter()
{
    constexpr int fewestInAPile = 11;
    Prepare({Param(), {}, GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::GlowAndFlare, TeamEventRewards::Origin});
    itemDestRoot->GetNode().SetActive(false); // nothing flies there
    // Up to 10 coins get the sprite "Coin", and from 11 on that of ItemId::Coin.
    if (coinRewardInfo)
        coinDrawer->SetSpriteForce(GlobalDrawSpriteData::Get(coinRewardInfo->count < fewestInAPile ? "Coin" : ItemId::Coin));
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers())
    {
        const RewardInfo& reward = drawer->GetRewardInfo();
        // Counted items show the bare number. Daily spins and rewards of other types keep the text
        // they have.
        if (reward.type == RewardInfoType::COUNT && reward.itemId != "dailySpin") drawer->SetTextForce(std::to_string(reward.count));
        drawer->GetNode().SetScale(1);
    }
    // The tier comes from the stored progress and is forced into the range of chests: with three
    // of them 0 becomes 1 and 5 becomes 3. There must be at least one chest, or the bounds of the
    // clamp would be reversed.
    const int tier = std::clamp(BandChestManager::Progress().Tier, 1, int(chests.size()));
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->GetNode().SetActive(int(i) + 1 == tier);
    rewardRoot->SetActive(false);
    claimButton->SetActive(false);
    openButton->SetActive(true);
}

Task<> BandChestRewardPopup::OpenRewards()
{
    constexpr double untilTheLid = 0.55;
    const Cancellation::Token token = WhileInUse();
    openButton->SetActive(false);
    VQSoundHelper::Play("bandChest_sfx_reward_chest_jump");
    // The trigger is named by the number of rewards in two digits, so three rewards give "03". It
    // goes to the one chest that OnWillEnter left active.
    for (const Weak<Animation>& chest : chests)
        if (chest->GetNode().IsActive()) chest->SetTrigger(fmt::format("{:02}", Param().size()));
    // The rewards must not appear before the lid is up. The token also ends this wait when the
    // popup is left.
    co_await Frame.Delay(untilTheLid, token);
    rewardRoot->SetActive(true);
    rewardRoot->SetScale(0);
    co_await ScaleTo(*rewardRoot, 1, 0.3f).SetEase(EaseKind::OutBack).Ended();
    token.ThrowIfCancelled();
    // Offered last, so that the popup cannot be closed by this button while the rewards are still
    // growing.
    claimButton->SetActive(true);
}

// Nothing is claimed here. Closing ends the wait in ClaimOrContinue, which then shows the next
// portion or finishes.
void BandChestRewardPopup::OnClickClaim()
{
    claimButton->SetActive(false);
    Close();
}

}
