/*
 * Shows a blocker that takes on a colour when it is hit. Redraw() sets the coloured picture and
 * its opacity at once, for drawing and for recovery, while OnHit() fades the same picture in. The
 * flag isChanged parts the first coloured hit, which has a clip and a short wait, from the later
 * ones; Draw() clears it and OnRecoverPlay() sets it again from the saved colour.
 */
#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/SortingGroup.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomAbsorbPiece.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/MatchableView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A cup of shaved ice. The syrup is a second picture that fades in over the first.
class CustomAbsorbPieceView : public BlockerViewOf<CustomAbsorbPiece>, public IRecover
{
    DESCRIBE(CustomAbsorbPieceView, BlockerView, colorSpriteRenderer, animator, sortingGroup)

public:
    void OnRecoverPlay(IPlayGameController&) override
    {
        const ColorIndex saved = TypedEntity()->recoveryParameter.Color;
        // The colour comes from the recovery parameter and not from Color(). Anything but NO_COLOR
        // counts as an earlier hit, so that the next one is treated as a later hit.
        isChanged = saved != ColorIndex::NO_COLOR;
        Redraw(saved);
        if (isChanged) animator->SetTrigger("changeIdle");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        if (!Assertion::Check(bool(TypedEntity()), "(CustomAbsorbPieceView) CustomAbsorbPieceView.OnHit")) co_return;
        const ColorIndex color = TypedEntity()->Color();
        if (IsColorless(color)) co_return;
        colorSpriteRenderer->SetSprite(SpriteName(color));
        FadeTo(*colorSpriteRenderer, 1, 0.5f).SetTarget(GetNode());
        // exchange() reads the old flag and raises it in one step. The first hit finds false and
        // goes on to the clip; a later one finds true, plays its own sound and ends without the
        // wait.
        if (std::exchange(isChanged, true)) co_return SimpleSound::Play("shaved_2match");
        animator->SetTrigger("change");
        SimpleSound::Play("shaved_1match");
        co_await Frame.Delay(0.3, WhileInUse());
    }

    Task<> OnAchieveMission(PlayGameView&, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>) override
    {
        return EntityViewMoveAnimator::SwellShakeAndFly(goalPosition, GetNode());
    }

private:
    static bool IsColorless(ColorIndex color) { return color == ColorIndex::NONE || color == ColorIndex::NO_COLOR; }
    static std::string SpriteName(ColorIndex color)
    {
        return "absorb_" + (color == ColorIndex::RANDOM ? "white" : CustomColorIndex::ColorIndexToWord(color));
    }

    bool ShowsIcon() const override { return DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT; }

    void Draw(Ptr<Tile>, Layer) override
    {
        isChanged = false;
        animator->SetTrigger(IsMission() ? "mission" : "idle");
        sortingGroup->SetEnabled(IsMission());
        // The random part puts the order between -100 and -80, so that cups in flight together are
        // less likely to share one.
        if (IsMission()) sortingGroup->SetSorting(SortingLayer::MissionEffect, -90 - Random::Range(-10, 10));
        Redraw(TypedEntity()->Color());
    }

    void Redraw(ColorIndex color)
    {
        if (!IsColorless(color)) colorSpriteRenderer->SetSprite(SpriteName(color));
        colorSpriteRenderer->SetAlpha(IsColorless(color) ? 0 : 1);
    }

    Weak<Image> colorSpriteRenderer;
    Weak<SortingGroup> sortingGroup; // only in flight
    Animator animator{"idle", "change", "changeIdle", "mission"};
    bool isChanged = false;
};

REGISTER(CustomAbsorbPieceView)

}
