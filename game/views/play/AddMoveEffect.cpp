/*
 * Flies a "+N" badge to a counter and gives it back to its pool. Create fetches the badge, and
 * AnimateBadge plays the flight and then reports the arrival.
 */
#include "game/views/play/AddMoveEffect.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/ui/EffectHandler.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using namespace Engine;
using Q7NModule::VQPool::Pool;

REGISTER(AddMoveEffect)

Ptr<AddMoveEffect> AddMoveEffect::Create(bool isBig) { return Pool::GetItem<AddMoveEffect>(isBig ? "AddMoveEffectBig" : "AddMoveEffect"); }

Task<> AddMoveEffect::AnimateBadge(Vector3 startPos, Vector3 goalPos, int addMove, std::function<void()> onArrived)
{
    // Taken before the wait: if the badge goes back to the pool meanwhile, the token is cancelled,
    // and neither effect, sound nor callback follows.
    const Cancellation::Token inUse = WhileInUse();
    Node& badge = GetNode();
    countText->SetText(fmt::format("+{0}", addMove));
    badge.SetPosition(startPos);
    badge.SetScale(0);
    // Pop 0.25, rest 0.25, flight 0.45 with the shrinking alongside: 0.95 seconds in all.
    co_await Sequence::Make()
        .Append(ScaleTo(badge, 1, 0.25f).SetEase(EaseKind::OutBack))
        .Wait(0.25f)
        .Append(MoveTo(badge, goalPos, 0.45f).SetEase(EaseKind::InBack))
        .Join(ScaleTo(badge, 0.5f, 0.45f).SetEase(EaseKind::InQuad))
        .SetTarget(badge)
        .Ended();
    if (inUse.IsCancelled()) co_return;
    EffectHandler::CreateEffect("FlyAwayMerge", goalPos);
    SimpleSound::Play("5moves2");
    onArrived();
    Pool::AbandonImmediate(badge);
}

}
