#include "game/flow/level_popups/PlayExitPopup.h"

#include "game/boosters/BoosterHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/LevelLife.h"

REGISTER(PlayExitPopup)

auto PlayExitPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, Custom::LevelLife::PayNone),
            Sample({}, [] { DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent); })};
}

void PlayExitPopup::OnWillEnter()
{
    BoosterHelper::ClearSelectedPlayBooster();
    const bool isDailyEvent = DynamicThemeHelper::CurrentTheme() == DynamicThemeHelper::Theme::DailyEvent;
    const bool isTrial =
        Custom::CurrentGameData::PlayParam() && !Custom::CurrentGameData::PlayParam()->IsPlayersOwn(); // which costs nothing
    failInfoRoot->SetActive(!isTrial && !isDailyEvent && Custom::LevelLife::IsAtStake());
    notLoseRoot->SetActive(!isTrial && !isDailyEvent && !Custom::LevelLife::IsAtStake());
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
