/*
 * Waits a frame after each enabling, then reads the popup's canvas: at order 20, particles get 25
 * and the canvases over them 35.
 */
#include "game/ui/spare/PopupImageOnParticle.h"

#include "engine/core/Clock.h"

namespace Utility
{

REGISTER(PopupImageOnParticle)

Task<> PopupImageOnParticle::SortNextFrame()
{
    co_await Frame.Next(WhileInUse());
    const Ptr<Canvas> canvas = popup->Canvas();
    for (const Weak<Particles>& one : particles) one->SetSorting(canvas->GetSortingLayer(), canvas->SortingOrder() + 5);
    for (const Weak<Canvas>& one : canvasOnParticles) one->SetSorting(canvas->GetSortingLayer(), canvas->SortingOrder() + 15);
}

}
