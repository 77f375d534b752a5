#include "game/ui/sorting/TransformTracer.h"

using namespace Engine;

REGISTER(TransformTracer)

void TransformTracer::OnLateUpdate()
{
    if (target) GetNode().SetPosition(target->Position());
}
