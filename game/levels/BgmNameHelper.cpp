#include "game/levels/BgmNameHelper.h"

#include "game/levels/CurrentGameData.h"
#include "game/levels/SeasonThemeHelper.h"

std::string_view BgmNameHelper::GetMainBgm()
{
    return SeasonThemeHelper::CurrentTheme() == SeasonThemeHelper::Theme::Christmas ? CarolBgmName : MainBgmName;
}

std::string_view BgmNameHelper::GetPlayBgm()
{
    switch (Custom::CurrentGameData::PlayMode)
    {
    case Custom::LevelPlayMode::MiniGame: return MiniGameBgmName;
    case Custom::LevelPlayMode::MiniGame2: return MiniGame2BgmName;
    default: return PlayBgmName;
    }
}
