#pragma once

#include "engine/scene/Node.h"

/// Below a figure (template Ticklish): he is glad for a moment when he is touched.
class Ticklish : public Engine::Component
{
    DESCRIBE(Ticklish, Component, glad, usual, voice, OnClickFigure)

public:
    void OnClickFigure() { BeGlad().Start(); }

private:
    Engine::Task<> BeGlad();

    std::string glad, usual, voice; // two of his moods, and a sound
    int touches = 0;
};
