#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/SyncDataContainer.h"

namespace DataSync
{

/// Two phones of a player can each have gone on from the same save, and a friend can sign in on his phone. One save stays then, and another
/// is given up. But some parts of that wait on this phone for whose they are, and come along as soon as the phone is his: in one frame, and
/// once, since a save that has them already can be joined to them again.
class TwoSaves
{
public:
    /// A text in the save.
    struct Part
    {
        std::string key;
        std::string (*join)(const std::string& kept, const std::string& other);
    };
    static inline OrderedList<Part()> Parts;
    static inline OrderedList<void()> Joined; // in the frame in which they have come along, if any did

    /// Whose the save on this phone is: of the last player who had it synced. Empty for a guest's.
    static inline SavedValue<std::string> Owner{"CLOUD_SAVE_OWNER", OnPhone};
    /// The last owner's in an account that this phone has had. With another identity of his he comes back to the same one.
    static ValueAt<std::string> OwnerIn(const std::string& account);
    static std::string Player(); // who has signed in, or else the owner
    /// Whether who has signed in has still to choose between another player's save, which is on this phone, and his own.
    static bool IsAnothers();

    static ValueAt<std::string> Waiting(const std::string& key, const std::string& owner);
    static void GiveUp(const SyncDataContainer& save); // the player's
    static void GiveUpThisPhones(); // whosever it is. What comes in its place is the player's
    /// If the phone's account is the player's, so is its save from now on, and what waits for him comes along.
    static void TakePhone();
};

/// The stored end of a time in which something is unlimited. It travels, and when two saves meet, the later one counts.
///     static const LaterDate endOfUnlimitedLives("HEART_SYSTEM_INFINITY_TIME");
class LaterDate
{
public:
    explicit LaterDate(std::string key);

private:
    SavedValue<DateTime> date;
    decltype(TwoSaves::Parts)::Entry entry;
};

}
