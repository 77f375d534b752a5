#pragma once

#include "game/economy/shop/bundles/BundleControllerBase.h"

/// An offer that opens after a level in which its booster was used.
class BoosterBundleBase : public BundleControllerBase
{
public:
    BoosterBundleBase(const BundleRow& row, std::string_view booster) : BundleControllerBase(row), booster(booster) {}

    static void OnUseBooster(std::string_view boosterItemId) { UsedOnThisLevel().emplace(boosterItemId); }

protected:
    bool IsUsedOnThisLevel() const { return UsedOnThisLevel().contains(booster); }

    const std::string_view booster;

private:
    static std::set<std::string, std::less<>>& UsedOnThisLevel();
};

/// Hammers or bombs, once a week each. While both can be had they take turns in the shop, day by day.
class SpecialBundleController final : public BoosterBundleBase
{
public:
    SpecialBundleController(const BundleRow& row, std::string_view booster, BundleType other)
        : BoosterBundleBase(row, booster), other(other)
    {}

    bool CanBuy() const override;
    bool CanShowPopup() const override { return IsUsedOnThisLevel() && CanBuy() && !IsToday(Data.GetLastShownTime()); }
    bool CanShowOnStore() const override;
    Task<bool> TryShowPopupOnClearPopup() override;

private:
    const BundleType other;
};

/// Sold once, to those who know the magic glove. It opens by itself only once.
class LimitedBundleController final : public BoosterBundleBase
{
public:
    using BoosterBundleBase::BoosterBundleBase;

    bool CanBuy() const override;
    bool CanShowIcon() const override { return CanBuy(); }
    Task<bool> TryShowPopupOnLevelPage() override;
};
