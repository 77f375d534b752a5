/*
 * Flips one of the player's settings per click and redraws the button from the stored setting,
 * keeping no on/off state of its own.
 */
#include "game/play/SettingSwitch.h"

#include "engine/scene/Node.h"
#include "game/data/SettingsHandler.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"

REGISTER(SettingSwitch)

bool SettingSwitch::IsOn() const
{
    if (setting == Setting::Music) return SettingsHandler::IsBgmOn();
    return setting == Setting::Sound ? SettingsHandler::IsSfxOn() : SettingsHandler::IsHapticOn();
}

void SettingSwitch::Redraw()
{
    face->SetSprite(IsOn() ? "RoundGreen" : "RoundGrey");
    offMark->SetActive(!IsOn());
}

void SettingSwitch::OnClickSwitch()
{
    switch (setting)
    {
    case Setting::Music:
        // The toggle returns the new state: true starts the level's music, false stops it.
        if (SettingsHandler::ToggleBgmSetting()) SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
        else SimpleSound::StopBGM();
        break;
    case Setting::Sound: SettingsHandler::ToggleSfxSetting(); break;
    case Setting::Vibration:
        SettingsHandler::ToggleHapticSetting();
        // Asked for after the toggle, as the click sound below is, so the new setting is already
        // in force.
        VibrationHelper::VibrateLevel2();
        break;
    }
    SimpleSound::Play("button_click");
    Redraw();
}
