#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// What a level has earned jumps into an icon of the lobby, as "+3". It sits on the node in which the thing lands.
class IconArrival final : public Component
{
    DESCRIBE(IconArrival, Component, thing, count, face, start, sound, bounce)

public:
    Task<> JumpIn(int gained);
    Task<> Bounce(); // the icon, for joy

private:
    Weak<Node> thing, face; // the icon's, which bounces as it lands
    Weak<Text> count;
    Vector3 start; // where the thing appears
    std::string sound = "coin_appear"; // as it lands
    float bounce = 1.1f; // the icon's size for a moment
};
