/*
 * Asks before the level is left, and holds up the first press on quit when a badge is showing. The
 * badge comes down on entering only if something is at stake.
 */
#include "game/flow/level_popups/PlayExitPopup.h"

#include "game/boosters/BoosterHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/LevelLife.h"

using namespace Custom;

REGISTER(PlayExitPopup)

auto PlayExitPopup::Samples() const -> std::vector<Sample>
{
    const auto inTheShow = []
    {
        CurrentGameData::Begin(PlayPageParam::Of(LevelPlayMode::DailyEvent, 1));
        DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent);
    };
    return {Sample(), Sample({}, [] { LevelLife::Begin(); }), Sample({}, [] { LevelLife::Begin(true); }), Sample({}, inTheShow)};
}

void PlayExitPopup::OnWillEnter()
{
    BoosterHelper::ClearSelectedPlayBooster();
    badge.HangIn(GetNode());
    if (badge.IsAtStake()) badge.Appear().Start();
}

void PlayExitPopup::OnClickQuit()
{
    // The exchange returns the old value: the first press gets false and warns, the second gets
    // true and quits. Without a shown badge it is not reached, and the first press quits.
    if (!badge.IsShown() || std::exchange(hasWarned, true)) return QuitPopup(true);
    badge.ShowWarning().Start();
}

void PlayExitPopup::QuitPopup(bool quitGame) { Close(quitGame); }
