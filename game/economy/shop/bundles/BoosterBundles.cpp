/*
 * Decides when the booster offers are on sale and when they open by themselves. Boosters used in a
 * level are noted in a set that belongs to the current game, and the controllers look there before
 * they open a popup.
 */
#include "game/economy/shop/bundles/BoosterBundles.h"

#include "game/data/BoosterType.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/PopupUtility.h"

using Custom::PlayerInfo;

std::set<std::string, std::less<>>& BoosterBundleBase::UsedOnThisLevel()
{
    struct UsedBoosters
    {
        std::set<std::string, std::less<>> itemIds;
    };
    return Custom::CurrentGameData::Part<UsedBoosters>().itemIds;
}

bool SpecialBundleController::CanBuy() const
{
    // The first index that passes is 11. A bundle never bought has the least date as its last
    // purchase, so the seven days are long over.
    return PlayerInfo::HighestClearedLevelIndex() > 10 && Data.GetElapsedTimeFromLastBuy() >= TimeSpan::FromDays(7);
}

bool SpecialBundleController::CanShowOnStore() const
{
    // When the other bundle cannot be bought, this one needs no turn.
    return CanBuy() && (!BundleHelper::CanBuy(other) || BundleHelper::CurrentSpecialBundle() == Type());
}

Task<bool> SpecialBundleController::TryShowPopupOnClearPopup()
{
    if (!CanShowPopup()) co_return false;
    if (co_await ShowPopup()) co_await ShowThanks();
    // True says that the popup was shown, whether or not anything was bought.
    co_return true;
}

bool LimitedBundleController::CanBuy() const
{
    return IsOnSaleOnce() && PlayerInfo::HighestClearedLevelIndex() >= UnlockLevelOf(BoosterType::MAGICGLOVE);
}

Task<bool> LimitedBundleController::TryShowPopupOnLevelPage()
{
    if (!CanBuy() || !IsUsedOnThisLevel() || Data.HaveEverSeenForce()) co_return false;
    const bool isBought = co_await ShowPopup();
    // Recorded only after the popup has closed; from then on HaveEverSeenForce keeps it from
    // opening here again.
    Data.OnShowForce();
    if (isBought) co_await PopupUtility::WaitForPopupsToCloseAsync();
    co_return true;
}
