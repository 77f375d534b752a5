/*
 * Draws the team's bar with its jars and moves it from the points the player last saw to those the
 * team has now, halting at each goal on the way. SetInitialProgress has to run before
 * ShowGaugeProgress, since it sets the bar to its start and lays out the jars. ShowGaugeProgress
 * then takes turns between FillGauge and GetReward, which opens a jar and waits for the popup's
 * answer; an answer other than true ends the run. The manager's progress is read anew at each
 * step, so what changes during a wait counts from the next one.
 */
#include "game/social/team_events/TeamCandyJarProgress.h"

#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/RewardBubble.h"
#include "game/social/team_events/TeamCandyJarPopups.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::ScreenMultiLock;
using Q7NPlatform::BandChest::PublicReward;

REGISTER(TeamCandyJarRewardItem)
REGISTER(TeamCandyJarProgress)

static const TeamCandyJarManager::BandChestProgress& Progress() { return TeamCandyJarHelper::Manager().Progress(); }

// The largest goal is the full length: with 200 as the largest, 50 points give 0.25. Without goals
// the divisor is 1 instead of 0. Points beyond the largest goal give more than 1, as nothing is
// cut off here.
static float ShareOf(int points) { return float(points) / float(std::max(Progress().LargestGoalCount(), 1)); }

// ---- a jar

void TeamCandyJarRewardItem::SetCandyJar(const PublicReward& reward)
{
    // For a player who may claim, a jar is empty once he has claimed it. For one who may not, it
    // is empty as soon as the team has filled it, since it will never wait for him.
    const bool isEmpty = Progress().CanAccessPublicReward ? reward.DidClaim : reward.DidAchieve;
    jar->SetTrigger(isEmpty ? "Rewarded" : "Idle");
    goal->SetText(std::to_string(reward.GoalCount));
    Prizes = TeamEventRewards::PrizesOf(static_cast<const Q7NPlatform::BandChest::BandChestReward&>(reward));
}

Task<> TeamCandyJarRewardItem::PlayOpenAnim()
{
    jar->SetTrigger("On");
    co_await Utility::AnimatorExtension::WaitForCurrentClip(*jar);
}

// ---- the bar

bool TeamCandyJarProgress::HasPart() { return Progress().CanAccessPublicReward && TeamCandyJarHelper::Manager().MyContributedPoint() > 0; }

void TeamCandyJarProgress::SetInitialProgress()
{
    if (!Progress().HasData()) return;
    // Without a part the bar stands at the total at once, because ShowGaugeProgress returns before
    // moving it for such a player.
    progressBar->ChangeImmediately(ShareOf(HasPart() ? TeamCandyJarManager::LastTeamPoint() : Progress().TotalPoints));
    const Ref<Material> look = HasPart() ? nullptr : Material::Named("Grey");
    for (Image* const image : GetNode().GetAllBelow<Image>(true)) image->SetMaterial(look);
    SetRewardJar();
}

void TeamCandyJarProgress::SetRewardJar()
{
    const std::vector<PublicReward>& rewards = Progress().PublicRewards;
    // Jars and rewards go by the same index, on which GetReward relies. Jars left over are hidden,
    // and rewards beyond the last jar are not drawn.
    for (size_t i = 0; i < jars.size(); ++i)
    {
        TeamCandyJarRewardItem& jar = *jars[i];
        jar.GetNode().SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        // The jar uses the same scale as the bar, so the filling reaches it exactly at its goal.
        const float share = ShareOf(rewards[i].GoalCount);
        jar.GetNode().SetAnchors({share, 0.5f}, {share, 0.5f});
        jar.SetCandyJar(rewards[i]);
        jar.WhenTapped = [this, &jar] { OnClickCandyJar(jar, int(jar.Prizes.size())); };
    }
}

void TeamCandyJarProgress::OnClickCandyJar(TeamCandyJarRewardItem& jar, int prizeCount)
{
    constexpr int mostInARow = 4;
    const bool isWide = prizeCount > mostInARow;
    const Ptr<RewardBubble> bubble = RewardBubble::Show(jar.Prizes, {0, 100, 0}, jar.GetNode(),
                                                        {.localScale = 0.8f,
                                                         .constraint = RewardBubbleLook::Constraint::FixedRowCount,
                                                         .fixedRowOrColumn = isWide ? 2 : 1,
                                                         .bubbleColor = BubbleColor::Purple});
    if (!bubble) return;
    if (isWide || &jar == jars.back().IfAlive()) bubble->SetPivotRight(50); // the last stands near the screen's edge
    bubble->SetFrontLayer();
}

/// A full jar that he has not emptied is passed again.
int TeamCandyJarProgress::GetGaugeStartPoint()
{
    const int seen = TeamCandyJarManager::LastTeamPoint();
    const std::vector<PublicReward>& rewards = Progress().PublicRewards;
    // One point less than the goal, because ShowGaugeProgress looks for goals strictly above the
    // start. With 120 points seen and an unclaimed jar at 100, the start is 99 and the bar stops
    // at 100 again.
    for (const PublicReward& reward : rewards)
        if (reward.GoalCount <= seen && reward.CanClaim()) return reward.GoalCount - 1;
    // A jar already claimed beyond the seen points is not passed a second time: with 40 seen and
    // the jar at 50 claimed, the start is 50.
    int start = seen;
    for (const PublicReward& reward : rewards)
        if (reward.DidClaim) start = std::max(start, reward.GoalCount);
    return start;
}

Task<> TeamCandyJarProgress::FillGauge(int targetPoint)
{
    constexpr float gaugeAnimDuration = 0.4f;
    const ScreenMultiLock lock;
    co_await progressBar->ChangeAsync(ShareOf(targetPoint), gaugeAnimDuration);
}

Task<bool> TeamCandyJarProgress::ShowGaugeProgress()
{
    if (!HasPart()) co_return false;
    // Taken before the first wait and checked after the waits in the loop, so that the run ends by
    // an exception instead of going on with a bar that is no longer in use.
    const Cancellation::Token token = WhileInUse();
    // With goals 50, 100 and 200, a start of 40 and a total of 120, the targets are 50, 100 and
    // then 120, where no jar waits. The first match in the list is taken, so the rewards must
    // ascend by goal, or a nearer one would be skipped.
    for (int start = GetGaugeStartPoint(); start < Progress().TotalPoints;)
    {
        SimpleSound::Play("tier_up", false, 0);
        std::optional<PublicReward> next;
        for (const PublicReward& reward : Progress().PublicRewards)
            if (!next && reward.GoalCount > start && reward.GoalCount <= Progress().TotalPoints) next = reward;
        const int target = next ? next->GoalCount : Progress().TotalPoints;
        co_await FillGauge(target);
        token.ThrowIfCancelled();
        if (next && next->CanClaim() && !co_await GetReward(*next)) co_return false;
        token.ThrowIfCancelled();
        start = target;
        SetRewardJar();
    }
    co_return true;
}

Task<bool> TeamCandyJarProgress::TakeTheRest()
{
    // Having no part counts as success here, unlike in ShowGaugeProgress: there is nothing left
    // for him to take.
    if (!HasPart()) co_return true;
    for (const PublicReward& reward : Progress().GetClaimablePublicRewards())
        if (!co_await GetReward(reward)) co_return false;
    co_return true;
}

// The reward is taken by value, so the coroutine has its own copy throughout its waits.
Task<bool> TeamCandyJarProgress::GetReward(PublicReward reward)
{
    const auto& rewards = Progress().PublicRewards;
    const size_t index = size_t(std::ranges::find(rewards, reward.DBId, &PublicReward::DBId) - rewards.begin());
    if (index >= jars.size()) co_return false;
    {
        // The lock ends with this block, before the popup opens and needs the player's tap.
        const ScreenMultiLock lock;
        co_await jars[index]->PlayOpenAnim();
    }
    WhileInUse().ThrowIfCancelled();
    co_return co_await PopupUtility::ShowAsync<TeamCandyJarRewardedPopup>(
        {.reward = reward, .jar = int(index), .from = jars[index]->Place()});
}

}
