/*
 * Loads a scene beside the active one, reports a progress drawn out over time, then unloads the
 * former scene and tells the listener.
 */
#include "ui_framework/spare/EngineSceneManager.h"

#include "engine/core/Clock.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/Debugger.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;
using Vorteq::Diagnostics::Debugger;

Task<> EngineSceneManager::Change(std::string name, Ptr<IChangeScene> changeScene)
{
    const Ref<Scene> former(&Scenes::Active());
    Debugger::Verbose("CurrentScene: " + former->Name());
    const Ref<SceneLoad> load = Scenes::Load(name, true);
    load->SetActivationAllowed(false);
    float timer = 0;
    while (load->Progress() < 1)
    {
        co_await Frame.Next();
        timer += Frame.Delta;
        const float passed = std::clamp(timer / 2, 0.f, 1.f), loaded = load->Progress();
        const bool isLoaded = loaded >= 0.9f;
        // Half loaded after one second gives 0.5 * 0.5 = 0.25. From 0.9 on only the time counts,
        // so the bar can reach 1 while activation is still held back.
        const float progress = isLoaded ? passed : loaded * passed;
        changeScene->OnChangeSceneUpdate(progress);
        if (isLoaded && progress == 1) load->SetActivationAllowed(true);
        // While nothing is loaded yet this holds at 0, so the two seconds do not start.
        if (!isLoaded && progress >= loaded) timer = 0;
    }
    Debugger::Verbose("CleanUp: " + former->Name());
    Scenes::Unload(*former);
    co_await Frame.Next();
    changeScene->OnChangeSceneComplete();
}

}
