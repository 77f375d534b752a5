#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"
#include "game/Prelude.h"

namespace Custom
{

/// On the ribbon that says that a level is cleared: its animation calls the sounds.
class ClearRibbon : public Component
{
    DESCRIBE(ClearRibbon, Component, Enter, Firework1, Firework2)

public:
    void Enter();
    void Firework1();
    void Firework2();
};

}
