#pragma once

#include "engine/core/Task.h"
#include "game/data/SavedValue.h"

namespace Community
{

enum class LeaveParam { None, ClickFacebook, ClickInstagram };

/// Invites the player to the game's social pages. His first visit to each earns a quarter of an hour of unlimited lives.
class CommunityHelper
{
public:
    /// Whether a feature that has something to play each day has no more of it today. Without one, nobody is invited by force.
    static inline OrderedList<bool()> NothingLeftToday;

    static inline SavedValue<bool> GivenRewardByClickFaceBook{"GivenRewardByClickFaceBook", InCloud};
    static inline SavedValue<bool> GivenRewardByClickInstagram{"GivenRewardByClickInstagram", InCloud};

    static Task<> OnClickCommunityButtonAsync() { return ShowCommunityPopupAsync(false); }
    /// Once, for a player who has run out of lives and has nothing else to play today.
    static Task<> ShowPopupForceIfCan();
    static bool NeedShowPopupForce();
    static void UpdateAlert(); // marked until the popup has been seen

private:
    static Task<> ShowCommunityPopupAsync(bool isForced);
    static void SendLogOnClosePopup(LeaveParam leaveParam, bool isForced);
};

}
