#include "game/rewards/MilestoneRewardPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using Q7NModule::Core::ScreenMultiLock;

REGISTER(MilestoneRewardPopup)

void MilestoneRewardPopup::OnWillEnter()
{
    desc->SetText(Localized("MILESTONE_REACHED", Custom::PlayerInfo::HighestClearedLevelIndex()));
    if (Assertion::Check(!Param().rewards.empty(), "(MilestoneRewardPopup) rewards is null") &&
        RewardManager::Claim({Param().rewards, "milestone", GainWhere::MilestoneReward}, Param().markTaken))
        SetDrawers();
}

void MilestoneRewardPopup::SetDrawers()
{
    size_t next = 0;
    for (const RewardInfo& reward : Param().rewards)
    {
        if (!reward.IsHeart() && next == rewardDrawers.size()) return Q7NLogger::LogWarning("MilestoneRewardPopup has too few drawers");
        const Weak<RewardDrawer> drawer = reward.IsHeart() ? heartDrawer : rewardDrawers[next++];
        drawer->GetNode().SetActive(true);
        drawer->GetNode().SetScale(0);
        drawer->DrawReward(reward, RewardDrawer::DrawFlag::GlowAndFlare);
        enabledDrawers.push_back(drawer);
    }
}

Task<> MilestoneRewardPopup::ShowRewardsOnOpen()
{
    const ScreenMultiLock lock;
    const auto grow = [](Node& node) -> Tween&
    {
        node.SetScale(0);
        return ScaleTo(node, 1, 0.3f).SetEase(EaseKind::OutBack);
    };
    SimpleSound::Play("fanfare");
    Sequence& appear = Sequence::Make().Insert(0, grow(*titleRoot)).Insert(0, FadeTo(*curtain, 0.9f, 0.1f));
    for (size_t k = 0; k < enabledDrawers.size(); ++k) appear.Insert(0.2f + 0.05f * float(k), grow(enabledDrawers[k]->GetNode()));
    appear.CallAt(1.5f, [] { SimpleSound::Play("applause"); }).Insert(1.7f, grow(*claimButtonRoot));
    co_await appear.SetId(Id()).SetTarget(*this).Ended();
}

void MilestoneRewardPopup::OnClickClaim() { GainRewardsAndClose().Start(); }

void MilestoneRewardPopup::HandleEscapeKey()
{
    if (!ScreenMultiLock::IsLock()) GainRewardsAndClose().Start();
}

Task<> MilestoneRewardPopup::GainRewardsAndClose()
{
    const ScreenMultiLock lock;
    co_await GainRewardsWithAnimation();
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::MilestoneReward);
    Close();
}

Task<> MilestoneRewardPopup::GainRewardsWithAnimation()
{
    coinAndHeartBar->GetNode().SetActive(true);
    FadeTo(*coinAndHeartBar, 1, 0.3f);
    co_await Frame.Delay(0.2, WhileInUse());
    std::vector<Task<>> flights;
    for (size_t i = 0; i < enabledDrawers.size(); ++i)
    {
        flights.push_back(GainAnimateHelper::FlyReward(Param().rewards[i], enabledDrawers[i]->GetNode(), GainWhere::MilestoneReward));
        co_await Frame.Delay(0.05, WhileInUse());
    }
    co_await All(std::move(flights));
}

auto MilestoneRewardPopup::Samples() const -> std::vector<Sample>
{
    const MilestoneReward milestone{
        {RewardInfo::Coin(1000), RewardInfo::Line(1), RewardInfo::Bomb(1), RewardInfo::Rainbow(1), RewardInfo::HeartInfinite(60)}};
    return {Sample(milestone, [] { Custom::PlayerInfo::UpdateFirstTryObject(100, true); })};
}
