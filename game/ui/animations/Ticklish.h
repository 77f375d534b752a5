#pragma once

#include "engine/animation/Animation.h"

/// On a figure (template Ticklish): he is glad for a moment when he is touched.
class Ticklish : public Engine::Component
{
    DESCRIBE(Ticklish, Component, figure, glad, usual, voice, OnClickFigure)

public:
    void OnClickFigure() { BeGlad().Start(); }

private:
    Engine::Task<> BeGlad();

    Engine::Animator figure;
    std::string glad, usual, voice; // two of his moods, and a sound
    int touches = 0;
};
