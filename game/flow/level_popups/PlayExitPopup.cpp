#include "game/flow/level_popups/PlayExitPopup.h"

#include "game/boosters/BoosterHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/rewards/CustomHeartController.h"

REGISTER(PlayExitPopup)

auto PlayExitPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { HeartSystemHelper::AddInfinityTime(600, GainFrom::Unknown); }),
            Sample({}, [] { DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent); })};
}

void PlayExitPopup::OnWillEnter()
{
    BoosterHelper::ClearSelectedPlayBooster();
    const bool isUnlimited = HeartSystemHelper::IsInfinityTime();
    const bool isDailyEvent = DynamicThemeHelper::CurrentTheme() == DynamicThemeHelper::Theme::DailyEvent;
    const bool isTrial =
        Custom::CurrentGameData::PlayParam() && !Custom::CurrentGameData::PlayParam()->IsPlayersOwn(); // which costs nothing
    failInfoRoot->SetActive(!isTrial && !isDailyEvent && !isUnlimited);
    notLoseRoot->SetActive(!isTrial && !isDailyEvent && isUnlimited);
    dailyEventRoot->SetActive(!isTrial && isDailyEvent);
    badge.HangIn(GetNode());
    if (badge.IsAtStake()) badge.Appear().Start();
}

void PlayExitPopup::OnClickQuit()
{
    if (!badge.IsShown() || std::exchange(hasWarned, true)) return QuitPopup(true);
    badge.ShowWarning().Start();
}

void PlayExitPopup::QuitPopup(bool quitGame) { Close(quitGame); }
