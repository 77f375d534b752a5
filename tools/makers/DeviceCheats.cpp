/*
 * Puts four groups into the cheat panel: test ads, drawing performance, the safe area and
 * vibration. A ListEntry carries a function that builds the group's rows, and the rows hold
 * getters, setters or clicks that reach the live settings, so a change needs no separate step to
 * apply it. Values that have to outlast the building of the rows are kept in statics: isAboveSet
 * for the upper notch and the three PanelValues for the motor. The choice of atlases is the
 * exception in timing, since it asks for a relaunch.
 */
#include "engine/device/Service.h"
#include "engine/device/Vibrator.h"
#include "engine/drawing/Camera.h"
#include "game/app/tuning/SpriteAtlasBinder.h"
#include "game/app/tuning/WeakDeviceTuning.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/lobby/CheatElements.h"
#include "game/ui/fitting/SimpleSafeArea.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/core/PlatformContext.h"

using namespace Engine;
using Optimization::SpriteAtlasBinder;

static const ListEntry interstitialAd(CheatElements::All, CheatGroup::InterstitialAd, []
{
    return std::vector{
        PanelRow::Switch("Test interstitials", {InterstitialAdManager::IsTestNow, InterstitialAdManager::SetTestNow}),
        PanelRow::Info(
            []
    {
        const auto word = [](bool isTrue) { return isTrue ? "True" : "False"; };
        // May be null: the context is tested before isFirstRun is read, so without one the text
        // says False.
        const auto context = Vorteq::PlatformContext::Instance();
        return fmt::format("Is First Session : {}\nIs Rich : {}\nInstall Version : {}, Current Version : {}",
                           word(context && context->isFirstRun), word(StoreData::IsRich()), Vorteq::Profile::InstallVersion(),
                           InterstitialAdManager::InterstitialActiveVersion);
    }),
    };
});

// ---- speed and sharpness

/// None, HD or SD. Atlases are bound once a run.
static PanelValue<int> ForcedAtlases()
{
    // SD is asked first, so it would win if both flags were set. The numbers are the places of the
    // labels in the "Art" choice below: 0 as the device needs, 1 HD, 2 SD. Reordering those labels
    // means changing both functions here.
    return {[] { return SpriteAtlasBinder::ForceSdByTest()   ? 2
                        : SpriteAtlasBinder::ForceHdByTest() ? 1
                                                             : 0; }, [](int choice)
    {
        // Both flags are written whatever is chosen, so one choice takes back the other: 1 gives
        // HD true and SD false, 0 clears both.
        SpriteAtlasBinder::SetForceHdByTest(choice == 1);
        SpriteAtlasBinder::SetForceSdByTest(choice == 2);
        MessageBoxAnim::ShowText("You must relaunch the app for it", 1000, 1);
    }};
}

static const ListEntry performance(CheatElements::All, CheatGroup::Performance, []
{
    std::vector<Q7NModule::Fennix::PanelButton> buttons;
    // The first two share Level::Low and differ by the scale alone, 0.5 against 0.75. The click
    // copies option and scale, because it runs long after the loop has ended.
    for (const auto [name, option, scale] :
         {std::tuple("Sharpness 50%", Quality::Level::Low, 0.5f), std::tuple("Sharpness 75%", Quality::Level::Low, 0.75f),
          std::tuple("Sharpness 100%", Quality::Level::Medium, 1.f)})
        buttons.push_back({name, [=] { Optimization::SetSettingAndDPIFactor(option, scale); }});
    for (const int rate : {30, 40, 45, 50, 60})
        buttons.push_back({fmt::format("{} pictures a second", rate), [rate] { Quality::TargetFrameRate = rate; }});
    return std::vector{PanelRow::Choice("Art", {"As the device needs", "HD", "SD"}, ForcedAtlases()),
                       PanelRow::Buttons(std::move(buttons))};
});

// ---- notches

/// The device's own is shown in whole pixels, and what a tester sets as it is.
static bool isAboveSet;
// Before a tester sets it, 132.6 is shown as 133; afterwards 132.6 stays 132.6.
static float Above() { return isAboveSet ? SimpleSafeArea::SizeDifferenceUp() : std::round(SimpleSafeArea::SizeDifferenceUp()); }
static void SetAbove(float size)
{
    isAboveSet = true;
    SimpleSafeArea::SetSizeDifferenceUp(size);
}

static void SetNotch(float up, float down)
{
    // The shares are of the screen's height. At a height of 2400 the small notch gives 2400 *
    // 0.0557 = 133.68 above, kept with its fraction, and 2400 * 0.0403 = 96.72 below, cut to 96.
    SetAbove(Screen::Size().y * up);
    SimpleSafeArea::SetSizeDifferenceDown(std::trunc(Screen::Size().y * down));
}

static const ListEntry safeArea(CheatElements::All, CheatGroup::SafeArea, []
{
    // Building the rows makes Above round again. The size itself is not touched, so a fraction set
    // earlier is still in force though it is shown as a whole number.
    isAboveSet = false;
    return std::vector{
        PanelRow::Slider("Above", {0, 300, 0, "{:g}"}, {Above, SetAbove}),
        PanelRow::Slider("Below", {0, 300, 0, "{:.0f}"},
                         {SimpleSafeArea::SizeDifferenceDown, [](float size) { SimpleSafeArea::SetSizeDifferenceDown(std::trunc(size)); }}),
        PanelRow::Slider("How much of it counts", {0, 2}, {SimpleSafeArea::GlobalSensitivity, SimpleSafeArea::SetGlobalSensitivity}),
        PanelRow::Buttons({
            {"Small notch", [] { SetNotch(0.0557f, 0.0403f); }},
            {"Large notch", [] { SetNotch(0.0633f, 0.0365f); }},
            {"No notch", [] { SetNotch(0, 0); }},
        }),
    };
});

// ---- the motor, whatever the player's setting says

static const ListEntry vibration(CheatElements::All, CheatGroup::Vibration, []
{
    // Static, so that the click below can use them without a capture and they outlive this
    // function. It reads them when it is pressed, and so plays what the sliders say at that
    // moment.
    static const auto amplitude = PanelValue<float>::Stored("CHEAT_DATA_2", 0.3f),
                      frequency = PanelValue<float>::Stored("CHEAT_DATA_3", 0.5f),
                      duration = PanelValue<float>::Stored("CHEAT_DATA_4", 0.1f);
    std::vector<Q7NModule::Fennix::PanelButton> buttons{
        {"As set above", [] { Service<Vibrator>::Get().Play(amplitude.get(), frequency.get(), duration.get()); }}};
    for (const Vibrator::Preset preset : AllOf<Vibrator::Preset>())
        buttons.push_back({NameOf(preset), [preset] { Service<Vibrator>::Get().Play(preset); }});
    return std::vector{
        PanelRow::Slider("Amplitude", {0, 1}, amplitude),
        PanelRow::Slider("Frequency", {0, 1}, frequency),
        PanelRow::Slider("Duration", {0, 3, 0, "{:.2f}s"}, duration),
        PanelRow::Buttons(std::move(buttons)),
    };
});
