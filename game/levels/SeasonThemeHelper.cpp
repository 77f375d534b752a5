#include "game/levels/SeasonThemeHelper.h"

#include "game/data/RegularEventInvoker.h"
#include "game/data/TimerManager.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"

using namespace Engine;

/// From this level on January has a background of its own.
static const ListEntry looksAtTheSeason(Custom::LevelRecords::Cleared, 900, [](const Custom::GameEndResult& result)
{
    if (result.playPageParam->oneBasedLevelIndex == 1100) SeasonThemeHelper::CalculateTheme();
});

DateTime SeasonThemeHelper::Now() { return Utility::TimerManager::Now(); }

auto SeasonThemeHelper::ThemeOn(DateTime date) -> Theme
{
    switch (date.Month())
    {
    case 2: return Theme::Valentine;
    case 9: return date.Day() >= 26 ? Theme::Halloween : Theme::Normal;
    case 10: return Theme::Halloween;
    case 11: return Theme::Thanksgiving;
    case 12: return Theme::Christmas;
    default: return Theme::Normal;
    }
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
        currentTheme = ThemeOn(Now());
        RegularEventInvoker::Worker::OnDayChanged.Add(CalculateTheme);
        return;
    }
    const auto picture = [] { return LevelEpisodeData::GetBgPicture(LevelEpisodeData::GetCurrentEpisodeIndex()); };
    const std::string shown = picture();
    if (!ThemeChange) beforeBGName = shown; // else the player has not seen that one either
    currentTheme = ThemeOn(Now());
    LevelEpisodeData::Initialize();
    if (picture() != shown) ThemeChange = true;
    OnThemeChanged();
}

Ref<Sprite> SeasonThemeHelper::LoadPrevBgSprite() { return LevelEpisodeData::LoadBgSprite(LevelEpisodeData::MainBG, beforeBGName, false); }
