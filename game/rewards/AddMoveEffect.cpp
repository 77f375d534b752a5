/*
 * Shows a "+N" badge that pops up, flies to a goal and vanishes there in a burst. Each Animate
 * method extends the sequence begun by PopIn and ends in Fly, which waits for it and returns the
 * badge to the pool it came from.
 */
#include "game/rewards/AddMoveEffect.h"

#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/rewards/GainTargets.h"
#include "game/ui/animations/TweenPreset.h"
#include "game/ui/EffectHandler.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(AddMoveEffect)
REGISTER(AddMoveIcon)

Ptr<AddMoveEffect> AddMoveEffect::Create(bool isBig) { return Pool::GetItem<AddMoveEffect>(isBig ? "AddMoveEffectBig" : "AddMoveEffect"); }

// A badge from the pool still has the state of its last flight, so tail, scale and placement are
// reset each time.
void AddMoveEffect::OnEnabled()
{
    badgeTail->SetActive(false);
    badgeScaler->SetScale(0);
    GetNode().SetLocalPosition({});
    GetNode().SetLocalRotation({});
    GetNode().SetScale(1);
}

Task<> AddMoveEffect::AnimateBadge(Vector3 startPos, Vector3 goalPos, int addMove, std::function<void()> onArrived)
{
    // The badge sets off after 0.5 s of popping in and 0.75 s of waiting, with its tail shown from
    // the start.
    Sequence& flight = PopIn(startPos, addMove).Wait(0.75f);
    badgeTail->SetActive(true);
    return FlyTo(flight, goalPos, 0.5f, std::move(onArrived));
}

Task<> AddMoveEffect::AnimateBadgeOnCone(Vector3 startPos, Vector3 goalPos, int addMove, std::function<void()> onArrived)
{
    // Here the tail appears only at take-off, after 0.5 + 0.7 + 0.5 + 0.3 = 2 s; the rise is
    // joined to the growth and adds no time.
    Sequence& flight = PopIn(startPos, addMove)
                           .Wait(0.7f)
                           .Append(ScaleTo(*badgeScaler, 1.5f, 0.5f).SetEase(EaseKind::OutBack))
                           .Join(MoveTo(*moveRoot, Axis::Y, startPos.y + 1, 0.5f))
                           .Wait(0.3f)
                           .Call([this] { badgeTail->SetActive(true); });
    return FlyTo(flight, goalPos, 0.9f, std::move(onArrived));
}

Task<> AddMoveEffect::FlyTo(Sequence& flight, Vector3 goalPos, float endScale, std::function<void()> onArrived)
{
    flight.Append(TweenPreset::MoveBadge(*moveRoot, goalPos)).Join(ScaleTo(*badgeScaler, endScale, 0.6f).SetEase(EaseKind::OutQuad));
    // The callback runs on arrival, but the wait of 1 added below means the returned task ends a
    // second later.
    flight.Call([this, goalPos, onArrived]
    {
        Arrive(goalPos);
        if (onArrived) onArrived();
    });
    return Fly(flight.Wait(1));
}

Task<> AddMoveEffect::AnimateBadgeAsItem(int addMove)
{
    const Ptr<ItemDestination> destination = ItemDestination::GetLastOne();
    // With no destination registered, the badge flies to the origin.
    const Vector3 goalPos = destination ? destination->GetDestPos() : Vector3();
    return Fly(PopIn({}, addMove)
                   .Wait(0.3f)
                   .Append(MoveTo(*moveRoot, goalPos, 0.7f).SetEase(EaseKind::InBack))
                   .Join(ScaleTo(*badgeScaler, 0.5f, 0.6f).SetEase(EaseKind::OutQuad))
                   .Call([this, goalPos] { Arrive(goalPos); }));
}

Sequence& AddMoveEffect::PopIn(Vector3 position, int addMove)
{
    moveRoot->SetPosition(position);
    moveText->SetText(fmt::format("+{0}", addMove));
    return Sequence::Make().Append(ScaleTo(*badgeScaler, 1, 0.5f).SetEase(EaseKind::OutBack));
}

void AddMoveEffect::Arrive(Vector3 goalPos)
{
    // Hides the badge at once, while its node stays in use until Fly hands it back.
    badgeScaler->SetScale(0);
    EffectHandler::CreateEffect("FlyAwayMerge", goalPos);
    SimpleSound::Play("5moves2");
}

Task<> AddMoveEffect::Fly(Sequence& flight)
{
    // Taken before the wait. If the badge went back to the pool meanwhile, the token is cancelled,
    // and returning it again could take it from its next user.
    const Cancellation::Token inUse = WhileInUse();
    co_await flight.SetTarget(*this).Ended(inUse);
    if (!inUse.IsCancelled()) Pool::AbandonImmediate(GetNode());
}

void AddMoveIcon::ShowShine()
{
    shine->SetActive(true);
    EffectHandler::CreateEffect("AppearIcon", GetNode().Position(), {2, 2, 2});
}

}
