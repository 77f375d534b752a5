/*
 * Runs the turn's follow-up work for chameleons, grow pieces, time bombs and permanent gauges.
 * Each step walks the playing tiles, changes the entities it finds and tells the controller or the
 * view. Hit and destroy events reach the grow step between its turns and set a flag that cancels
 * the next growth. Pieces and bombs made during a turn carry a flag of their own that spares them
 * one round.
 */
#include "match3/spare/BlockerSteps.h"

#include "match3/blockers/TimeBombPiece.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/WallChecker.h"
#include "match3/play/GameState.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

// ---- chameleons

Task<StepResult> CheckChameleonStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (timePaused) co_return StepResult::FINISHED;

    // The colours are set at once in the loop, and the view's animations are gathered so that they
    // play together and are awaited once. Without a view the list stays empty.
    std::vector<Task<>> changes;
    for (Tile* tile : controller.PlayingTiles())
    {
        Entity* piece = IsValidForStep(*tile) ? tile->Piece() : nullptr;
        if (!piece) continue;
        if (IColor* colored = piece->As<IColor>()) colored->SetColor(controller.CalculateRandomColor());
        tile->SetChecked(true);
        if (const Ptr<IPlayGameView> view = controller.View()) changes.push_back(view->OnChangeColor(*tile, *piece));
    }
    co_await All(std::move(changes));
    co_return StepResult::FINISHED;
}

// ---- grow pieces

GrowPiece* CheckGrowStep::GrowPieceOf(const Tile& tile) const
{
    Entity* entity = tile.GetEntity(EntityIndex::GROW_PIECE, displayType);
    return entity ? entity->As<GrowPiece>() : nullptr;
}

bool CheckGrowStep::IsValidForStep(Tile& tile) const
{
    for (EntityIndex index : {EntityIndex::GROW_PIECE, EntityIndex::GENERATE_GROW_PIECE, EntityIndex::MAKE_GROW_PIECE})
        if (tile.GetEntity(index, displayType)) return true;
    return false;
}

bool CheckGrowStep::IsGrowEntity(const Entity& entity) const
{
    return entity.Index() == EntityIndex::GROW_PIECE && entity.DisplayType() == displayType;
}
void CheckGrowStep::OnHitEntity(Entity& entity) { isDamaged = isDamaged || IsGrowEntity(entity); }
// Looks at the tile as well as the entity, so destroying something else on a tile that holds a
// matching grow piece also counts as damage.
void CheckGrowStep::OnDestroyEntity(Tile& tile, Entity& entity) { isDamaged = isDamaged || GrowPieceOf(tile) || IsGrowEntity(entity); }

bool CheckGrowStep::CanFortify(Tile& tile) const
{
    const GrowPiece* piece = GrowPieceOf(tile);
    return piece && piece->Durability() < piece->MaxDurability();
}

bool CheckGrowStep::CanCreateGrowPiece(Tile& tile)
{
    if (tile.HasLock()) return false;
    if (tile.GetEntity(EntityIndex::GENERATE_GROW_PIECE, displayType)) return true;
    GrowPiece* piece = GrowPieceOf(tile);
    // Asking has a side effect: a piece made last turn answers no once and loses its mark, so it
    // spreads from the next turn on. Ask once per tile and turn, or the pause is lost.
    return piece && !std::exchange(piece->justCreated, false);
}

bool CheckGrowStep::CanGrow(IPlayGameController& controller, Tile& origin, Tile& adjacent) const
{
    return controller.IsInsideCurrentCamera(adjacent) && adjacent.CanGrow() && !WallChecker::HasWall(origin, adjacent);
}

Ref<GrowPiece> CheckGrowStep::CreateGrowPiece(IPlayGameController& controller)
{
    Ref<GrowPiece> piece = controller.CreateEntity<GrowPiece>(EntityIndex::GROW_PIECE);
    piece->SetDisplayType(displayType);
    piece->SetDurability(1);
    return piece;
}

Task<StepResult> CheckGrowStep::Activate(IPlayGameController& controller, bool timePaused)
{
    co_await ActivateForGrow(controller, timePaused, 1);
    co_return StepResult::FINISHED;
}

Task<> CheckGrowStep::ActivateForGrow(IPlayGameController& controller, bool timePaused, int growCount)
{
    // The order matters. While time is paused the damage flag is not read, so harm done then still
    // cancels the first growth after the pause. Otherwise reading it clears it, and one harm costs
    // one turn.
    if (timePaused || std::exchange(isDamaged, false)) co_return;
    // Comes before Grow, so a piece made in this turn at durability 1 cannot be strengthened in
    // the same turn.
    Fortify(controller);
    co_await Grow(controller, growCount);
}

void CheckGrowStep::Fortify(IPlayGameController& controller)
{
    Tile* chosen = nullptr;
    // Each candidate draws a key and the highest wins, which picks one tile in a single pass.
    // Starting at -1 lets a draw of 0 win, and on a tie the earlier tile stays.
    int highest = -1;
    for (Tile* tile : controller.PlayingTiles())
    {
        if (!CanFortify(*tile)) continue;
        const int key = controller.Random().Next(0, 10000);
        if (key <= highest) continue;
        highest = key;
        chosen = tile;
    }
    if (!chosen) return;

    GrowPiece& piece = *GrowPieceOf(*chosen);
    piece.SetDurability(piece.Durability() + 1);
    controller.OnChangeEntity(*chosen, piece);
}

Task<> CheckGrowStep::Grow(IPlayGameController& controller, int growCount)
{
    // The origins are collected in a pass of their own because CanCreateGrowPiece clears the fresh
    // mark. Each tile is asked exactly once, however many neighbours it has.
    std::vector<Tile*> origins;
    for (Tile* tile : controller.PlayingTiles())
        if (CanCreateGrowPiece(*tile)) origins.push_back(tile);

    std::vector<std::pair<int, Tile*>> candidates;
    for (Tile* origin : origins)
        for (Tile* adjacent : origin->AdjacentTiles())
            if (CanGrow(controller, *origin, *adjacent)) candidates.emplace_back(0, adjacent);

    // Added to the random key to put tiles with a normal piece in front: a draw of 3 there becomes
    // 10003 and beats a 9500 on another tile. Among tiles of the same sort chance decides.
    constexpr int normalPiecesFirst = 10000;
    for (auto& [key, tile] : candidates)
        key = controller.Random().Next(0, 10000) + (tile->HasEntity(EntityIndex::NORMAL_PIECE) ? normalPiecesFirst : 0);
    std::ranges::stable_sort(candidates, std::greater(), &std::pair<int, Tile*>::first);

    // Stops at the shorter of the two limits, so with no candidates nothing grows. Each animation
    // is awaited before the next piece is made.
    for (size_t i = 0; i < candidates.size() && int(i) < growCount; ++i)
    {
        Tile& tile = *candidates[i].second;
        tile.SetEntity(CreateGrowPiece(controller), true, true);
        if (const Ptr<IPlayGameView> view = controller.View())
            co_await view->OnMakeEntity(tile, *Ptr(tile.Piece()), MakeEntityReason::GROW);
    }
}

// ---- time bombs

bool CheckTimeCountStep::IsValidForStep(Tile& tile) const
{
    if (tile.HasEntity(EntityIndex::TIME_BOMB_PIECE)) return true;
    if (!tile.HasCreator()) return false;
    // A creator counts too when one of its selected entries makes time bombs, so the step stays
    // valid while no bomb is on the board yet.
    for (const Entity* entity : tile.Entities())
    {
        const auto* creator = entity->IsCreator() ? dynamic_cast<const CreatorParameter*>(entity->GetParameter()) : nullptr;
        if (!creator) continue;
        for (const auto& [selected, created] : creator->creatorSelections)
            if (selected && created && created->Index() == EntityIndex::TIME_BOMB_PIECE) return true;
    }
    return false;
}

Task<StepResult> CheckTimeCountStep::Activate(IPlayGameController& controller, bool timePaused)
{
    bool timeOver = false;
    for (Tile* tile : controller.PlayingTiles())
    {
        auto* bomb = tile->GetEntity<TimeBombPiece>();
        if (!bomb) continue;
        // The exchange stands first so that the fresh mark is cleared even while time is paused. A
        // bomb created with 3 shows 3 in its first round and 2 in the next.
        if (!std::exchange(bomb->created, false) && !timePaused) bomb->SetTimeCount(bomb->TimeCount() - 1);
        controller.OnChangeEntity(*tile, *bomb);
        timeOver = timeOver || bomb->TimeCount() == 0;
    }
    // Decided after the loop, so the remaining bombs are counted and shown as well, and several at
    // zero push the fail state once.
    if (timeOver && !controller.IsMissionCompleted()) controller.PushState(GameStateIndex::FAIL);
    return Task<StepResult>::Done(StepResult::FINISHED);
}

// ---- gauges

Task<StepResult> CheckPermanentGaugeStep::Activate(IPlayGameController& controller, bool timePaused)
{
    struct Target
    {
        Ref<Tile> tile;
        Ref<Entity> entity;
        // A plain reference into the entity, valid just as long as the entity in the Ref beside
        // it.
        IPermanentGauge& gauge;
    };
    // The gauges are chosen before one of them runs, since a gauge may change the board while the
    // others wait. One that fills up during this step waits for the next.
    std::vector<Target> targets;
    for (Tile* tile : controller.PlayingTiles())
        for (Entity* entity : tile->Entities())
        {
            auto* gauge = dynamic_cast<IPermanentGauge*>(entity);
            if (gauge && Guard([&] { return gauge->CanActivateGauge(controller, *tile); }))
                targets.push_back({Ref<Tile>(tile), Ref<Entity>(entity), *gauge});
        }

    std::vector<Task<>> running;
    for (Target& target : targets) running.push_back(target.gauge.BeforeActivateGauge(controller, *target.tile));
    // A barrier: the preparations have finished before the first ActivateGauge is called. The
    // exchange leaves the list empty for the second phase.
    co_await All(std::exchange(running, {}));
    for (Target& target : targets) running.push_back(target.gauge.ActivateGauge(controller, *target.tile));
    co_await All(std::move(running));
    // Started and not awaited, so the step ends without waiting for this work.
    for (Target& target : targets) target.gauge.OnAfterActivated(controller, *target.tile).Start();
    co_return StepResult::FINISHED;
}

}
