#include "game/economy/shop/bundle_views/BundlePopupBase.h"
#include "game/economy/shop/bundles/CalendarBundles.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StoreItems.h"
#include "game/ui/time/TextTimer.h"

// The anniversary's offer has no controller, so nothing leads to these, and its popup closes at once.

class AnniversaryBundlePopup final : public BundlePopupBase
{
    DESCRIBE(AnniversaryBundlePopup, BundlePopupBase)

protected:
    void OnAfterGiveReward() override
    {
        if (!ShowSuccessPopupOnBuy() && PopupUtility::IsOpening("ClearPopup")) PopupUtility::Show<BuySuccessPopup>();
        BundlePopupBase::OnAfterGiveReward();
    }
};
REGISTER(AnniversaryBundlePopup)

/// Its card in the shop.
class AnniversaryBundle final : public StoreItemBundle
{
    DESCRIBE(AnniversaryBundle, StoreItemBundle, OnClickActivate)

public:
    void OnClickActivate() { PopupUtility::Show<AnniversaryBundlePopup>(); }
};
REGISTER(AnniversaryBundle)

static const ListEntry countsToTheEndOfTheAnniversary(CountdownText::Ends, "Anniversary", [](const std::string&)
{ return New<AnniversaryBundleController>()->EndTime() - PlayerPrefsHelper::Now(); });
