/*
 * Dresses the prize popup for the player's place before it shows, then lets the chest come, and
 * uncovers the rewards and the claim button once that animation has ended. Chest, medal picture
 * and usual opening hang on Place(), which clamps the rank to the chests there are, so the lid
 * that opens later belongs to the chest chosen at the start.
 */
#include "game/events/common/ContestPopups.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

REGISTER(ContestPrizePopup)

void ContestPrizePopup::OnWillEnter()
{
    Prepare({Param().prize, {}, GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::GlowAndFlare, GainWhere::Common});
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    const int rank = std::max(Param().Rank(), 1);
    // With three chests a rank of 5 has none of its own: the third chest stands in, the medal is
    // hidden, and the text still names rank 5.
    const bool hasOwnChest = rank <= int(chests.size());
    if (!hasOwnChest) LogHelper::SendAssertLog(GetName() + ".GetChestSprite", fmt::format("Cannot find {} sprites!", rank));
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->GetNode().SetActive(i == Place());
    medal->GetNode().SetActive(hasOwnChest);
    medal->SetSprite(std::array{"MedalGold", "MedalSilver", "MedalBronze"}.at(Place()));
    description->SetText(Localized(says, Contest::RankToString(rank)));
    rewardRoot->SetActive(false);
    claimButton->SetActive(false);
}

/// However the chest comes, he can claim.
Task<> ContestPrizePopup::OpenChest()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    if (!sound.empty()) SimpleSound::Play(sound);
    co_await Arrive();
    // The popup may have gone during the wait, and its nodes with it.
    if (!IsAlive()) co_return;
    rewardRoot->SetActive(true);
    rewardRoot->SetScale(0);
    ScaleTo(*rewardRoot, 1, 0.3f).SetEase(EaseKind::OutBack);
    claimButton->SetActive(true);
}

Task<> ContestPrizePopup::Arrive()
{
    arrival->Play(arrival.Declared().at(Opening()));
    co_await arrival->StateEnded();
}

void ContestPrizePopup::OpenLid()
{
    SimpleSound::Play("open_chest");
    chests[Place()]->SetTrigger("open");
}

void ContestPrizePopup::PlaySound(std::string name) { SimpleSound::Play(name); }

void ContestPrizePopup::OnWillLeave()
{
    GainItemPopupBase::OnWillLeave();
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common); // whatever did not fly
}

}
