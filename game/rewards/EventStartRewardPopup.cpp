#include "game/rewards/EventStartRewardPopup.h"

#include "engine/drawing/Fades.h"
#include "game/app/CurtainHelper.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/HeartStatusBarHandler.h"

using namespace Engine;

REGISTER(EventStartRewardPopup)
REGISTER(EventStartRewardButton)

void EventStartRewardPopup::OnWillEnter()
{
    SimpleSound::Play("zurivore_reward");
    title->SetText(Localized(Param().title));
    Prepare({Param().singleRewards, GainDestinations::OnScreen(), GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::GlowAndFlare,
             Param().where});
    coinStatusBarHandler->GetNode().SetActive(false);
    heartStatusBarHandler->GetNode().SetActive(false);
    zoomRoot->SetScale(Param().singleRewards.size() < 2 ? 1.4f : 1);
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    claimBtn->SetActive(true);
}

void EventStartRewardPopup::OnClickClaim()
{
    claimBtn->SetActive(false);
    FadeTo(*titleCanvasGroup, 0, 0.3f);
    FadeTo(*customCurtain, 0, 0.3f);
    if (CurtainHelper::IsShowing()) CurtainHelper::HideAsync(0.3f).Start();
    ShowAnimateGainAndClose().Start();
}

auto EventStartRewardPopup::Samples() const -> std::vector<Sample>
{
    return {EventStartReward{"Reward", {RewardInfo::HeartInfinite(60)}},
            EventStartReward{"Rewards",
                             {RewardInfo::Coin(2500), RewardInfo::HeartInfinite(90), RewardInfo::InfiniteBomb(30), RewardInfo::Hammer(2)}}};
}

void EventStartRewardButton::SetText(std::string btnText, int minute)
{
    buttonText->SetText(std::move(btnText));
    heartText->SetText(DurationCaption(minute));
}
