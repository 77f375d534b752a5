/*
 * Weighs moves for a solver and lets a key press carry on from a break point. SmartSolver hands a
 * CustomWeightStrategy to BasicSolver beside the strategies for simulation, readiness and picking.
 * The weights only have meaning against each other, so changing one shifts the choice between
 * hits, created pieces, merges and mission targets.
 */
#include "tools/authoring/SmartSolver.h"

#include "game/rules/blockers/CustomPermanentBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "game/rules/overlays/CustomPassableBlockerLock.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "match3/blockers/PieceSpreaders.h"
#include "match3/gimmicks/ClimbingTreasurePiece.h"
#include "match3/play/PlayGameController.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "match3/solver/ScoreStrategies.h"
#include "ui_framework/makers/HotKeys.h"

namespace Custom
{

using Q7NModule::HotKeyView::HotKeyHelper;

REGISTER(SmartSolver, {"HotKey", "Resume", "Space: Resume"}, {"HotKey", "ResumeWithSimulate", "LeftShift+R: Resume with Simulate"})

SmartSolver::SmartSolver(Ref<IBreakPoint> breakPoint)
    : BasicSolver(New<GetScoreBySimulationStrategy>(1), New<MoveReadyStateStrategy>(), New<PickOnlyBestStrategy>(),
                  New<CustomWeightStrategy>()),
      breakPoint(std::move(breakPoint))
{
    HotKeyHelper::AddKeyBindings(*this);
}

// The bindings were made for this object, so they have to go with it; otherwise a key press could
// reach a destroyed solver.
SmartSolver::~SmartSolver() { HotKeyHelper::RemoveKeyBindings(*this); }

void SmartSolver::Resume()
{
    if (breakPoint) breakPoint->Resume();
}

void SmartSolver::ResumeWithSimulate()
{
    if (breakPoint) breakPoint->ResumeWithSimulate();
}

// ---- the weights

int CustomWeightStrategy::GetEntityHitWeight(const Entity& entity)
{
    if (entity.Index() == EntityIndex::ATTACHMENT) return 0;
    return entity.As<PermanentPieceSpreader>() ? 9000 : 1;
}

int CustomWeightStrategy::GetEntityCreateWeight(EntityIndex entityIndex)
{
    switch (entityIndex)
    {
    case EntityIndex::LINE_PIECE:
    case EntityIndex::FLY_AWAY_PIECE: return 100;
    case EntityIndex::BOMB_PIECE: return 9000;
    case EntityIndex::RAINBOW_PIECE: return 50000;
    case EntityIndex::SPREAD: return 10000;
    default: return 0;
    }
}

bool CustomWeightStrategy::IsSpecialPiece(EntityIndex index)
{
    using enum EntityIndex;
    return index == LINE_PIECE || index == BOMB_PIECE || index == RAINBOW_PIECE || index == FLY_AWAY_PIECE;
}

int CustomWeightStrategy::GetMergeWeight(EntityIndex index1, EntityIndex index2)
{
    // The order of the tests decides: a rainbow with a line piece is worth 100000, because the
    // rainbow is asked for first. A line piece with a bomb gets 100, two bombs 10000.
    if (!IsSpecialPiece(index1) || !IsSpecialPiece(index2)) return 100;
    if (index1 == EntityIndex::RAINBOW_PIECE || index2 == EntityIndex::RAINBOW_PIECE) return 100000;
    return index1 == EntityIndex::LINE_PIECE || index2 == EntityIndex::LINE_PIECE ? 100 : 10000;
}

// The overlays count only while their DisplayType is 1; the three blocker indices count in any
// state.
static bool NeedsSpecialPiece(const Entity& entity)
{
    using enum EntityIndex;
    const EntityIndex index = entity.Index();
    if (index == FIXED_SPECIAL_BLOCKER_PIECE || index == FIXED_SPECIAL_RECT_BLOCKER_PIECE || index == MOVABLE_SPECIAL_BLOCKER_PIECE)
        return true;
    return entity.DisplayType() == 1 &&
           (entity.As<CustomNormalShade>() || entity.As<CustomPassableBlockerLock>() || entity.As<CustomRollUp>());
}

// The first match wins, so the fixed values 10 and 5 come before the factors. A finished blocker
// that needs a special piece gets 1.5 * 2 = 3, a finished permanent one 1.5 * 0.9 = 1.35, an
// unfinished other one that cannot move 1.5. What can move and gets as far as the last line counts
// 1, finished or not.
float CustomWeightStrategy::GetMissionEntityWeight(const Entity& entity)
{
    const IDurability* durable = entity.As<IDurability>();
    // An entity without IDurability counts as unfinished.
    const bool isFinished = durable && durable->Durability() == 0;
    if (entity.As<CustomRollUp>() && entity.DisplayType() == 2) return 10;
    if ((entity.As<CustomRegenerateBlockerPiece>() && isFinished) || entity.As<ClimbingTreasurePiece>()) return 10;
    if (entity.As<CustomTurnOnPiece>() && entity.DisplayType() == 0) return 5;

    const float base = isFinished ? 1.5f : 1;
    if (NeedsSpecialPiece(entity)) return base * 2;
    if (entity.As<CustomPermanentBlockerPiece>() || entity.As<CustomPermanentRechargeableBlockerPiece>()) return base * 0.9f;
    return entity.CanMove() ? 1 : base * 1.5f;
}

}
