#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Below a figure (template Ticklish): he is glad for a moment when he is touched.
class Ticklish : public Component
{
    DESCRIBE(Ticklish, Component, glad, usual, voice, OnClickFigure)

public:
    void OnClickFigure() { BeGlad().Start(); }

private:
    Task<> BeGlad();

    std::string glad, usual, voice; // two of his moods, and a sound
    int touches = 0;
};
