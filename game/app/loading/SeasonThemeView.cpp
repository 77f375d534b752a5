/*
 * Replaces a screen's background and logo when the component is enabled. The getters choose a
 * sprite by season, language and device, and a null from either leaves that image as it was.
 */
#include "game/app/loading/SeasonThemeView.h"

#include "game/app/LocalizationMediator.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/SeasonThemeHelper.h"

REGISTER(SeasonThemeView)

static Ref<Sprite> MainBgSprite(std::string_view name)
{
    const std::string path = fmt::format("{}/{}", LevelEpisodeData::MainBG, name);
    return Sprite::Exists(path) ? Sprite::Named(path) : nullptr;
}

Ref<Sprite> SeasonThemeView::GetBgSprite()
{
    const std::string_view seasonal = SeasonThemeHelper::BgNameOf(SeasonThemeHelper::CurrentTheme());
    // The season goes before the device: a seasonal name whose sprite does not exist gives null,
    // even on a low-spec device, and not splash_bg_lq.
    if (!seasonal.empty()) return MainBgSprite(seasonal);
    return Optimization::QualitySettingHandler::IsLowSpecAndroidDevice() ? MainBgSprite("splash_bg_lq") : nullptr;
}

Ref<Sprite> SeasonThemeView::GetLogoSprite()
{
    // The parts add up: Japanese at Christmas asks for logo_jap_event, another language at that
    // time for logo_event.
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
