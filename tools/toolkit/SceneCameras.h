#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "ui_framework/SingletonComponent.h"

namespace Toolkit
{

/// Takes pictures with the camera beside it, which shows nothing on the screen. They need a window.
class RenderTextureCamera final : public Engine::Component
{
    DESCRIBE(RenderTextureCamera, Engine::Component, useFullScreen, width, height, useMipMap)

public:
    Engine::Ref<Engine::Texture> BuildTexture2D(); // empty without a window
    bool BuildTexture2D(Engine::Texture& texture); // into its lower left corner; false when it is too small
    bool Clear(); // draws its background alone

protected:
    void OnCreated() override;

private:
    bool useFullScreen = false; // as large as the screen is now
    int width = 256, height = 256; // in pixels
    bool useMipMap = false; // for pictures that are drawn smaller
};

/// A dark veil over everything, for the way from scene to scene. It lets touches through.
class GUISceneFader final : public SingletonComponent<GUISceneFader>
{
    DESCRIBE(GUISceneFader, Engine::Component, fadeColor)

public:
    Engine::Color FadeColor() const { return fadeColor; }
    void SetFadeColor(Engine::Color value);

    // In game time; a new one takes over from the one that runs, which could else leave the screen dark. In no time nothing changes.
    void FadeIn(float seconds) { Fade(seconds, 0); }
    void FadeOut(float seconds, float alpha) { Fade(seconds, alpha); }

protected:
    void Init() override;

private:
    void Fade(float seconds, float alpha);

    Engine::Color fadeColor{0, 0, 0, 0.3f};
    Engine::Weak<Engine::Image> veil;
    Engine::AnimationSlot fade;
};

}
