#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// A button that switches one of the player's settings, and shows how it stands.
class SettingButtonHandler : public Component
{
    DESCRIBE(SettingButtonHandler, Component, settingType, bgmSubType, bgOn, bgOff, iconOn, iconOff, OnClickSettingButton)

public:
    NAMED_MEMBER_ENUM(SettingType, BGM, SFX, NOTIF, SETTING, HAPTIC, HINT)
    NAMED_MEMBER_ENUM(BgmSubType, NONE, LEVEL, PLAY) // the music that begins when it is switched on: none, the lobby's or a level's

    static bool GetSettingValue(SettingType type);
    static bool ToggleSettingValue(SettingType type); // answers the new value

    void OnClickSettingButton();

protected:
    void OnEnabled() override { UpdateSettingButtonSprite(settingType == SettingType::SETTING || GetSettingValue(settingType)); }
    void OnStarted() override;

private:
    void UpdateSettingButtonSprite(bool on);

    SettingType settingType = SettingType::BGM;
    BgmSubType bgmSubType = BgmSubType::NONE;
    Weak<Node> bgOn, bgOff, iconOn, iconOff;
};
