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
    const Ptr<Custom::PlayPageParam> level = Custom::CurrentGameData::PlayParam();
    const bool losesTry = isDailyEvent && (!level || level->IsPlayersOwn()); // a trial costs nothing
    const bool losesLife = !isDailyEvent && Custom::LevelLife::IsAtStake();
    failInfoRoot->SetActive(losesLife);
    dailyEventRoot->SetActive(losesTry);
    notLoseRoot->SetActive(!losesLife && !losesTry);
    badge.HangIn(GetNode());
    if (badge.IsAtStake()) badge.Appear().Start();
}

void PlayExitPopup::OnClickQuit()
{
    if (!badge.IsShown() || std::exchange(hasWarned, true)) return QuitPopup(true);
    badge.ShowWarning().Start();
}

void PlayExitPopup::QuitPopup(bool quitGame) { Close(quitGame); }
