#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"

namespace Custom
{

static const ListEntry challengeLevels(LevelKind::All, LevelPlayMode::Challenge, []
{
    return LevelKind{.levelSet = "002_CHALLENGE",
                     .StageName = [](const PlayPageParam& level) { return fmt::format("002_CHALLENGE/{0}", level.oneBasedLevelIndex); },
                     .Theme = [](int) { return DynamicThemeHelper::Theme::ChallengeLevel; },
                     .Background = LevelEpisodeData::GetPlayBg,
                     .BeforeLoading =
                         [](const PlayPageParam& level)
    {
        CharacterBoosterHelper::SelectBooster(
            CharacterBoosterHelper::GetRecommendIndex(level.oneBasedLevelIndex, LevelPlayMode::Challenge));
    },
                     .isHard = true,
                     .hasBonusTime = false};
});

}
