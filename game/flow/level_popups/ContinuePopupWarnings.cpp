#include "game/economy/ads/RewardAdButton.h"
#include "game/flow/level_popups/ContinueInfoDrawer.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/levels/CurrentGameData.h"
#include "match3/model/IGameController.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

/// The same offer, with what giving up would cost. A free video is told of in its place, unless that is a last word.
void ContinuePopup::PrepareWarning(Sequence& entry)
{
    const auto level = CurrentGameData::Controller();
    warningInfoDrawer->SetSentence(level && WasClose(*level) ? "CONTINUE_WARNING" : "CONTINUE_WARNING_FAR");
    warningInfoDrawer->DrawData(continueReward, effectRoot);
    const bool video = Guard(ContinueManager::CanShowVideo);
    warningNonVideoRoot->SetActive(true);
    failInfoHolder->Setup();
    const bool tellsOfVideo = video && !failInfoHolder->HasLastWord();
    warningNonVideoRoot->SetActive(!tellsOfVideo);
    warningVideoRoot->SetActive(tellsOfVideo);
    ShowWays(video, *warningRewardButton);
    if (tellsOfVideo) return;
    marshIcon->SetScale(0);
    failInfoBubble->SetScale(0);
    entry.Insert(0.3f, ScaleTo(*marshIcon, 1, 0.3f)).Insert(0.5f, ScaleTo(*failInfoBubble, 1, 0.35f).SetEase(EaseKind::OutBack));
}

/// First of what this very level would have reached, then of the badge. That comes down first, and says what it has to say with the next
/// press, or with this one if there is no second warning.
bool ContinuePopup::WarnAgain(int earlierClicks)
{
    const bool isSecond = earlierClicks == 1, hadLastWord = failInfoHolder->HasLastWord();
    if (isSecond && !hadLastWord && ShowMoreLines()) return true;
    if (!badgeHasToWarn) return false;
    WarnOfBadge(!isSecond || hadLastWord).Start();
    return true;
}

bool ContinuePopup::ShowMoreLines()
{
    const bool showedVideo = warningVideoRoot->IsActiveSelf();
    warningNonVideoRoot->SetActive(true);
    failInfoHolderAdditional->Setup();
    const bool hasMore = failInfoHolderAdditional->ActivateCount() > 0;
    failInfoHolderAdditional->GetNode().SetActive(hasMore);
    failInfoHolder->GetNode().SetActive(!hasMore);
    warningNonVideoRoot->SetActive(hasMore || !showedVideo);
    warningVideoRoot->SetActive(!hasMore && showedVideo);
    return hasMore;
}

Task<> ContinuePopup::WarnOfBadge(bool isLastWord)
{
    const Q7NModule::Core::ScreenMultiLock lock;
    badgeHasToWarn = !isLastWord;
    if (!badge.IsShown()) co_await badge.Appear();
    if (isLastWord) co_await badge.ShowWarning();
}
