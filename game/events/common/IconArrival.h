#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"

/// What a level has earned jumps into an icon of the lobby, as "+3". It sits on the node in which the thing lands.
class IconArrival final : public Engine::Component
{
    DESCRIBE(IconArrival, Component, thing, count, face, start, sound, bounce)

public:
    Engine::Task<> JumpIn(int gained);
    Engine::Task<> Bounce(); // the icon, for joy

private:
    Engine::Weak<Engine::Node> thing, face; // the icon's, which bounces as it lands
    Engine::Weak<Engine::Text> count;
    Engine::Vector3 start; // where the thing appears
    std::string sound = "coin_appear"; // as it lands
    float bounce = 1.1f; // the icon's size for a moment
};
