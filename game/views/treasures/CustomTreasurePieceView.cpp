/*
 * Shows a treasure in a small form under entityRoot or a big one under entityRoot2X2, and IsBig
 * decides between them at nearly every step. Draw chooses the root, and for the big form OnHit and
 * OnRecoverPlay keep the biscuits in line with the durability. On collection two paths matter:
 * OnDestroyEntity hides the view on the board and times the sound, while OnAchieveMission sinks or
 * swells a view and then moves it to the goal.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A pudding. The big one stands behind four biscuits, of which each hit breaks one.
class CustomTreasurePieceView : public BlockerViewOf<CustomTreasurePiece>, public ICustomBounceView, public IRecover
{
    DESCRIBE(CustomTreasurePieceView, BlockerView, animator, entityRoot2X2, bigEntityDurability)

public:
    /// The big one flies to its goal as it stood on the board.
    bool IsMission() const override { return IsBig() ? DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT : BlockerView::IsMission(); }
    bool CanShockWaveMove() const override { return !IsBig(); }

    void OnCreateByThrow(ICustomThrowTarget& throwTarget) override
    {
        BlockerView::OnCreateByThrow(throwTarget);
        animator->SetTrigger("bounce");
    }

    Tween& CreateBounceTween(Vector2) override
    {
        // The animator does the bouncing, so the caller gets an empty sequence merely to have a
        // tween to work with.
        AnimateBounce();
        return Sequence::Make();
    }

    Task<> OnHit(PlayGameView&, Tile& tile, Entity&, HitType) override
    {
        // Noted now because OnDestroyEntity, which needs it for its delay, is not given the tile.
        hasUpperTreasure = !IsBig() && tile.Up() && tile.Up()->HasEntity(EntityIndex::TREASURE_PIECE);
        if (!IsBig()) return Task<>::Done();
        // Durability is already lowered, so adding 1 names the stage that has just been broken:
        // with 3 left it plays "big_04_crash". The clamp keeps to the crash stages that the
        // animator declares, which begin at 1.
        animator->SetTrigger(fmt::format("big_{:02}_crash", std::clamp(Durability() + 1, 1, Biscuits)));
        // Must come before Redraw, which hides these nodes. A drop from 4 to 2 breaks the biscuits
        // with index 3 and 2 in one hit, and the check for active ones keeps those that went
        // earlier from breaking again.
        for (size_t i = size_t(std::max(Durability(), 0)); i < bigEntityDurability.size(); ++i)
            if (bigEntityDurability[i]->IsActiveSelf()) ShowBroken(*bigEntityDurability[i]);
        Redraw();
        return Task<>::Done();
    }

    void OnRecoverPlay(IPlayGameController&) override
    {
        // Draw starts a big one at "big_04_idle" whatever its durability, so the pose is set again
        // from the restored value. Unlike the crash stages, the idle ones include 0.
        animator->SetTrigger(fmt::format("big_{:02}_idle", std::clamp(Durability(), 0, Biscuits)));
        Redraw();
    }

    /// Another view of it is on the way to the goal, and the next pudding does not sink into that one.
    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        // Scale 0 hides the view while this task still runs. It lasts 0.3 seconds, or 0.65 with
        // another treasure above.
        GetNode().SetScale(0);
        co_await Frame.Delay(0.3, WhileInUse());
        SimpleSound::Play("sinker_get");
        if (hasUpperTreasure) co_await Frame.Delay(0.35, WhileInUse());
    }

    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>) override
    {
        // Token and size are taken before the first wait. Afterwards the view may no longer be in
        // use for this piece, so the token is asked before going on and the entity is not asked
        // about its size again.
        const Cancellation::Token inUse = WhileInUse();
        const bool isBig = IsBig();
        const float seconds = GameParameters().missionMoveRandomDuration.Draw();
        AnimateBounce();
        co_await (isBig ? SwellAndShake(view) : Sink());
        if (inUse.IsCancelled()) co_return;
        if (isBig)
        {
            // SwellAndShake leaves the pudding enlarged and half a tile off the view's origin.
            // Shrinking and sliding back take as long as the flight that is awaited below, so that
            // it arrives centred on the goal.
            ScaleTo(*entityRoot2X2, 0.5f, seconds).SetEase(EaseKind::InBack);
            MoveLocalTo(*entityRoot2X2, {}, seconds);
        }
        co_await MoveTo(GetNode(), goalPosition, seconds).SetEase(GameParameters().missionMoveEase).Ended();
        if (isBig && !inUse.IsCancelled()) SimpleSound::Play("bear_get");
    }

private:
    static constexpr int Biscuits = CustomTreasurePiece::MaxDurability;

    bool IsBig() const { return TypedEntity()->IsBig(); }
    void AnimateBounce() { animator->SetTrigger(IsBig() ? "big_00_bounce" : "bounce"); }

    void DrawIcon() override
    {
        // An icon is a single sprite for either size, so the root with the biscuits is not wanted.
        entityRoot2X2->SetActive(false);
        missionRenderer->SetSprite(IsBig() ? "SPIN_TREASURE_PIECE_m" : "pudding_m");
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        hasUpperTreasure = false;
        entityRoot->SetActive(!IsBig());
        entityRoot2X2->SetActive(IsBig());
        if (!IsBig()) return;
        SetRectSize(entityRoot2X2, 0.5f);
        // SwellAndShake rotates this node, so drawing sets it upright again.
        entityRoot2X2->SetAngle(0);
        if (DrawMode() == Gildrake::DrawMode::GAME)
        {
            ResetRenderers(SortingLayer::Game, "MaskSprite0");
            animator->SetTrigger("big_04_idle");
        }
        Redraw();
    }

    void Redraw()
    {
        // Biscuit i stands while the durability is above i, so the highest index goes first.
        for (size_t i = 0; i < bigEntityDurability.size(); ++i) bigEntityDurability[i]->SetActive(int(i) < Durability());
    }

    static void ShowBroken(const Node& biscuit)
    {
        SimpleSound::Play("pudding_biscuit");
        EffectHandler::CreateEffect("CrashTreasureBiscuit", biscuit.Position());
    }

    // The move of 25 down takes 0.1 seconds and is not awaited. The delay of 0.45 covers it and
    // holds the piece a little before the flight.
    Task<> Sink()
    {
        MoveLocalTo(GetNode(), Axis::Y, -25, 0.1f).SetRelative();
        ShowEffect("SinkerTail");
        co_await Frame.Delay(0.45, WhileInUse());
    }

    // Moves the view onto the entity's own tile and the pudding half a tile from there, to the
    // middle of its 2x2 area. It then shrinks to 0.9 within 0.05 seconds, after which the bounce,
    // the swelling to 1.2 and the shaking start together and end at 0.75.
    Task<> SwellAndShake(PlayGameView& view)
    {
        // Any of its four tiles may have been the one that counted.
        if (const Tile* root = view.Controller()->GetTile(TypedEntity()->X(), TypedEntity()->Y()))
            GetNode().SetPosition(view.GetTileView(*root)->GetNode().Position());
        Node& pudding = *entityRoot2X2;
        pudding.SetScale(1);
        pudding.SetLocalPosition(GetHalfTileSize());
        return Sequence::Make()
            .Append(ScaleTo(pudding, 0.9f, 0.05f))
            .Call([this] { AnimateBounce(); })
            .Insert(0.05f, ScaleTo(pudding, 1.2f, 0.7f).SetEase(Ease(EaseKind::OutBack, 10)))
            .Insert(0.05f, ShakeRotation(pudding, {0, 0, 50}, 0.7f, 10, 50))
            .SetTarget(pudding)
            .Ended();
    }

    Animator animator{"bounce", "big_00_bounce", Stages("big_{:02}_idle", 0, Biscuits), Stages("big_{:02}_crash", 1, Biscuits)};
    Weak<Node> entityRoot2X2;
    std::vector<Weak<Node>> bigEntityDurability;
    bool hasUpperTreasure = false;
};

REGISTER(CustomTreasurePieceView)

}
