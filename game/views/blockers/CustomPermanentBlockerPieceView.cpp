/*
 * Shows the two kinds of permanent blocker through one outer view, which takes its subview from
 * the display type. A hit that counts for a goal makes a second view of the same entity, which
 * waits unseen for a moment and then flies to that goal. The hit does not wait for this flight.
 * Instead the two sides are tied by matching delays and by a static count of waiting copies, which
 * holds back destruction. The oven also keeps a closed flag, which drawing clears and a recovered
 * level works out anew.
 */
#include "engine/core/Underway.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/blockers/CustomPermanentBlockerPiece.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/play/Mission.h"
#include "match3/view/MissionView.h"
#include "match3/view/ViewFactory.h"

namespace Custom
{

/// An oven. It shows its gingerbread as the level begins, and closes for good when enough was baked.
class PermanentNormalBlockerPieceView : public CustomEntitySubView<CustomPermanentBlockerPiece>, public IRecover
{
    DESCRIBE(PermanentNormalBlockerPieceView, CustomEntitySubViewBase, animator)

public:
    // Ends the "tutorialOpen" that Draw set, and so asks the same question as Draw. If the two
    // conditions differed, an oven could stay in its opening pose, or close without having opened.
    void OnInitialPushedState()
    {
        if (CanShowStartAnim()) animator->SetTrigger("tutorialClose");
    }

    // Draw clears the flag, so it has to come before this. The other way round, a finished oven
    // would look open again.
    void OnRecoverPlay(IPlayGameController& controller) override
    {
        isClose = TypedEntity()->IsDone(controller, TypedEntity()->GetTile(controller)); // or it would invite hits that count for nothing
        animator->SetTrigger(isClose ? "close" : "idle");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // A closed oven plays no sound and gets no "hit" trigger, which could take it out of its
        // closed pose.
        if (isClose) return Task<>::Done();
        SimpleSound::Play("destroy_oven");
        animator->SetTrigger("hit");
        return Task<>::Done();
    }

    /// The goal of the other machine does not close it.
    void OffAllOven(const Mission& mission)
    {
        const Entity* wanted = mission.MissionEntity();
        // Leaves early outside play, for a goal without an entity, and for one that wants another
        // kind, since CompareTo gives 0 for a match. Testing isClose keeps a second finished goal
        // from playing the closing again.
        if (isClose || DrawMode() != Gildrake::DrawMode::GAME || !wanted || wanted->CompareTo(GetEntity().Get()) != 0) return;
        animator->SetTrigger("close");
        isClose = true;
    }

private:
    bool CanShowStartAnim() const { return DrawMode() == Gildrake::DrawMode::GAME && CurrentGameData::CanShowStartAnim(); }
    void Draw() override
    {
        isClose = false;
        animator->SetTrigger(CanShowStartAnim() ? "tutorialOpen" : "idle");
    }

    Animator animator{"idle", "hit", "close", "tutorialOpen", "tutorialClose"};
    bool isClose = false;
};

/// A machine for candy floss.
class PermanentSpecialBlockerPieceView : public CustomEntitySubView<CustomPermanentBlockerPiece>
{
    DESCRIBE(PermanentSpecialBlockerPieceView, CustomEntitySubViewBase, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("destroy_oven");
        animator->SetTrigger("cottoncandy_hit");
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        ShowEffect("CrashPermanentBlocker");
        SimpleSound::Play("cotton candy machine_destroy");
        return Task<>::Done();
    }

private:
    // There is no idle trigger to set here, so a restart brings the animator back to its
    // beginning.
    void Draw() override { animator->Restart(); }

    Animator animator{"cottoncandy_hit"};
};

/// Either of the two stays where it is, and sends a copy of its icon to the goal for each hit.
class CustomPermanentBlockerPieceView : public ThemedBlockerView
{
    DESCRIBE(CustomPermanentBlockerPieceView, ThemedBlockerView)

public:
    void OnInitialPushedState(IPlayGameController&, const PlayPageParam&) override
    {
        if (Oven()) Oven()->OnInitialPushedState();
    }
    void OnAfterCompleteMission(Mission& mission) override
    {
        if (Oven()) Oven()->OffAllOven(mission);
    }

    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override
    {
        // Started but not awaited, so that the copy below is made at once and not after the hit
        // animation.
        ThemedBlockerView::OnHit(view, tile, entity, hitType).Start();
        // Both kinds may be wanted, so each copy looks for its own goal.
        for (const Ref<Mission>& mission : view.Controller()->Missions())
            if (mission.Get() && mission->IsValid(&tile, entity) && view.GetMissionView(*mission))
            {
                CreateCloneAndMoveToMissionView(view, tile, *view.GetMissionView(*mission)).Start();
                // One hit sends at most one copy, even if several goals would accept the entity.
                break;
            }
        return Task<>::Done();
    }

    /// This flight is not seen: it makes the counter wait for the copy.
    Task<> OnAchieveMission(PlayGameView&, Vector3, Ptr<Tile>, Ptr<Entity>) override
    {
        GetNode().SetScale(0);
        // This must equal the copy's own wait and flight: 0.5 + 0.9 = 1.4 seconds for the oven,
        // 0.4 + 0.9 = 1.3 for the other. A shorter delay would let the counter change before the
        // copy lands.
        co_await Frame.Delay(CloneWait() + FlightSeconds, WhileInUse());
    }

    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override
    {
        // The count is shared, so this also waits for copies sent by other blockers. Copies
        // already in flight do not hold it up.
        if (animateCount > 0) co_await Frame.Until([] { return animateCount == 0; }, WhileInUse());
        co_await ThemedBlockerView::OnDestroyEntity(view, ignoreEffect);
    }

private:
    static constexpr float MissionPosY = 52.7f; // how high the gingerbread jumps
    static constexpr float FlightSeconds = 0.9f;

    bool IsNormal() const { return GetEntity()->DisplayType() == 0; }
    float CloneWait() const { return IsNormal() ? 0.5f : 0.4f; }
    // Null for the other kind, whose subview fails the cast, so callers have to test it.
    PermanentNormalBlockerPieceView* Oven() const { return dynamic_cast<PermanentNormalBlockerPieceView*>(SubView().Get()); }

    Theme GetTheme() const override
    {
        return IsNormal() ? Theme{"SubviewPermanentNormalBlockerPiece", "gingerman_m"}
                          : Theme{"SubviewPermanentSpecialBlockerPiece", "PERMANENT_SPECIAL_BLOCKER_PIECE_m"};
    }
    void DrawIcon() override
    {
        ThemedBlockerView::DrawIcon();
        // Raises the icon in the goal display and in flying copies, which are made in the same
        // mode. Setting 0 otherwise clears a height left from an earlier drawing.
        missionRoot->SetLocalPosition({0, IsNormal() && DrawMode() == Gildrake::DrawMode::MISSION ? MissionPosY : 0, 0});
    }

    Task<> CreateCloneAndMoveToMissionView(PlayGameView& view, Tile& tile, View::MissionView& goal)
    {
        const Ref<Entity> entity(GetEntity());
        const Ptr<View::EntityView> made =
            View::ViewFactory::CreateEntityView(view.Controller(), nullptr, *entity, Gildrake::DrawMode::MISSION);
        if (!made)
        {
            Q7NLogger::LogError("(CreateCloneAndMoveToMissionView) entityView is null!");
            co_return;
        }
        // A local of the coroutine, so it lasts until the flight awaited at the end is over. The
        // tile and the goal come in as references and are used after the wait, so they have to
        // outlive it.
        const View::PassingView clone(made, entity);
        clone->ResetRenderers(SortingLayer::MissionEffect, "MaskSprite0");
        clone->Transform().SetParent(view.GetCameraOffset(), false);
        // Keeps the copy out of sight while it waits. AnimateToMission gives it its size when it
        // sets out.
        clone->Transform().SetScale(0);
        {
            // The inner braces end this object with the delay, so the count covers the wait and
            // not the flight.
            const Underway waiting(animateCount);
            co_await Frame.Delay(CloneWait(), clone->WhileInUse());
        }
        if (!view.Controller()) co_return; // the level has been left
        // Called on the clone, so that its node moves and not the one on the board. The cast to a
        // reference throws if the factory made another type of view.
        co_await dynamic_cast<CustomPermanentBlockerPieceView&>(*clone).AnimateToMission(view.GetTilePosition(tile),
                                                                                         Vector2(goal.GetNode().Position()));
    }

    Task<> AnimateToMission(Vector3 start, Vector3 goalPosition)
    {
        GetNode().SetLocalPosition(start);
        GetNode().SetScale(IsNormal() ? 1.3f : 1);
        // The three tweens start together. The oven's copy shrinks from 1.3 to 1 over the whole
        // 0.9 seconds, while its raised icon sinks to the node's centre in the first 0.45, so that
        // it lands exactly on the goal.
        return Sequence::Make()
            .Append(MoveTo(GetNode(), goalPosition, FlightSeconds).SetEase(EaseKind::InBack))
            .Join(ScaleTo(GetNode(), 1, FlightSeconds))
            .Join(MoveLocalTo(*missionRoot, {}, FlightSeconds / 2).SetEase(EaseKind::OutQuad))
            .SetTarget(GetNode())
            .Ended();
    }

    static inline int animateCount = 0; // copies that have not set out yet
};

REGISTER(PermanentNormalBlockerPieceView)
REGISTER(PermanentSpecialBlockerPieceView)
REGISTER(CustomPermanentBlockerPieceView)

}
