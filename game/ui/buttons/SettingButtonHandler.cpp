/*
 * Ties a button to one entry of SettingsHandler and keeps its on and off pictures in step with it.
 * A click passes the new value from ToggleSettingValue on to the pictures, and for BGM also to the
 * music that is playing.
 */
#include "game/ui/buttons/SettingButtonHandler.h"

#include "game/data/Define.h"
#include "game/data/SettingsHandler.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/levels/BgmNameHelper.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/tutorial/ILesson.h"
#include "platform/sound/Vibration.h"

REGISTER(SettingButtonHandler)

bool SettingButtonHandler::GetSettingValue(SettingType type)
{
    switch (type)
    {
    case SettingType::BGM: return SettingsHandler::IsBgmOn();
    case SettingType::SFX: return SettingsHandler::IsSfxOn();
    case SettingType::NOTIF: return SettingsHandler::IsNotifOn();
    case SettingType::HAPTIC: return SettingsHandler::IsHapticOn();
    case SettingType::HINT: return SettingsHandler::IsHintOn();
    // SETTING ends here too; OnEnabled shows it as on without asking.
    default: return false;
    }
}

bool SettingButtonHandler::ToggleSettingValue(SettingType type)
{
    switch (type)
    {
    case SettingType::BGM: return SettingsHandler::ToggleBgmSetting();
    case SettingType::SFX: return SettingsHandler::ToggleSfxSetting();
    case SettingType::NOTIF: return SettingsHandler::ToggleNotifSetting();
    case SettingType::HAPTIC: return SettingsHandler::ToggleHapticSetting();
    case SettingType::HINT: return SettingsHandler::ToggleHintSetting();
    default: return false;
    }
}

void SettingButtonHandler::OnStarted()
{
    if (settingType == SettingType::HAPTIC && !VibrationHelper::IsAvailable()) GetNode().SetActive(false);
}

void SettingButtonHandler::UpdateSettingButtonSprite(bool on)
{
    // Both pairs are set on each call, so one background and one icon show, whatever stood before.
    bgOn->SetActive(on);
    iconOn->SetActive(on);
    bgOff->SetActive(!on);
    iconOff->SetActive(!on);
}

void SettingButtonHandler::OnClickSettingButton()
{
    // During a lesson the click is dropped before the toggle, so the setting and its pictures stay
    // as they were.
    if (ILesson::IsShowing()) return;
    const bool on = ToggleSettingValue(settingType);
    // This only informs, and only in testing: the setting stays on.
    if (settingType == SettingType::HAPTIC && on && Define::IsTesting() && !Vibration::IsHapticSupported())
        MessageBoxAnim::Show("Your Device is not supported Vibration.", 1000, 1);
    UpdateSettingButtonSprite(on);
    SimpleSound::Play("button_click");

    if (settingType != SettingType::BGM) return;
    // Switching off stops the music whatever bgmSubType says, while switching on with NONE starts
    // nothing here.
    if (!on) SimpleSound::StopBGM();
    else if (bgmSubType == BgmSubType::LEVEL) SimpleSound::PlayBGM(BgmNameHelper::GetMainBgm());
    else if (bgmSubType == BgmSubType::PLAY) SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
}
