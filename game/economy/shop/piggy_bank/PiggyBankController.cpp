/*
 * Holds the rules for filling, selling and announcing the bank. Coins are first added to a pending
 * count, then GainCachedCoin moves them into the bank.
 */
#include "game/economy/shop/piggy_bank/PiggyBankController.h"

#include "game/data/CheatData.h"
#include "game/levels/PlayerInfo.h"

// Adds in 64 bits and then limits the result, so two billion plus two billion gives 2,147,483,647
// instead of overflowing, and a sum below zero gives 0.
static int SumOfCoins(int a, int b) { return int(std::clamp<int64_t>(int64_t(a) + b, 0, std::numeric_limits<int>::max())); }

bool PiggyBankController::IsAvailable()
{
    return Custom::PlayerInfo::HighestClearedLevelIndex() >= PiggyBankData::UnlockLevel || CheatData::AlwaysShowPiggyBank;
}

bool PiggyBankController::CanBuy()
{
    return IsAvailable() && PiggyBankData::CoinCount() >= (CheatData::AlwaysBuyPiggyBank ? 1 : PiggyBankData::CanBuyCoinCount);
}

// Gifts stored before the bank is available count as 0 here until it is.
int PiggyBankController::CachedCoin() { return IsAvailable() ? PiggyBankData::PendingCoinCount() : 0; }

void PiggyBankController::CacheCoin(int count)
{
    if (IsAvailable()) CacheGiftCoin(count);
}

void PiggyBankController::CacheGiftCoin(int count)
{
    PiggyBankData::PendingCoinCount = SumOfCoins(PiggyBankData::PendingCoinCount(), count);
}

void PiggyBankController::GainCachedCoin()
{
    // Without this check a locked bank would add 0 and then clear the pending count, and the
    // waiting gifts would be gone.
    if (!IsAvailable()) return;
    AddCoin(CachedCoin());
    PiggyBankData::PendingCoinCount = 0;
}

void PiggyBankController::AddCoin(int count) { PiggyBankData::CoinCount = SumOfCoins(PiggyBankData::CoinCount(), count); }

bool PiggyBankController::CanShowPopupForce()
{
    if (!IsAvailable()) return false;
    // Counts the pending coins as if they were in: 1900 and 150 make 2050, which is enough for the
    // popup.
    const int coins = SumOfCoins(PiggyBankData::CoinCount(), CachedCoin());
    return !PiggyBankData::HaveEverSeenTutorial() || (coins >= PiggyBankData::CanBuyCoinCount && !PiggyBankData::ShownPopupOnCanBuy()) ||
           (coins >= PiggyBankData::MaxCoinCount() && !PiggyBankData::ShownPopupOnMaxCoin());
}

void PiggyBankController::OnOpenPopupForce()
{
    PiggyBankData::HaveEverSeenTutorial = true; // a phone that has shown it to another account does not show it again
    if (PiggyBankData::CoinCount() >= PiggyBankData::CanBuyCoinCount) PiggyBankData::ShownPopupOnCanBuy = true;
    if (PiggyBankData::CoinCount() >= PiggyBankData::MaxCoinCount()) PiggyBankData::ShownPopupOnMaxCoin = true;
}
