/*
 * Animates one pooled coin with tween sequences: OnAppear lets it pop out and drift, DoJump lets
 * it hop and fade. Both start from Begin, which marks the sequence with the coin's id and node.
 * OnDisabled kills by that id, while AnimateGainCoin stops the drift by the node.
 */
#include "game/rewards/GainCoinAnimator.h"

#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "foundation/utility/GaussianRandom.h"

using Q7NModule::Utility::GaussianRandom;

REGISTER(GainCoinAnimator)

static constexpr float coinWorldUnit = 128; // points

Sequence& GainCoinAnimator::Begin(float alpha)
{
    spriteRenderer->SetColor({1, 1, 1, alpha});
    GetNode().SetScale(0);
    Sequence& sequence = Sequence::Make();
    sequence.SetId(Id()).SetTarget(GetNode());
    return sequence;
}

Sequence& GainCoinAnimator::OnAppear(Vector3 position)
{
    Node& coin = GetNode();
    coin.SetPosition(position);
    // The scatter is normally distributed and wider than it is high: u = 1 and v = 1 move the coin
    // by 44.8 and 19.2 points in the first 0.15 seconds, and the slow drift doubles that.
    const float u = float(GaussianRandom::NextNormal()), v = float(GaussianRandom::NextNormal());
    const Vector3 offset = Vector3(u * 0.35f, v * 0.15f, 0) * coinWorldUnit;
    return Begin(0)
        .Append(FadeTo(*spriteRenderer, 1, 0.15f))
        .Join(ScaleTo(coin, 1, 0.15f))
        .Join(MoveTo(coin, position + offset, 0.15f))
        .Append(MoveTo(coin, position + offset * 2, 0.5f));
}

Sequence& GainCoinAnimator::DoJump(float power)
{
    Node& coin = GetNode();
    const Vector3 start = coin.Position();
    return Begin(1)
        .Append(JumpTo(coin, start, power * coinWorldUnit, 1))
        .Join(ScaleTo(coin, 1, 1).SetEase(EaseKind::OutQuart))
        .Join(MoveTo(coin, Axis::X, start.x + Random::Range(-1.f, 1.f) * coinWorldUnit, 1))
        .Insert(0.5f, FadeTo(*spriteRenderer, 0, 0.5f));
}

void GainCoinAnimator::OnDisabled()
{
    Tweens::Kill(Id());
    // Back to opaque white, as a coin may be put away in the middle of a fade and is used again.
    if (spriteRenderer) spriteRenderer->SetColor({1, 1, 1, 1});
}
