#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/PlayerInfo.h"

namespace Custom
{

static const ListEntry levelsOfTheDay(LevelKind::All, LevelPlayMode::DailyEvent, []
{
    return LevelKind{.levelSet = "001_DAILY",
                     .package = "001_SEASON",
                     .Theme = [](int) { return DynamicThemeHelper::Theme::DailyEvent; },
                     .Background = [](int) { return LevelEpisodeData::GetDailyEventBg(); },
                     .BoosterLevel = [](int) { return PlayerInfo::HighestClearedLevelIndex(); }};
});

}
