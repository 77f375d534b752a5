#pragma once

#include "game/data/PlayerPrefsHelper.h"

namespace DataSync
{
class SyncDataContainer;
}

/// What is stored of the piggy bank.
class PiggyBankData
{
    using Prefs = PlayerPrefsHelper;

public:
    static constexpr int UnlockLevel = 12, CanBuyCoinCount = 2000, NormalMaxCoinCount = 4000;
    static int MaxCoinCount() { return NormalMaxCoinCount; }

    static int CoinCount() { return std::min(Prefs::GetInt(CoinCountKey), MaxCoinCount()); }
    static void SetCoinCount(int value) { Prefs::SetInt(CoinCountKey, std::min(value, MaxCoinCount())); }
    /// On their way into the bank. They stay on this phone: another would bring them again.
    static int PendingCoinCount() { return std::max(Prefs::GetInt(PendingCoinKey), 0); }
    static void SetPendingCoinCount(int value) { value > 0 ? Prefs::SetInt(PendingCoinKey, value) : Prefs::DeleteKey(PendingCoinKey); }

    static bool HaveEverSeenTutorial() { return Prefs::GetBool(TutorialKey); }
    static void SetHaveEverSeenTutorial(bool value) { Prefs::SetBool(TutorialKey, value); }
    // Whether the popup has opened by itself for that reason since the bank was last empty.
    static bool ShownPopupOnCanBuy() { return Prefs::GetBool(ShownOnCanBuyKey); }
    static void SetShownPopupOnCanBuy(bool value) { Prefs::SetBool(ShownOnCanBuyKey, value); }
    static bool ShownPopupOnMaxCoin() { return Prefs::GetBool(ShownOnMaxCoinKey); }
    static void SetShownPopupOnMaxCoin(bool value) { Prefs::SetBool(ShownOnMaxCoinKey, value); }

    static void Reset(); // the tutorial stays seen
    static void SaveToSyncData(DataSync::SyncDataContainer& container);

private:
    static constexpr std::string_view CoinCountKey = "PIGGY_BANK_COIN_COUNT", PendingCoinKey = "PIGGY_BANK_GIFT_COIN_COUNT",
                                      TutorialKey = "PIGGY_BANK_HAVE_EVER_SEEN_TUTORIAL_POPUP",
                                      ShownOnCanBuyKey = "PIGGY_BANK_SHOWN_POPUP_ON_CAN_BUY",
                                      ShownOnMaxCoinKey = "PIGGY_BANK_SHOWN_POPUP_ON_MAX_COIN";
};
