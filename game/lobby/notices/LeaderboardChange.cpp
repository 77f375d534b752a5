/*
 * Notes at update time whether the player comes from an old version, and shows the notice later
 * from the entry steps. The two handlers share only the static flag showPopup, so OnAppUpdated has
 * to run before ShowUpdatePopupIfCan.
 */
#include "game/lobby/notices/LeaderboardChange.h"

#include "game/app/AppUpdateAssistant.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"

namespace Custom::LeaderboardChange
{

REGISTER(LeaderboardChangePopup)

static const ListEntry looksAtTheOldVersion(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::LeaderboardChange,
                                            LeaderboardChangeHelper::OnAppUpdated);
static const ListEntry tellsOfTheChange(EntryStep::UpdateNotices, 50, LeaderboardChangeHelper::ShowUpdatePopupIfCan);

void LeaderboardChangeHelper::OnAppUpdated(const Version& prevVersion, const Version&)
{
    // The comparison is strict: 24.0403.00 sets the flag, 24.0404.00 itself does not.
    if (prevVersion < Version("24.0404.00")) showPopup = true;
}

Task<> LeaderboardChangeHelper::ShowUpdatePopupIfCan()
{
    if (showPopup) co_await PopupUtility::ShowAsync<LeaderboardChangePopup>();
}

}
