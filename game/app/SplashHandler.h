#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/scene/Scene.h"
#include "game/Prelude.h"

/// The first scene: asks for consent, has the director start everything, and loads the scene of the switcher, which ends this one.
class SplashHandler final : public Component
{
    DESCRIBE(SplashHandler, Component, progressBar)

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    Task<> StartGameAsync();
    static Task<> ShowLogoAnimationAndWaitDummySeconds();
    Task<> StartPlatformAndLoadScene();
    Task<> LoadScene();
    Task<> LoadSceneStandalone();
    Task<> WaitAndUpdateProgressBarAsync(Ref<SceneLoad> op);

    /// The bar shows the sum of the latest value of each key.
    void UpdateProgressBar(const std::string& key, float value, float dur = 0.5f);

    Weak<Image> progressBar;
    std::map<std::string, float> progressDict;
    AnimationSlot progressFill;
};
