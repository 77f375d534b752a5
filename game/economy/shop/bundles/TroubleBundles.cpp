/*
 * Decides when the offers for hard levels, for a lost level and for missing lives may appear. The
 * hard level offer is tied to the level last opened on the ready popup, and remembers in two saved
 * values where it was last shown and last bought. These feed its checks: the popup also has
 * waiting times, the banner has none.
 */
#include "game/economy/shop/bundles/TroubleBundles.h"

#include "game/data/DataSyncTarget.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/PlayerInfo.h"
#include "platform/lives/HeartSystemHelper.h"

using Custom::PlayerInfo;

// Only the last purchase is remembered: bought at level 40 and then at level 55, the offer is open
// again at level 40.
bool HardLevelBundleController::IsForThisLevel() const
{
    const int level = PlayerInfo::LastOpenedLevelIndexOnReadyPopup();
    return Custom::LevelDifficultyHelper::Instance().GetLevelDifficulty(level) == difficulty && LastBuyLevel() != level;
}

bool HardLevelBundleController::CanShowBanner() const
{
    return IsForThisLevel() && LastShowLevel() == PlayerInfo::LastOpenedLevelIndexOnReadyPopup();
}

bool HardLevelBundleController::CanShowHardLevelBundlePopup() const
{
    // After a purchase at 10:00 for one level, another level of the same difficulty gets no popup
    // before 10:00 the next day.
    return IsForThisLevel() && Data.GetElapsedTimeFromLastBuy() >= TimeSpan::FromHours(24) &&
           Data.GetElapsedTimeFromLastShown() >= TimeSpan::FromMinutes(30);
}

Task<bool> HardLevelBundleController::TryShowPopupOnReadyPopup()
{
    if (!CanShowHardLevelBundlePopup()) co_return false;
    Data.OnShowForce();
    co_await ShowPopup();
    co_return true;
}

void HardLevelBundleController::OnShow()
{
    BundleControllerBase::OnShow();
    LastShowLevel = PlayerInfo::LastOpenedLevelIndexOnReadyPopup();
}

void HardLevelBundleController::OnBuy()
{
    BundleControllerBase::OnBuy();
    LastBuyLevel = PlayerInfo::LastOpenedLevelIndexOnReadyPopup();
}

void HardLevelBundleController::Reset()
{
    // The stored levels are dropped only for an offer that has been seen. This is asked before the
    // base class resets, so that its work cannot change the answer.
    if (Data.HaveEverSeen())
        for (const auto* level : {&LastBuyLevel, &LastShowLevel}) level->Forget();
    BundleControllerBase::Reset();
}

void HardLevelBundleController::SaveToSyncData(DataSync::SyncDataContainer& container) const
{
    BundleControllerBase::SaveToSyncData(container);
    if (Data.HaveEverSeen())
        for (const auto* level : {&LastBuyLevel, &LastShowLevel}) container.AddSyncData(level->Key, DataSync::DataType::Int);
}

bool RescueBundleController::CanBuy() const
{
    // Index 22 is still too low; 23 is the first that passes.
    return PlayerInfo::HighestEnteredLevelIndex() > 22 && Data.GetElapsedTimeFromLastBuy() >= TimeSpan::FromHours(6);
}

bool HeartBundleController::CanBuy() const { return !HasEverBuy() && !Q7NModule::HeartSystem::HeartSystemHelper::IsAnyHeart(); }
