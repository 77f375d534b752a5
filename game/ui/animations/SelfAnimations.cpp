/*
 * Sets a node moving when it is enabled, or turns it a little each frame. The repeating tweens sit
 * in slots that OnDisabled stops, possibly halfway, so several of them first restore their
 * starting look.
 */
#include "game/ui/animations/SelfAnimations.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"

REGISTER(Clicking)
REGISTER(Embossing)
REGISTER(Flickering)
REGISTER(InfiniteScaler)
REGISTER(ScaleOnActivate)
REGISTER(ShineRotate)

void Clicking::OnCreated()
{
    image = GetNode().Get<Image>();
    originScale = GetNode().Scale();
}

void Clicking::OnEnabled()
{
    image->SetColor({1, 1, 1, 0});
    ColorTo(*image, {1, 1, 1, 1}, 0.3f);
    Node& node = GetNode();
    // Undoes a tap that was broken off while small. One round lasts 0.2 + 0.2 + delay, 0.9 seconds
    // by default.
    Sequence& tap = Sequence::Make().Call([this] { GetNode().SetScale(originScale); });
    tap.Append(ScaleTo(node, originScale * 0.85f, 0.2f)).Append(ScaleTo(node, originScale, 0.2f)).Wait(delay);
    sequence = tap.SetDelay(0.5f).SetLoops(-1).SetTarget(node);
}

Task<> Embossing::ShowEffectAsync()
{
    co_await Frame.Delay(delay, WhileInUse());
    Node& node = GetNode();
    Sequence& swells = Sequence::Make();
    // Four half-swells make two swells: with duration 1 the pair takes 2 seconds, and interval
    // follows.
    for (const float scale : {1.1f, 1.f, 1.1f, 1.f}) swells.Append(ScaleTo(node, scale, duration * 0.5f).SetEase(EaseKind::OutSine));
    // A negative count such as -5 becomes -1, which repeats for ever.
    sequence = swells.Wait(interval).OnStart([&node] { node.SetScale(1); }).SetLoops(std::max(count, -1)).SetTarget(node);
}

void Flickering::OnEnabled()
{
    Opacity& group = *canvasGroup;
    Sequence& flicker = Sequence::Make().Append(FadeTo(group, 0, duration * 0.5f)).Append(FadeTo(group, 1, duration * 0.5f));
    sequence = flicker.OnStart([&group] { group.SetAlpha(1); }).SetLoops(-1).SetTarget(group);
}

void InfiniteScaler::OnEnabled() { tween = ScaleTo(GetNode(), 1.1f, 0.75f).SetLoops(-1, LoopKind::Yoyo); }

void ScaleOnActivate::OnEnabled()
{
    GetNode().SetScale(0);
    ScaleTo(GetNode(), orgScale, duration).SetEase(ease);
}

void ShineRotate::OnUpdate()
{
    // Multiplying on the right turns about the node's own axes. Frame.Delta keeps the pace at any
    // frame rate: 90 degrees a second is 1.5 in a frame of 1/60 second.
    const Quaternion q = GetNode().LocalRotation() * Quaternion::Euler(Vector3(xSpeed, ySpeed, zSpeed) * Frame.Delta);
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w); // or hours of rounding would bend it
    GetNode().SetLocalRotation({q.x / length, q.y / length, q.z / length, q.w / length});
}
