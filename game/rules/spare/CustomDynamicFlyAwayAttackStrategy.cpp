/*
 * Rates the tiles of the board as targets for flyers. Two stages work on the same TilePriority
 * values, a group and a priority within it. First the rules that the constructor puts into
 * EntityCalculations rate a tile by the entities on it, raising what missions need and sinking
 * what should be left alone. Then CustomCalculatePriority works on the list as a whole: it
 * reorders mission tiles of some kinds, favours the colours of locks and ends with the base's own
 * step. The remaining methods score, validate and count targets for single flights.
 */
#include "game/rules/spare/CustomDynamicFlyAwayAttackStrategy.h"

#include "foundation/utility/TimeTracker.h"
#include "game/rules/blockers/CustomGroupBlockerPiece.h"
#include "game/rules/blockers/CustomMovableTurnInvincibleBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"
#include "game/rules/blockers/CustomResistanceBlocker.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/spare/CustomFlyawayStrategy.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/blockers/ChangeColorBlockerPiece.h"
#include "match3/blockers/PieceSpreaders.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"

namespace Custom
{

using Param = DefaultFlyAwayPieceAttackStrategy::CalculationParam;
using enum EntityIndex;

static constexpr int NormalGroup = FlyAwayPriorityGroup::NORMAL_GROUP, MissionGroup = FlyAwayPriorityGroup::MISSION_GROUP;

// ---- what the board and its missions need

/// The entity is asked, not the mission's: one that stands for all colours would accept none.
static bool HasRemainMission(const Entity& entity, const IGameController& controller)
{
    return GildrakeCustomExtension::HasRemainMission(entity, controller);
}

// Compares the kind alone, not colour or display type, and passes over null missions and missions
// without an entity.
static bool HasRemainMission(EntityIndex kind, const IGameController& controller)
{
    return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
    {
        return mission && mission->MissionEntity() && mission->MissionEntity()->Index() == kind && mission->GetRemainCount(controller) > 0;
    });
}

/// How many turn-on pieces of a group are still off.
static int CountOfGroup(const IPlayGameController& controller, int group)
{
    // A piece with durability 0 is on, so a group that is fully lit gives 0.
    return int(std::ranges::count_if(controller.PlayingTiles(), [&](const Tile* tile)
    {
        const auto* piece = tile->GetEntity<CustomTurnOnPiece>();
        return piece && piece->Group() == group && piece->Durability() > 0;
    }));
}

/// The colours for which locks on the board are waiting. A spent lock waits no longer, but stands there until its turn is over.
static std::vector<ColorIndex> ColorsOfLocks(const IPlayGameController& controller, bool includeSpent)
{
    std::vector<ColorIndex> colors;
    if (controller.GetEntityCount(COLLECT_COLOR_LOCK) == 0) return colors;
    for (const Tile* tile : controller.PlayingTiles())
    {
        const Entity* lock = tile->GetEntity(COLLECT_COLOR_LOCK);
        const IColor* colored = lock ? lock->As<IColor>() : nullptr;
        const IDurability* durable = lock ? lock->As<IDurability>() : nullptr;
        // With includeSpent a lock counts at any durability, or with none at all. Two locks of one
        // colour add it twice, which does no harm where the list is only searched or tested for
        // empty.
        if (colored && (includeSpent || (durable && durable->Durability() > 0))) colors.push_back(colored->Color());
    }
    return colors;
}

static bool Contains(const std::vector<ColorIndex>& colors, ColorIndex color) { return std::ranges::find(colors, color) != colors.end(); }

static PathType PathOf(const Entity& entity)
{
    const IPath* path = entity.As<IPath>();
    return path ? path->Type() : PathType::NONE;
}

// ---- rules

static void SetMissionGroup(Param& param)
{
    constexpr int AvoidLevel1 = -10000;
    TilePriority& tile = param.tilePriority;
    // A tile sunk this low stays out of the mission group, however much a mission wants it.
    if (tile.Priority() <= AvoidLevel1) return;
    // The first call lifts the tile into the group; a second one, for another need on the same
    // tile, finds it there and adds to its priority instead.
    if (tile.PriorityGroup() < MissionGroup) tile.SetPriorityGroup(MissionGroup);
    else tile.AddPriority(FlyAwayPriority::DEFAULT_PRIORITY);
}

static void SetNeverTargetGroup(Param& param)
{
    // Leaving the mission group also keeps the tile out of ReorderPriorityOfMission, unless a
    // later rule lifts it again.
    param.tilePriority.SetPriorityGroupForce(FlyAwayPriorityGroup::NOT_TARGET_GROUP);
    param.tilePriority.AddPriority(FlyAwayPriority::NEVER_TARGET);
}

// Assigning to EntityCalculations replaces a rule that the kind already had, and erase leaves it
// with none. Rules that call CalculateDefaultEntity or CalculateRollUp first build on that rating;
// the others set their own.
CustomDynamicFlyAwayAttackStrategy::CustomDynamicFlyAwayAttackStrategy()
{
    // Rules that use this helper capture it by copy, since they are called after the constructor
    // has ended and a reference would dangle.
    const auto orElseNever = [](bool isTarget, Param& param) { isTarget ? CalculateDefaultEntity(param) : SetNeverTargetGroup(param); };

    EntityCalculations.erase(COLLECT_COLOR_PIECE);
    EntityCalculations.erase(FILL_COLOR_PIECE);
    EntityCalculations[RAINBOW_PIECE] = CalculateNothing;
    EntityCalculations[COLLECT_ENTITY_LOCK] = SetNeverTargetGroup;
    EntityCalculations[NORMAL_PIECE] = [](Param& param)
    {
        CalculateDefaultEntity(param);
        // The bonus is for pieces that no mission has lifted yet, and the colour of a spent lock
        // earns none here.
        if (param.tilePriority.PriorityGroup() < MissionGroup && Contains(ColorsOfLocks(param.controller, false), param.entity->GetColor()))
            param.tilePriority.AddPriority(PriorityLevel1);
    };
    EntityCalculations[ROLL_UP] = [](Param& param)
    {
        CalculateRollUp(param);
        // Jelly and churros keep the common rating. In hard jelly a single tile gets
        // PriorityLevel3 on top, a first tile PriorityLevel2, and the other tiles nothing extra.
        if (param.entity->DisplayType() != int(CustomRollUp::EntityType::Regenerate)) return;
        const PathType path = PathOf(*param.entity);
        if (path == PathType::SINGLE) param.tilePriority.AddPriority(PriorityLevel3);
        if (path == PathType::BEGIN) param.tilePriority.AddPriority(PriorityLevel2);
    };
    EntityCalculations[PERMANENT_RECHARGEABLE_BLOCKER_PIECE] = [=](Param& param)
    {
        if (const auto* piece = param.entity->As<CustomPermanentRechargeableBlockerPiece>()) orElseNever(!piece->IsExpired(), param);
    };
    EntityCalculations[DESTROY_WITH_SPREAD_TREASURE_PIECE] = [](Param& param)
    {
        // HasRemainMission wants an entity, so a small treasure is made for the question and
        // dropped once the condition is evaluated.
        if (!HasRemainMission(*New<CustomTreasurePiece>(CustomTreasurePiece::TYPE::R1X1), param.controller)) return;
        param.tilePriority.AddPriority(PriorityLevel1);
        SetMissionGroup(param);
    };
    EntityCalculations[DESTROY_WITH_SHADE_BLOCKER_PIECE] = [](Param& param)
    {
        CalculateDefaultEntity(param);
        if (HasRemainMission(MOVABLE_BLOCKER_PIECE, param.controller)) SetMissionGroup(param);
    };
    EntityCalculations[PERMANENT_NORMAL_PIECE_SPREADER] = [](Param& param)
    {
        CalculateDefaultEntity(param);
        const auto* spreader = param.entity->As<PermanentNormalPieceSpreader>();
        // Without an open mission for orange pieces the default rating stands, active or not.
        // While one is open, an idle spreader is ruled out.
        if (!spreader || !HasRemainMission(*New<CustomNormalPiece>(CustomColorIndex::ORANGE), param.controller)) return;
        spreader->IsActive(param.controller) ? SetMissionGroup(param) : SetNeverTargetGroup(param);
    };
    EntityCalculations[PERMANENT_BLOCKER_PIECE] = [=](Param& param)
    {
        const bool isBonus = param.controller.GetCurrentStateIndex() == GameStateIndex::BONUS;
        orElseNever(!isBonus && HasRemainMission(*param.entity, param.controller), param);
    };
    for (const EntityIndex kind : {FIXED_SPECIAL_BLOCKER_PIECE, FIXED_SPECIAL_RECT_BLOCKER_PIECE, MOVABLE_SPECIAL_BLOCKER_PIECE})
        EntityCalculations[kind] = [](Param& param)
        {
            CalculateDefaultEntity(param);
            param.tilePriority.AddPriority(PriorityLevel2);
        };
    EntityCalculations[ABSORB_PIECE] = [](Param& param)
    {
        const IColor* colored = param.entity->As<IColor>();
        const bool holdsColor = colored && colored->Color() != ColorIndex::NO_COLOR;
        // Mission and colour together lift the tile, the lack of both rules it out, and with just
        // one of the two it keeps its rating.
        if (param.mission && holdsColor) SetMissionGroup(param);
        if (!param.mission && !holdsColor) SetNeverTargetGroup(param);
    };
    EntityCalculations[TURN_ON_PIECE] = [](Param& param)
    {
        const auto* piece = param.entity->As<CustomTurnOnPiece>();
        if (!piece) return;
        // Asked before the missions, so a piece that is already on is ruled out even when no
        // mission is left.
        if (piece->Durability() == 0) return SetNeverTargetGroup(param);
        if (!HasRemainMission(TURN_ON_PIECE, param.controller)) return;
        param.tilePriority.AddPriority(PriorityLevel1);
        SetMissionGroup(param);
        // The count includes this piece, so 1 means that it is the last one off in its group.
        if (CountOfGroup(param.controller, piece->Group()) == 1) param.tilePriority.AddPriority(PriorityLevel3);
    };
    EntityCalculations[REGENERATE_BLOCKER_PIECE] = [](Param& param)
    {
        CalculateDefaultEntity(param);
        const auto* piece = param.entity->As<CustomRegenerateBlockerPiece>();
        if (piece && piece->Durability() < piece->MaxDurability()) param.tilePriority.AddPriority(PriorityLevel1);
    };
    EntityCalculations[NORMAL_SHADE] = [](Param& param)
    {
        if (param.mission) SetMissionGroup(param);
        else param.tilePriority.SetPriorityGroup(NormalGroup);
    };
    EntityCalculations[PUZZLE] = [](Param& param)
    {
        if (!param.mission) return Q7NLogger::Log("CustomDynamicFlyAwayAttackStrategy.CalculatePuzzleCustom : param.mission is null");
        const Tile& tile = param.tilePriority.Tile();
        const Entity* goal = param.mission->MissionEntity();
        const auto* turnOn = tile.GetEntity<CustomTurnOnPiece>();
        if (goal && goal->Index() == PUZZLE && tile.HasEntity(NORMAL_SHADE) && !(turnOn && turnOn->Durability() == 0))
            param.tilePriority.SetPriorityGroup(MissionGroup);
    };
    EntityCalculations[GROUP_BLOCKER_PIECE] = [=](Param& param)
    {
        if (const auto* piece = param.entity->As<CustomGroupBlockerPiece>()) orElseNever(piece->Durability() >= 1, param);
    };

    // The higher value goes first in ReorderPriorityOfMission, hence the minus: a group with 1
    // piece off gives -1 and comes before one with 3, which gives -3. For spreaders, 2 left of 5
    // gives 3 and comes before 4 left of 5, which gives 1.
    missionEntityCalculations = {
        // the groups of which least is left
        {TURN_ON_PIECE,
         [](const TilePriority& each, const IPlayGameController& controller)
    {
        const auto* piece = each.Tile().GetEntity<CustomTurnOnPiece>();
        return piece ? -CountOfGroup(controller, piece->Group()) : 0;
    }},
        // the most damaged
        {PERMANENT_NORMAL_PIECE_SPREADER,
         [](const TilePriority& each, const IPlayGameController&)
    {
        const auto* spreader = each.Tile().GetEntity<PermanentNormalPieceSpreader>();
        if (!spreader) Q7NLogger::Log("CustomDynamicFlyAwayAttackStrategy.CalcPriorityByMissionNormalSpreader : spreader is null");
        return spreader ? spreader->DurabilityMax() - spreader->Durability() : 0;
    }},
    };
}

void CustomDynamicFlyAwayAttackStrategy::CalculateTurnInvinciblePiece(CalculationParam& param)
{
    const auto* piece = param.entity->As<CustomMovableTurnInvincibleBlockerPiece>();
    if (!piece || piece->IsInvincible()) return;
    param.tilePriority.SetPriorityGroup(MissionGroup);
    param.tilePriority.AddPriority(PriorityLevel1);
}

// ---- the board as a whole

void CustomDynamicFlyAwayAttackStrategy::CustomCalculatePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller,
                                                                 Ability* ability)
{
    // The reordering comes before the lock colours: it hands existing priorities round, and a
    // colour bonus added earlier could end up on a tile of another colour. The base's step comes
    // last and so sees the result of both.
    for (const auto& [kind, order] : missionEntityCalculations)
        if (controller.GetEntityCount(kind) > 0) Guard([&] { ReorderPriorityOfMission(tilePriorities, controller, kind, order); });
    Guard([&] { LateCheckCollectColorLock(tilePriorities, controller); });
    DynamicFlyAwayAttackStrategy::CustomCalculatePriority(tilePriorities, controller, ability);
}

void CustomDynamicFlyAwayAttackStrategy::ReorderPriorityOfMission(std::vector<TilePriority>& tilePriorities,
                                                                  const IPlayGameController& controller, EntityIndex kind, Order order)
{
    // The pointers go into tilePriorities, which must not grow or shrink until the last loop is
    // done.
    std::vector<std::pair<int, TilePriority*>> selected;
    std::vector<int> priorities;
    for (TilePriority& each : tilePriorities)
    {
        // Tiles sunk below -1000 are left as they are, so that their low values are not handed to
        // others.
        if (each.PriorityGroup() != MissionGroup || each.Priority() < -1000 || !each.Tile().HasEntity(kind)) continue;
        selected.emplace_back(order(each, controller), &each);
        priorities.push_back(each.Priority());
    }
    // Stable, so that of two tiles with an equal order the one earlier in the list gets the higher
    // priority.
    std::ranges::stable_sort(selected, std::greater(), &std::pair<int, TilePriority*>::first);
    std::ranges::sort(priorities, std::greater());
    // Both lists are filled together and so have the same length. If A has priority 80 and order
    // -3, and B has 50 and -1, then B gets 80 and A gets 50. The set of values stays the same, so
    // the selection as a whole neither gains nor loses against other tiles.
    for (size_t i = 0; i < selected.size(); ++i) selected[i].second->SetPriority(priorities[i]);
}

void CustomDynamicFlyAwayAttackStrategy::LateCheckCollectColorLock(std::vector<TilePriority>& tilePriorities,
                                                                   const IPlayGameController& controller)
{
    // Spent locks count here, unlike in the rule for NORMAL_PIECE.
    const std::vector<ColorIndex> colors = ColorsOfLocks(controller, true);
    if (colors.empty()) return;
    for (TilePriority& each : tilePriorities)
    {
        const auto* piece = each.Tile().GetEntity<NormalPiece>();
        if (piece && Contains(colors, piece->Color())) each.AddPriority(PriorityLevel2);
    }
}

// ---- flights

int CustomDynamicFlyAwayAttackStrategy::GetAdditionalScore(const TilePriority& tilePriority) const
{
    const Tile& tile = tilePriority.Tile();
    const Entity* rollUp = tile.GetEntity(ROLL_UP);
    if (rollUp && PathOf(*rollUp) == PathType::MIDDLE) return 0;
    if (tile.GetEntity<CustomResistanceBlocker>()) return AvoidLevel2;
    // The priority is capped at PriorityLevel2 and a mission tile gets the same again, so one far
    // above the cap scores twice PriorityLevel2. There is no lower limit, so a sunk tile pulls the
    // score down.
    return std::min(tilePriority.Priority(), PriorityLevel2) + (tilePriority.PriorityGroup() >= MissionGroup ? PriorityLevel2 : 0);
}

bool CustomDynamicFlyAwayAttackStrategy::IsValidTarget(IPlayGameController& controller, const Mission& mission, Tile& targetTile,
                                                       Entity& targetEntity)
{
    const Entity* goal = mission.MissionEntity();
    const IColor* colored = targetEntity.As<IColor>();
    // Widens what the base accepts and refuses nothing that it would take. For a case the kinds
    // alone are compared, while CustomSpinHitPiece::IsValidMission turns down one at 11 or 10.
    return targetEntity.Index() == MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE || targetEntity.Index() == CHANGE_COLOR_BLOCKER_PIECE ||
           (goal && goal->Index() == SPIN_HIT_PIECE && targetEntity.Index() == SPIN_HIT_PIECE) ||
           (colored && Contains(ColorsOfLocks(controller, true), colored->Color())) ||
           DynamicFlyAwayAttackStrategy::IsValidTarget(controller, mission, targetTile, targetEntity);
}

std::vector<Tile*> CustomDynamicFlyAwayAttackStrategy::GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile,
                                                                             Ability* landAbility)
{
    return CustomFlyawayStrategy::GetAdditionalHitTiles(controller, hitTile, landAbility);
}

std::vector<Ref<FlyAwayAttackData>> CustomDynamicFlyAwayAttackStrategy::GetDynamicFlyAwayData(IPlayGameController& controller,
                                                                                              int searchCount,
                                                                                              const std::vector<Tile*>& ignoreTiles,
                                                                                              DynamicFlyAwayAbility* ability,
                                                                                              Tile* startTile)
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CustomDynamicFlyAwayAttackStrategy.GetDynamicFlyAwayData");
    return DynamicFlyAwayAttackStrategy::GetDynamicFlyAwayData(controller, searchCount, ignoreTiles, ability, startTile);
}

int CustomDynamicFlyAwayAttackStrategy::QueueCount(const IPlayGameController& controller, const Tile& tile) const
{
    for (const Entity* entity : tile.Entities())
    {
        const IDurability* durable = entity->As<IDurability>();
        const IRect* rect = entity->As<IRect>();
        // A count above 1 needs durability to spare, a size of no more than one cell and an open
        // mission: at durability 3 that gives 3. The first entity that fits decides, even if a
        // later one has more.
        if (durable && durable->Durability() > 1 && (!rect || rect->IsOneCell()) && HasRemainMission(*entity, controller))
            return durable->Durability();
    }
    return 1;
}

}
