/*
 * Shares bounce distance and speed among pieces that are one above another. Each manager walks
 * from a tile with GoUp and hands a value to the components it meets on the way. The bounce
 * components keep their place up to date with GoTo; their distance is sent on in
 * OnDidBeforeGameUpdate and cleared in AfterGameUpdate once a bounce has been made.
 */
#include "match3/view/EntityMoveComponents.h"

using namespace Engine;

namespace Gildrake::View
{

// ---- the bounce

void BounceTweenEntityMoveComponentManager::SendMoveDistance(int moveDistance, const Tile& tile)
{
    GoUp(tile, [&](const List& here, const Tile&)
    {
        for (BounceTweenEntityMoveComponent* component : here) component->SendMoveDistance(moveDistance);
        return true;
    });
}

void BounceTweenEntityMoveComponent::OnCreate(IEntityView&, Ptr<Tile> start)
{
    GoTo(start.Get());
    moveDistance = 0;
}

void BounceTweenEntityMoveComponent::OnDestroy()
{
    GoTo(nullptr);
    StopBounce();
}

void BounceTweenEntityMoveComponent::Move(IPlayGameView&, Tile& start, Tile& end, MovingReason, DrawMode)
{
    GoTo(&end);
    StopBounce();
    // The distance adds up over several moves until a bounce is made: going from (2,5) to (2,3)
    // adds 2. Conveyor adds nothing.
    moveDistance += std::abs(start.X() - end.X()) + std::abs(start.Y() - end.Y());
}

void BounceTweenEntityMoveComponent::Conveyor(IPlayGameView&, Tile&, Tile& end)
{
    GoTo(&end);
    StopBounce();
}

void BounceTweenEntityMoveComponent::OnDidBeforeGameUpdate(IGameController&, IPlayGameView&, ITileView& tileView)
{
    const MovingState state = strategy->MovingState();
    if (state == MovingState::PORTAL_OUT) moveDistance = 1;
    if (state == MovingState::FINISHED) manager.SendMoveDistance(moveDistance, *tileView.GetTile());
}

void BounceTweenEntityMoveComponent::AfterGameUpdate(IGameController&, IPlayGameView& playGameView, ITileView&)
{
    if (strategy->MovingState() != MovingState::FINISHED) return;
    StopBounce();
    // A piece that finished for another reason gets no bounce and keeps the distance gathered so
    // far.
    if (strategy->MovingReason() != MovingReason::MOVE) return;
    CreateBounceTween(playGameView, strategy->OutDirection());
    moveDistance = 0;
}

// ---- one speed for a column

void SameSpeedEntityMoveComponentManager::UpdateSpeed(const Tile& tile)
{
    // The moving components are gathered before any speed is sent, so that sending cannot change
    // what the walk reads from GetSpeed.
    std::vector<std::pair<const Tile*, const SameSpeedEntityMoveComponent*>> moving;
    GoUp(tile, [&](const List& here, const Tile& at)
    {
        for (const SameSpeedEntityMoveComponent* component : here)
            if (component->GetSpeed())
            {
                // The first component found with a speed speaks for its way, and the walk goes no
                // further there.
                moving.emplace_back(&at, component);
                return false;
            }
        return true;
    });
    for (const auto& [from, component] : moving) SendSpeed(*component->GetSpeed(), *from); // where ways meet, the first one's
}

void SameSpeedEntityMoveComponentManager::SendSpeed(float speed, const Tile& tile)
{
    GoUp(tile, [&](const List& here, const Tile&)
    {
        for (SameSpeedEntityMoveComponent* component : here) component->SendSpeed(speed);
        return true;
    });
}

}
