#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"

/// The small menu of a screen on which a level is played. While it is open, all else lies behind a dark sheet, a tap on which closes it.
class SettingPlaySceneHandler : public Component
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
    Weak<Engine::Canvas> canvas;
    Weak<Node> buttonRoot;
    Weak<Image> maskImage; // its fill reveals the buttons
    AnimationSlot reveal;
    bool isSettingOn = false;
};
