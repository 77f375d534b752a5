#pragma once

#include "engine/drawing/Camera.h"
#include "engine/scene/Node.h"

namespace Q7NModule::Core
{

/// A component that stands for its whole node.
class IHandlerBase
{
public:
    virtual ~IHandlerBase() = default;
    virtual void DoDataExchange() = 0;
};

class IDirector : public IHandlerBase
{};
class IWidget : public IHandlerBase
{};

class IGameScene : public IHandlerBase
{
public:
    virtual void OnEnterScene(Engine::Ptr<Engine::Object> param) = 0;
    virtual void OnLeaveScene() = 0;
};

class IUIOverlay : public IHandlerBase
{
public:
    virtual void OnEnterUIOveray(Engine::Ptr<Engine::Object> param) = 0;
    virtual void OnLeaveUIOveray() = 0;
};

class IPopupWnd : public IHandlerBase
{
public:
    virtual void OnEnterPopup(Engine::Ptr<Engine::Object> param) = 0;
    virtual void OnLeavePopup() = 0;
};

/// Null when the node has none.
inline Engine::Component* GetHandler(const Engine::Node& node) { return dynamic_cast<Engine::Component*>(node.Get<IHandlerBase>()); }

/// The camera at or below the nearest handler, from the node upwards, that has one. Null when there is none.
inline Engine::Camera* FindCameraForObject(const Engine::Node& node)
{
    for (const Engine::Node* at = &node; at; at = at->Parent())
        if (GetHandler(*at))
            if (Engine::Camera* camera = at->GetBelow<Engine::Camera>()) return camera;
    return nullptr;
}

}
