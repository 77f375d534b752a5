/*
 * Lays booked rewards out in a popup and flies them to their destinations, then closes. Prepare
 * settles the destinations and gathers the coins in coinRewardInfo, leaving the other rewards in
 * rewards; the flights read these fields, so it has to run first. ShowAnimateGainAndClose locks
 * the screen, awaits GainRewardsWithAnimation and then closes. Coins fly from coinDrawer and each
 * other reward from the drawer at its own index, so rewards and drawers must keep the same order.
 */
#include "game/rewards/GainItemAnimatePopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/SwitchSceneManager.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/ui/ToastMessageAnim.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(GainItemPopupBase)
REGISTER(GainItemAnimatePopup)

// ---- laying out

void GainItemPopupBase::Prepare(GainItemParam given)
{
    param = std::move(given);
    // param.rewardInfos keeps the full list for popups that lay coins out among the rest; this
    // copy loses its coins in InitializeDrawers.
    rewards = param.rewardInfos;
    coinDrawer = HasFlag(param.popupFlag, GainPopupFlag::CoinWithRibbon) ? coinDrawerRibbon : coinDummyTransform;

    GainDestinations& to = param.destinations;
    if (!to.coin) to.coin = coinStatusBarHandler.IfAlive();
    if (!to.heart) to.heart = heartStatusBarHandler.IfAlive();
    // Items prefer the popup's own target, then the one enabled last. If there is neither they
    // share the coins' target, so to.coin must be settled before this.
    if (!to.item) to.item = itemDestination ? itemDestination.IfAlive() : ItemDestination::GetLastOne().Get();
    if (!to.item) to.item = to.coin;

    Guard([&] { InitializeDrawers(); });
    // InitializeDrawers sets this alpha to 0, so the fade has to start after it.
    FadeTo(*itemDestRoot, 1, 0.5f);
    if (!curtain) return;
    curtain->GetNode().SetActive(HasFlag(param.popupFlag, GainPopupFlag::HasCurtain));
    curtain->SetAlpha(0);
}

void GainItemPopupBase::InitializeDrawers()
{
    coinRewardInfo.reset(); // all coins together: left among the rest, the second would take the next reward's drawer
    // Coins of 100 and 50 become one reward of 150. Without coins coinRewardInfo stays empty, and
    // later there is no separate coin flight and no toast.
    for (const RewardInfo& reward : rewards)
        if (reward.IsCoin()) coinRewardInfo = RewardInfo::Coin(reward.count + (coinRewardInfo ? coinRewardInfo->count : 0));
    std::erase_if(rewards, std::mem_fn(&RewardInfo::IsCoin));
    SetCoinDrawer();

    const RewardInfos& inRows = HasCoinsAmongTheRest() ? param.rewardInfos : rewards;
    rewardDrawerHolder->GetNode().SetActive(!inRows.empty());
    rewardDrawerHolder->SetDrawers(inRows, 1, param.rewardDrawFlag);
    // The scale 0 hides them until SetDrawerToNormalSize grows them one after another.
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(0);
    if (const int count = int(inRows.size()); layoutGroup)
    {
        // Up to four rewards give their own number. Above that, multiples of three give 3 and the
        // others 4: 5 gives 4, 6 gives 3, 8 gives 4, 9 gives 3.
        layoutGroup->SetConstraintCount(count <= 4 ? count : count % 3 == 0 ? 3 : 4);
        layoutGroup->Arrange();
    }

    const bool hasHeart = std::ranges::any_of(rewards, &RewardInfo::IsHeart);
    // The popup's own bar shows only when there are coins and they land on it; with a destination
    // from the caller it stays hidden. The heart bar follows the same rule.
    coinStatusBarHandler->GetNode().SetActive(coinRewardInfo && param.destinations.coin.IfAlive() == coinStatusBarHandler.IfAlive());
    heartStatusBarHandler->GetNode().SetActive(hasHeart && param.destinations.heart.IfAlive() == heartStatusBarHandler.IfAlive());
    itemDestRoot->SetAlpha(0);
}

void GainItemPopupBase::SetCoinDrawer()
{
    const bool isApart = coinRewardInfo && !HasCoinsAmongTheRest(), hasRibbon = HasFlag(param.popupFlag, GainPopupFlag::CoinWithRibbon);
    if (coinDrawerRibbon) coinDrawerRibbon->GetNode().SetActive(isApart && hasRibbon);
    if (coinDummyTransform) coinDummyTransform->GetNode().SetActive(isApart && !hasRibbon);
    // The dummy gets no caption or effects: it serves as the place from which the coins start.
    if (!isApart || !hasRibbon || !coinDrawer) return;
    coinDrawer->SetTextForce(coinRewardInfo->Caption());
    coinDrawer->UpdateEffects(param.rewardDrawFlag);
}

// ---- flying

Task<> GainItemPopupBase::ShowAnimateGainAndClose()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock; // not as it closes: who waits for it goes on at once
        co_await ReportFailure(GetName() + ".ShowAnimateGainAndClose", GainRewardsWithAnimation(),
                               StepAndCalls("GainRewardsWithAnimation"));
    }
    // OnArrived refreshes just the bar it is called on; this brings every enabled heart bar to the
    // count after the landings.
    HeartStatusBarHandler::RefreshAll();
    co_await CloseWith({});
}

Task<> GainItemPopupBase::GainRewardsWithAnimation()
{
    if (!Assertion::Check(bool(rewardDrawerHolder), GetName() + ".GainRewardsWithAnimation.rewardDrawerHolder is Null!!")) co_return;
    std::vector<Weak<RewardDrawer>> drawers = rewardDrawerHolder->GetDrawers();
    for (const Weak<RewardDrawer>& drawer : drawers) drawer->UpdateEffects(RewardDrawer::DrawFlag::None);

    // With one coin entry among the rest, its drawer becomes the start of the coin flight and
    // leaves the list, so that drawer i belongs to rewards[i] again: bomb, coins, heart becomes
    // bomb, heart.
    const auto showsCoins = [](const auto& drawer) { return drawer->GetNode().IsActiveSelf() && drawer->GetRewardInfo().IsCoin(); };
    if (const auto coins = std::ranges::find_if(drawers, showsCoins); coins != drawers.end())
    {
        coinDrawer = *coins;
        drawers.erase(coins);
    }

    // Curtain, coins, toast and rewards are gathered here and awaited together at the end, so the
    // popup does not close before the last of them is done.
    std::vector<Task<>> shows;
    if (curtain && HasFlag(param.popupFlag, GainPopupFlag::HasCurtain)) shows.push_back(FlashCurtain());
    if (coinRewardInfo)
    {
        shows.push_back(FlyCoins());
        shows.push_back(ShowToastMessageOnCoin(0.3));
    }
    if (!rewards.empty())
    {
        // This waits for the staggered starts of the growing, not for the end of the last bounce;
        // DelayBeforeAnim adds a pause before the first flight.
        co_await SetDrawerToNormalSize(drawers);
        co_await Frame.Delay(DelayBeforeAnim(), WhileInUse());
        for (size_t i = 0; i < rewards.size(); ++i)
        {
            // Calls are 0.05 seconds apart, so the third reward follows 0.1 after the first. If a
            // drawer is missing, at() throws instead of reading past the end.
            shows.push_back(GainAnimateHelper::FlyReward(rewards[i], drawers.at(i)->GetNode(), param.gainWhere, param.destinations));
            co_await Frame.Delay(0.05, WhileInUse());
        }
    }
    co_await All(std::move(shows));
}

Task<> GainItemPopupBase::FlyTogether()
{
    const std::vector<Weak<RewardDrawer>> drawers = rewardDrawerHolder->GetDrawers();
    // The same choice as in InitializeDrawers, so that index i means the same reward in both.
    const RewardInfos& inRows = HasCoinsAmongTheRest() ? param.rewardInfos : rewards;
    std::vector<Task<>> flights;
    // Coins among the rest already fly from their own drawers in the loop; flying the sum as well
    // would release them twice.
    if (coinRewardInfo && !HasCoinsAmongTheRest()) flights.push_back(FlyCoins());
    for (size_t i = 0; i < inRows.size(); ++i)
        flights.push_back(GainAnimateHelper::FlyReward(inRows[i], drawers.at(i)->GetNode(), param.gainWhere, param.destinations));
    co_await All(std::move(flights));
}

Task<> GainItemPopupBase::FlyCoins()
{
    // The source is captured by value, so the callback does not depend on the popup's param while
    // the coins are in the air. Callers must have checked that coinRewardInfo is set.
    const auto release = [where = param.gainWhere](int amount) { GainAnimateHelper::ReduceCachedReward(ItemId::Coin, amount, where); };
    return GainAnimateHelper::AnimateGainCoin(param.destinations.coin, coinRewardInfo->count, release,
                                              coinDrawer ? &coinDrawer->GetNode() : nullptr);
}

Task<> GainItemPopupBase::SetDrawerToNormalSize(std::vector<Weak<RewardDrawer>> drawers)
{
    // The list is taken by value because this coroutine still reads it after its waits. A missing
    // drawer is reported and skipped, along with its delay.
    for (const Weak<RewardDrawer>& drawer : drawers)
    {
        if (!Assertion::Check(bool(drawer), GetName() + ".GainRewardsWithAnimation.drawer is Null!!")) continue;
        ScaleTo(drawer->GetNode(), 1, 0.2f).SetEase(EaseKind::OutBack);
        co_await Frame.Delay(0.05, WhileInUse());
    }
}

Task<> GainItemPopupBase::FlashCurtain()
{
    // Up to 0.8 in 0.3 seconds, held for 0.5, gone in another 0.5: 1.3 in all. The slot lets
    // OnWillLeave stop it midway.
    Tween& flash = Sequence::Make().Append(FadeTo(*curtain, 0.8f, 0.3f)).Wait(0.5f).Append(FadeTo(*curtain, 0, 0.5f)).SetTarget(*curtain);
    curtainFlash = flash;
    return flash.Ended();
}

Task<> GainItemPopupBase::ShowToastMessageOnCoin(double delay)
{
    co_await Frame.Delay(delay, WhileInUse());
    ToastMessageAnim::ShowOnGainItem(fmt::format("+ {0}", coinRewardInfo->count),
                                     coinDrawer ? coinDrawer->GetNode().Position() : Vector3(0, 100, 0));
}

// ---- by itself

/// A popup below that has such a bar of its own shall not seem to have two.
template <class Bar> static void CoverBarBelow(Bar& own)
{
    const auto opened = Q7NModule::Thimbrel::PopupManager::GetOpenedPopups(); // this one too
    // As this popup is in the list, the one below is second from the end. The size test comes
    // first because size() - 2 is unsigned and would wrap around with a single popup.
    const Bar* const below = opened.size() < 2 ? nullptr : opened[opened.size() - 2]->GetNode().template GetBelow<Bar>();
    if (below) own.GetNode().SetPosition(below->GetNode().Position());
}

void GainItemAnimatePopup::OnWillEnter()
{
    // The lines below read the rewards and destinations that this settles.
    Prepare(Param());
    CoverBarBelow(*coinStatusBarHandler);
    CoverBarBelow(*heartStatusBarHandler);
    itemDestination->GetNode().SetActive(HasItems() && param.destinations.item.IfAlive() == itemDestination.IfAlive());
}

Task<> GainItemAnimatePopup::GainRewardsWithAnimation()
{
    // HasItems() is false for coins or hearts alone, since coins have left rewards and hearts are
    // excluded. The handlers of FlyToPlayButton run a frame later, before the flights are set up.
    if (HasItems() && SwitchSceneManager::IsInLobby())
    {
        co_await Frame.Next(WhileInUse());
        FlyToPlayButton.Run();
    }
    co_await GainItemPopupBase::GainRewardsWithAnimation();
}
