/*
 * Turns three strengths into device presets and repeats them at a safe distance. Every knock
 * passes through VibrateInternal, which asks the player's switch anew, so switching off in the
 * middle of a series silences the rest.
 */
#include "game/data/VibrationHelper.h"

#include "engine/device/Service.h"
#include "engine/device/Vibrator.h"
#include "foundation/utility/Define.h"
#include "game/data/Extensions.h"
#include "game/data/SettingsHandler.h"

// A negative value becomes huge as size_t, so anything outside the three choices gives 0.
static float OneOfThree(auto which, std::array<float, 3> values) { return size_t(which) < values.size() ? values[size_t(which)] : 0; }

float VibrationHelper::GetDuration(Power power) { return OneOfThree(power, {0.01f, 0.08f, 0.15f}); }
float VibrationHelper::GetAmplitude(Power power) { return OneOfThree(power, {0.4f, 0.471f, 1}); }
float VibrationHelper::ToSecond(Interval interval) { return OneOfThree(interval, {0.01f, 0.1f, 0.2f}); }

bool VibrationHelper::IsAvailable() { return Q7NModule::Utility::Define::IS_EDITOR || Service<Vibrator>::Get().IsSupported(); }

void VibrationHelper::VibrateInternal(Power power)
{
    if (!SettingsHandler::IsHapticOn() || !IsAvailable()) return;
    if (Q7NModule::Utility::Define::IS_EDITOR)
        return Q7NLogger::Log("[VibrationHelper] Vibrate - {0}s / amp{1}", GetDuration(power), GetAmplitude(power));
    using enum Vibrator::Preset;
    // The device gets only a preset; the duration serves the pause between knocks, and the
    // amplitude the editor's log.
    Guard([&] { Service<Vibrator>::Get().Play(power == Power::Light ? Selection : power == Power::Medium ? MediumImpact : HeavyImpact); });
}

void VibrationHelper::VibrateRepeat(int repeatCount, Interval interval, Power power)
{
    VibrateRepeatInternal(repeatCount, ToSecond(interval), power).Start();
}

Task<> VibrationHelper::VibrateRepeatInternal(int repeatCount, float repeatRate, Power power)
{
    // Heavy at Short gives max(0.15 + 0.01, 0.01), about 160 ms; Light at Long keeps its 200 ms.
    const int pause = Extensions::ToMilliseconds(std::max(GetDuration(power) + 0.01f, repeatRate));
    // Given before the count is looked at, so a repeatCount of 0 still knocks once.
    VibrateInternal(power);
    for (int given = 1; given < repeatCount; ++given)
    {
        co_await Frame.Delay(pause / 1000.0);
        VibrateInternal(power);
    }
}
