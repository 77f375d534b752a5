/*
 * Connects the bank to purchases, gifts and the lobby. Coins arrive as pending, the icon shows
 * them, and only then do they enter the bank, are uploaded and make the open views redraw through
 * RedrawAll. A purchase goes the other way and takes out what was paid for.
 */
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"

#include "game/analytics/LogHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/economy/shop/piggy_bank/PiggyBankIcon.h"
#include "game/economy/shop/piggy_bank/PiggyBankPopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/ToastMessageAnim.h"

static const ListEntry emptiesTheBank(StoreSystem::Bought, PiggyBankHelper::ShopItemId, PiggyBankHelper::TakeOut);

static const ListEntry takesGiftsForTheBank(KasbrinRewardHelper::Commands, "piggybank_coin", [](int amount)
{
    PiggyBankController::CacheGiftCoin(amount);
    // If the lobby is still being entered, the gift just stays pending, for the entry task below
    // to bring in.
    if (Lobby::Instance && Lobby::Instance->IsEnterProcessEnd()) PiggyBankHelper::GainCachedCoin(false).Start();
});

static Task<> OnPiggyBankAnimWithPopup()
{
    // Taken before the first wait, so that a lobby left during the animation stops the popup from
    // opening afterwards.
    const Cancellation::Token entered = Lobby::WhileEntered();
    {
        const PageSpeedHandler::Hurry hurry;
        co_await PiggyBankHelper::GainCachedCoin(false);
    }
    entered.ThrowIfCancelled();
    co_await PiggyBankHelper::ShowPopupIfCan();
}

static const ListEntry fillsTheBank(IconGainAnimations::Icons, 20, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    // The invitation turn is asked for last, so it is not used up when no popup is due. If the
    // turn is refused, the coins still go in with the icon's animation.
    if (PiggyBankHelper::CanShowPopupForce() && Invitations::TakeTurn()) co_await run->WithoutHurry(OnPiggyBankAnimWithPopup());
    else if (PiggyBankHelper::CanShowIconAnim())
        co_await run->Overlap(PiggyBankHelper::GainCachedCoin(false),
                              PiggyBankHelper::IsCoinFull() ? 1.2f : IconGainAnimations::IconGainAnimationInterval);
    co_return false;
});

static Task<> ShowCoinsGoingIntoTheBank(int count)
{
    const Ptr<PiggyBankIcon> icon = SideBarController::GetIcon<PiggyBankIcon>();
    // Returning here skips only the show: the caller still moves the coins into the bank.
    if (!icon) co_return LogHelper::SendAssertLog("PiggyBankHelper.GainCachedCoin", "PiggyBankIcon is null!!");
    ToastMessageAnim::Show(Localized("Bonus!"), 36, nullptr, ToastMessageAnim::TextColor::Purple, "", 1, icon->ToastRoot().Position());
    // The bank is judged without the new coins: at 3900 of 4000 a gain of 300 still jumps in, and
    // only at 4000 does it bounce off.
    co_await (PiggyBankHelper::IsCoinFull() ? icon->AnimateFull(count) : icon->AnimateGain(count));
}

Task<> PiggyBankHelper::GainCachedCoin(bool withoutAnimation)
{
    if (!withoutAnimation && CanShowIconAnim()) co_await ShowCoinsGoingIntoTheBank(GetCachedCoinCount());
    GainCachedCoinInternal();
}

// Reads the pending count anew, so coins that came during the animation go in too, and a second
// run that finds nothing left neither uploads nor redraws.
void PiggyBankHelper::GainCachedCoinInternal()
{
    if (GetCachedCoinCount() < 1) return;
    Controller::GainCachedCoin();
    DataSyncMediator::UpdateData(true); // the lobby's own upload may have gone before
    RedrawAll();
}

Task<> PiggyBankHelper::ShowPopupIfCan()
{
    if (!CanShowPopupForce()) co_return;
    co_await PopupUtility::ShowAsync<PiggyBankPopup>();
    // Marks the reasons by what the bank holds at this point, so one emptied by then leaves the
    // flags of the new filling unset.
    Controller::OnOpenPopupForce();
}

std::string PiggyBankHelper::GetDescriptionText()
{
    // Full has to be asked first, since a full bank can be bought as well.
    if (IsCoinFull()) return Localized("The Piggy bank is full![newline]Get all the coins you’ve collected!");
    if (CanBuy()) return Localized("Great![newline]you can buy the Piggy bank now,[newline]or keep collecting more coins!");
    return Localized("Beat levels to put coins in the Piggy bank![newline]Collect at least{0} Coins to buy it!", CanBuyCoinCount);
}

ShopItem PiggyBankHelper::GetShopItem()
{
    const ShopItem* listed = StoreData::ShopItems(ShopItemId);
    if (!listed) throw std::invalid_argument("the catalogue has no piggy bank");
    ShopItem item = *listed;
    item.rewards = {RewardInfo::ToPackage(RewardInfo::Coin(GetCoinCount()))};
    return item;
}

// Takes out what was ordered, never more than there is: 2500 less an order of 2000 leaves 500,
// while an order of 3000 leaves 0. Reset comes before AddCoin so that the popup flags are cleared
// and the rest is kept; a rest of 2000 can be announced and sold again.
void PiggyBankHelper::TakeOut(const std::vector<ShopItem::Package>& bought)
{
    int coins = GetCoinCount();
    for (const ShopItem::Package& package : bought) coins -= std::clamp(package.count, 0, coins);
    Controller::Reset();
    Controller::AddCoin(coins);
    RedrawAll();
}

void PiggyBankHelper::Reset()
{
    Controller::Reset();
    RedrawAll();
}
