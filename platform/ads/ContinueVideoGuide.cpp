/*
 * Keeps the record behind the offer to continue a level for a video, and judges that offer. The
 * level, its tries and the last uses of coins or a video are stored and outlast the program, while
 * three static fields describe the current play. A play begins with OnLevelStartWithoutContinue or
 * OnLevelRestored. Then OnEnterContinuePopup, OnShowVideo and OnContinueWithVideo or
 * OnContinueWithCoin write down what happens, and Judge reads it.
 */
#include "platform/ads/ContinueVideoGuide.h"

#include "foundation/records/PlayerPrefsRecorder.h"
#include "platform/ads/AdManager.h"
#include "platform/store/Marrowby.h"
#include "platform/store/Wallet.h"
#include "platform/time/ServerTime.h"

#include <cmath>

namespace Q7NPlatform::Promotion::Guidelines
{

using namespace Engine;
using Q7NModule::Recorder::PlayerPrefsRecorder;

static std::string GuideKey(std::string_view name) { return fmt::format("PromotionGuidelines_ContinueVideoGuide_{}", name); }

int ContinueVideoGuide::CurrentLevel() { return Engine::Store::Main().GetInt(GuideKey("CurrentLevel"), -1); }
int ContinueVideoGuide::CurrentLevelContinueTryCount() { return Engine::Store::Main().GetInt(GuideKey("CurrentLevelContinueTryCount")); }
int ContinueVideoGuide::LastLevelContinueWithCoin() { return Engine::Store::Main().GetInt(GuideKey("LastLevelContinueWithCoin"), -1); }
int ContinueVideoGuide::LastLevelShownVideo() { return Engine::Store::Main().GetInt(GuideKey("LastLevelShownVideo"), -1); }
DateTime ContinueVideoGuide::LastTimeShownVideo() { return New<PlayerPrefsRecorder>()->Get(GuideKey("LastTimeShownVideo"), DateTime()); }

std::string ContinueVideoGuide::ChanceInfoZone()
{
    // With the popup entered twice and no video shown yet in this play, the name is continue_2_1.
    return fmt::format("continue_{0}_{1}", continuePopupEnterCount, continueCountWithVideo + 1);
}

int ContinueVideoGuide::RewardVideoItemCount()
{
    using Q7NPlatform::Store::Wallet;
    return Wallet::Get("reward_video") ? Wallet::GetItemCount("reward_video") : 0;
}

ContinueVideoStatus ContinueVideoGuide::CanShowVideo() { return GuardOr(ContinueVideoStatus::NotInitialized, Judge); }

// The first check that matches decides, so their order is part of the rule. Four gifts leave a
// rest of 1 and give CanShow even below level 19; three leave 0, and the later checks go on.
ContinueVideoStatus ContinueVideoGuide::Judge()
{
    using enum ContinueVideoStatus;
    constexpr int unlockLevel = 19;
    if (!AdManager::Instance() || !AdManager::Instance()->IsPossibleToShowVideo()) return NotInitialized;

    // Gifts of this item switch the offer on or off for one player.
    if (const int rest = RewardVideoItemCount() % 3; rest > 0) return rest == 1 ? CanShow : BlockVideo;
    if (Q7NPlatform::Store::Marrowby::IsRichOver24Hours()) return IsPurchasedUser;
    if (CurrentLevel() < unlockLevel) return BeforeUnlockLevel;
    if (continuedWithVideo) return ContinuedWithVideo;
    // Both sides are -1 when nothing is stored, but the level check above has already returned in
    // that case.
    if (CurrentLevel() == LastLevelContinueWithCoin()) return ContinuedWithCoin;
    if (IsPassTryCount(CurrentLevelContinueTryCount())) return PassThisTry;
    if (CurrentLevelContinueTryCount() == 1 || CurrentLevel() != LastLevelShownVideo()) return CanShow;
    // Comes into play from the second try on, when the last video was on this same level. A video
    // 3 minutes ago holds the offer back, and so does one that seems to lie 3 minutes ahead; at 5
    // minutes it is allowed.
    const TimeSpan sinceLast = Q7NModule::TimeUtility::ClientTime::GetClientTime().ToLocalTime() - LastTimeShownVideo();
    return std::abs(sinceLast.TotalMinutes()) < 5 ? LastContinuedIn5Minute : CanShow; // the clock may have been set back
}

void ContinueVideoGuide::OnLevelStartWithoutContinue(int levelIndex)
{
    // Another play of the same level keeps the stored try count, so that it can grow to the values
    // in IsPassTryCount.
    if (levelIndex != CurrentLevel())
    {
        Engine::Store::Main().SetInt(GuideKey("CurrentLevel"), levelIndex);
        Engine::Store::Main().SetInt(GuideKey("CurrentLevelContinueTryCount"), 0);
    }
    continuePopupEnterCount = continueCountWithVideo = 0;
    continuedWithVideo = false;
}

void ContinueVideoGuide::OnLevelRestored(int popupEnterCount, int videoCount, bool isContinuedWithVideo)
{
    continuePopupEnterCount = popupEnterCount;
    continueCountWithVideo = videoCount;
    continuedWithVideo = isContinuedWithVideo;
}

void ContinueVideoGuide::OnEnterContinuePopup()
{
    // Entering the popup again in the same play is not a new try. A restored play brings its count
    // along, so it is not counted twice either.
    if (++continuePopupEnterCount == 1)
        Engine::Store::Main().SetInt(GuideKey("CurrentLevelContinueTryCount"), CurrentLevelContinueTryCount() + 1);
}

void ContinueVideoGuide::OnContinueWithCoin() { Engine::Store::Main().SetInt(GuideKey("LastLevelContinueWithCoin"), CurrentLevel()); }

void ContinueVideoGuide::OnContinueWithVideo()
{
    if (continueCountWithVideo < 1) return;
    continuedWithVideo = true;
    New<PlayerPrefsRecorder>()->Set(GuideKey("LastTimeShownVideo"), Q7NModule::TimeUtility::ClientTime::GetClientTime().ToLocalTime());
    Engine::Store::Main().SetInt(GuideKey("LastLevelShownVideo"), CurrentLevel());
}

}
