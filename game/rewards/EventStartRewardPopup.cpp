/*
 * Shows an event's rewards in one or two rounds, those in a chest and the single ones, each round
 * waiting for a tap on the claim button. OnWillEnter lines up the lists that are not empty, and
 * ShowNext takes the first and lays it out, by way of OpenChest if it belongs in a chest. A claim
 * sends the rewards flying; ShowAnimateGainAndClose then starts the next round or leaves the last
 * one to the base class. ShowBooked wraps all this with the curtain and afterwards drops what is
 * still pending of the origin.
 */
#include "game/rewards/EventStartRewardPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/app/CurtainHelper.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(EventStartRewardPopup)
REGISTER(EventStartRewardButton)

Task<> EventStartRewardPopup::ShowBooked(EventStartReward reward, std::string popupName)
{
    // Nothing is shown without rewards. This also keeps ShowNext from meeting an empty list, on
    // which left.at(0) would throw.
    if (reward.singleRewards.empty() && reward.chestRewards.empty()) co_return;
    if (!CurtainHelper::IsShowing()) CurtainHelper::ShowAsync(Camera::Main(), 0, 1).Start();
    co_await PopupUtility::ShowByNameAsync<EventStartRewardPopup>(std::move(popupName), reward);
    if (CurtainHelper::IsShowing()) CurtainHelper::HideAsync(0.3f).Start(); // whatever has closed it
    GainAnimateHelper::ClearCachedRewardInfos(reward.where);
    HeartStatusBarHandler::RefreshAll();
}

void EventStartRewardPopup::OnWillEnter()
{
    SimpleSound::Play("zurivore_reward");
    title->SetText(Localized(Param().title));
    // These point into the popup's own parameters, and ShowNext knows a chest round by the address
    // of its list, so both lists must stay where they are while the popup is open.
    left = {&Param().chestRewards, &Param().singleRewards};
    if (!Param().isChestFirst) std::ranges::reverse(left);
    std::erase_if(left, std::mem_fn(&RewardInfos::empty));
    ShowNext();
}

/// Its place in the popup's list.
static size_t ChestFor(const EventStartReward& reward)
{
    constexpr size_t purple = 0, red = 3;
    if (reward.isLastTier) return red;
    // By count, two rewards give place 1, three give 2, and four or more give 3; a single one is
    // raised to two and shares place 1. The popup's list needs an entry at the chosen place, or
    // at() throws in ShowNext.
    return reward.isChestByCount ? std::clamp<size_t>(reward.chestRewards.size(), 2, 4) - 1 : purple;
}

void EventStartRewardPopup::ShowNext()
{
    const RewardInfos& next = *left.at(0);
    // Only the pointer goes; next still refers to the list in the parameters.
    left.erase(left.begin());
    const bool isInChest = &next == &Param().chestRewards;
    for (const Weak<Animation>& each : chests) each->GetNode().SetActive(false);
    // Settled anew for each round and before Prepare, so that HasCoinsAmongTheRest, which answers
    // from it, speaks for the list at hand and not for the one before.
    chest = nullptr;
    if (isInChest) chest = chests.at(ChestFor(Param()));
    Prepare({next, GainDestinations::OnScreen(), GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::GlowAndFlare, Param().where});
    coinStatusBarHandler->GetNode().SetActive(false);
    heartStatusBarHandler->GetNode().SetActive(false);
    zoomRoot->SetScale(next.size() < 2 && !isInChest ? zoomOfOne : zoom);
    Node& coins = coinDrawer->GetNode();
    coins.SetLocalPosition({});
    if (rewards.empty()) coins.SetPosition(rewardDrawerHolder->GetNode().Position()); // alone, they stand where the others would
    if (isInChest) return OpenChest().Start();
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    claimBtn->SetActive(true);
}

/// The more is in it, the higher it leaps; a feast of nine has an opening of its own.
static std::string OpeningFor(size_t rewardCount, bool isCalm)
{
    constexpr size_t most = 5, feast = 9;
    if (isCalm) return rewardCount == 2 ? "02" : rewardCount == 3 ? "03" : "04";
    return fmt::format("{:02}", rewardCount == feast ? feast : std::clamp<size_t>(rewardCount, 1, most));
}

/// However the chest opens, he can claim.
Task<> EventStartRewardPopup::OpenChest()
{
    // Held until this coroutine ends, which covers the time in which the rewards are hidden and
    // the claim button is not yet up.
    const Q7NModule::Core::ScreenMultiLock lock;
    const Cancellation::Token inUse = WhileInUse();
    zoomRoot->SetActive(false);
    co_await LiftLid();
    inUse.ThrowIfCancelled();
    // The zoom that ShowNext has set is read before the scale goes to zero, because the rewards
    // grow back to it.
    const Vector3 size = zoomRoot->Scale();
    zoomRoot->SetScale(0);
    zoomRoot->SetActive(true);
    ScaleTo(*zoomRoot, size, 0.3f).SetEase(EaseKind::OutBack);
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    claimBtn->SetActive(true);
}

Task<> EventStartRewardPopup::LiftLid()
{
    chest->GetNode().SetActive(true);
    co_await Frame.Delay(0.45, WhileInUse()); // the lid is up within a second
    // Seven rewards pull "05" like five do, and nine pull "09"; in a calm chest both pull "04".
    chest->SetTrigger(OpeningFor(Param().chestRewards.size(), Param().isChestCalm));
    co_await Frame.Delay(0.55, WhileInUse());
}

/// They are seen to land where they belong, on the page below.
void EventStartRewardPopup::OnClickClaim()
{
    // Gone before the flights start, so that a second tap cannot claim the same round again.
    claimBtn->SetActive(false);
    FadeTo(*titleCanvasGroup, 0, 0.3f);
    FadeTo(*customCurtain, 0, 0.3f);
    if (CurtainHelper::IsShowing()) CurtainHelper::HideAsync(curtainSeconds).Start();
    ShowAnimateGainAndClose().Start();
}

Task<> EventStartRewardPopup::ShowAnimateGainAndClose()
{
    if (left.empty())
    {
        co_await GainItemPopupBase::ShowAnimateGainAndClose();
        co_return;
    }
    {
        // The lock ends with this block, before ShowNext sets up a round that has to take a tap.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await GainRewardsWithAnimation();
    }
    HeartStatusBarHandler::RefreshAll();
    SimpleSound::Play("popup"); // it is as if another one opened
    FadeTo(*titleCanvasGroup, 1, 0.3f);
    ShowNext();
    if (chest) co_return; // they come out of it
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers())
    {
        // ShowNext has left the drawers at full scale, so they go back to zero to grow in. In a
        // chest round OpenChest does this with zoomRoot instead.
        drawer->GetNode().SetScale(0);
        ScaleTo(drawer->GetNode(), 1, 0.2f).SetEase(EaseKind::OutBack);
    }
}

auto EventStartRewardPopup::Samples() const -> std::vector<Sample>
{
    // Between them they go through the layouts: one reward at the larger zoom, several without a
    // chest, three in the purple chest, and two in a chest by count, which takes place 1.
    return {EventStartReward{"Reward", {RewardInfo::HeartInfinite(60)}},
            EventStartReward{"Rewards",
                             {RewardInfo::Coin(2500), RewardInfo::HeartInfinite(90), RewardInfo::InfiniteBomb(30), RewardInfo::Hammer(2)}},
            EventStartReward{.title = "Rewards", .chestRewards = {RewardInfo::Coin(500), RewardInfo::Line(1), RewardInfo::Rainbow(1)}},
            EventStartReward{.title = "Rewards", .chestRewards = {RewardInfo::Coin(500), RewardInfo::Line(1)}, .isChestByCount = true}};
}

void EventStartRewardButton::SetText(std::string btnText, int minute)
{
    buttonText->SetText(std::move(btnText));
    heartText->SetText(DurationCaption(minute));
}
