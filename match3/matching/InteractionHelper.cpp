/*
 * Holds the steps that the interaction strategies and their callers share: asking for matches and
 * moves, testing and carrying out a swap, and playing a merge. Questions about matches go to the
 * strategy that the game's initializer supplies. Swaps and merges change or read the tiles under
 * holds, wait for the view if there is one, and only then let the tiles go. SwapMovableEntity is
 * the bare exchange beneath them and also serves for trying out moves on a cloned board.
 */
#include "match3/matching/InteractionHelper.h"

#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/WallChecker.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/MissionKinds.h"
#include "match3/play/PlayEvents.h"

using namespace Engine;

namespace Gildrake
{

Ref<MatchInteraction> InteractionHelper::CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput)
{
    return controller.Initializer().InteractionStrategy().CreateMatchData(controller, tile, byInput);
}

bool InteractionHelper::MayMatch(IPlayGameController& controller, const Tile& tile)
{
    return controller.Initializer().InteractionStrategy().MayMatch(controller, tile);
}

bool InteractionHelper::HasMatch(IPlayGameController& controller, Tile& tile)
{
    // MayMatch is the cheap filter that spares most tiles the full search. The search runs with
    // byInput false, so locked tiles end a run.
    return Guard([&] { return MayMatch(controller, tile) && CreateMatchData(controller, tile, false)->matchCondition; });
}

bool InteractionHelper::IsInteractable(IPlayGameController& controller, const std::optional<BoardArea>& boardArea)
{
    return Guard([&]
    {
        // The moves are generated one at a time, so the first one found ends the work.
        for (const Ref<IInteraction>& move : controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, boardArea))
            if (move) return true;
        return false;
    });
}

bool InteractionHelper::CanSwap(IPlayGameController& controller, Tile& a, Tile& b)
{
    if (a.IsLocked() || b.IsLocked() || !Tile::IsAdjacent(a, b) || WallChecker::HasWall(a, b)) return false;
    const Tile::SwapState first = a.GetSwapState(), second = b.GetSwapState();
    if (first == Tile::SwapState::Impossible || second == Tile::SwapState::Impossible) return false;
    const bool firstHolds = first == Tile::SwapState::Possible, secondHolds = second == Tile::SwapState::Possible;
    // Two tiles in state Possible can swap. If just one is, the game must allow empty swaps, and
    // if neither is there is nothing to move.
    return (firstHolds && secondHolds) || ((firstHolds || secondHolds) && controller.Initializer().EnableEmptySwap());
}

Task<> InteractionHelper::SwapAsync(IPlayGameController& controller, Tile& a, Tile& b, SwapReason reason)
{
    // The entities have changed places before the view starts, so it shows a swap that is already
    // done. Without a view the task ends without waiting.
    SwapMovableEntity(a, b);
    // Both holds last to the end of the coroutine and thus through the whole animation. The tiles
    // are references and must outlive the task.
    const TileHold holdA = a.Hold(LockType::Interaction), holdB = b.Hold(LockType::Interaction);
    if (const Ptr<IPlayGameView> view = controller.View()) co_await view->OnSwap(a, b, reason);
}

/// What finds its layer taken on the other tile, as by a cover that is being hit and so stays, goes back: nothing is lost by a swap.
static void Exchange(std::vector<Ref<Entity>>& coming, Tile& from, Tile& to)
{
    // What went back is also removed from the list, so that OnSwapped reaches only the entities
    // that really changed tiles.
    std::erase_if(coming, [&](const Ref<Entity>& entity)
    {
        const bool isTaken = to.HasLayer(entity->GetLayer());
        (isTaken ? from : to).AddOrUpdateEntity(entity);
        return isTaken;
    });
}

void InteractionHelper::SwapMovableEntity(Tile& first, Tile& second)
{
    // Both tiles are emptied before either is filled. Otherwise a piece arriving on the first tile
    // would find the piece layer still taken and be sent back.
    std::vector<Ref<Entity>> fromFirst = first.DetachCanSwapEntities(), fromSecond = second.DetachCanSwapEntities();
    Exchange(fromSecond, second, first);
    Exchange(fromFirst, first, second);
    // Told only after both exchanges, so each entity finds the two tiles in their final state.
    for (const Ref<Entity>& entity : fromSecond) entity->OnSwapped(first);
    for (const Ref<Entity>& entity : fromFirst) entity->OnSwapped(second);
}

Task<> InteractionHelper::Merge(IPlayGameController& controller, Tile& a, Tile& b, MergeCondition& mergeCondition)
{
    a.OnBeforeDestroy(controller);
    b.OnBeforeDestroy(controller);
    {
        // The inner block ends the holds before the move is spent.
        const TileHold holdA = a.Hold(LockType::Interaction), holdB = b.Hold(LockType::Interaction);
        // After this swap the pieces lie on each other's tiles, which is one reason why the
        // mission check tries both assignments.
        if (mergeCondition.swapOnMerge) SwapMovableEntity(a, b);
        controller.GetSubjectManager().Send(&IPlayGameControllerMergeEvent::OnMerge, controller, mergeCondition);
        if (const Ptr<IPlayGameView> view = controller.View()) co_await view->OnMerge({&a}, b, mergeCondition);
        CheckMergeSpecialPieceMission(controller, a, b, mergeCondition);
    }
    controller.DecreaseAllowedMove(true);
}

Task<> InteractionHelper::Merge(IPlayGameController& controller, Tile& pivot, Tile& a, Tile& b, MergeCondition& mergeCondition)
{
    std::vector<TileHold> holds;
    for (Tile* tile : mergeCondition.mergeTiles)
    {
        tile->OnBeforeDestroy(controller);
        // The holds are kept in the order of mergeTiles, and the loop below pairs them by index.
        // The list must therefore stay as it is while the view plays the merge.
        holds.push_back(tile->Hold(LockType::Interaction));
    }
    if (const Ptr<IPlayGameView> view = controller.View()) co_await view->OnMerge(mergeCondition.mergeTiles, pivot, mergeCondition);
    CheckMergeSpecialPieceMission(controller, a, b, mergeCondition);
    for (size_t i = 0; i < holds.size(); ++i)
    {
        Tile* const tile = mergeCondition.mergeTiles[i];
        holds[i].Release();
        // The pieces on a and b are left in place, since the condition is executed later; the
        // others have done their part once the view is through.
        if (tile != &a && tile != &b) tile->DestroyEntity(Layer::PIECE);
    }
    controller.DecreaseAllowedMove(true);
}

void InteractionHelper::CheckMergeSpecialPieceMission(IPlayGameController& controller, Tile& a, Tile& b,
                                                      const MergeCondition& mergeCondition)
{
    // For a condition on kinds X and Y, X is sought on a and Y on b first. If either is missing,
    // both are looked up again with the tiles exchanged.
    Entity* piece1 = a.GetEntity(mergeCondition.entityIndex1);
    Entity* piece2 = b.GetEntity(mergeCondition.entityIndex2);
    if (!piece1 || !piece2)
    {
        piece1 = b.GetEntity(mergeCondition.entityIndex1);
        piece2 = a.GetEntity(mergeCondition.entityIndex2);
    }
    for (const Ref<Mission>& mission : controller.Missions())
        if (auto* merging = dynamic_cast<MergeSpecialPieceMission*>(mission.Get()))
            Guard([&] { controller.HandleMissionResult(a, piece1, merging->OnMergeSpecialPiece(piece1, piece2), *merging); });
}

void InteractionHelper::MakeSpread(IPlayGameController& controller, Tile& tile)
{
    Guard([&]
    {
        const Ref<Entity> spread = controller.CreateEntity(EntityIndex::SPREAD);
        tile.SetEntity(spread);
        // The animation is started but not awaited, so the method returns while it may still be
        // running. The spread is on the tile by then.
        if (const Ptr<IPlayGameView> view = controller.View()) view->OnMakeEntity(tile, *spread, MakeEntityReason::SPREAD).Start();
    });
}

Direction InteractionHelper::GetInputDirection(const IInteraction& interaction)
{
    const std::vector<Tile*>& tiles = interaction.InputTiles();
    if (tiles.size() < 2 || !Tile::IsAdjacent(*tiles[0], *tiles[1])) return Direction::NONE;
    return tiles[0]->GetDirection(*tiles[1]);
}

std::string InteractionHelper::GetInputIndexString(const IInteraction& interaction)
{
    std::string text;
    int position = 0;
    // Input tiles with indices 12 and 13 give "Tile(1):(12)Tile(2):(13)"; the first number is the
    // position in the input, counted from 1.
    for (const Tile* tile : interaction.InputTiles()) text += fmt::format("Tile({}):({})", ++position, tile->Index());
    return text;
}

}
