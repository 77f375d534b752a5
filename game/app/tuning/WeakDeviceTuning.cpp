#include "game/app/tuning/WeakDeviceTuning.h"

#include "engine/device/Phone.h"
#include "engine/drawing/Device.h"
#include "engine/text/Font.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/QualitySettingHandler.h"
#include "game/Prelude.h"

// What drawing costs is lowered on weak devices.

void Optimization::SetSettingAndDPIFactor(Quality::Level option, float targetResolutionScale)
{
    const float dpi = Phone::Get().ScreenDpi();
    Quality::CurrentLevel = option;
    Quality::SetFixedDpiFactor(dpi * targetResolutionScale / Quality::TargetDpi, dpi);
    Device::Invalidate();
    LogHelper::SendCustomLog("QualitySettingHandler_SetSettingAndDPIFactor", {Quality::FixedDpiFactor(), dpi, targetResolutionScale});
}

static void UnloadFallbackFontAssets()
{
    [[clang::no_destroy]] static const Ref<Font> mainFont = Font::Default(); // held, or it would be read again with all of them
    if (!Assertion::Check(bool(mainFont), "(UnloadFallbackFontAssets) mainFontAsset is null!")) return;
    mainFont->KeepOnlyFallbacks({"Noto Sans CJK JP"}); // it has the signs of the currencies
    Resources::UnloadUnused();
}

static const ListEntry tunesTheDevice(Director::Modules, Director::Module::Quality, []
{
    if (!Optimization::QualitySettingHandler::IsLowSpecAndroidDevice()) return;
    Optimization::SetSettingAndDPIFactor(Quality::Level::Low, 0.75f);
    Quality::TargetFrameRate = 45;
    UnloadFallbackFontAssets();
});
