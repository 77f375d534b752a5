#pragma once

#include "engine/core/Task.h"
#include "game/data/Dated.h"
#include "game/economy/shop/bundles/BundleCommonData.h"

/// The shop lists the highest first.
enum class StoreItemOrder {
    None,
    TodaySpecial,
    SeasonBundle,
    BeginnerBundle,
    LuckyBundle,
    LimitedBundle,
    SeasonTicketBundle,
    SeasonPass,
    SantaGift,
    CupidSecret
};

/// A row of the table in BundleTable.cpp.
struct BundleRow
{
    BundleType type;
    std::string_view name; // of its entry in StoreData
    std::string_view popupName;
    StoreItemOrder order = StoreItemOrder::None;
    const Dated* dates = nullptr; // when it is on sale, if not always
    std::string_view secondTierName = {}; // a larger entry that takes the place of the first
};

/// The rules of one bundle: when it can be bought, and where it is seen. Bundles with the same rules share a class.
class BundleControllerBase : public Object
{
public:
    explicit BundleControllerBase(const BundleRow& row) : Data(row.type, [this] { return SeasonInKeys(); }), row(row) {}

    const BundleCommonData Data;

    BundleType Type() const { return row.type; }
    StoreItemOrder Order() const { return row.order; }
    /// The sale that is on, or was last. Null for what is always on sale.
    const DatedRound* Sale() const { return row.dates ? row.dates->Latest(PlayerPrefsHelper::Now()) : nullptr; }
    DateTime StartTime() const { return Sale() ? Sale()->from : DateTime(); }
    DateTime EndTime() const { return Sale() ? Sale()->until : DateTime(); }
    std::string_view GetBundleName() const { return IsTier1() ? row.name : row.secondTierName; }
    std::string_view GetBundlePopupName() const { return row.popupName; }
    bool HasTiers() const { return !row.secondTierName.empty(); }
    virtual bool IsTier1() const; // by default until the player has paid for anything
    bool IsMyBundle(std::string_view shopItemId) const; // of either tier
    bool HasEverBuy() const { return Data.HaveEverBuy(); }

    virtual bool CanBuy() const = 0;
    virtual bool CanShowPopup() const { return CanBuy(); }
    virtual bool CanShowOnStore() const { return Order() != StoreItemOrder::None && CanBuy(); }
    virtual bool CanShowIcon() const { return false; }
    virtual bool CanShowBanner() const { return false; }
    virtual TimeSpan GetRemainTime() const { return TimeUntil(EndTime()); }

    // The moments at which a bundle may open by itself. True when it has, and has closed again.
    virtual Task<bool> TryShowPopupOnLevelPage() { return Task<bool>::Done(false); }
    virtual Task<bool> TryShowPopupOnReadyPopup() { return Task<bool>::Done(false); }
    virtual Task<bool> TryShowPopupOnClearPopup() { return Task<bool>::Done(false); }
    /// Opens it for a player who gives up a level. True when he has bought it.
    Task<bool> TryBuyPopupAsync();

    /// For pictures of the screens: it is on sale.
    virtual void Pretend() const
    {
        if (row.dates) row.dates->Pretend();
    }

    virtual void OnShow() { Data.OnShow(); } // whoever has opened it
    void OnBuyAnyItem(std::string_view shopItemId);
    virtual void OnBuy() { Data.OnBuy(); }
    virtual void Reset() { Data.RemoveData(); }
    virtual void SaveToSyncData(DataSync::SyncDataContainer& container) const { Data.SyncCommonData(container); }

protected:
    static bool IsToday(DateTime moment) { return moment.Date() == PlayerPrefsHelper::Today(); }
    static TimeSpan TimeUntil(DateTime moment) { return std::max(moment - PlayerPrefsHelper::Now(), TimeSpan()); }
    static TimeSpan SinceInstall();
    static bool IsHolidayGiftOnSale(); // it takes the place of the smaller offers

    /// What a new sale keeps apart from those before: empty for the first, and else its year.
    virtual std::string SeasonInKeys() const { return Sale() && Sale()->number > 1 ? YearInKeys() : ""; }
    std::string YearInKeys() const { return fmt::format("_{}", StartTime().Year()); }

    bool IsInWindow(DateTime moment) const { return Sale() && Sale()->IsOn(moment); }
    bool IsOnSaleOnce() const { return !HasEverBuy() && IsInWindow(PlayerPrefsHelper::Now()); }

    Task<bool> ShowPopup(); // true when the player has bought it
    static Task<> ShowThanks(); // unless the purchase does already
    /// Unless the answer is no: shows the popup, and notes afterwards that it has opened by itself.
    Task<bool> ForcePopupIf(bool isDue);

private:
    const BundleRow row;
};
