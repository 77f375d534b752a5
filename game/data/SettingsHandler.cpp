/*
 * Keeps the music, effects and vibration switches as flags in memory: InitializeInGameSettings
 * copies them from VQSoundHelper, and each toggle inverts its flag and hands the result back. That
 * copy has to be made first, because a toggle goes by the flag and not by the stored setting.
 * Notifications and hints have no flag and are read afresh each time.
 */
#include "game/data/SettingsHandler.h"

#include "foundation/utility/Define.h"
#include "game/data/Define.h"
#include "game/data/QualitySettingHandler.h"
#include "game/data/VibrationHelper.h"
#include "platform/notifications/PushHelper.h"
#include "platform/sound/VQSoundHelper.h"

void SettingsHandler::InitializeInGameSettings()
{
    // Without a stored choice, vibration starts off on Android.
    const bool isNewOnAndroid = Q7NModule::Utility::Define::IS_ANDROID && !PlayerPrefsHelper::HasKey(VQSoundHelper::HapticKey);
    if (!VibrationHelper::IsAvailable() || isNewOnAndroid) VQSoundHelper::SetEnableHaptic(false);
    isBgmOn = VQSoundHelper::EnableBGM();
    isSfxOn = VQSoundHelper::EnableSFX();
    isHapticOn = VQSoundHelper::EnableHaptic();
}

bool SettingsHandler::ToggleBgmSetting()
{
    VQSoundHelper::SetEnableBGM(isBgmOn = !isBgmOn);
    return isBgmOn;
}

bool SettingsHandler::ToggleSfxSetting()
{
    VQSoundHelper::SetEnableSFX(isSfxOn = !isSfxOn);
    return isSfxOn;
}

bool SettingsHandler::ToggleHapticSetting()
{
    VQSoundHelper::SetEnableHaptic(isHapticOn = !isHapticOn);
    return isHapticOn;
}

bool SettingsHandler::IsNotifOn() { return Q7NModule::PushCenter::PushHelper::GetEnabled(); }

bool SettingsHandler::ToggleNotifSetting()
{
    // Off becomes on except on a weak device, so the answer is read back.
    Q7NModule::PushCenter::PushHelper::SetEnabled(!IsNotifOn() && !Optimization::QualitySettingHandler::IsLowSpecAndroidDevice());
    return IsNotifOn();
}

bool SettingsHandler::ToggleHintSetting()
{
    PlayerPrefsHelper::SetBool(HintKey, !IsHintOn());
    return IsHintOn();
}
