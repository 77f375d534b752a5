#pragma once

#include "game/data/SavedValue.h"

/// What is stored of the piggy bank.
class PiggyBankData
{
public:
    static constexpr int UnlockLevel = 12, CanBuyCoinCount = 2000, NormalMaxCoinCount = 4000, LargeMaxCoinCount = 5000;
    static inline OrderedList<bool()> IsLarge; // who answers with true makes it larger
    static int MaxCoinCount() { return IsLarge.FirstAnswer() ? LargeMaxCoinCount : NormalMaxCoinCount; }

    /// When it is no longer large, what it has no room for goes.
    static inline SavedValue<int> CoinCount{"PIGGY_BANK_COIN_COUNT", InCloud, 0, [](int count) { return std::min(count, MaxCoinCount()); }};
    /// On their way into the bank. They stay on this phone: another would bring them again.
    static inline SavedValue<int> PendingCoinCount{"PIGGY_BANK_GIFT_COIN_COUNT", OnPhone, 0, Within<0, INT_MAX>};

    static inline SavedValue<bool> HaveEverSeenTutorial{"PIGGY_BANK_HAVE_EVER_SEEN_TUTORIAL_POPUP", InCloud};
    // Whether the popup has opened by itself for that reason since the bank was last empty.
    static inline SavedValue<bool> ShownPopupOnCanBuy{"PIGGY_BANK_SHOWN_POPUP_ON_CAN_BUY", InCloud};
    static inline SavedValue<bool> ShownPopupOnMaxCoin{"PIGGY_BANK_SHOWN_POPUP_ON_MAX_COIN", InCloud};

    static void Reset() // the tutorial stays seen
    {
        CoinCount = 0;
        ShownPopupOnCanBuy = false;
        ShownPopupOnMaxCoin = false;
    }
};
