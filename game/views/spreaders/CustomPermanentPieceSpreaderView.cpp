/*
 * Shows a spreader as a frog or as a gumball jar, and IsCandy picks the branch in nearly every
 * step. Hits set triggers whose number is worked out from the entity's durability, and the
 * animations call back into SpreadEntities and SpreadCandies at the moment of the throw.
 * Destruction runs on the frog's animator for both looks.
 */
#include "engine/core/Random.h"
#include "game/data/SimpleSound.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/effects/GlobalSpreadAbilityHandler.h"

namespace Custom
{

/// A frog that blows bubbles, or a gumball jar with a lamp for each hit that it has taken.
class CustomPermanentPieceSpreaderView : public BlockerViewOf<CustomPermanentPieceSpreader>,
                                         public IDisplayTypeRootView,
                                         public IHaveCustomThrowPosition,
                                         public IRecover
{
    DESCRIBE(CustomPermanentPieceSpreaderView, BlockerView, displayRoots, frogAnimator, throwFrom, bubble, candyAnimator, throwCandy,
             SpreadEntities, SpreadCandies)

public:
    const std::vector<Weak<Node>>& DisplayTypeRoots() const override { return displayRoots; }
    Vector3 GetThrowStartPoint() const override { return (IsCandy() ? throwCandy : throwFrom)->Position(); }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // Updates can also find the jar inactive, so it is closed here as well as in OnHit.
        if (IsCandy() && !TypedEntity()->IsActive()) CloseCandyBucket(Durability());
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        if (!IsCandy())
        {
            frogAnimator->SetTrigger("hit");
            // The bubble swells past 0.8 and settles there. The task returned below waits for the
            // frog's clip, not for this tween.
            blowing = ScaleTo(*bubble, 0.8f, 0.23f).SetEase(Ease(EaseKind::OutBack, 2));
            return ::Utility::AnimatorExtension::WaitForCurrentClip(*frogAnimator);
        }
        // Full durability after a hit is read as a throw and plays "01hit". Otherwise the number
        // is the durability plus one, so 2 gives "03hit" and 1 gives "02hit".
        const bool hasThrown = Durability() == TypedEntity()->DURABILITY_MAX();
        if (!TypedEntity()->IsActive()) CloseCandyBucket(Durability() + 1);
        else candyAnimator->SetTrigger(fmt::format("{:02}hit", hasThrown ? 1 : std::clamp(Durability() + 1, 1, 3)));
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        // Lifted to the effects layer before the jump starts, so that the whole leap is drawn
        // there.
        ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
        frogAnimator->SetTrigger(Random::Range(0, 2) == 0 ? "jump" : "jump_02");
        SimpleSound::Play("gumballjar_break");
        return ::Utility::AnimatorExtension::WaitForCurrentClip(*frogAnimator);
    }

    void OnRecoverPlay(IPlayGameController&) override
    {
        if (!IsCandy()) return;
        // A durability of 3 or more gives "04", the stage Draw begins with, and 0 gives "01". An
        // inactive jar goes to "closeIdle" instead of playing a numbered close.
        candyAnimator->SetTrigger(TypedEntity()->IsActive() ? fmt::format("{:02}", std::clamp(Durability() + 1, 1, 4)) : "closeIdle");
    }

private:
    bool IsCandy() const { return TypedEntity()->IsCandy(); }
    bool ShowsIcon() const override { return IsMission() || IsPlacement(); }
    void DrawIcon() override { missionRenderer->SetSprite(IsCandy() ? "gumball_jar" : "frog"); }

    void Draw(Ptr<Tile>, Layer) override
    {
        // The bubble has no size until a hit blows it up.
        bubble->SetScale(0);
        frogAnimator->SetTrigger("idle");
        if (IsCandy()) candyAnimator->SetTrigger("04");
    }

    void CloseCandyBucket(int durability)
    {
        // With a maximum of 3, a passed durability of 2 gives "01close" and 1 gives "02close". The
        // clamp keeps to the three stages that exist.
        candyAnimator->SetTrigger(fmt::format("{:02}close", std::clamp(TypedEntity()->DURABILITY_MAX() - durability, 0, 2)));
    }

    // By its animations.
    void SpreadEntities() { blowing = ScaleTo(*bubble, 0, 0.001f).SetDelay(0.035f); }
    // Lifts the lock on the entity when the animation reaches this call. A jar animation that
    // lacks the call would leave the lock as it was.
    void SpreadCandies() { TypedEntity()->lockSpread = false; }

    std::vector<Weak<Node>> displayRoots;
    Animator frogAnimator{"idle", "hit", "jump", "jump_02"}; // it also takes a jar away
    Weak<Node> throwFrom, bubble;
    Animator candyAnimator{"closeIdle", Stages("{:02}", 1, 4), Stages("{:02}hit", 1, 3), Stages("{:02}close", 0, 2)};
    Weak<Node> throwCandy;
    AnimationSlot blowing;
};

REGISTER(CustomPermanentPieceSpreaderView)

}
