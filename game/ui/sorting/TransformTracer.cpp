/*
 * Copies the target's position each late update; without a target the node stays put.
 */
#include "game/ui/sorting/TransformTracer.h"

REGISTER(TransformTracer)

void TransformTracer::OnLateUpdate()
{
    if (target) GetNode().SetPosition(target->Position());
}
