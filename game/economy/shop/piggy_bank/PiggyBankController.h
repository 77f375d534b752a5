#pragma once

#include "game/economy/shop/piggy_bank/PiggyBankData.h"

/// The rules of the piggy bank. Coins are pending until the lobby has shown them going in.
class PiggyBankController
{
public:
    static bool IsAvailable();
    static bool CanBuy();

    static int CachedCoin();
    static void CacheCoin(int count); // nothing before the bank is available
    static void CacheGiftCoin(int count); // waits until it is
    static void GainCachedCoin();
    static void AddCoin(int count); // what finds no room is lost

    /// Once to introduce it, and in each filling once when it can be bought and once when it is full.
    static bool CanShowPopupForce();
    static void OnOpenPopupForce();
    static void Reset() { PiggyBankData::Reset(); } // what is pending is still to come
};
