/*
 * Registers the two mini games among the kinds of level, both from one base without bonus time or
 * saving, each with its own page, level set, background and music.
 */
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"

namespace Custom
{

static LevelKind MiniGame(PageType page)
{
    // The theme ignores the level number, so all levels of both games look alike in this.
    return LevelKind{
        .page = page, .Theme = [](int) { return DynamicThemeHelper::Theme::MiniGame; }, .hasBonusTime = false, .isSaved = false};
}

static const ListEntry firstGame(LevelKind::All, LevelPlayMode::MiniGame, []
{
    LevelKind kind = MiniGame(PageType::MiniGame);
    kind.levelSet = "003_MINIGAME";
    kind.Background = [](int) { return LevelEpisodeData::GetMinigameBg(); };
    kind.music = "mini game_bgm";
    return kind;
});

static const ListEntry secondGame(LevelKind::All, LevelPlayMode::MiniGame2, []
{
    LevelKind kind = MiniGame(PageType::MiniGame2);
    kind.levelSet = "004_MINIGAME2";
    kind.Background = [](int) { return LevelEpisodeData::GetMinigame2Bg(); };
    kind.music = "minigame_bgm2";
    return kind;
});

}
