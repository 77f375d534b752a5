/*
 * Picks the lobby's theme by date and keeps it until the day changes or a certain level is
 * cleared. A recalculation compares the episode's picture before and after, and remembers the old
 * one so that the change can be shown later. The view asks for the current theme when it is
 * enabled and swaps its background and logo where a fitting sprite exists.
 */
#include "game/lobby/episodes/SeasonThemeHelper.h"

#include "engine/scene/Node.h"
#include "game/app/LocalizationMediator.h"
#include "game/app/tuning/QualitySettingHandler.h"
#include "game/data/Dated.h"
#include "game/lobby/episodes/LevelEpisodeData.h"
#include "game/play/LevelRecords.h"
#include "game/ui/time/RegularEventInvoker.h"

using namespace Engine;

REGISTER(SeasonThemeView)

static const Dated themes("LobbyTheme");

/// From this level on January has a background of its own.
static const ListEntry looksAtTheSeason(Custom::LevelRecords::Cleared, 900, [](const Custom::GameEndResult& result)
{
    // Only a result of exactly this level recalculates; other levels leave the kept theme alone.
    if (result.playPageParam->oneBasedLevelIndex == 1100) SeasonThemeHelper::CalculateTheme();
});

// A date without a round gives Normal, and a look that is no theme is logged instead of stopping
// the lobby.
auto SeasonThemeHelper::ThemeOn(DateTime date) -> Theme
{
    const DatedRound* round = themes.On(date);
    Theme theme = Theme::Normal;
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
    // Empty means that the theme has no background of its own; GetBgSprite relies on that.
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
    // The first calculation has nothing to compare with, so it announces no change. It also
    // subscribes to the change of day, which must not happen again on later calls.
    if (!currentTheme)
    {
        currentTheme = ThemeOn(PlayerPrefsHelper::Now());
        RegularEventInvoker::Worker::OnDayChanged.Add(CalculateTheme);
        return;
    }
    const auto picture = [] { return LevelEpisodeData::GetBgPicture(LevelEpisodeData::GetCurrentEpisodeIndex()); };
    // Taken as a copy before Initialize, because the same question is asked again afterwards.
    const std::string shown = picture();
    // If A was shown and B and then C follow unseen, this stays A, and the change is later shown
    // from A to C.
    if (!ThemeChange) beforeBGName = shown; // else the player has not seen that one either
    currentTheme = ThemeOn(PlayerPrefsHelper::Now());
    LevelEpisodeData::Initialize();
    if (picture() != shown) ThemeChange = true;
    // Called even when the picture is the same, since the theme may differ all the same.
    OnThemeChanged();
}

Ref<Sprite> SeasonThemeHelper::LoadPrevBgSprite() { return LevelEpisodeData::LoadBgSprite(LevelEpisodeData::MainBG, beforeBGName, false); }

// ---- the view

static Ref<Sprite> MainBgSprite(std::string_view name)
{
    const std::string path = fmt::format("{}/{}", LevelEpisodeData::MainBG, name);
    // A missing sprite gives null, which OnEnabled takes as leaving the template's picture in
    // place.
    return Sprite::Exists(path) ? Sprite::Named(path) : nullptr;
}

Ref<Sprite> SeasonThemeView::GetBgSprite()
{
    const std::string_view seasonal = SeasonThemeHelper::BgNameOf(SeasonThemeHelper::CurrentTheme());
    // A seasonal picture that is missing does not fall back to the one for weak devices.
    if (!seasonal.empty()) return MainBgSprite(seasonal);
    return Optimization::QualitySettingHandler::IsLowSpecAndroidDevice() ? MainBgSprite("splash_bg_lq") : nullptr;
}

Ref<Sprite> SeasonThemeView::GetLogoSprite()
{
    // Japanese at Christmas gives "logo_jap_event", and any other language on an ordinary day
    // plain "logo".
    return MainBgSprite(fmt::format("logo{}{}", LocalizationMediator::Language() == DeviceLanguage::Japanese ? "_jap" : "",
                                    SeasonThemeHelper::CurrentTheme() == SeasonThemeHelper::Theme::Christmas ? "_event" : ""));
}

void SeasonThemeView::OnEnabled()
{
    if (const Ref<Sprite> sprite = GetBgSprite(); sprite && bg)
    {
        bg->SetSprite(sprite);
        bg->GetNode().SetActive(true);
    }
    if (const Ref<Sprite> sprite = GetLogoSprite(); sprite && logo) logo->SetSprite(sprite);
}
