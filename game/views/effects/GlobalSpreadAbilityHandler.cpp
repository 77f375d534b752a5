/*
 * Throws copies of an entity, or items of a pool, from one tile to several. Each throw is a task
 * of its own that hangs its node below the end tile, moves it back to the start and lets the
 * flight carry it to the parent's origin. The public methods start one task for each end tile and
 * finish when the last has landed. The tile callback comes from the single throw, so tiles may be
 * reported before the whole is done.
 */
#include "game/views/effects/GlobalSpreadAbilityHandler.h"

#include "match3/model/IPlayGameController.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

Tween& GlobalSpreadAbilityHandler::CustomThrowSequence(Node& node)
{
    // The height passed on is measured from the higher end of the way: a start at y 200 gives 320,
    // one at -200 gives 120.
    constexpr float seconds = 0.8f, height = 120;
    const Vector3 scale = node.Scale();
    node.SetScale(scale * 0.9f);
    return Sequence::Make()
        .Append(JumpLocalTo(node, {}, std::max(0.f, node.LocalPosition().y) + height, seconds))
        .Join(ScaleTo(node, scale, seconds).SetEase(EaseKind::InQuad))
        .SetTarget(node);
}

/// The node hangs below the view of the end tile.
static Task<> ThrowFrom(PlayGameView& view, Tile& start, Tile& end, Node& node, GlobalSpreadAbilityHandler::Flight flight)
{
    // The parent stands at the end tile, so the difference puts the node over the start: from x
    // 100 to x 300 it begins at -200 and flies to 0.
    node.SetLocalPosition(view.GetTilePosition(start) - view.GetTilePosition(end));
    if (const Ptr<View::TileView> startView = view.GetTileView(start))
        for (const Weak<View::EntityView>& standing : startView->EntityViews())
            if (const auto* thrower = dynamic_cast<const IHaveCustomThrowPosition*>(standing.IfAlive()))
            {
                // Replaces the middle of the tile with the first thrower's own point, given in the
                // world and therefore not set as a local position.
                node.SetPosition(thrower->GetThrowStartPoint());
                break;
            }
    // A cancelled level completes the flight, so callers can't take the end of this wait for a
    // landing and must look at the token themselves.
    return flight(node).Ended(view.Controller()->CancellationToken(), WhenCancelled::Complete);
}

static Task<> ThrowPiece(PlayGameView& view, Tile& start, Tile& end, Entity& entity, IPlayGameView::TileCallback onTileComplete,
                         GlobalSpreadAbilityHandler::Flight flight)
{
    const Cancellation::Token levelToken = view.Controller()->CancellationToken();
    {
        const Ptr<View::TileView> endTileView = view.GetTileView(end);
        const Ptr<View::EntityView> entityView =
            endTileView ? View::ViewFactory::CreateEntityView(view.Controller(), nullptr, entity, DrawMode::MISSION) : nullptr;
        if (!entityView) co_return Q7NLogger::LogError("(HandleSpreadPiece) endTileView or entityView is null!");
        const View::PassingView thrown(entityView);
        thrown->Transform().SetParent(endTileView->DisplayParent(), false);
        for (Entity* marked : {&entity, end.GetEntity(entity.Index())}) // a piece's copy waits on its tile already, unseen
            if (auto* target = marked ? marked->As<ICustomThrowTarget>() : nullptr) target->OnCreateByThrow();
        co_await ThrowFrom(view, start, end, thrown->Transform(), flight);
        // Leaving this block releases the thrown picture before the tile is reported, so the
        // callback doesn't find it still lying over the piece it reveals.
        if (thrown.HasGone() || levelToken.IsCancelled()) co_return;
    }
    if (onTileComplete) onTileComplete(end);
}

static Task<> ThrowObject(PlayGameView& view, Tile& start, Tile& end, Node& object, IPlayGameView::TileCallback onTileComplete)
{
    const Cancellation::Token levelToken = view.Controller()->CancellationToken();
    co_await ThrowFrom(view, start, end, object, GlobalSpreadAbilityHandler::CustomThrowSequence);
    if (onTileComplete && !levelToken.IsCancelled()) onTileComplete(end);
}

Task<> GlobalSpreadAbilityHandler::HandleSpreadPiece(PlayGameView& view, Tile& start, std::vector<Tile*> end, Entity& createdEntity,
                                                     TileCallback onTileComplete, Flight flight)
{
    // Set once, before any view is made, since all throws draw the same entity.
    createdEntity.SetMatchState(MatchState::USE_ABILITY);
    std::vector<Task<>> throws;
    for (Tile* tile : end) throws.push_back(ThrowPiece(view, start, *tile, createdEntity, onTileComplete, flight));
    co_await All(std::move(throws));
}

Task<std::vector<Ref<Node>>> GlobalSpreadAbilityHandler::HandleSpreadObjects(PlayGameView& view, Tile& startTile,
                                                                             std::vector<Tile*> endTiles, std::string poolingName,
                                                                             TileCallback onTileComplete)
{
    std::vector<Ref<Node>> objects;
    std::vector<Task<>> throws;
    for (Tile* tile : endTiles)
    {
        // The tile's node is the parent, as the flight ends at the parent's origin.
        Node& object = *Q7NModule::VQPool::Pool::GetItem(poolingName, view.GetTileView(*tile)->GetNode());
        objects.emplace_back(&object);
        throws.push_back(ThrowObject(view, startTile, *tile, object, onTileComplete));
    }
    // The list is filled before this wait, so its order follows the tiles and not the order of
    // landing.
    co_await All(std::move(throws));
    co_return objects;
}

}
