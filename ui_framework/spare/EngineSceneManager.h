#pragma once

#include "engine/core/Task.h"

#include <string>

namespace Q7NModule::Thimbrel
{

/// Shows how far a change of scenes has come.
class IChangeScene
{
public:
    virtual ~IChangeScene() = default;
    virtual void OnChangeSceneUpdate(float progress) = 0; // 0 to 1
    virtual void OnChangeSceneComplete() = 0;
};

struct EngineSceneManager
{
    /// Loads the scene beside the active one and takes its place. The progress rises to 1 over two seconds at least.
    static Engine::Task<> Change(std::string name, Engine::Ptr<IChangeScene> changeScene);
};

}
