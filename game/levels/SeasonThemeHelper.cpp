/*
 * Picks the lobby's theme from a table of dates and notices when the background changes with it.
 * CurrentTheme calculates on first use; that first run also subscribes to the change of day, and
 * later runs compare the background before and after and then raise OnThemeChanged.
 */
#include "game/levels/SeasonThemeHelper.h"

#include "game/data/Dated.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/RegularEventInvoker.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"

static const Dated themes("LobbyTheme");

/// From this level on January has a background of its own.
static const ListEntry looksAtTheSeason(Custom::LevelRecords::Cleared, Custom::LevelRecords::Phase::Earns,
                                        [](const Custom::GameEndResult& result)
{
    if (result.playPageParam->oneBasedLevelIndex == 1100) SeasonThemeHelper::CalculateTheme();
});

auto SeasonThemeHelper::ThemeOn(DateTime date) -> Theme
{
    const DatedRound* round = themes.On(date);
    Theme theme = Theme::Normal;
    // A date without a round is quietly Normal; only a round with an unknown look is logged.
    if (round && !FromText(theme, round->look)) Q7NLogger::LogError("There is no lobby theme \"{}\"", round->look);
    return theme;
}

std::string_view SeasonThemeHelper::BgNameOf(Theme theme)
{
    switch (theme)
    {
    case Theme::Christmas: return LevelEpisodeData::ChristmasBgImageName;
    case Theme::Halloween: return LevelEpisodeData::HalloweenBgImageName;
    case Theme::Thanksgiving: return LevelEpisodeData::Thanksgiving;
    case Theme::Valentine: return LevelEpisodeData::ValentineBgImageName;
    default: return {};
    }
}

auto SeasonThemeHelper::CurrentTheme() -> Theme
{
    if (!currentTheme) CalculateTheme();
    return *currentTheme;
}

void SeasonThemeHelper::CalculateTheme()
{
    if (!currentTheme)
    {
        currentTheme = ThemeOn(PlayerPrefsHelper::Now());
        // Reached once, as currentTheme is never emptied again, so there is a single subscription.
        RegularEventInvoker::Worker::OnDayChanged.Add(CalculateTheme);
        return;
    }
    const std::string shown = LevelEpisodeData::GetMainBgName();
    // If A gave way to B unseen and C follows now, A stays the previous background, for it is the
    // last one the player saw.
    if (!ThemeChange) beforeBGName = shown; // else the player has not seen that one either
    currentTheme = ThemeOn(PlayerPrefsHelper::Now());
    // The name in shown has to be taken before this, or there would be nothing to compare the new
    // one with.
    LevelEpisodeData::Initialize();
    if (LevelEpisodeData::GetMainBgName() != shown) ThemeChange = true;
    OnThemeChanged();
}

Ref<Sprite> SeasonThemeHelper::LoadPrevBgSprite() { return LevelEpisodeData::LoadBgSprite(LevelEpisodeData::MainBG, beforeBGName, false); }
