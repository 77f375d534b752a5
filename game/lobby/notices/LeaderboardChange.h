#pragma once

#include "foundation/utility/Version.h"
#include "game/ui/Popup.h"

namespace Custom::LeaderboardChange
{

/// Tells those who update from before the present leaderboard that it has changed.
class LeaderboardChangeHelper
{
public:
    using Version = Q7NModule::Utility::Version;

    static void OnAppUpdated(const Version& prevVersion, const Version& currentVersion);
    static Task<> ShowUpdatePopupIfCan();

private:
    static inline bool showPopup = false;
};

class LeaderboardChangePopup : public Popup<>
{
    DESCRIBE(LeaderboardChangePopup, BasePopupHandler)
};

}
