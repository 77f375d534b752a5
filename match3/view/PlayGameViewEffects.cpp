// What happens to entities in place, and what abilities and the shuffle do: PlayGameView's effects.

#include "foundation/logging/Debugger.h"
#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/RainbowConvertAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/matching/Creator.h"
#include "match3/matching/MergeCondition.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/view/DefaultEffect.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/ViewFactory.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NPlatform::Diagnostics::Debugger;

// ---- matches and hits

void PlayGameView::OnMatch(Tile& selectedTile, const std::vector<Tile*>& matchedTiles)
{
    // Smaller groups show no match at all: with a minimum of 3, two matched tiles end here.
    if (int(matchedTiles.size()) < controller->Initializer().MinimumViewMatchEventCount()) return;
    for (Tile* tile : matchedTiles)
        if (tile->CanMakeEntity()) GetTileView(*tile)->OnMatch(*this, *tile, selectedTile);
}

void PlayGameView::OnMatchFailed(Tile& tile) { GetTileView(tile)->OnMatchFailed(*this, tile); }

Task<> PlayGameView::OnHitEntity(Tile& tile, Entity& entity, HitType hitType)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    const Ptr<EntityView> view = tileView->GetEntityView(entity);
    // Sent before the hit is awaited, so the neighbours do not lag behind its animation.
    if (view && view->IsRequireAdjacentUpdateOnHit()) SendUpdateToAdjacentEntityView(tile, entity.GetLayer());
    co_await tileView->OnHitEntity(*this, tile, entity, hitType);
}

// ---- entities that appear and change

Task<> PlayGameView::OnMakeEntity(Tile& parentTile, Entity& makedEntity, MakeEntityReason reason)
{
    const Ptr<TileView> tileView = GetTileView(parentTile);
    const Ptr<EntityView> view = tileView ? tileView->GetEntityView(makedEntity) : nullptr;
    // Without a view there is nothing to wait for, and the turn goes on at once.
    if (view) co_await view->OnMakeEntity(parentTile, makedEntity, reason, LevelToken());
}

Task<> PlayGameView::OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    Debugger::Assert(bool(tileView), fmt::format("Cannot find tile view: ({0}, {1})", tile.X(), tile.Y()));
    // The old view may be gone already, so it is looked up first. It goes even if the new entity
    // turns out to have been hit.
    if (previousEntity.Get() && tileView->GetEntityView(*previousEntity)) tileView->DestroyEntityView(*previousEntity);
    if (tile.GetEntity(entity.GetLayer()) != &entity) co_return; // it was hit before its view got here
    const Ptr<EntityView> view = tileView->GetEntityView(entity);
    Debugger::Assert(bool(view), fmt::format("Cannot find entity view: ({0}, {1}), {2}", tile.X(), tile.Y(), NameOf(entity.Index())));
    co_await view->Enlarge();
}

Task<> PlayGameView::OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    if (previousEntity.Get()) tileView->DestroyEntityView(*previousEntity);
    // Relies on the new entity having its view on this tile already; here that is not checked, as
    // it is in OnConvert.
    co_await tileView->GetEntityView(entity)->Enlarge();
}

void PlayGameView::OnChangeEntity(Tile& start, Tile& end, Entity& entity)
{
    const Ptr<TileView> startView = GetTileView(start), endView = GetTileView(end);
    EntityView& view = *startView->GetEntityView(entity);
    startView->RemoveEntityView(view);
    endView->AddEntityView(view, false);
    // Set after the view has changed tiles, because the position counts from its current parent.
    // The view jumps to the middle of the new tile without an animation.
    view.Transform().SetLocalPosition({});
}

Task<> PlayGameView::OnChangeColor(Tile& tile, Entity& changedEntity)
{
    GetTileView(tile)->UpdateEntityView(changedEntity, Layer::END);
    // A fixed wait on the level's clock, whatever the view itself plays for the new colour.
    co_await LevelClock().Delay(0.3, LevelToken());
}

Task<> PlayGameView::OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition)
{
    // A single origin can be shown as a swap with the destination; two or more always slide
    // together.
    if (mergeCondition.swapOnMerge && origins.size() == 1)
    {
        co_await OnSwap(*origins[0], dest, SwapReason::MERGE);
        co_return;
    }
    std::vector<Task<>> moves;
    // The views stay on the lists of their own tiles and only slide, so the goal is given relative
    // to each origin. From (1, 0) to (3, 0) with tiles 80 wide, that is 160 along x. They run at
    // the same time, so the merge takes as long as one move.
    for (Tile* origin : origins)
        for (const Weak<EntityView>& view : GetTileView(*origin)->GetCanMoveEntityView())
            moves.push_back(Shown(MoveEntityView(*view, GetTilePosition(dest) - GetTilePosition(*origin))));
    co_await All(std::move(moves));
}

void PlayGameView::OnCreateEntityInCreator(Tile& tile, Creator& creator)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    if (const Ptr<EntityView> view = tileView ? tileView->GetEntityView(creator) : nullptr) view->OnCreateEntityInCreator();
}

Task<> PlayGameView::OnHideEntities(Tile& tile, HideReason reason)
{
    if (const Ptr<TileView> tileView = GetTileView(tile)) co_await tileView->HideEntityViews(reason);
}

Task<> PlayGameView::OnRestoreHideEntities(Tile& tile, HideReason reason)
{
    if (const Ptr<TileView> tileView = GetTileView(tile)) co_await tileView->RestoreHideEntityViews(reason);
}

// ---- abilities. Pictures that fly hang below their tile and are not on its list, or they would leave with its pieces

void PlayGameView::DrawLinePieceEffect(LineDirection lineDirection, Vector3 effectPosition)
{
    // Any other direction draws nothing.
    if (lineDirection != LineDirection::HORIZONTAL && lineDirection != LineDirection::VERTICAL) return;
    const Ptr<DefaultEffect> effect = DefaultEffect::Play("LinePieceEffect", effectPosition);
    // There may be no effect to turn. The picture stands upright at angle 0, so a horizontal line
    // needs the quarter turn.
    if (effect) effect->GetNode().SetAngle(lineDirection == LineDirection::HORIZONTAL ? 90 : 0);
}

Task<> PlayGameView::OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                                      TileCallback onTileComplete)
{
    constexpr double WaveStep = 0.06, RainbowPause = 0.3;
    const auto reach = [&](Tile& tile)
    {
        // The callback may be empty. Each call is guarded by itself, so that a failure at one tile
        // does not keep the tiles after it from being reported.
        if (onTileComplete) Guard([&] { onTileComplete(tile); });
    };
    const auto reachAll = [&]
    {
        for (Tile* tile : affectedTiles) reach(*tile);
    };

    const auto* line = dynamic_cast<const RemoveLineAbility*>(&ability);
    if (line || dynamic_cast<const RemoveDiagonalCrossAbility*>(&ability))
    {
        // These two abilities need at least one target: at() throws on an empty list. The first
        // target is where the wave begins.
        const Tile& origin = *targetTiles.at(0);
        if (line) Guard([&] { DrawLinePieceEffect(line->LineDirection(), GetTileView(origin)->GetNode().Position()); });
        const auto distance = [&](const Tile* tile) { return std::abs(origin.X() - tile->X()) + std::abs(origin.Y() - tile->Y()); };
        // Nearest first, in steps along x and y. Tiles equally far away keep the order in which
        // they came.
        std::ranges::stable_sort(affectedTiles, {}, distance);
        Clock& clock = LevelClock();
        const double start = clock.Time;
        for (Tile* tile : affectedTiles)
        {
            // Every tile has its due time from the common start, so late frames do not add up.
            // Distances 0, 1 and 1 are due after 0.06, 0.12 and 0.12 seconds; the third tile has
            // no time left to wait and is reached together with the second.
            const double left = start + WaveStep * (distance(tile) + 1) - clock.Time;
            if (left > 0) co_await clock.Delay(left, LevelToken());
            reach(*tile);
        }
        co_return;
    }
    // The rhombus lets one tick of the level pass before it reports. Abilities not named here
    // report everything at once and end.
    if (dynamic_cast<const RemoveRhombusBombAbility*>(&ability)) co_await LevelClock().Next(LevelToken());
    reachAll();
    // The pause follows the reports: the tiles are reached first, and only the end of the task is
    // held back.
    if (dynamic_cast<const RainbowBombAbility*>(&ability) || dynamic_cast<const RainbowLineAbility*>(&ability))
        co_await LevelClock().Delay(RainbowPause, LevelToken());
}

Task<> PlayGameView::OnFlyAway(Tile& start, Tile& end, ColorIndex color, Ptr<Ability>, int)
{
    // This piece is made for the flight alone and is put on no tile. The PassingView below holds
    // it together with its picture until the flight is over.
    const Ref<Entity> piece = controller->CreateEntity(EntityIndex::FLY_AWAY_PIECE);
    Ptr(piece->As<IColor>())->SetColor(color);
    const Ptr<TileView> endView = GetTileView(end);
    const PassingView flying(ViewFactory::CreateEntityView(Controller(), nullptr, *piece), piece);
    // Hung below the end tile, so the goal is simply zero and the start is the difference of both
    // places. From (0, 0) to (2, 1) with tiles of 80 by 90, the flight begins at (-160, -90).
    flying->Transform().SetParent(endView->DisplayParent(), false);
    flying->Transform().SetLocalPosition(GetTilePosition(start) - GetTilePosition(end));
    co_await Shown(MoveLocalTo(flying->Transform(), {}, 0.6f));
}

/// Throws a picture of the entity onto a tile; there it grows on the way, and settles.
static Task<> Throw(PlayGameView& view, Tile& start, Tile& end, Entity& entity, Cancellation::Token token,
                    IPlayGameView::TileCallback onTileComplete)
{
    {
        // The inner block ends this picture's life before the callback runs, so the tile is not
        // reported while the thrown copy still lies on it.
        const PassingView thrown(ViewFactory::CreateEntityView(view.Controller(), nullptr, entity), Ref(&entity));
        Node& node = thrown->Transform();
        node.SetParent(view.GetTileView(end)->DisplayParent(), false);
        node.SetLocalPosition(view.GetTilePosition(start) - view.GetTilePosition(end));
        // The scale is read rather than taken as 1, so that the picture settles at the size it
        // came with.
        const Vector3 size = node.Scale();
        // The parts overlap: it grows to double size from 0 to 0.55 seconds, flies from 0.1 to 0.7
        // and shrinks from 0.55 to 0.7. Landing and settling therefore end together.
        Tween& flight = Sequence::Make()
                            .Insert(0, ScaleTo(node, size * 2, 0.55f).SetEase(EaseKind::Linear))
                            .Insert(0.1f, MoveLocalTo(node, {}, 0.6f).SetEase(EaseKind::Linear))
                            .Insert(0.55f, ScaleTo(node, size, 0.15f).SetEase(EaseKind::Linear))
                            .SetTarget(node);
        co_await flight.Ended(std::move(token), WhenCancelled::Stop);
    }
    if (onTileComplete) onTileComplete(end);
}

Task<> PlayGameView::OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete)
{
    std::vector<Task<>> flights;
    // Every flight shows its own picture of the same entity and reports its own end tile when it
    // lands; the task ends after the last one.
    for (Tile* end : ends) flights.push_back(Throw(*this, start, *end, createdEntity, LevelToken(), onTileComplete));
    co_await All(std::move(flights));
}

Task<> PlayGameView::OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason)
{
    std::vector<Task<>> moves;
    for (const ShuffleHistory& history : shuffleHistories)
    {
        // Only the entities named in this history leave. When two tiles exchange their pieces, the
        // second history finds both sets on its tile, and those that have just arrived must stay.
        const auto& moved = GetTileView(*history.from)->DetachEntityViews(history.shuffleEntities);
        GetTileView(*history.to)->AddEntityViews(moved);
        for (const Weak<EntityView>& view : moved)
        {
            // The new colour is drawn before the move starts, so the piece already travels in it.
            if (history.colorChanged) view->OnUpdateEntity(*history.to, *view->GetEntity(), Layer::END);
            // The view belongs to its new tile by now, so zero is that tile's middle; OnMerge,
            // where the views keep their tiles, needs a difference instead.
            moves.push_back(Shown(MoveEntityView(*view, {})));
        }
    }
    co_await All(std::move(moves));
}

}
