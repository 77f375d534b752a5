#pragma once

#include "engine/scene/Component.h"

namespace Q7NModule::Utility
{

/// A note to whoever reads the template.
class CommentComponent final : public Engine::Component
{
    DESCRIBE(CommentComponent, Component, comment)
    std::string comment = "여기에 주석을 입력하세요.";
};

/// Says which component tools should look at.
class ComponentChecker final : public Engine::Component
{
    DESCRIBE(ComponentChecker, Component, targetComponent)
    Engine::Weak<Engine::Component> targetComponent;
};

/// Marks the node that follows the pointer.
class CustomMouse final : public Engine::Component
{
    DESCRIBE(CustomMouse, Component)
};

}
