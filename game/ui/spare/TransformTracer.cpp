/*
 * Copies the target's position late in each frame; without a target the node stays put.
 */
#include "game/ui/spare/TransformTracer.h"

REGISTER(TransformTracer)

void TransformTracer::OnLateUpdate()
{
    if (target) GetNode().SetPosition(target->Position());
}
