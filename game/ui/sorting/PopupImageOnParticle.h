#pragma once

#include "engine/drawing/Particles.h"
#include "game/ui/BasePopupHandler.h"

namespace Utility
{

/// Puts particles over a popup, and canvases over those, once the popup has its order.
class PopupImageOnParticle : public Engine::Component
{
    DESCRIBE(PopupImageOnParticle, Component, popup, particles, canvasOnParticles)

protected:
    void OnEnabled() override { SortNextFrame().Start(); }

private:
    Engine::Task<> SortNextFrame();

    Engine::Weak<BasePopupHandler> popup;
    std::vector<Engine::Weak<Engine::Particles>> particles;
    std::vector<Engine::Weak<Engine::Canvas>> canvasOnParticles;
};

}
