#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

/// The pooled coin "GainCoin".
class GainCoinAnimator final : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(GainCoinAnimator, Q7NModule::VQPool::Recycler, spriteRenderer)

public:
    /// Grows out of this place and drifts a little way off.
    Sequence& OnAppear(Vector3 position);
    /// Hops where it is and fades; the height is in world units.
    Sequence& DoJump(float power);

protected:
    void OnDisabled() override;

private:
    Sequence& Begin(float alpha);

    Weak<Image> spriteRenderer;
};
