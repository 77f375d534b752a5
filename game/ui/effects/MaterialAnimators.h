#pragma once

#include "engine/drawing/Image.h"
#include "game/Prelude.h"

// Each of these moves a pattern over the image on its node, in a copy of the material that is its own.

/// A gleam that passes over it now and then; for the material "Gleam".
class TrophyShineHandelr : public Component
{
    DESCRIBE(TrophyShineHandelr, Component, tintColor, speed, delayTime)

protected:
    void OnStarted() override;

private:
    Task<> Shine();

    Weak<Image> rend;
    float tintColor = 0, speed = 1, delayTime = 1;
};

/// Sweeps from one offset to another, perhaps turning, and rests; for the material "Stream".
class UVStreamController02 : public Component
{
    DESCRIBE(UVStreamController02, Component, xoffsetStart, xoffsetEnd, yoffsetStart, yoffsetEnd, xSpeedDefault, ySpeedDefault,
             RotationSpeed, delayTime, TextureName, refStrength)

protected:
    void OnCreated() override { image = GetNode().Get<Image>(); }
    void OnEnabled() override { Sweep().Start(); }

private:
    Task<> Sweep();

    float xoffsetStart = 0, xoffsetEnd = 1, yoffsetStart = 0, yoffsetEnd = 1, xSpeedDefault = 1, ySpeedDefault = 1;
    float RotationSpeed = 0, delayTime = 1, refStrength = 0;
    std::string TextureName;
    Weak<Image> image;
};

/// Scrolls on and on, with a rest after each whole round; for the material "Stream".
class UVStreamMain : public Component
{
    DESCRIBE(UVStreamMain, Component, XSpeed, YSpeed, XOffset, YOffset, TextureName, interval, mapTillingToScale, scaleParent)

protected:
    void OnEnabled() override;

private:
    Material& OwnMaterial();
    Task<> Scroll();
    Task<> FollowScale();

    float XSpeed = 0.5f, YSpeed = 0, XOffset = 0, YOffset = 0, interval = 1;
    std::string TextureName;
    bool mapTillingToScale = false; // repeats the pattern as often as that node is scaled
    Weak<Node> scaleParent;
    Weak<Renderer> rend;
};
