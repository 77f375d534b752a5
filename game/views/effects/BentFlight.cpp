/*
 * Runs one linear clock from 0 to 1, from which two eases make x and y separately, while z stays
 * as it was.
 */
#include "game/views/effects/BentFlight.h"

namespace Custom
{

Tween& FlyBent(Node& node, Vector3 goal, float duration, Ease across, Ease up)
{
    const Vector3 start = node.Position();
    Tween& flight = TweenValue(0, 1, duration, [&node, start, goal, across = std::move(across), up = std::move(up)](float t)
    { node.SetPosition({Lerp(start.x, goal.x, across.At(t)), Lerp(start.y, goal.y, up.At(t)), start.z}); });
    return flight.SetEase(EaseKind::Linear).SetTarget(node);
}

}
