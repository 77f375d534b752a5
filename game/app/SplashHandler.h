#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/scene/Scene.h"

/// The first scene: asks for consent, has the director start everything, and loads the scene of the switcher, which ends this one.
class SplashHandler final : public Engine::Component
{
    DESCRIBE(SplashHandler, Engine::Component, progressBar)

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    Engine::Task<> StartGameAsync();
    static Engine::Task<> ShowLogoAnimationAndWaitDummySeconds();
    Engine::Task<> StartPlatformAndLoadScene();
    Engine::Task<> LoadScene();
    Engine::Task<> LoadSceneStandalone();
    Engine::Task<> WaitAndUpdateProgressBarAsync(Engine::Ref<Engine::SceneLoad> op);

    /// The bar shows the sum of the latest value of each key.
    void UpdateProgressBar(const std::string& key, float value, float dur = 0.5f);

    Engine::Weak<Engine::Image> progressBar;
    std::map<std::string, float> progressDict;
    Engine::AnimationSlot progressFill;
};
