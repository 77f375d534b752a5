/*
 * Works out when the dated offers may be bought or open by themselves, and looks after the
 * additional records of the Halloween and weekend bundles. Season and holiday answers go to
 * ForcePopupIf in the base class, whereas the weekend bundle notes its showings itself. A class
 * with a stored key of its own handles it in both Reset and SaveToSyncData, next to the call of
 * the base version.
 */
#include "game/economy/shop/bundles/CalendarBundles.h"

#include "game/data/DataSyncTarget.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"

// ---- seasons

bool SeasonBundleBase::NeedShowPopup() const
{
    return CanBuy() && Custom::PlayerInfo::HighestEnteredLevelIndex() >= PopupExposedLevelIndex &&
           Data.GetElapsedTimeFromLastShown() >= TimeSpan::FromDays(5);
}

bool SeasonTicketBundleBase::CanShowOnStore() const { return CanBuy() && BundleHelper::GetController(mainBundle)->HasEverBuy(); }

// ---- holidays

bool HolidayGiftController::CanBuy() const { return IsOnSaleOnce() && !StoreData::IsRich() && SinceInstall() >= TimeSpan::FromDays(8); }

bool HolidayGiftController::NeedShowPopup()
{
    // The order of the conditions matters, since a yes from IsFirstTime uses up its key. CanBuy
    // comes first so that no key is spent while the gift is unavailable, and the last key is left
    // alone when the first one answers yes.
    return CanBuy() && (IsFirstTime(firstPopupKey) || (IsToday(EndTime()) && IsFirstTime(lastPopupKey)));
}

void HalloweenBundleController::Reset()
{
    // The key contains the season, so this forgets the click for the sale that is on or was last,
    // not for earlier ones.
    HasClickedIcon().Forget();
    BundleControllerBase::Reset();
}

void HalloweenBundleController::SaveToSyncData(DataSync::SyncDataContainer& container) const
{
    BundleControllerBase::SaveToSyncData(container);
    container.AddSyncData(HasClickedIcon().Key, DataSync::DataType::Bool);
}

// ---- weekends

Task<bool> WeekendBundleController::ShowPopupIfNeedOnStartGame()
{
    // The exchange comes first, so even a call that is refused uses up the one look of this run.
    if (!std::exchange(checkOnThisSession, false) || !CanBuy() || IsToday(Data.GetLastForcedShownTime())) co_return false;
    Data.OnShowForce();
    co_await ShowPopup();
    co_return true;
}

Task<bool> WeekendBundleController::ShowPopupIfNeedOnEpisodeClear()
{
    Q7NLogger::Log("Called WeekendBundleController:ShowPopupIfNeedOnEpisodeClear()");
    if (!NeedShowPopupForceOnEpisodeClear()) co_return false;
    shownAfterEpisode.SetNow();
    co_await ShowPopup();
    co_return true;
}

void WeekendBundleController::Reset()
{
    shownAfterEpisode.Forget();
    BundleControllerBase::Reset();
}

void WeekendBundleController::SaveToSyncData(DataSync::SyncDataContainer& container) const
{
    BundleControllerBase::SaveToSyncData(container);
    container.AddSyncData(shownAfterEpisode.Key, DataSync::DataType::DateTime);
}
