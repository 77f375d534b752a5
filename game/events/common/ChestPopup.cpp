/*
 * Shows the next chest arriving, bursting open and giving up its rewards, and draws the marks of
 * chests on the event's screen. OnWillEnter() sets the popup back to its closed look, OnDidEnter()
 * starts BurstOpen(), and the claim button appears only at the end of that. OnClickClaim() books
 * the rewards first and animates them afterwards, so an animation that breaks off costs the player
 * nothing. Whether start is set decides how the chest arrives and how its rewards fly home.
 */
#include "game/events/common/ChestPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/RewardBubble.h"
#include "game/ui/PageSpeedHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(ChestPopup)
REGISTER(ChestMark)

auto ChestPopup::Samples() const -> std::vector<Sample>
{
    std::vector<Sample> all;
    // Each sample is a season that is over, with all goals reached and the first steps already
    // opened, so that chest number step is the next one. Name and step are copied into the lambda,
    // which runs after this loop.
    for (int step = 0; step < int(chests.size()); ++step)
        all.emplace_back(Nothing(), [name = event, step]
        {
            auto& shown = SeasonEvent::Of<ChestEvent>(name);
            shown.Pretend(shown.LadderOf(1).TotalGoal(), step, 0, true);
        });
    return all;
}

void ChestPopup::OnWillEnter()
{
    const auto look = start ? RewardDrawer::DrawFlag::GlowAndFlare : RewardDrawer::DrawFlag::None;
    // The contents are handed over now, because ReceiveReward() moves NextChest() on to the
    // following chest.
    Prepare({Event().NextChest(), {}, GainPopupFlag::None, look, Event().Origin});
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    const size_t next = size_t(Event().RewardReceivedCount());
    for (size_t step = 0; step < chests.size(); ++step) chests[step]->GetNode().SetActive(step == next);
    for (size_t step = 0; step < besides.size(); ++step) besides[step]->SetActive(step == next);
    rewardRoot->SetActive(false);
    claimButton->SetActive(false);
    canvasGroup->SetAlpha(1);
    // A fade left over from an earlier claim would otherwise go on and bring the bars back.
    Tweens::KillTarget(*itemDestRoot);
    itemDestRoot->SetAlpha(0); // his bars come with the claim
}

void ChestPopup::OnDidEnter()
{
    if (start) BurstOpen().Start();
    else NameFailure("ultimateSundaeRewardPopup.AnimOpenChest :: ", BurstOpen()).Start(); // the log's readers know it with a small u
}

Task<> ChestPopup::Arrive(Node& box) const
{
    constexpr float jumping = 1, falling = 0.45f;
    // Place and size are read before the box is moved, for they are where the animation has to
    // end.
    const Vector3 place = box.LocalPosition(), size = box.Scale();
    if (start)
    {
        box.SetLocalPosition(start->LocalPosition());
        box.SetScale(start->Scale());
        // Not awaited, so the box grows while it jumps; both take the same second.
        ScaleTo(box, size, jumping);
        co_await JumpLocalTo(box, place, 300, jumping).Ended();
        SimpleSound::Play("sfx_reward_chest_jump");
        co_return;
    }
    SimpleSound::Play("sfx_reward_chest_jump");
    box.SetLocalPosition(place + Vector3(0, 900, 0));
    co_await MoveLocalTo(box, place, falling).SetEase(EaseKind::OutBounce).Ended();
}

Task<> ChestPopup::BurstOpen()
{
    // Held until the coroutine ends, so nothing can be pressed before the claim button is there.
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    const auto chest = std::ranges::find_if(chests, [](const auto& each) { return each->GetNode().IsActive(); });
    if (chest != chests.end())
    {
        co_await Arrive((*chest)->GetNode());
        co_await Frame.Delay(0.3, WhileInUse());
        SimpleSound::Play("open_chest");
        (*chest)->SetTrigger("open");
        co_await Frame.Delay(0.55, WhileInUse());
    }
    // Reached without a chest too: when no step matches the next one, the rewards simply appear at
    // once.
    rewardRoot->SetActive(true);
    rewardRoot->SetScale(0);
    ScaleTo(*rewardRoot, 1, 0.3f).SetEase(EaseKind::OutBack);
    claimButton->SetActive(true);
}

/// What cannot be booked stays in the chest, for the next time that the event's screen is opened.
void ChestPopup::OnClickClaim()
{
    const auto receive = [this] { return Event().ReceiveReward(); };
    const bool isGiven = Guard([&] { return start ? NameFailure("AnniversaryEventRewadPopup.OnClickClaim : ", receive) : receive(); });
    if (!Assertion::Check(isGiven, NameInLog() + ".OnClickClaim :: Receive reward is Failed")) return Close();
    FadeTo(*itemDestRoot, 1, 0.3f);
    ShowAnimateGainAndClose().Start();
}

Task<> ChestPopup::GainRewardsWithAnimation()
{
    // Taken before the first wait, because the popup may be closed while the rewards are flying,
    // and the fade must then be left out.
    const Cancellation::Token token = WhileInUse();
    if (start) co_await NameFailure(NameInLog() + ".GainRewardsWithAnimation : ", GainItemPopupBase::GainRewardsWithAnimation());
    else co_await NameFailure(NameInLog() + ".AnimClaim :: ", FlyTogether());
    if (!token.IsCancelled()) co_await FadeTo(*canvasGroup, 0, 0.3f).Ended();
}

// ---- the mark

void ChestMark::Draw(const ChestEvent& event, int step)
{
    rewards = event.Ladder().GetTier(step).rewards;
    const bool isOpen = step < event.RewardReceivedCount();
    button->SetInteractable(!isOpen || !looks.empty()); // one that shows them all also tells what he has had
    opened->SetActive(isOpen);
    // MarkOpened() animates this scale from 0, so a redraw puts it back to full size.
    opened->SetScale(1);
    for (size_t i = 0; i < looks.size(); ++i) looks[i]->SetActive(int(i) == step);
}

Task<> ChestMark::MarkOpened()
{
    button->SetInteractable(false);
    opened->SetActive(true);
    opened->SetScale(0);
    // Overshoots to 1.25 in half a second and settles at 1 in another 0.2.
    return Sequence::Make().Append(ScaleTo(*opened, 1.25f, 0.5f)).Append(ScaleTo(*opened, 1, 0.2f).SetEase(EaseKind::OutBack)).Ended();
}

void ChestMark::OnClick()
{
    if (columns == 0 && RewardBubble::IsOpenOn(GetNode())) return; // the press has closed it; in columns it opens anew
    // A copy, so that moving the coins forward leaves the order in rewards as it is.
    RewardInfos listed = rewards;
    Vector3 place(0, 50, 0);
    RewardBubbleLook look{.constraint = RewardBubbleLook::Constraint::FixedRowCount, .bubbleColor = BubbleColor::Purple};
    if (columns > 0)
    {
        // Only the first coin reward moves and the others keep their order: gem, key, coins, life
        // becomes coins, gem, key, life.
        if (const auto coins = std::ranges::find_if(listed, &RewardInfo::IsCoin); coins != listed.end())
            std::rotate(listed.begin(), coins, coins + 1);
        place.y = 20;
        // Two rewards in a mark of three columns get two columns, so the bubble has no empty one.
        look = {.localScale = 0.8f,
                .constraint = RewardBubbleLook::Constraint::FixedColumnCount,
                .fixedRowOrColumn = std::min(int(listed.size()), columns),
                .bubbleColor = BubbleColor::Red};
    }
    const Ptr<RewardBubble> shown = RewardBubble::Show(listed, place, GetNode(), look);
    if (!shown) return;
    shown->SetPivotRight(50);
    shown->SetFrontLayer();
}
