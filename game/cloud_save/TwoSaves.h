#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/Purchases.h"

namespace DataSync
{

/// Two phones of a player can each have gone on from the same save. When the two meet, one stays and the other is given up; but what the
/// player has paid for there comes along.
struct TwoSaves
{
    const SyncDataContainer &Kept, &GivenUp;
    std::string Stranger = {}; // whose the one is that is given up, if another player had this phone before

    /// Runs when the one that stays is on this phone, in the frame in which it has come or was chosen. Who takes something over does it
    /// there.
    static inline OrderedList<void(const TwoSaves&)> Joined;

    /// Whether one in the save that is given up belongs to who has signed in. In a stranger's that is what he has bought before he chose.
    bool IsHis(const PaidPurchase& purchase) const;
    PaidPurchases JoinedPurchases(const PaidPurchases& kept) const; // of the one that stays, with what it owes from now on
    /// What the wallet holds afterwards of all that the player sees, but for lives, which come back by themselves.
    std::map<std::string, int64_t> Goods() const;

    /// Whose the save on this phone is: of the last player who had it synced. Empty for a guest's.
    static inline SavedValue<std::string> Owner{"CLOUD_SAVE_OWNER", OnPhone};
    static std::string StrangerOnPhone(); // the owner, while somebody else signs in
    static void TakePhone(); // for who has signed in: this phone's save is his
};

/// The stored end of a time in which something is unlimited. It travels, and when two saves meet, the later one counts.
///     static const LaterDate endOfUnlimitedLives("HEART_SYSTEM_INFINITY_TIME");
class LaterDate
{
public:
    explicit LaterDate(std::string key);

private:
    SavedValue<DateTime> date;
    decltype(TwoSaves::Joined)::Entry entry;
};

}
