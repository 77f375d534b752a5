/*
 * Lets a set of rewards pop up and, on the claim or the escape key, flies them off and closes.
 * SetRewards has to run before the popup has entered, because OnDidEnter animates the drawers that
 * it collected. The claim later pairs rewardInfos and enabledDrawers by index. A screen lock spans
 * the appearance and the flight.
 */
#include "game/rewards/RewardFeastPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(RewardFeastPopup)

void RewardFeastPopup::SetRewards(const RewardInfos& given, GainWhere from)
{
    origin = from;
    rewardInfos = given;
    size_t next = 0;
    // A heart takes its own drawer and no place in the row: coin, heart, booster use drawer 0, the
    // heart drawer and drawer 1. The loop stops at the first reward without a drawer, for skipping
    // it would shift the indexes that the flight relies on. Call this once for a popup:
    // enabledDrawers is appended to and not cleared.
    for (const RewardInfo& reward : given)
    {
        if (!reward.IsHeart() && next == rewardDrawers.size()) return Q7NLogger::LogWarning("{} has too few drawers", GetName());
        const Weak<RewardDrawer> drawer = reward.IsHeart() ? heartDrawer : rewardDrawers[next++];
        drawer->GetNode().SetActive(true);
        drawer->GetNode().SetScale(0);
        drawer->DrawReward(reward, RewardDrawer::DrawFlag::GlowAndFlare);
        enabledDrawers.push_back(drawer);
    }
}

void RewardFeastPopup::OnDidEnter()
{
    ReportFailure(GetName() + ".ShowRewardsOnOpen", ShowRewardsOnOpen(), StepAndCalls("ShowRewardsOnOpen")).Start();
}

Task<> RewardFeastPopup::ShowRewardsOnOpen()
{
    const ScreenMultiLock lock;
    const auto grow = [](Node& node) -> Tween&
    {
        // Applied as the sequence is built, so each node is invisible until its turn comes.
        node.SetScale(0);
        return ScaleTo(node, 1, 0.3f).SetEase(EaseKind::OutBack);
    };
    SimpleSound::Play("fanfare");
    Sequence& appear = Sequence::Make().Insert(0, grow(*titleRoot)).Insert(0, FadeTo(*curtain, 0.9f, 0.1f));
    // Starts are 0.05 seconds apart: the first drawer at 0.2, the fifth at 0.4.
    for (size_t k = 0; k < enabledDrawers.size(); ++k) appear.Insert(0.2f + 0.05f * float(k), grow(enabledDrawers[k]->GetNode()));
    appear.CallAt(1.5f, [] { SimpleSound::Play("applause"); }).Insert(1.7f, grow(*claimButtonRoot));
    co_await appear.SetId(Id()).SetTarget(*this).Ended();
}

void RewardFeastPopup::OnClickClaim() { GainRewardsAndClose().Start(); }

void RewardFeastPopup::HandleEscapeKey()
{
    // Does nothing while the rewards still appear or already fly.
    if (!ScreenMultiLock::IsLock()) GainRewardsAndClose().Start();
}

Task<> RewardFeastPopup::GainRewardsAndClose()
{
    {
        const ScreenMultiLock lock; // not as it closes: who waits for it goes on at once
        co_await ReportFailure(GetName() + ".GainRewardsAndClose", GainRewardsWithAnimation(), StepAndCalls("GainRewardsAndClose"));
    }
    // Clears the whole origin, so rewards that had no drawer and never flew do not stay pending.
    GainAnimateHelper::ClearCachedRewardInfos(origin);
    CloseWith({}).Start();
}

Task<> RewardFeastPopup::GainRewardsWithAnimation()
{
    coinAndHeartBar->GetNode().SetActive(true);
    FadeTo(*coinAndHeartBar, 1, 0.3f);
    co_await Frame.Delay(0.2, WhileInUse());
    std::vector<Task<>> flights;
    for (size_t i = 0; i < enabledDrawers.size(); ++i)
    {
        flights.push_back(GainAnimateHelper::FlyReward(rewardInfos[i], enabledDrawers[i]->GetNode(), origin));
        co_await Frame.Delay(0.05, WhileInUse());
    }
    co_await All(std::move(flights));
}
