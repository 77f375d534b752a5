/*
 * Keeps the coin label at the wallet's amount less the coins that GainAnimateHelper still holds as
 * pending, so that the number climbs as they land. While enabled, a bar listens to the wallet and
 * stands in activeCoinBarHandlers, through which RefreshAll reaches it and GetLastOne finds a
 * target for flights.
 */
#include "game/rewards/CoinStatusBarHandler.h"

#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/PopupUtility.h"
#include "platform/store/Wallet.h"

using Q7NPlatform::Store::InventoryItem, Q7NPlatform::Store::Wallet;

REGISTER(CoinStatusBarHandler)

int CoinStatusBarHandler::CoinCountOnUI()
{
    // With 700 coins in the wallet and 200 pending, this gives 500; releasing 50 of them makes it
    // 550.
    return Wallet::GetItemCount(ItemId::Coin) - GainAnimateHelper::GetTotalCachedItemCount(ItemId::Coin);
}

void CoinStatusBarHandler::UpdateCountText()
{
    if (Wallet::IsValid()) coinCountText->SetText(std::to_string(CoinCountOnUI()));
    else Q7NLogger::LogWarning("CoinStatusBarHandler.UpdateCountText :: there is no wallet yet");
}

void CoinStatusBarHandler::OnEnabled()
{
    Wallet::itemChangedCallback.Add(*this, [this](const InventoryItem& item, int)
    {
        if (item.id == ItemId::Coin) UpdateCountText();
    });
    activeCoinBarHandlers.Add(*this);
    UpdateCountText();
}

void CoinStatusBarHandler::OnDisabled()
{
    Wallet::itemChangedCallback.Remove(*this);
    activeCoinBarHandlers.Remove(*this);
}

void CoinStatusBarHandler::OnClickCoinBar()
{
    if (const auto popup = PopupUtility::CurrentPopup(); popup && popup->GetName() == "StorePopup") return;
    Clicked.Run();
}
