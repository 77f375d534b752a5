#pragma once

#include "game/data/PlayerPrefsHelper.h"

/// The player's switches. A toggle answers the new setting.
class SettingsHandler
{
public:
    /// Until then music, effects and vibration read as off.
    static void InitializeInGameSettings();

    static bool IsBgmOn() { return isBgmOn; }
    static bool IsSfxOn() { return isSfxOn; }
    static bool IsHapticOn() { return isHapticOn; }
    static bool IsNotifOn();
    static bool IsHintOn() { return PlayerPrefsHelper::GetBool(HintKey, true); }

    static bool ToggleBgmSetting(); // the caller stops or starts the music of SimpleSound
    static bool ToggleSfxSetting();
    static bool ToggleHapticSetting();
    static bool ToggleNotifSetting(); // on a weak device they stay off
    static bool ToggleHintSetting();

private:
    static constexpr std::string_view HintKey = "IsHintOn";
    static inline bool isBgmOn = false, isSfxOn = false, isHapticOn = false;
};
