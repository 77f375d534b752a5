/*
 * Picks the music: the lobby's follows the season's theme, a level's comes from its kind.
 */
#include "game/levels/BgmNameHelper.h"

#include "game/levels/CurrentGameData.h"
#include "game/levels/SeasonThemeHelper.h"

std::string_view BgmNameHelper::GetMainBgm()
{
    return SeasonThemeHelper::CurrentTheme() == SeasonThemeHelper::Theme::Christmas ? CarolBgmName : MainBgmName;
}

std::string_view BgmNameHelper::GetPlayBgm() { return Custom::CurrentGameData::Kind().music; }
