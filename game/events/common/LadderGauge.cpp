/*
 * Draws a ladder's bar with the prize at its end, and plays the way from the count the lobby has
 * shown to the count earned. Fill lets the new count fly in once, then moves the bar one step at a
 * time; a full step goes through ShowReached, which presents its rewards and brings the next
 * prize. MarkShown follows each finished move, so the climb itself remembers how far the player
 * has seen. StepPrize can also be drawn alone, from a ladder's step or from a plain list of
 * rewards.
 */
#include "game/events/common/LadderGauge.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/app/CurtainHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/events/common/LadderEvent.h"
#include "game/lobby/banners/TopBannerController.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/ui/EffectHandler.h"

REGISTER(StepPrize)
REGISTER(LadderGauge)

// ---- the prize

void StepPrize::Draw(const RewardLadder& ladder, int step)
{
    Draw(ladder.GetTier(step).rewards, size_t(step) + 1 == ladder.steps.size());
    // The goal is counted from the foot of the ladder: with steps of 10 and 20, step 1 shows 30.
    if (goal) goal->GetBelow<Text>(true)->SetText(std::to_string(ladder.GoalBefore(step + 1)));
}

void StepPrize::Draw(const RewardInfos& shown, bool isLast)
{
    if (shown.empty()) LogHelper::SendAssertLog("RewardsDrawer.DrawReward", "DrawReward was called with an empty RewardInfos list.");
    rewards = shown;
    // A lone reward is shown openly unless it is wrapped. An empty list is drawn as a gift only
    // where there are chests to show it.
    const bool isGift = rewards.size() > 1 || isWrapped || (rewards.empty() && !chests.empty());
    single->GetNode().SetActive(!isGift && !rewards.empty());
    gift->SetActive(isGift && chests.empty() && !isLast);
    lastGift->SetActive(isGift && chests.empty() && isLast);
    // The chest grows with the number of rewards: of three chests, 2 rewards take the first, 3 the
    // second, and 4 or more the last. Fewer than 2 count as 2.
    for (size_t i = 0; i < chests.size(); ++i)
        chests[i]->SetActive(isGift && i == std::clamp<size_t>(rewards.size(), 2, chests.size() + 1) - 2);
    if (rewards.size() == 1) single->DrawReward(rewards[0]);
}

void StepPrize::ShowChest(BoxType which)
{
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->SetActive(rewards.size() > 1 && i == size_t(which));
}

void StepPrize::ShowTick(bool isHis)
{
    // Taking the tick away brings back the goal but not the boxes, which need another Draw.
    tick->SetActive(isHis);
    if (goal) goal->SetActive(!isHis);
    if (!isHis) return;
    for (Node* box : {&single->GetNode(), &*gift, &*lastGift}) box->SetActive(false);
}

Task<> StepPrize::AnimCheck()
{
    // Shrunk before it is switched on, so that it does not flash at its old size.
    tick->SetScale(0);
    ShowTick(true);
    // Only the growth is waited for; the tick settles back to its size after the task has ended.
    co_await ScaleTo(*tick, 1.25f, 0.5f).Ended();
    ScaleTo(*tick, 1, 0.2f).SetEase(EaseKind::OutBack);
}

void StepPrize::OnClick()
{
    // A lone reward that is plainly visible needs no bubble. Once a tick covers it, a click tells
    // again what it was.
    const bool isInSight = rewards.size() < 2 && !isWrapped && chests.empty() && !(tick && tick->IsActiveSelf());
    if (isInSight || rewards.empty()) return;
    if (isAtTop) return TellAtTop();
    using Constraint = RewardBubbleLook::Constraint;
    if (!opensAnew)
    {
        const bool isSmall = chests.empty();
        const RewardBubbleLook row{.localScale = isSmall ? 0.7f : 1,
                                   .constraint = Constraint::FixedRowCount,
                                   .rewardScale = rewardScale,
                                   .bubbleColor = bubbleColor};
        return RewardBubbleHelper::ShowAsync(rewards, {0, isSmall ? 40.f : 50.f}, GetNode(), row).Start();
    }
    // As many columns as rewards, up to four: 3 stand in one row, 6 in rows of 4 and 2.
    const RewardBubbleLook look{
        .constraint = Constraint::FixedColumnCount, .fixedRowOrColumn = std::min(int(rewards.size()), 4), .bubbleColor = BubbleColor::Red};
    const Ptr<RewardBubble> bubble = RewardBubble::Show(rewards, {0, 50}, GetNode(), look);
    bubble->SetFrontLayer();
    if (isInProgressBar) bubble->SetPivotRight(50);
}

/// Little stands above it in a row, low enough to end on the screen, and much hangs below it in two. Either reaches further to the left,
/// as the last one is near the edge.
void StepPrize::TellAtTop()
{
    if (RewardBubble::IsOpenOn(GetNode())) return;
    const bool isMuch = rewards.size() >= 9;
    const Ptr<RewardBubble> bubble = RewardBubble::Show(rewards, {0, isMuch ? -55.f : 35.f}, GetNode(),
                                                        {.localScale = 0.75f,
                                                         .constraint = RewardBubbleLook::Constraint::FixedRowCount,
                                                         .fixedRowOrColumn = isMuch ? 2 : 1,
                                                         .bubbleColor = BubbleColor::Pink,
                                                         .isPointUp = isMuch});
    if (!bubble) return;
    bubble->SetFrontLayer();
    bubble->SetPivotRight(50);
}

void ShowInBars(const RewardInfos& rewards, GainWhere origin)
{
    for (const RewardInfo& reward : rewards) GainAnimateHelper::ReduceCachedReward(reward, origin);
    HeartStatusBarHandler::RefreshAll();
}

static constexpr size_t longestRow = 5;

/// In rows around the middle.
static Vector3 PlaceSideBySide(size_t index, size_t count, float distance)
{
    // Seven at a distance of 84 make two rows: five from x = -168 to 168 at y = 42, and two at x =
    // -42 and 42 at y = -42. Each row is centred by its own length.
    const size_t row = index / longestRow, rows = (count + longestRow - 1) / longestRow;
    const size_t inRow = std::min(longestRow, count - row * longestRow);
    return {distance * (float(index % longestRow) - float(inRow - 1) / 2), distance * (float(rows - 1) / 2 - float(row)), 0};
}

Task<> ShowGained(RewardInfos rewards, GainWhere origin, Ref<Node> place, Cancellation::Token whileInUse, std::string effect,
                  float distance)
{
    constexpr float pause = 0.1f;
    for (size_t i = 0; i < rewards.size(); ++i)
    {
        const Ptr<EffectHandler> gift = EffectHandler::CreateEffect(effect, *place);
        // A missing effect costs only its picture; the reward still counts in the bars below.
        if (!gift) continue;
        gift->GetNode().GetBelow<RewardDrawer>()->DrawReward(rewards[i]);
        gift->GetNode().SetLocalPosition(PlaceSideBySide(i, rewards.size(), distance));
        Animation& rise = *gift->GetNode().Get<Animation>();
        // The start is a share of the clip, and a negative one holds the gift back. With a clip of
        // 0.5 s the third starts at -0.1 * 2 / 0.5 = -0.4, which is 0.2 s late.
        rise.Play("play", -pause * float(i) / rise.ClipLength());
    }
    // Three rewards take 0.1 * 3 + 0.6 = 0.9 s, so the bars change after the last gift has begun
    // to rise.
    co_await Frame.Delay(pause * float(rewards.size()) + 0.6f, whileInUse);
    ShowInBars(rewards, origin);
}

// ---- the bar

LadderClimb& LadderGauge::Climb() const { return LadderClimb::Of(event); }

void LadderGauge::ShowAll() { Show(Climb().EarnedCount()); }
void LadderGauge::ShowSeen() { Show(Climb().ShownCount()); }

// With goals of 10 and 20, a count of 14 stands in step 1 and is drawn as 4 of 20.
void LadderGauge::Show(int count)
{
    const RewardLadder& ladder = Climb().Ladder();
    const int step = ladder.ShownStepAt(count);
    UpdateBarAsync(count - ladder.GoalBefore(step), ladder.GetTier(step).goal, 0).Start();
    DrawPrize(step);
    prize->GetNode().SetScale(1); // the last one stays away when it is won
}

void LadderGauge::DrawPrize(int step)
{
    const RewardLadder& ladder = Climb().Ladder();
    const int reached = ladder.ShownStepAt(Climb().EarnedCount());
    // Goes by what is earned, not by the step drawn, so the last gift's look can appear while the
    // bar is still catching up. With 10 steps and lastGifts at 2, it does so from step 8 on.
    prize->Draw(ladder.GetTier(step).rewards, reached + lastGifts >= int(ladder.steps.size()));
}

Task<> LadderGauge::Fill()
{
    const Cancellation::Token token = WhileInUse();
    LadderClimb& climb = Climb();
    const RewardLadder& ladder = climb.Ladder();
    ShowSeen();
    if (climb.ShownCount() >= climb.EarnedCount()) co_return;
    hurry.emplace();
    // Its deleter runs on every way out, a cancellation's exception included. ShowReached may have
    // called EndHurry before, so that must bear a second call.
    const std::shared_ptr<void> endsTheHurry(nullptr, [this](void*) { EndHurry(); });
    co_await FlyIn(climb.NewCount());
    for (int pass = 1; climb.ShownCount() < climb.EarnedCount(); ++pass)
    {
        token.ThrowIfCancelled();
        // With goals of 10 and 20, 7 shown and 14 earned, the first pass fills to 10 of 10 and
        // marks 10. The second starts at step 1, fills to 4 of 20, marks 14 and ends the loop.
        const int shown = climb.ShownCount(), step = ladder.ShownStepAt(shown), before = ladder.GoalBefore(step);
        const int goal = ladder.GetTier(step).goal, count = std::min(climb.EarnedCount() - before, goal);
        co_await UpdateBarAsync(count, goal, 0.7f);
        // Comes before MarkShown, so a move cut short does not count as seen.
        token.ThrowIfCancelled();
        climb.MarkShown(before + count);
        // Each pass must move the shown count on; otherwise the loop would not end, so it logs the
        // numbers and gives up.
        if (climb.ShownCount() <= shown)
            co_return LogHelper::SendAssertLog(event + "Banner.InitializeAsync",
                                               fmt::format("Infinity Loop! | Loop: {} | Gain: {} |Cache: ({},{},{}) | Local: {}/{}/{}",
                                                           pass, before + count - shown, climb.EarnedCount() - shown, shown, step, goal,
                                                           shown - before, count));
        if (count < goal) break;
        co_await ShowReached(step);
    }
}

Task<> LadderGauge::ShowReached(int step)
{
    constexpr float distance = 84; // that no gift hides another
    const RewardLadder& ladder = Climb().Ladder();
    const RewardInfos& rewards = ladder.steps[size_t(step)].rewards;
    // Up to 2 rewards stay in place, 3 move 42 to the left and 5 or more move 126, since a row
    // holds no more than five.
    const float tooFarRight = distance / 2 * float(std::clamp<size_t>(rewards.size(), 2, longestRow) - 2); // behind the lobby's icons
    gained->SetLocalPosition({-tooFarRight, gained->LocalPosition().y, 0});
    for (size_t i = 0; i < rewards.size(); ++i)
        EffectHandler::CreateEffect("buttonFlare", GetNode(), gained->ToWorld(PlaceSideBySide(i, rewards.size(), distance)));
    const Task<> rise = ShowGained(rewards, SeasonEvent::Of(event).Origin, Ref<Node>(&*gained), WhileInUse(), "EventGain", distance);
    // After the last step there is no prize to change to, so it only waits for the rewards.
    if (size_t(step) + 1 == ladder.steps.size())
    {
        co_await rise;
        co_return;
    }
    co_await ChangePrize(step + 1);
    // With more to fill, the next pass of Fill goes on at once.
    if (Climb().EarnedCount() > ladder.GoalBefore(step + 1)) co_return;
    EndHurry();
    co_await ShowRewardAsync(0.5f, true); // with nothing left to fill, the light stays on what comes next
}

Task<> LadderGauge::ChangePrize(int step)
{
    constexpr float time = 0.3f;
    co_await HideRewardAsync(0.33f * time);
    // Swapped between hiding and showing, so that the change itself is not seen.
    DrawPrize(step);
    co_await ShowRewardAsync(0.66f * time, true);
    UpdateBarAsync(0, Climb().Ladder().GetTier(step).goal, 0).Start();
}

/// Everything but the banner, or a gauge without one, grows dark while it comes.
Task<> LadderGauge::FlyIn(int count)
{
    const Ref<Node> coming(newcomer.IfAlive());
    Node &flying = *coming, &goal = *symbol, &light = *arrival;
    Text& number = *flying.GetBelow<Text>(true);
    const Ref<Node> sign(&flying.GetBelow<Image>(true)->GetNode()); // beside the number; alone it lands on its like
    // The flight moves the sign to the middle, so its place is kept here and restored at the end
    // for the next flight.
    const Vector3 beside = sign->LocalPosition();
    number.SetText(std::to_string(count));
    // The last flight has faded the number out.
    number.SetAlpha(1);
    sparks->SetActive(false);
    const Vector3 middle = Camera::Main()->GetNode().Position();
    flying.SetPosition({middle.x, middle.y, flying.Position().z});
    flying.SetScale(0);
    flying.SetActive(true);
    SimpleSound::Play("zurivore_block");
    const auto* const banner = GetNode().GetAbove<TopBannerBase>();
    CurtainHelper::ShowAsync(Camera::Main(), 0, 0.3f, {Ref<Node>(banner ? &banner->GetNode() : &GetNode())}).Start();
    // It grows until 0.3 s, rests until 0.8 and flies until 1.6, while the shrinking, the fading
    // and the sign's move all end at 1.6 too. Then goal and newcomer are pressed together to three
    // quarters and spring back by 2.0.
    co_await Sequence::Make()
        .Append(ScaleTo(flying, 1, 0.3f).SetEase(EaseKind::OutBack))
        .CallAt(0.15f, [this] { sparks->SetActive(true); })
        .Wait(0.5f)
        .Call([] { CurtainHelper::HideAsync(1).Start(); })
        .Append(MoveTo(flying, goal.Position(), 0.8f).SetEase(EaseKind::InBack))
        .Insert(0.9f, ScaleTo(flying, 0.5f, 0.7f).SetEase(EaseKind::InQuad))
        .Insert(1.3f, FadeTo(number, 0, 0.3f))
        .Insert(1.3f, MoveLocalTo(*sign, {}, 0.3f))
        .CallAt(1.6f,
                [&light]
    {
        light.SetActive(true);
        VibrationHelper::VibrateLevel2();
        // Tied to the light and not to the newcomer, as it comes 0.6 s after the sequence has
        // ended.
        DelayedCall(1, [&light] { light.SetActive(false); }).SetTarget(light);
    })
        .Append(ScaleTo(goal, 0.75f, 0.1f))
        .Join(ScaleTo(flying, 0.5f * 0.75f, 0.1f))
        .Append(ScaleTo(goal, 1, 0.3f).SetEase(EaseKind::OutBack))
        .Join(ScaleTo(flying, 0.5f, 0.3f).SetEase(EaseKind::OutBack))
        .SetTarget(flying)
        .Ended();
    flying.SetActive(false);
    sign->SetLocalPosition(beside);
}
