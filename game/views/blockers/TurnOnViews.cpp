// The pieces that are turned on: white chocolate, the soda rocket and the rubber duck.

#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/CrashEffectHandler.h"
#include "game/views/pieces/EdgeDrawers.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/MatchableView.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A duck leaps out of its bath, before it flies to its goal.
class RubberDuckMissionEffectHandler : public Component
{
    DESCRIBE(RubberDuckMissionEffectHandler, Component, animator, rubberDuckTransform)

public:
    Node& RubberDuckTransform() const { return *rubberDuckTransform; }

    Task<> ShowMissionRemove()
    {
        // Only the first clip is waited for. The task ends as soon as 02 is triggered, and the
        // caller reads the duck's position and angle at that moment.
        animator->SetTrigger("01");
        co_await ::Utility::AnimatorExtension::WaitForCurrentClip(*animator);
        animator->SetTrigger("02");
    }

private:
    Animator animator{"01", "02"};
    Weak<Node> rubberDuckTransform;
};

/// For a rocket it is also what flies: then its sub-view does the work.
class CustomTurnOnPieceView : public TypedEntityView<CustomTurnOnPiece, ThemedBlockerView>, public IFlyAwayAnimatorView
{
    DESCRIBE(CustomTurnOnPieceView, ThemedBlockerView)

public:
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity>) override
    {
        // Each type has its own way to the goal. Any other type ends at once and doesn't move.
        if (TypedEntity()->EntityType() == CustomTurnOnPiece::Type::Normal) return OnAchieveMissionNormalType(goalPosition);
        if (TypedEntity()->EntityType() == CustomTurnOnPiece::Type::Special) return OnAchieveMissionSpecialType(view, goalPosition, *tile);
        return Task<>::Done();
    }

    std::string GetDisplayText() const override
    {
        return fmt::format("{}\n{}\nT + 스크롤로 그룹 지정{}\nT + wheel: its group", ThemedBlockerView::GetDisplayText(),
                           TypedEntity()->EntityType() == CustomTurnOnPiece::Type::Normal ? "화이트 초콜릿 바" : "로켓",
                           Durability() == 0 ? "\n(이미 히트된녀석 / it is lit already)" : "");
    }

    // The node and its end are this view's own, not the sub-view's. Trail, sprite, launch and
    // arrival are passed on to the sub-view.
    Node& FlyerNode() const override { return GetNode(); }
    void DestroySelf() override { ThemedBlockerView::DestroySelf(); }
    void ShowTrail() override
    {
        if (Flyer()) Flyer()->ShowTrail();
    }
    void HideTrail() override
    {
        if (Flyer()) Flyer()->HideTrail();
    }
    void HideSprite() override
    {
        if (Flyer()) Flyer()->HideSprite();
    }
    void OnArriveTarget(Node& viewTransform) override
    {
        if (Flyer()) Flyer()->OnArriveTarget(viewTransform);
    }
    Task<> InitializeAbilityView(Cancellation::Token token) override
    {
        return Flyer() ? Flyer()->InitializeAbilityView(token) : Task<>::Done();
    }
    Task<> AnimateOnLaunching(Cancellation::Token token) override { return Flyer() ? Flyer()->AnimateOnLaunching(token) : Task<>::Done(); }

private:
    // Null when there is no sub-view, or when it can't fly, as with the bath and the chocolate
    // bar. The calls above then do nothing, or give a task that is already done.
    IFlyAwayAnimatorView* Flyer() const { return dynamic_cast<IFlyAwayAnimatorView*>(SubView().Get()); }

    Theme GetTheme() const override
    {
        return ByDisplayType({{"SubViewWhiteChocolate", "Fixed_bar_m"},
                              {"SubViewTurnOnRocket", "turn_on_piece_rocket_m"},
                              {"SubViewRubberDuck", "special_turn_on_piece_m"}});
    }

    void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) override
    {
        ThemedBlockerView::Draw(tile, visibleMaxLayer);
        // A missing sub-view is logged but doesn't end the drawing. Flyer gives null afterwards,
        // so the forwarded calls pass quietly.
        if (!SubView()) Q7NLogger::LogError("(OnCreate) subView is null!");
    }

    Task<> OnAchieveMissionNormalType(Vector3 goalPosition)
    {
        // Taken before the wait. If the view goes out of use while it grows, the flight to the
        // goal is left out, since by then the node may no longer stand for this piece.
        const Cancellation::Token inUse = WhileInUse();
        GetNode().SetScale(0.7f);
        // Nobody waits for the shake. It lasts 0.3 seconds, just like the growth from 0.7 to 1.1
        // that starts with it, so both are over when the flight begins.
        ShakeRotation(GetNode(), {0, 0, 30}, 0.3f);
        co_await ScaleTo(GetNode(), 1.1f, 0.3f).SetEase(EaseKind::OutBack).Ended();
        if (!inUse.IsCancelled()) co_await EntityViewMoveAnimator::MoveWithScaleDown(goalPosition, GetNode(), 1, EaseKind::InBack);
    }

    Task<> OnAchieveMissionSpecialType(PlayGameView& view, Vector3 goalPosition, Tile& tile)
    {
        const Cancellation::Token inUse = WhileInUse();
        // Hidden while the effect shows the leap, or there would be two ducks. It is shown again
        // when this view takes over the flight.
        missionRoot->SetActive(false);
        const Ptr<View::TileView> tileView = view.GetTileView(tile);
        const Ptr<EffectHandler> effect = tileView ? EffectHandler::CreateEffect("ViewRubberDuck", tileView->GetNode()) : nullptr;
        // No tile view, no effect and no such component on its node all come to the same null, and
        // then there is no flight.
        const Ref<RubberDuckMissionEffectHandler> leap(effect ? effect->GetNode().Get<RubberDuckMissionEffectHandler>() : nullptr);
        if (!leap) co_return;
        co_await leap->ShowMissionRemove();
        // Asked again because the leap takes time: the view may have gone out of use, and the
        // effect, whose duck is read next, may be gone as well.
        if (inUse.IsCancelled() || !leap) co_return;

        Node& node = GetNode();
        missionRoot->SetActive(true);
        // The view takes over the place and the angle of the effect's duck, so that the flight
        // goes on from where the leap ended.
        node.SetPosition(leap->RubberDuckTransform().Position());
        node.SetScale(0.76f);
        node.SetAngle(leap->RubberDuckTransform().Angle());
        // Drawn once and used for all three parts, so that the duck arrives at full size and
        // upright at the same moment.
        const float seconds = GameParameters().missionMoveRandomDuration.Draw();
        co_await Sequence::Make()
            .Append(MoveTo(node, goalPosition, seconds).SetEase(GameParameters().missionMoveEase))
            .Join(ScaleTo(node, 1, seconds))
            .Join(RotateTo(node, 0, seconds))
            .SetTarget(node)
            .Ended();
    }
};

/// A bottle that fills with soda in two hits.
class TurnOnRocketView : public CustomEntitySubView<CustomTurnOnPiece>, public IFlyAwayAnimatorView, public IRecover
{
    DESCRIBE(TurnOnRocketView, CustomEntitySubViewBase, animator, normalRoot, flyawayRoot, flySpriteRoots)

public:
    void Draw() override
    {
        // Brings back the bottle after a flight, in which InitializeAbilityView swapped the two
        // roots. The scale is set as well, in case a shake was cut short.
        flyawayRoot->SetActive(false);
        normalRoot->SetActive(true);
        normalRoot->SetScale(1);
        ShowStage();
    }

    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // A shake left over from the hit before is ended first, so that two of them never work on
        // the same scale.
        Tweens::KillTarget(*normalRoot, true);
        ShakeScale(*normalRoot, {0.25f, 0.25f, 0.25f}, 0.5f);
        // Durability 1 gives 01hit and durability 0 gives 02hit. The clamp keeps anything higher
        // at 01hit, as there is no hit clip for stage 0.
        const int hits = std::clamp(2 - Durability(), 1, 2);
        animator->SetTrigger(fmt::format("{:02}hit", hits));
        SimpleSound::Play("soda_rocket_fill");
        // Heard while the second hit's clip runs. The function holds nothing of this view, so it
        // doesn't matter whether the rocket is still there after 0.66 seconds.
        if (hits == 2) DelayedCall(0.66f, [] { SimpleSound::Play("soda_rocket_switch"); });
        return ::Utility::AnimatorExtension::WaitForCurrentClip(*animator);
    }

    Node& FlyerNode() const override { return GetNode(); }
    void DestroySelf() override { CustomEntitySubView::DestroySelf(); }
    void ShowTrail() override {}
    void HideTrail() override {}
    void HideSprite() override { ShowFlySprites(false); }

    Task<> InitializeAbilityView(Cancellation::Token cancellationToken) override
    {
        animator->SetTrigger("03fly");
        // The bottle stays visible for the first 0.33 seconds of the clip, and only then do the
        // two roots change places.
        co_await Frame.Delay(0.33, cancellationToken);
        flyawayRoot->SetActive(true);
        // HideSprite may have switched these off in an earlier flight, and Draw doesn't switch
        // them on again.
        ShowFlySprites(true);
        normalRoot->SetActive(false);
    }

    Task<> AnimateOnLaunching(Cancellation::Token) override
    {
        SimpleSound::Play("soda_rocket_launch");
        return Task<>::Done();
    }

    void OnArriveTarget(Node& viewTransform) override
    {
        // The crash is made where the target's view stands, whatever the place of the rocket's own
        // node.
        EffectHandler::CreateEffect("SubViewTurnOnCrash", viewTransform.Position());
        VibrationHelper::VibrateRepeat(2, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
    }

private:
    // Durability 2 shows 00idle, 1 shows 01idle and 0 shows 02idle. Unlike the hits, the stages
    // begin at 0, for the bottle that nothing has hit yet.
    void ShowStage() { animator->SetTrigger(fmt::format("{:02}idle", std::clamp(2 - Durability(), 0, 2))); }
    void ShowFlySprites(bool isShown)
    {
        for (const Weak<Node>& sprite : flySpriteRoots) sprite->SetActive(isShown);
    }

    // The ranges are those to which ShowStage and OnHit clamp their numbers. Whoever adds a stage
    // has to change both places.
    Animator animator{"03fly", Stages("{:02}idle", 0, 2), Stages("{:02}hit", 1, 2)};
    Weak<Node> normalRoot, flyawayRoot;
    std::vector<Weak<Node>> flySpriteRoots;
};

/// One whose group is drawn as one shape. The editor shows the group's number.
class TurnOnGroupView : public CustomEntitySubView<CustomTurnOnPiece>
{
    DESCRIBE(TurnOnGroupView, CustomEntitySubViewBase, groupText)

public:
    void OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ptr<IEntityMoveStrategy> moveStrategy) override
    {
        // The base goes first, because it is handed the entity and the mode, which ShowGroup,
        // ShowStage and MateOn ask for afterwards.
        CustomEntitySubView::OnCreate(tile, entity, mode, visibleMaxLayer, moveStrategy);
        groupText->GetNode().SetActive(mode == Gildrake::DrawMode::EDITOR);
        ShowGroup();
        ShowStage();
        // A neighbour counts as joined when MateOn finds a piece on it. The border is drawn here
        // alone: an update renews the number, but not the outline.
        RedrawBorder(GildrakeCustomExtension::GetAdjacentEntityInfo(tile.Get(), [this](const Tile& other) { return MateOn(other); }));
    }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        CustomEntitySubView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        ShowGroup();
    }

protected:
    virtual void ShowStage() = 0;
    virtual void RedrawBorder(const AdjacentEntityInfo& info) = 0;

    /// The piece of its group on the tile, or null.
    const TurnOnPiece* MateOn(const Tile& tile) const
    {
        // Only the numbers are compared, so the piece on this view's own tile is a mate too, and
        // two separate shapes with the same number count as one group.
        const auto* piece = tile.GetEntity<TurnOnPiece>();
        return piece && piece->Group() == TypedEntity()->Group() ? piece : nullptr;
    }

private:
    void ShowGroup()
    {
        if (DrawMode() == Gildrake::DrawMode::EDITOR) groupText->SetText(std::to_string(TypedEntity()->Group()));
    }

    Weak<Text> groupText;
};

/// A bath. The first hit takes the foam off the duck, the second the duck.
class RubberDuckView : public TurnOnGroupView
{
    DESCRIBE(RubberDuckView, TurnOnGroupView, cornerDrawerHolder, animator, rubberDuckObject)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // Durability 1 leaves the duck in the bath and triggers 01; durability 0 hides it and
        // triggers 02. While durability is still 2 or more, nothing has come off, so there is
        // neither clip nor effect. The task is done at once, so nobody waits for the clip.
        rubberDuckObject->SetActive(Durability() > 0);
        if (ReducedDurability() == 0) return Task<>::Done();
        animator->SetTrigger(fmt::format("{:02}", ReducedDurability()));
        ShowEffect("RubberDuckCoverCrash");
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        if (ignoreEffect) return Task<>::Done();
        SimpleSound::Play("chocolatebar_clear");
        ShowEffect("RubberDuckCrash");
        return Task<>::Done();
    }

private:
    static constexpr int MaxDurability = 2;
    // Counts the hits taken: durability 2 gives 0, 1 gives 1 and 0 gives 2. The clamp keeps the
    // result among the stages that the animator has.
    int ReducedDurability() const { return MaxDurability - std::clamp(Durability(), 0, MaxDurability); }

    void ShowStage() override
    {
        // Sets the resting state without a crash effect. The duck is switched on or off each time,
        // so a view made at durability 0 starts with an empty bath.
        animator->SetTrigger(fmt::format("{:02}idle", ReducedDurability()));
        rubberDuckObject->SetActive(Durability() > 0);
    }
    void RedrawBorder(const AdjacentEntityInfo& info) override { cornerDrawerHolder->DrawOnBoard(info, true); }

    Weak<EntityViewCornerDrawerHolder> cornerDrawerHolder;
    Animator animator{"01", "02", Stages("{:02}idle", 0, MaxDurability)};
    Weak<Node> rubberDuckObject;
};

/// A bar, of which each square gets a heart when it is hit.
class WhiteChocolateView : public TurnOnGroupView
{
    DESCRIBE(WhiteChocolateView, TurnOnGroupView, cornerDrawer, edgeDrawer, centerDrawer, onRoot, offRoot)

public:
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        TurnOnGroupView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // The base renews only the group's number on an update, so a changed durability has to be
        // shown here.
        ShowStage();
    }

    Task<> OnHit(PlayGameView& view, Tile&, Entity&, HitType) override
    {
        ShowStage();
        // Off means not hit yet, with durability above 0, although ShowStage shows onRoot for such
        // a square. This square is a mate as well, but at durability 0 it doesn't count.
        const auto isStillOff = [this](const Tile* tile) { return MateOn(*tile) && MateOn(*tile)->Durability() > 0; };
        // In a bar of four squares with durability 1, the first three hits play the heart. At the
        // fourth no square is left with durability, so the heart is skipped.
        if (Durability() == 0 && std::ranges::any_of(view.Controller()->PlayingTiles(), isStillOff)) ShowHitEffect(view);
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        if (ignoreEffect) return Task<>::Done();
        SimpleSound::Play("chocolatebar_clear");
        CrashEffectHandler::Create("CrashTurnOnPiece", 1, GetNode().Position());
        return Task<>::Done();
    }

private:
    void ShowStage() override
    {
        // For whole numbers the two conditions exclude each other, so exactly one of the roots is
        // visible.
        onRoot->SetActive(Durability() > 0);
        offRoot->SetActive(Durability() < 1);
    }

    void RedrawBorder(const AdjacentEntityInfo& info) override
    {
        cornerDrawer->Redraw(info);
        edgeDrawer->Redraw(info);
        centerDrawer->Redraw(info);
    }

    /// The whole bar trembles. Each square does so where it hangs, all in step, since any of them may go meanwhile.
    void ShowHitEffect(PlayGameView& view)
    {
        CrashEffectHandler::Create("CrashTurnOnPiece", 0, GetNode().Position());
        SimpleSound::Play("chocolatebar_heart");
        // A punch goes to every square of the bar, this one included. If this node is still
        // moving, the bar already trembles from another hit, and a second punch would add to the
        // first. The heart and its sound come all the same.
        if (Tweens::IsTweening(GetNode())) return;
        for (const Tile* tile : view.Controller()->PlayingTiles())
        {
            if (!MateOn(*tile)) continue;
            // The tile's piece view is only the host, and the square hangs in it as its sub-view.
            // A host of another kind, or one without a sub-view, gives null and is passed over.
            const auto* host = dynamic_cast<CustomEntityView*>(view.GetTileView(*tile)->GetEntityView(Layer::PIECE).Get());
            // The numbers are the same for all squares and the punches start in one loop, which
            // keeps them in step. The sub-view's node is moved, the same one that is asked about
            // above.
            if (auto* square = host ? dynamic_cast<Component*>(host->SubView().Get()) : nullptr)
                PunchPosition(square->GetNode(), {7, 4, 0}, 0.5f, 15);
        }
    }

    Weak<CornerDrawer> cornerDrawer;
    Weak<EdgeDrawer> edgeDrawer;
    Weak<CenterDrawer> centerDrawer;
    Weak<Node> onRoot, offRoot; // while it has durability, and afterwards
};

REGISTER(RubberDuckMissionEffectHandler)
REGISTER(CustomTurnOnPieceView)
REGISTER(TurnOnRocketView)
REGISTER(TurnOnGroupView)
REGISTER(RubberDuckView)
REGISTER(WhiteChocolateView)

}
