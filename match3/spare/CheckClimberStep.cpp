/*
 * Gives the climbers their turn in three phases, each handled by a strategy that can be exchanged.
 * Climbers at the top are dealt with first, the others then swap upwards, and pieces on changers
 * become climbers last, so a new climber does not rise in the turn in which it appears. Activate
 * gathers the tasks of the last two phases and waits for them together. The top and rise phases
 * share one test for a climber that is free to move.
 */
#include "match3/spare/CheckClimberStep.h"

#include "match3/abilities/NormalPiece.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/Shuffle.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/model/TileWalk.h"
#include "match3/model/WallChecker.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

static bool HasMoveableClimberEntity(const Tile& tile)
{
    return tile.HasEntity(EntityIndex::CLIMBER_PIECE) && tile.Piece() && !tile.IsLocked() && tile.CanMove();
}

/// The first tile that fits and is not open, looking up from this one and through those that are.
static Tile* FirstAbove(Tile& start, const auto& isOpen, const auto& fits)
{
    // An open tile is just a way through and is not returned even if it would fit; a tile that is
    // neither open nor fitting ends the search in that direction.
    for (const Tile* open : TileWalk::Flood(start, std::mem_fn(&Tile::RiseDirectionTiles), isOpen))
        for (Tile* above : open->RiseDirectionTiles())
            if (!isOpen(*above) && fits(*above)) return above;
    return nullptr;
}

// ---- the step

CheckClimberStep::CheckClimberStep(Ref<IClimberHandleTopStrategy> top, Ref<IClimberRiseStrategy> rise, Ref<IClimberChangeStrategy> change)
    : climberHandleTopStrategy(std::move(top)), climberRiseStrategy(std::move(rise)), climberChangeStrategy(std::move(change))
{
    if (!climberRiseStrategy) climberRiseStrategy = New<ClimberRiseImpassableWallStrategy>();
    if (!climberChangeStrategy) climberChangeStrategy = New<ClimberChangePieceStrategy>();
}

bool CheckClimberStep::IsValidForStep(Tile& tile) const { return tile.HasEntity(EntityIndex::CLIMBER_PIECE); }

Task<StepResult> CheckClimberStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;
    std::vector<Tile*> startTiles;
    for (Tile* tile : controller.Tiles())
        if (tile->RiseDirectionTiles().empty() || tile->HasCreator()) startTiles.push_back(tile);
    if (startTiles.empty()) co_return StepResult::FINISHED;

    if (climberHandleTopStrategy) climberHandleTopStrategy->HandleTopClimbers(controller);
    std::vector<Task<>> tasks = climberRiseStrategy->RiseClimbers(controller, startTiles);
    std::ranges::move(climberChangeStrategy->ChangeClimbers(controller), std::back_inserter(tasks));
    co_await All(std::move(tasks));
    co_return StepResult::FINISHED;
}

// ---- at the top

void ClimberTopRandomNormalStrategy::HandleTopClimbers(IPlayGameController& controller)
{
    for (Tile* tile : controller.Tiles())
    {
        if (!IsEndReachedMoveableClimber(*tile)) continue;
        if (HasAdjacentMovableClimber(*tile)) tile->SetEntity(CreateRandomNormalEntity(controller), true);
        else tile->DestroyEntity(*tile->Piece(), HitType::NONE, true);
    }
}

bool ClimberTopRandomNormalStrategy::IsEndReachedMoveableClimber(Tile& tile)
{
    const auto isNoCreator = [](const Tile& above) { return !above.HasCreator(); };
    const auto isOpen = [&](const Tile& above) { return isNoCreator(above) && above.CanPassThrough(); };
    // A climber is at the top when the search finds no tile without a creator that stops it. If
    // the tile above is blocked and has no creator, it is found and the climber stays; if above it
    // there are just passable tiles or a creator, nothing is found and it has arrived.
    return HasMoveableClimberEntity(tile) && !FirstAbove(tile, isOpen, isNoCreator);
}

bool ClimberTopRandomNormalStrategy::HasAdjacentMovableClimber(const Tile& tile)
{
    return std::ranges::any_of(tile.DropDirectionTilesInARow(), [](const Tile* below) { return HasMoveableClimberEntity(*below); });
}

Ref<Entity> ClimberTopRandomNormalStrategy::CreateRandomNormalEntity(IPlayGameController& controller)
{
    const ColorIndex color = controller.CalculateRandomColor();
    const Ref<NormalPiece> piece = controller.CreateEntity<NormalPiece>(EntityIndex::NORMAL_PIECE);
    piece->SetColor(color);
    return piece;
}

// ---- rising

std::vector<Task<>> ClimberRiseStrategy::RiseClimbers(IPlayGameController& controller, const std::vector<Tile*>& startTiles)
{
    std::vector<Task<>> tasks;
    // Going downwards, a climber swaps into a tile that the walk has already passed, so the walk
    // does not lift it twice. With a piece on top and two climbers below, and nothing barring the
    // swaps, the order becomes climber, piece, climber and then climber, climber, piece.
    for (Tile* start : startTiles)
        for (Tile* tile : TileWalk::Chain(start, [](const Tile& each) { return each.DropDirectionTiles().First(); }))
            RiseClimber(controller, tasks, *tile);
    return tasks;
}

void ClimberRiseStrategy::RiseClimber(IPlayGameController& controller, std::vector<Task<>>& tasks, Tile& climberTile) const
{
    Tile* target = HasMoveableClimberEntity(climberTile) ? GetSwitchableTile(climberTile) : nullptr;
    // A single target is tried: if a wall or lack of space rules it out, the climber waits for
    // another turn, even if a different tile above would do.
    if (!target || WallChecker::HasWall(climberTile, *target) || !RectChecker::HasSpace(controller, *target, climberTile)) return;
    tasks.push_back(InteractionHelper::SwapAsync(controller, climberTile, *target, SwapReason::CLIMBER));
}

Tile* ClimberRiseImpassableWallStrategy::GetSwitchableTile(Tile& tile) const
{
    for (Tile* above : tile.RiseDirectionTiles())
        if (above->CanMove()) return above;
    return nullptr;
}

Tile* ClimberRisePassThroughStrategy::GetSwitchableTile(Tile& tile) const
{
    const auto canSwap = [&](const Tile& above) { return &above != &tile && above.CanMove(); }; // gravity may lead round in a ring
    return FirstAbove(tile, std::mem_fn(&Tile::CanPassThrough), canSwap);
}

// ---- new ones

bool ClimberChangePieceStrategy::IsChangablePiece(const Entity& piece) const { return piece.Index() == EntityIndex::NORMAL_PIECE; }

std::vector<Task<>> ClimberChangePieceStrategy::ChangeClimbers(IPlayGameController& controller)
{
    std::vector<Tile*> changers;
    for (Tile* tile : controller.PlayingTiles())
        if (tile->HasEntity(EntityIndex::CLIMBER_CHANGER) && !tile->IsLocked() && tile->Piece() && !tile->PreventClimberChange() &&
            IsChangablePiece(*tile->Piece()))
            changers.push_back(tile);
    // Leaves it to chance which pieces change when the setting allows fewer climbers than there
    // are changers.
    changers = Shuffle(changers, controller.Random());

    // Serves to look up the spawn setting; the climbers placed on the board come from that
    // setting.
    const Ref<Entity> pattern = controller.CreateEntity(EntityIndex::CLIMBER_PIECE);
    SpawnPieceGlobalSetting* setting = pattern ? controller.GetSpawnPieceGlobalSetting(*pattern) : nullptr;
    std::vector<Task<>> tasks;
    for (Tile* tile : changers)
    {
        // Asked again before each tile, since the spawn before may have used up what is allowed.
        // Without a setting no climber is made.
        if (!setting || !setting->CanSpawn(controller)) break;
        tasks.push_back(Spawn(controller, *setting->Spawn(controller), *tile));
    }
    return tasks;
}

Task<> ClimberChangePieceStrategy::Spawn(IPlayGameController& controller, Entity& entity, Tile& tile)
{
    // The old piece's destruction is started but not waited for, so the climber takes the tile
    // without delay.
    if (tile.Piece()) tile.DestroyEntityWithAbility(controller, tile.Piece(), HitType::NONE).Start();
    tile.SetEntity(Ref<Entity>(&entity));
    // Lives as long as this coroutine, so the tile stays held until the view has shown the new
    // climber.
    const TileHold hold = tile.Hold(LockType::SetEntity);
    if (controller.View()) co_await controller.View()->OnMakeEntity(tile, entity, MakeEntityReason::CLIMBER);
}

}
