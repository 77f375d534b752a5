#include "platform/ads/ContinueVideoGuide.h"

#include "foundation/records/PlayerPrefsRecorder.h"
#include "platform/time/ServerTime.h"

namespace Q7NPlatform::Promotion::Guidelines
{

using namespace Engine;
using Q7NModule::Recorder::PlayerPrefsRecorder;

static std::string GuideKey(std::string_view name) { return fmt::format("PromotionGuidelines_ContinueVideoGuide_{}", name); }

int ContinueVideoGuide::CurrentLevel() { return Store::Main().GetInt(GuideKey("CurrentLevel"), -1); }
int ContinueVideoGuide::CurrentLevelContinueTryCount() { return Store::Main().GetInt(GuideKey("CurrentLevelContinueTryCount")); }
int ContinueVideoGuide::LastLevelContinueWithCoin() { return Store::Main().GetInt(GuideKey("LastLevelContinueWithCoin"), -1); }
int ContinueVideoGuide::LastLevelShownVideo() { return Store::Main().GetInt(GuideKey("LastLevelShownVideo"), -1); }
DateTime ContinueVideoGuide::LastTimeShownVideo() { return New<PlayerPrefsRecorder>()->Get(GuideKey("LastTimeShownVideo"), DateTime()); }

std::string ContinueVideoGuide::ChanceInfoZone()
{
    return fmt::format("continue_{0}_{1}", continuePopupEnterCount, continueCountWithVideo + 1);
}

void ContinueVideoGuide::OnLevelStartWithoutContinue(int levelIndex)
{
    if (levelIndex != CurrentLevel())
    {
        Store::Main().SetInt(GuideKey("CurrentLevel"), levelIndex);
        Store::Main().SetInt(GuideKey("CurrentLevelContinueTryCount"), 0);
    }
    continuePopupEnterCount = continueCountWithVideo = 0;
    continuedWithVideo = false;
}

void ContinueVideoGuide::OnEnterContinuePopup()
{
    if (++continuePopupEnterCount == 1) Store::Main().SetInt(GuideKey("CurrentLevelContinueTryCount"), CurrentLevelContinueTryCount() + 1);
}

void ContinueVideoGuide::OnContinueWithCoin() { Store::Main().SetInt(GuideKey("LastLevelContinueWithCoin"), CurrentLevel()); }

void ContinueVideoGuide::OnContinueWithVideo()
{
    if (continueCountWithVideo < 1) return;
    continuedWithVideo = true;
    New<PlayerPrefsRecorder>()->Set(GuideKey("LastTimeShownVideo"), Q7NModule::TimeUtility::ClientTime::GetClientTime().ToLocalTime());
    Store::Main().SetInt(GuideKey("LastLevelShownVideo"), CurrentLevel());
}

}
