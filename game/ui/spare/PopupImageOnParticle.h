#pragma once

#include "engine/drawing/Particles.h"
#include "game/ui/BasePopupHandler.h"

namespace Utility
{

/// Puts particles over a popup, and canvases over those, once the popup has its order.
class PopupImageOnParticle : public Component
{
    DESCRIBE(PopupImageOnParticle, Component, popup, particles, canvasOnParticles)

protected:
    void OnEnabled() override { SortNextFrame().Start(); }

private:
    Task<> SortNextFrame();

    Weak<BasePopupHandler> popup;
    std::vector<Weak<Particles>> particles;
    std::vector<Weak<Engine::Canvas>> canvasOnParticles;
};

}
