/*
 * Plays a flash of 0.4 seconds at each enabling, and clears the shine on disabling too, so that
 * one cut short leaves no glow.
 */
#include "game/flow/level_popups/widgets/StarIcon.h"

#include "engine/drawing/Fades.h"

REGISTER(StarIcon)

void StarIcon::OnEnabled()
{
    shineImage->SetColor({1, 1, 1, 0});
    flash = Sequence::Make().Append(FadeTo(*shineImage, 0.33f, 0.2f)).Append(FadeTo(*shineImage, 0, 0.2f));
}

void StarIcon::OnDisabled()
{
    flash.Stop();
    if (shineImage) shineImage->SetColor({1, 1, 1, 0});
}
