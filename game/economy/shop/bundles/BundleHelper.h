#pragma once

#include "game/economy/shop/bundles/BundleControllerBase.h"
#include "game/economy/shop/store/StoreData.h"

/// The game's door to the bundles, and the moments at which they open by themselves. See docs/offers.md.
class BundleHelper
{
public:
    using Controllers = std::vector<Ref<BundleControllerBase>>;
    static constexpr std::array SpecialBundleList{BundleType::Hammer, BundleType::Bomb};

    /// The bundles of events, which come before those of the table. They are made once.
    static inline OrderedList<Ref<BundleControllerBase>()> OfEvents;

    static void Initialize();

    // ---- a type without a controller, and a rule that fails, answer no or nothing

    static const Controllers& BundleControllers();
    static Ptr<BundleControllerBase> GetController(BundleType bundleType);
    template <class T> static Ptr<T> GetController()
    {
        for (const auto& controller : BundleControllers())
            if (T* const found = dynamic_cast<T*>(controller.Get())) return found;
        return nullptr;
    }

    static bool CanBuy(BundleType bundleType) { return Ask(bundleType, &BundleControllerBase::CanBuy); }
    static bool CanShowIcon(BundleType bundleType) { return Ask(bundleType, &BundleControllerBase::CanShowIcon); }
    static bool CanShowBanner(BundleType bundleType) { return Ask(bundleType, &BundleControllerBase::CanShowBanner); }
    static std::string GetPopupName(BundleType bundleType);
    static const ShopItem* GetShopItem(BundleType bundleType);
    static StoreData::Entries GetAvailableStoreItems(); // in the shop's order

    /// Because the player has asked for it.
    static void ShowPopup(BundleType bundleType);
    static void OnShowPopup(BundleType bundleType);
    static void OnBuyCallback(std::string_view itemName);

    // ---- each of these opens one bundle at most

    static void OnBeforeEnterLevelPage();
    static Task<int> OnEnterLevelPage(); // how many it has shown; it ends when no popup is open
    static Task<bool> TryShowOnEnterReadyPopup(); // true when it has shown one
    static Task<bool> TryShowOnLeaveClearPopup();
    static Task<bool> TryBuyOnContinueGame(); // true when the player has bought it

    // ---- in a level

    static void OnUseBooster(std::string_view boosterItemId);

    // ---- the special of the day

    static BundleType CurrentSpecialBundle();
    static void ChangeSpecialBundle();

    static void SaveToSyncData(DataSync::SyncDataContainer& container);
    static void ResetAllOnDebug(); // only for testers

private:
    static bool Ask(BundleType bundleType, bool (BundleControllerBase::*rule)() const);
    static void OnDayChanged();
};
