/*
 * Puts the coin count and both popup flags back for a new filling, and names the entries that are
 * synced between saves.
 */
#include "game/economy/shop/piggy_bank/PiggyBankData.h"

#include "game/data/DataSyncTarget.h"

void PiggyBankData::Reset()
{
    SetCoinCount(0);
    SetShownPopupOnCanBuy(false);
    SetShownPopupOnMaxCoin(false);
}

void PiggyBankData::SaveToSyncData(DataSync::SyncDataContainer& container)
{
    for (const std::string_view key : {CoinCountKey, TutorialKey, ShownOnCanBuyKey, ShownOnMaxCoinKey})
        container.AddSyncData(key, DataSync::DataType::Int);
}
