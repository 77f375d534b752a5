#include "game/economy/ads/RewardAdButton.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/flow/level_popups/ContinueInfoDrawer.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

void ContinuePopup::HandleEscapeKey()
{
    if (!CanEscape()) return;
    if (minimized) OnClickMinimize(); // no warning goes unseen
    else OnClickQuit();
}

void ContinuePopup::OnClickQuit()
{
    if (isPaid) return;
    const int earlierClicks = quitClickCount++;
    if (earlierClicks == 0) ActivateWarning1().Start();
    else if (earlierClicks == 1) ActivateWarning2();
    else if (earlierClicks == 2 && badgeHasToWarn) WarnOfBadge(true).Start();
    else QuitPopupAsync().Start();
}

/// The offer makes way for the same offer, with what giving up would cost.
Task<> ContinuePopup::ActivateWarning1()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    constexpr float aside = 960;
    warningRoot->SetActive(true);
    warningRoot->SetLocalPosition({aside, 0});
    warningInfoDrawer->DrawData(continueReward, effectRoot);
    const bool video = Guard(ContinueManager::CanShowVideo);
    warningNonVideoRoot->SetActive(!video);
    warningVideoRoot->SetActive(video);
    ShowWays(video, *warningRewardButton);
    if (!video) failInfoHolder->Setup();

    Sequence& entry = Sequence::Make().Append(MoveLocalTo(*rewardRoot, {-aside, 0}, 0.5f)).Join(MoveLocalTo(*warningRoot, {}, 0.5f));
    if (!video)
    {
        marshIcon->SetScale(0);
        failInfoBubble->SetScale(0);
        entry.Insert(0.3f, ScaleTo(*marshIcon, 1, 0.3f)).Insert(0.5f, ScaleTo(*failInfoBubble, 1, 0.35f).SetEase(EaseKind::OutBack));
    }
    co_await entry.SetTarget(*this).Ended();
    if (!IsActive()) co_return;
    rewardRoot->SetActive(false);
    rewardRoot->SetLocalPosition({});
}

void ContinuePopup::ActivateWarning2()
{
    const bool showedVideo = warningVideoRoot->IsActiveSelf();
    if (!showedVideo && failInfoHolder->HasLastWord()) return badgeHasToWarn ? WarnOfBadge(true).Start() : QuitPopupAsync().Start();
    warningNonVideoRoot->SetActive(true);
    failInfoHolderAdditional->Setup();
    const bool hasMore = failInfoHolderAdditional->ActivateCount() > 0;
    failInfoHolderAdditional->GetNode().SetActive(hasMore);
    failInfoHolder->GetNode().SetActive(!hasMore);
    warningNonVideoRoot->SetActive(hasMore || !showedVideo);
    warningVideoRoot->SetActive(!hasMore && showedVideo);
    if (!hasMore) badgeHasToWarn ? WarnOfBadge(false).Start() : QuitPopupAsync().Start();
}

/// It comes down first, and says what it has to say with the next press, or with this one if that is the last.
Task<> ContinuePopup::WarnOfBadge(bool isLastWord)
{
    const Q7NModule::Core::ScreenMultiLock lock;
    badgeHasToWarn = !isLastWord;
    if (!badge.IsShown()) co_await badge.Appear();
    if (isLastWord) co_await badge.ShowWarning();
}

/// Who buys the last offer stays, and can pay for his moves with it. He is not asked again.
Task<> ContinuePopup::QuitPopupAsync()
{
    if (checkPopup || !co_await BundleHelper::TryBuyOnContinueGame()) QuitPopup();
    else checkPopup = true;
}
