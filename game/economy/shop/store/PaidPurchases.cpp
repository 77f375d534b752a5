// What could not be given of a purchase is owed in the player's save, travels with it, and is tried again at each start.
#include "engine/core/Program.h"
#include "game/app/Director.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"

/// No sale is reported again.
static Task<> GiveWhatIsOwed()
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    for (PaidPurchase purchase : Purchases::All())
    {
        if (!purchase.IsOpen()) continue;
        const auto before = std::pair(purchase.isBooked, purchase.owed.size());
        purchase.isBooked = purchase.isBooked || StoreSystem::RunBought(purchase.item, purchase.goods);
        purchase.owed = RewardManager::GivePackages(purchase.owed);
        if (std::pair(purchase.isBooked, purchase.owed.size()) == before) continue;
        Purchases::Put(purchase);
        BuySuccessPopup::Owe();
        if (!before.first) StoreSystem::onShopItemStatusChanged(purchase.item);
    }
}

static const AtStart triesAgain(StartStage::BeforeFirstScene, [] { GiveWhatIsOwed().Start(); });
