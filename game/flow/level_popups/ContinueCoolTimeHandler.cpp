/*
 * Shows the time until videos are available again, hides its node when none is left, and answers
 * clicks in the meantime with a toast.
 */
#include "game/flow/level_popups/ContinueCoolTimeHandler.h"

#include "game/data/TimerManager.h"
#include "game/economy/ads/RewardAdButton.h"
#include "game/flow/level_popups/ContinueManager.h"

using namespace Custom;

REGISTER(ContinueCoolTimeHandler)

TimeSpan ContinueCoolTimeHandler::GetRemainTime() { return ContinueManager::RemainVideoCoolTime(); }

std::string ContinueCoolTimeHandler::GetTimerText()
{
    TextTimer::GetTimerText(); // tells of the end
    const TimeSpan remain = PrevRemainTime();
    // The text below is still built after hiding, as the caller needs a string.
    if (remain <= TimeSpan()) GetNode().SetActive(false);
    return fmt::format("{} {}", Localized("Refresh in"), ::Utility::TimerManager::ToStringByCommonFormat(remain, true));
}

void ContinueCoolTimeHandler::OnClickDeactivated()
{
    // Without a parent set for it, the toast hangs on this node.
    RewardAdButton::ShowDisabledToast(toastMessageParent ? *toastMessageParent : GetNode(), toastMessageSize);
}
