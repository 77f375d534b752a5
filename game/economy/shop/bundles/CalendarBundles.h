#pragma once

#include "game/data/OnlyOnce.h"
#include "game/economy/shop/bundles/BundleControllerBase.h"

// Offers of certain days.

/// A season's main bundle. From a certain level on it opens by itself, every five days.
class SeasonBundleBase final : public BundleControllerBase
{
public:
    SeasonBundleBase(const BundleRow& row, int popupExposedLevelIndex)
        : BundleControllerBase(row), PopupExposedLevelIndex(popupExposedLevelIndex)
    {}

    const int PopupExposedLevelIndex;

    bool CanBuy() const override { return IsOnSaleOnce(); }
    bool CanShowIcon() const override { return CanBuy() && !IsHolidayGiftOnSale(); }
    bool NeedShowPopup() const;
    Task<bool> TryShowPopupOnLevelPage() override { return ForcePopupIf(NeedShowPopup()); }

protected:
    std::string SeasonInKeys() const override { return YearInKeys(); }
};

/// A season's tickets: offered once a day to who gives up a level, and in the shop to who has the season's main bundle.
class SeasonTicketBundleBase final : public BundleControllerBase
{
public:
    SeasonTicketBundleBase(const BundleRow& row, BundleType mainBundle) : BundleControllerBase(row), mainBundle(mainBundle) {}

    bool CanBuy() const override { return IsOnSaleOnce(); }
    bool CanShowOnStore() const override;
    bool CanShowBanner() const override { return CanBuy(); }
    bool CanShowPopup() const override { return CanBuy() && Data.GetElapsedTimeFromLastShownForced() >= TimeSpan::FromDays(1); }

protected:
    std::string SeasonInKeys() const override { return YearInKeys(); }

private:
    const BundleType mainBundle;
};

/// Santa's and Cupid's, for who has played for eight days and never paid. It opens by itself when it is new, and on its last day.
class HolidayGiftController final : public BundleControllerBase
{
public:
    HolidayGiftController(const BundleRow& row, std::string_view firstPopupKey, std::string_view lastPopupKey)
        : BundleControllerBase(row), firstPopupKey(firstPopupKey), lastPopupKey(lastPopupKey)
    {}

    bool CanBuy() const override;
    bool CanShowIcon() const override { return CanBuy(); }
    bool NeedShowPopup(); // a yes uses up that opening
    Task<bool> TryShowPopupOnLevelPage() override { return ForcePopupIf(NeedShowPopup()); }

private:
    bool IsFirstTime(const std::string& key) const { return OnlyOnce::IsOnlyOnce(key + SeasonInKeys()); }

    const std::string firstPopupKey, lastPopupKey;
};

/// Opens by itself once, and has an icon only on the day itself.
class HalloweenBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;

    bool HaveEverClickedIcon() const { return HasClickedIcon()(); }
    void OnClickIcon() { HasClickedIcon() = true; }

    bool CanBuy() const override { return IsOnSaleOnce(); }
    bool CanShowIcon() const override { return CanBuy() && IsToday({StartTime().Year(), 10, 31}); }
    bool NeedShowPopup() const { return CanBuy() && !IsInWindow(Data.GetLastForcedShownTime()); }
    Task<bool> TryShowPopupOnLevelPage() override { return ForcePopupIf(NeedShowPopup()); }

    void Reset() override;
    void SaveToSyncData(DataSync::SyncDataContainer& container) const override;

private:
    ValueAt<bool> HasClickedIcon() const { return ValueAt<bool>("HAVE_EVER_CLICKED_BUNDLE_ICON_" + NameOf(Type()) + SeasonInKeys()); }
};

/// Switched off. It would open once a day at the start of the game, and once a day after an episode.
class WeekendBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;

    bool CanBuy() const override { return false; }
    bool CanShowOnStore() const override { return CanBuy(); }
    bool CanShowIcon() const override { return CanBuy(); }
    Task<bool> ShowPopupIfNeedOnStartGame(); // only the first call of a run looks
    bool NeedShowPopupForceOnEpisodeClear() const { return CanBuy() && !shownAfterEpisode.IsToday(); }
    Task<bool> ShowPopupIfNeedOnEpisodeClear();

    void Reset() override;
    void SaveToSyncData(DataSync::SyncDataContainer& container) const override;

private:
    static inline const ValueAt<DateTime> shownAfterEpisode{"SHOW_WEEKEND_BUNDLE_POPUP_ON_EPISODE_CLEAR"};
    bool checkOnThisSession = true;
};

/// Switched off, and not among BundleHelper's controllers.
class AnniversaryBundleController final : public BundleControllerBase
{
public:
    AnniversaryBundleController() : BundleControllerBase(Row()) {}

    bool CanBuy() const override { return false; }
    bool CanShowBanner() const override { return CanBuy(); }
    TimeSpan GetRemainTime() const override { return {}; }
    bool NeedShowPopupOnLevelPage() const { return CanBuy(); }
    Task<bool> TryShowPopupOnLevelPage() override { return ForcePopupIf(NeedShowPopupOnLevelPage()); }

private:
    static BundleRow Row();
};
