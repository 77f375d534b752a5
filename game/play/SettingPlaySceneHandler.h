#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"

/// The small menu of a screen on which a level is played. While it is open, all else lies behind a dark sheet, a tap on which closes it.
class SettingPlaySceneHandler : public Engine::Component
{
    DESCRIBE(SettingPlaySceneHandler, Component, canvas, buttonRoot, maskImage, OnClickSettingButton, OnClickQuit)

public:
    bool IsSettingOn() const { return isSettingOn; }
    void UpdateSettingsButtons(bool open, bool playAnimation); // only the opening has one

    void OnClickSettingButton(); // and the back key
    void OnClickQuit();

protected:
    virtual void Quit(); // the page decides
    virtual void Resume() { UpdateSettingsButtons(false, true); }

    void OnEnabled() override { UpdateSettingsButtons(false, false); }
    void OnDisabled() override;

private:
    Engine::Weak<Engine::Canvas> canvas;
    Engine::Weak<Engine::Node> buttonRoot;
    Engine::Weak<Engine::Image> maskImage; // its fill reveals the buttons
    Engine::AnimationSlot reveal;
    bool isSettingOn = false;
};
