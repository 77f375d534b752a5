/*
 * Moves a sweet from pose to pose, a frame at a time. Fly and Slide ask for the goal anew in each
 * frame, so a sweet follows a slot that moves, and they end when there is no goal any more.
 * Towards mixes two poses, while Part and SlowingDown turn the time that has passed into a share
 * of the way.
 */
#include "game/modes/match3d/Match3DFlyAnimator.h"

#include "game/analytics/LogHelper.h"
#include "game/modes/match3d/Match3DParameterManager.h"

namespace Custom::Match3D
{

Pose Pose::Of(const HeapObject& object) { return {object.GetNode().Position(), object.GetNode().Rotation(), object.GetNode().Scale().x}; }

void Pose::GiveTo(HeapObject& object) const
{
    object.GetNode().SetPosition(position);
    object.GetNode().SetRotation(rotation);
    object.GetNode().SetScale(size);
}

Pose Pose::Towards(const Pose& goal, float part) const
{
    const Quaternion p = rotation, q = goal.rotation;
    // q and -q are the same rotation. Where the product is negative, the sign of the goal is
    // turned, and the mix takes the shorter way.
    const float side = p.x * q.x + p.y * q.y + p.z * q.z + p.w * q.w < 0 ? -1.f : 1.f;
    Quaternion turned{Lerp(p.x, q.x * side, part), Lerp(p.y, q.y * side, part), Lerp(p.z, q.z * side, part), Lerp(p.w, q.w * side, part)};
    const float length = std::sqrt(turned.x * turned.x + turned.y * turned.y + turned.z * turned.z + turned.w * turned.w);
    if (length < 1e-4f) turned = q;
    else turned = {turned.x / length, turned.y / length, turned.z / length, turned.w / length};
    return {Lerp(position, goal.position, part), turned, Lerp(size, goal.size, part)};
}

// A duration of 0 counts as over, so nothing is divided by it.
static float Part(float elapsed, float duration) { return duration > 0 ? std::min(elapsed / duration, 1.f) : 1; }
// Half of the time makes 0.5 * 1.5 = 0.75 of the way.
static float SlowingDown(float part) { return part * (2 - part); }

Task<> Match3DFlyAnimator::Fly(Ref<HeapObject> object, Goal goal)
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DFlyAnimator.Animate");
    const Match3DParameterManager& parameters = Match3DParameters();

    // it grows where it lies
    const Pose inHeap = Pose::Of(*object);
    std::optional<Pose> end = goal();
    for (float elapsed = 0; end && elapsed < parameters.scaleDuration; end = goal())
    {
        co_await Frame.Next(object->WhileInUse());
        elapsed += Frame.Delta;
        Pose pose = inHeap;
        pose.size = Lerp(inHeap.size, end->size, SlowingDown(Part(elapsed, parameters.scaleDuration)));
        pose.GiveTo(*object);
    }
    if (!end) co_return;

    const Pose start = Pose::Of(*object);
    const float firstWay = (end->position - start.position).Length(), firstDuration = firstWay / parameters.flyingSpeed;
    Vector3 from = start.position, to = end->position;
    float duration = firstDuration, turning = 0;
    bool isRedirected = false;
    for (float elapsed = 0; elapsed < duration;)
    {
        co_await Frame.Next(object->WhileInUse());
        end = goal();
        if (!end) co_return;
        if ((end->position - to).Length() > 0.01f)
        {
            LogHelper::SendVerboseLog("ZozirIrid.Match3DFlyAnimator.OnChangeTarget");
            from = object->GetNode().Position();
            to = end->position;
            // The pace of the first flight is kept: if 4 units took 0.8 seconds, a new goal 2
            // units away takes 0.4. firstWay is not 0 here, as the loop would not have been
            // entered.
            duration = firstDuration * (to - from).Length() / firstWay;
            elapsed = 0;
            isRedirected = true;
        }
        elapsed += Frame.Delta;
        // Turning has a clock of its own that a new goal does not set back.
        turning += Frame.Delta;
        const float part = Part(elapsed, duration);
        Pose pose = start.Towards(*end, SlowingDown(Part(turning, firstDuration * parameters.rotateRatio)));
        // Squared, half of the time makes a quarter of the way. A sweet that is redirected is
        // already moving, and would seem to stop if it began so slowly again.
        pose.position = Lerp(from, to, isRedirected ? part : part * part);
        pose.GiveTo(*object);
    }
}

Task<> Match3DFlyAnimator::Slide(Ref<HeapObject> object, Goal goal)
{
    const Pose start = Pose::Of(*object);
    const std::optional<Pose> first = goal();
    if (!first) co_return;
    // Taken once from the first goal; a goal that moves later changes the pace, not the time.
    const float duration = (first->position - start.position).Length() / Match3DParameters().moveSpeed;
    for (float elapsed = 0; elapsed < duration;)
    {
        co_await Frame.Next(object->WhileInUse());
        const std::optional<Pose> end = goal();
        if (!end) co_return;
        elapsed += Frame.Delta;
        start.Towards(*end, SlowingDown(Part(elapsed, duration))).GiveTo(*object);
    }
}

}
