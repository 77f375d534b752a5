/*
 * Runs the popups that offer help for a video. The base class handles the video, the refusal and
 * the reporting, and leaves to its subclasses what a watched video gives and what a refusal
 * counts.
 */
#include "game/flow/level_popups/AdvicePopups.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/Prelude.h"

using namespace Custom;

REGISTER(FreeWithAdsAdvicePopupBase)
REGISTER(FreeMovesAdvicePopup)
REGISTER(FreeBoosterAdvicePopup)

void FreeWithAdsAdvicePopupBase::OnWillEnter() { RewardAdHelper::OnExposedRewardAd(GetName(), How::EVENT_EXPOSURE); }
void FreeWithAdsAdvicePopupBase::OnWillLeave() { LogHelper::RemoveChanceProcessIfExist(GetName()); }

void FreeWithAdsAdvicePopupBase::OnClickVideo()
{
    const Ref<FreeWithAdsAdvicePopupBase> self(this); // the lobby may close it during the video
    // Neither callback calls OnNoThanks, so choosing the video is not counted as a refusal.
    RewardAdHelper::ShowVideoAd(GetName(), [self] { self->OnAfterVideo(); }, [self] { self->Close(); });
}

void FreeWithAdsAdvicePopupBase::OnClickNoThanks()
{
    OnNoThanks();
    Close();
}

void FreeWithAdsAdvicePopupBase::HandleEscapeKey()
{
    // Clicks outside come here too; while escape is barred, they must not count as refusals.
    if (!CanEscape()) return;
    OnNoThanks();
    Close();
}

bool FreeBoosterAdvicePopup::CanShow(int levelIndex)
{
    // One failure on this level is not enough; the second opens the offer.
    return limit.IsOpen() && !BoosterHelper::IsAnyReadyBoosterSelected() && FailCount::Get(levelIndex) >= 2;
}

void FreeBoosterAdvicePopup::OnAfterVideo()
{
    BoosterHelper::GiveRandomFreeBooster("FreeBoosterAdvicePopup");
    limit.OnAfterVideo();
}
