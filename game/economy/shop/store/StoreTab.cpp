/*
 * Shows the shop inside a lobby tab by driving a StorePopup that is embedded there. The tab leaves
 * itself in Current when it is initialised, and a step after lobby entry refreshes the shop
 * through it. Taps on the coin bar are led to the shop as well.
 */
#include "game/economy/shop/store/StorePopup.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/rewards/CoinStatusBarHandler.h"

/// The shop in the lobby's tab.
class StoreTab final : public Component, public ITabContent
{
    DESCRIBE(StoreTab, Component, storePopup)

public:
    static inline Weak<StoreTab> Current;

    void Init() override
    {
        Current = this;
        // Nothing here opens the embedded popup through PopupUtility, so its preparation is called
        // by hand.
        storePopup->OnWillEnter();
    }
    void Refresh() override
    {
        storePopup->ScrollTop();
        storePopup->RefreshStore(true);
    }

    Weak<StorePopup> storePopup;
};

REGISTER(StoreTab)

static const ListEntry fillsTheShopTab(ContentTab::Contents, int(CustomTabType::Shop), [] { return "StoreTab"; });

static const ListEntry opensTheShop(CoinStatusBarHandler::Clicked, 10, []
{
    // Without a lobby, or with a popup already open, the shop comes as a popup of its own.
    if (Lobby::Instance && !PopupUtility::CurrentPopup()) Lobby::Instance->GoToStore();
    else PopupUtility::Show<StorePopup>();
});

static const ListEntry refreshesTheShopTab(Lobby::AfterEntrySteps, 10, []
{
    if (StoreTab::Current) StoreTab::Current->storePopup->RefreshStore(false);
});
