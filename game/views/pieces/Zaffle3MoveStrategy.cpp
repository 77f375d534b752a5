/*
 * Moves a piece across the board, lands it and lets it bounce. BeforeGameUpdate advances the move
 * and, once it is finished, completes its task; AfterGameUpdate then settles the piece, unless a
 * new move has begun in between. Zaffle3MoveStrategy joins this with a bounce and a developers'
 * equal-speed component, whose managers are shared by all pieces. The initialiser at the end makes
 * Create the source of move strategies for the game.
 */
#include "game/views/pieces/Zaffle3MoveStrategy.h"

#include "game/data/CheatData.h"
#include "game/data/SimpleSound.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/views/pieces/GameParametersManager.h"

namespace Custom
{

// ---- the way

CustomWaitEntityMoveStrategy::CustomWaitEntityMoveStrategy()
{
    // The speeds are copied once per strategy, so later changes to the parameters reach only
    // pieces made afterwards. The bounce steps, in contrast, are read at each landing.
    const GameParametersManager& speeds = GameParameters();
    SetEndDropSpeed(speeds.endDropSpeed);
    SetStartDropSpeed(speeds.startDropSpeed);
    SetDropAcceleration(speeds.dropAcceleration);
    SetSwapSpeed(speeds.swapSpeed);
}

Task<> CustomWaitEntityMoveStrategy::Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode)
{
    const Ptr<Entity> entity = CustomEntityView()->GetEntity();
    // Only a living entity may move. With none, or a destroyed one, the view is removed and a
    // finished task returned, so that nobody waits for a move that will not happen.
    if (entity && entity->GetMatchState() != MatchState::DESTROYED) return WaitEntityMoveStrategy::Move(view, start, end, reason, drawMode);

    Q7NLogger::LogError("(CustomEntityView.Move) CustomWaitEntityMoveStrategy: Entity {} is Already Destroyed!!",
                        entity ? NameOf(entity->Index()) : "");
    CustomEntityView()->DestroySelf();
    return Task<>::Done();
}

/// It comes to the very centre of each tile on its way.
void CustomWaitEntityMoveStrategy::BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    if (!IsMoving()) return;
    // Read before the base step, because that step can turn MOVING into FINISHED and the kind of
    // move would be lost.
    const bool isPlainMove = MovingState() == Gildrake::MovingState::MOVING;
    SpeedEntityMoveStrategy::BeforeGameUpdate(controller, playGameView, tileView);
    if (MovingState() != Gildrake::MovingState::FINISHED) return;
    if (isPlainMove) Moved().SetLocalPosition({});
    // Completing the task can let a waiting caller start the next move at once. The state is then
    // no longer FINISHED, and AfterGameUpdate leaves the piece alone.
    CompleteMyTask();
}

/// When the next move has begun already, the piece has not landed: it keeps its speed, and nothing is heard.
void CustomWaitEntityMoveStrategy::AfterGameUpdate(IGameController&, IPlayGameView&, ITileView&)
{
    if (MovingState() != Gildrake::MovingState::FINISHED) return;
    SetMovingState(Gildrake::MovingState::READY);
    Moved().SetLocalPosition({});
    // Only a piece that came by MOVE is heard. The reason has to be read here, before it is reset
    // to NONE below.
    if (MovingReason() == Gildrake::MovingReason::MOVE) SimpleSound::Play("block_fall", false, 0.2f);
    // The next fall starts slowly again instead of going on with the speed of this one.
    SetSpeed(StartDropSpeed());
    SetOutDirection({});
    inDirection = {};
    SetMovingReason(Gildrake::MovingReason::NONE);
}

// ---- the landing

[[clang::no_destroy]] static View::BounceTweenEntityMoveComponentManager bounces;

CustomBounceTweenEntityMoveComponent::CustomBounceTweenEntityMoveComponent(CustomWaitEntityMoveStrategy& strategy)
    : BounceTweenEntityMoveComponent(strategy, bounces), customStrategy(strategy)
{}

void CustomBounceTweenEntityMoveComponent::CreateBounceTween(IPlayGameView&, Vector2 currentOutDirection)
{
    const Ptr<Custom::CustomEntityView> view = customStrategy.CustomEntityView();
    Node& node = view->GetNode();
    // The hops start from the centre of the tile and return to where they started, so the piece
    // has to be centred first.
    node.SetLocalPosition({});
    if (auto* own = dynamic_cast<ICustomBounceView*>(view.Get()))
    {
        bounceTween = own->CreateBounceTween(currentOutDirection);
        return;
    }

    constexpr float Height = 0.3f; // of the highest hop, in tiles
    constexpr int FurthestFall = 8; // beyond the first tile
    // Runs from 0 to 1 with the length of the fall: a distance of 1 gives 0, 5 gives 4 / 8 = 0.5,
    // and 9 or more gives 1.
    const float fall = float(std::clamp(MoveDistance() - 1, 0, FurthestFall)) / FurthestFall;
    // Points against the fall. Half a tile times 2 * 0.3 makes 0.3 of a tile, which each step then
    // scales by its modifier.
    const Vector2 back = -currentOutDirection.Normalized() * CustomEntityView::GetHalfTileSize() * (2 * Height);
    const std::vector<BounceInfo>& steps = GameParameters().bounces;
    if (steps.empty()) return;
    Sequence& hops = Sequence::Make();
    // Two yoyo loops go out and come back, so a step of 0.1 seconds takes 0.2 in all. The hops
    // follow one another.
    for (const BounceInfo& step : steps)
        hops.Append(MoveLocalTo(node, back * step.modifier.At(fall), step.second.At(fall)).SetLoops(2, LoopKind::Yoyo));
    bounceTween = hops.SetTarget(node);
}

// ---- one speed

[[clang::no_destroy]] static View::SameSpeedEntityMoveComponentManager speeds;

CustomSameSpeedEntityMoveComponent::CustomSameSpeedEntityMoveComponent(CustomWaitEntityMoveStrategy& strategy)
{
    if (CheatData::SetDropSpeedEqual) base = New<View::SameSpeedEntityMoveComponent>(strategy, speeds);
}

void CustomSameSpeedEntityMoveComponent::UpdateSpeedAll(const Tile& tile)
{
    // The switch is asked on each call, but a piece keeps what its constructor found: switched on
    // later, it does not slow or speed pieces that have no base component.
    if (CheatData::SetDropSpeedEqual) speeds.UpdateSpeed(tile);
}

// ---- all together

Zaffle3MoveStrategy::Zaffle3MoveStrategy(Ref<CustomWaitEntityMoveStrategy> base)
    : CompositeEntityMoveStrategy(base, {New<CustomBounceTweenEntityMoveComponent>(*base), New<CustomSameSpeedEntityMoveComponent>(*base)}),
      base(base)
{}

// A new strategy for each call, since speed, direction and state belong to a single piece. The
// base comes first because both components keep a reference to it.
Ref<Zaffle3MoveStrategy> Zaffle3MoveStrategy::Create() { return New<Zaffle3MoveStrategy>(New<CustomWaitEntityMoveStrategy>()); }

static const bool isInstalled = []
{
    CustomGameInitializer::MoveStrategies = []() -> Ref<IEntityMoveStrategy> { return Zaffle3MoveStrategy::Create(); };
    return true;
}();

}
