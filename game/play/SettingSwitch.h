#pragma once

#include "engine/drawing/Image.h"

/// A round button of the level's menu that switches the music, the effects or the vibration. Off, it is grey and struck through.
class SettingSwitch : public Engine::Component
{
    DESCRIBE(SettingSwitch, Component, setting, face, offMark, OnClickSwitch)

public:
    enum class Setting { Music, Sound, Vibration };

    void OnClickSwitch();

protected:
    void OnEnabled() override { Redraw(); }

private:
    bool IsOn() const;
    void Redraw();

    Setting setting = Setting::Music;
    Engine::Weak<Engine::Image> face;
    Engine::Weak<Engine::Node> offMark;
};

DESCRIBE_ENUM(SettingSwitch::Setting, Music, Sound, Vibration)
