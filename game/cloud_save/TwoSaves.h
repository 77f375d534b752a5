#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/Purchases.h"

namespace DataSync
{

/// Two phones of a player can each have gone on from the same save. He keeps one and gives the other up. What that still holds of what was
/// paid for comes along. Nothing is done again that buying it did: no event moves on, and no offer counts as taken.
struct TwoSaves
{
    struct GivenUp
    {
        const SyncDataContainer& save;
        const PaidPurchases& purchases; // that the kept one does not have
    };
    /// Those who know what else than the wallet's items is sold, and is still there.
    static inline OrderedList<void(const GivenUp&)> ComesAlong;

    /// The kept save is the phone's by now. A second time nothing more comes.
    static void Join(const SyncDataContainer& givenUp);
};

/// The stored end of a time in which something is unlimited. It travels, and when two saves meet, the later one counts.
///     static const LaterDate endOfUnlimitedLives("HEART_SYSTEM_INFINITY_TIME");
class LaterDate
{
public:
    explicit LaterDate(std::string key);

private:
    SavedValue<DateTime> date;
    decltype(TwoSaves::ComesAlong)::Entry entry;
};

}
