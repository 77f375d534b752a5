#include "game/economy/shop/store/StorePopup.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/rewards/CoinStatusBarHandler.h"

/// The shop in the lobby's tab.
class StoreTab final : public Engine::Component, public ITabContent
{
    DESCRIBE(StoreTab, Engine::Component, storePopup)

public:
    static inline Engine::Weak<StoreTab> Current;

    void Init() override
    {
        Current = this;
        storePopup->OnWillEnter();
    }
    void Refresh() override
    {
        storePopup->ScrollTop();
        storePopup->RefreshStore(true);
    }

    Engine::Weak<StorePopup> storePopup;
};

REGISTER(StoreTab)

static const Engine::ListEntry fillsTheShopTab(ContentTab::Contents, int(CustomTabType::Shop), [] { return "StoreTab"; });

static const Engine::ListEntry opensTheShop(CoinStatusBarHandler::Clicked, 10, []
{
    if (Lobby::Instance && !PopupUtility::CurrentPopup()) Lobby::Instance->GoToStore();
    else PopupUtility::Show<StorePopup>();
});

static const Engine::ListEntry refreshesTheShopTab(Lobby::AfterEntrySteps, 10, []
{
    if (StoreTab::Current) StoreTab::Current->storePopup->RefreshStore(false);
});
