#pragma once

#include "game/economy/shop/bundles/BundleControllerBase.h"
#include "game/levels/Difficulty.h"

// Offers for a player in trouble. The shop lists none of them.

/// Opens above the ready popup of a level of its difficulty, and stays below it as a banner until it is bought there.
class HardLevelBundleController final : public BundleControllerBase
{
public:
    HardLevelBundleController(const BundleRow& row, Custom::Difficulty difficulty, std::string buyLevelKey, std::string showLevelKey)
        : BundleControllerBase(row), LastBuyLevel(std::move(buyLevelKey)), LastShowLevel(std::move(showLevelKey)), difficulty(difficulty)
    {}

    const ValueAt<int> LastBuyLevel, LastShowLevel;

    bool CanBuy() const override { return true; }
    bool CanShowBanner() const override;
    bool CanShowHardLevelBundlePopup() const;
    Task<bool> TryShowPopupOnReadyPopup() override;

    void OnShow() override;
    void OnBuy() override;
    void Reset() override;
    void SaveToSyncData(DataSync::SyncDataContainer& container) const override;

private:
    bool IsForThisLevel() const;

    const Custom::Difficulty difficulty;
};

/// For one who is about to give up a level; the larger one once he has bought it.
class RescueBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;

    bool IsTier1() const override { return !HasEverBuy(); }
    bool CanBuy() const override;
    bool CanShowPopup() const override { return CanBuy() && Data.GetElapsedTimeFromLastShown() >= TimeSpan::FromMinutes(30); }
    bool CanShowBanner() const override { return CanBuy(); }
};

/// For one without a life, once. It has no popup: its banner sells it.
class HeartBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;

    bool CanBuy() const override;
    bool CanShowPopup() const override { return false; }
    bool CanShowBanner() const override { return CanBuy(); }
};
