/*
 * Places nodes along a spline in two ways: a walker moves its own node a little further each
 * frame, and a decorator sets out a row of copies when Build is called. Both work with a fraction
 * from 0 to 1 of the spline and share Face for turning. Build only adds, so call Clear before
 * laying out anew.
 */
#include "game/ui/spare/SplineFollowers.h"

#include "engine/core/Clock.h"

REGISTER(SplineWalker)
REGISTER(SplineDecorator)

/// Flat things stay in their plane: looking along it, they would be seen from the edge.
static void Face(Node& node, Vector3 direction)
{
    node.SetRotation(Quaternion::AngleAxis(std::atan2(direction.y, direction.x) * 180 / Pi, {0, 0, 1}));
}

void SplineWalker::Advance(float by)
{
    progress += goingForward ? by : -by;
    if (progress < 0)
    {
        progress = -progress;
        goingForward = true;
    }
    else if (progress > 1)
    {
        // For a progress of 1.2, Once stays at 1, Loop goes on from 0.2 and PingPong turns round
        // at 0.8.
        progress = mode == SplineWalkerMode::Once ? 1 : mode == SplineWalkerMode::Loop ? progress - 1 : 2 - progress;
        goingForward = mode != SplineWalkerMode::PingPong;
    }
}

void SplineWalker::OnUpdate()
{
    Advance(duration > 0 ? Frame.Delta / duration : 1);
    GetNode().SetLocalPosition(spline->GetPoint(progress));
    if (lookForward) Face(GetNode(), spline->GetDirection(progress));
}

void SplineDecorator::Build()
{
    const int total = frequency * int(items.size());
    // Five copies on an open spline stand 1/4 apart, so the last is at the end. On a loop they
    // stand 1/5 apart, as the end is the first one's place.
    const float stepSize = 1 / float(total <= 1 || spline->Loop() ? std::max(total, 1) : total - 1);
    for (int p = 0; p < total; ++p)
    {
        const Node& item = *items[size_t(p) % items.size()];
        const Ref<Node> copy = item.Copy();
        copy->SetName(fmt::format("{}_{}", item.Name(), p));
        copy->SetPosition(spline->GetPointByDistance(float(p) * stepSize) + offset);
        if (lookForward) Face(*copy, spline->GetDirection(float(p) * stepSize));
        copy->SetParent(GetNode());
    }
}

void SplineDecorator::Clear()
{
    // Goes through a copy of the list, since destroying a child takes it out of the original.
    for (const Ref<Node>& child : std::vector(GetNode().Children())) child->DestroyNow();
}
