/*
 * Ranks the board's tiles as targets for a flying piece. GetTargetTilesOrderByPriority gives each
 * eligible tile a random starting value, and GetCalculatedPriority then applies a rule for each
 * entity on it and for the open missions that have one. The rules work on the same TilePriority
 * and change its group, its number or both. Treasures need a second pass over the finished list,
 * because they raise another tile than their own. Sorting comes last, and the first searchCount
 * tiles are returned.
 */
#include "match3/spare/DefaultFlyAwayPieceAttackStrategy.h"

#include "match3/abilities/Ability.h"
#include "match3/blockers/PieceSpreaders.h"
#include "match3/gimmicks/Followers.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/PathExtension.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

DefaultFlyAwayPieceAttackStrategy::DefaultFlyAwayPieceAttackStrategy()
{
    // Kinds without an entry fall to CalculateDefaultEntity, so a new kind of entity makes its
    // tile a target unless it gets a rule here.
    EntityCalculations = {
        {EntityIndex::NORMAL_PIECE, CalculateNormalPiece},
        {EntityIndex::TIME_BOMB_PIECE, CalculateTimeBomb},
        {EntityIndex::TREASURE_PIECE, CalculateTreasure},
        {EntityIndex::CLIMBING_TREASURE_PIECE, CalculateTreasure},
        {EntityIndex::TURN_ON_PIECE, CalculateTurnOn},
        {EntityIndex::PUZZLE, CalculatePuzzle},
        {EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER, CalculatePermanentNormalPieceSpreader},
        {EntityIndex::ROLL_UP, CalculateRollUp},
        {EntityIndex::MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE, [this](CalculationParam& param) { CalculateTurnInvinciblePiece(param); }},
    };
    using enum EntityIndex;
    // An explicit entry keeps these kinds from the default rule, which would put their tile in
    // NORMAL_GROUP or MISSION_GROUP. The assignment replaces an entry made above, so a kind
    // belongs in just one of the two lists.
    for (EntityIndex index : {ABSORB_PIECE,
                              DIRECTION_CLEAR_BLOCKER_PIECE,
                              FILL_COLOR_PIECE,
                              FOLLOWER_GOAL,
                              FOLLOWER_RECEIVER_PIECE,
                              SPREAD,
                              GENERATE_GROW_PIECE,
                              COLLECT_COLOR_PIECE,
                              COLLECT_COLOR_LOCK,
                              CHANGE_COLOR_PANEL,
                              CLIMBER_CHANGER,
                              NORMAL_CONVEYOR,
                              CLOCKWISE_CONVEYOR,
                              COUNTER_CLOCKWISE_CONVEYOR,
                              EAT_COLOR_PIECE,
                              REMOVABLE_ROAD,
                              PERMANENT_ROAD,
                              EXIT_PORTAL,
                              ENTRANCE_PORTAL,
                              REVERSE_GRAVITY_EXIT_PORTAL,
                              REVERSE_GRAVITY_ENTRANCE_PORTAL,
                              TREASURE_GOAL,
                              TOP_WALL,
                              RIGHT_WALL})
        EntityCalculations[index] = CalculateNothing;
    MissionCalculations[MissionIndex::FILL_ENTITY] = CalculateFillEntityMission;
}

std::vector<Tile*> DefaultFlyAwayPieceAttackStrategy::GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount,
                                                                                    const std::vector<Tile*>& ignoreTiles, Ability* ability)
{
    const Missions openMissions = OpenMissions(controller);
    std::vector<TilePriority> priorities;
    for (Tile* tile : controller.PlayingTiles())
    {
        if (std::ranges::count(ignoreTiles, tile) || !CanFlyAway(*tile)) continue;
        // Each tile that passes the filter draws one random number, so a change to the filter or
        // to the order of tiles also changes what later draws give.
        priorities.push_back(GetInitializedPriority(controller, *tile));
        GetCalculatedPriority(priorities.back(), controller, openMissions, ability);
    }
    Guard([&] { CalculateTreasurePiecePriority(priorities, controller, ability); });
    Guard([&] { CustomCalculatePriority(priorities, controller, ability); });
    std::ranges::stable_sort(priorities, [](const TilePriority& a, const TilePriority& b) { return a.CompareTo(b) < 0; });

    std::vector<Tile*> tiles;
    // searchCount is an upper limit: with 5 candidates, a count of 3 gives 3 tiles, a count of 8
    // gives 5, and zero or less gives none.
    for (size_t i = 0; i < priorities.size() && int(i) < searchCount; ++i) tiles.push_back(&priorities[i].Tile());
    return tiles;
}

DefaultFlyAwayPieceAttackStrategy::Missions DefaultFlyAwayPieceAttackStrategy::OpenMissions(const IGameController& controller)
{
    Missions open;
    for (const Ref<Mission>& mission : controller.Missions())
        if (mission && Guard([&] { return mission->GetRemainCount(controller); }) > 0) open.push_back(mission.Get());
    return open;
}

Mission* DefaultFlyAwayPieceAttackStrategy::GetRelatedMission(const Tile& tile, const Entity& entity, const Missions& openMissions)
{
    // What sends a follower off counts for the missions of those that receive it.
    const Ref<Entity> receiver = entity.Index() == EntityIndex::FOLLOWER_SENDER_PIECE ? New<FollowerReceiverPiece>() : Ref<Entity>();
    // Missions are tried in list order and the first that counts the entity wins; null means that
    // none does. A mission without an entity can match only a follower sender, by way of IsValid.
    return Guard([&]() -> Mission*
    {
        for (Mission* mission : openMissions)
        {
            const bool counts = receiver ? mission->IsValid(&tile, *receiver)
                                         : mission->MissionEntity() && entity.IsValidMission(&tile, *mission->MissionEntity());
            if (counts) return mission;
        }
        return nullptr;
    });
}

TilePriority DefaultFlyAwayPieceAttackStrategy::GetInitializedPriority(IPlayGameController& controller, Tile& tile)
{
    // The tile starts in NOT_TARGET_GROUP and leaves it only when a rule sets another group. The
    // random number separates tiles that the rules treat alike.
    return {tile, FlyAwayPriorityGroup::NOT_TARGET_GROUP, controller.Random().Next(0, FlyAwayPriority::RANDOM_RANGE)};
}

void DefaultFlyAwayPieceAttackStrategy::GetCalculatedPriority(TilePriority& tilePriority, IPlayGameController& controller,
                                                              const Missions& openMissions, Ability* ability) const
{
    const Tile& tile = tilePriority.Tile();
    for (Entity* entity : tile.Entities())
    {
        // All entities of the tile write to the same record, so their additions pile up: two of
        // them under the default rule on a tile that cannot move add DEFAULT_PRIORITY twice. The
        // mission is null when no open one counts the entity.
        CalculationParam param{tilePriority, entity, GetRelatedMission(tile, *entity, openMissions), controller, ability};
        const auto rule = EntityCalculations.find(entity->Index());
        Guard([&] { rule == EntityCalculations.end() ? CalculateDefaultEntity(param) : rule->second(param); });
    }
    for (Mission* mission : openMissions)
    {
        const auto rule = MissionCalculations.find(mission->Index());
        if (rule == MissionCalculations.end()) continue;
        // The entity is null here, so a mission rule must work from the tile, the mission and the
        // ability.
        CalculationParam param{tilePriority, nullptr, mission, controller, ability};
        Guard([&] { rule->second(param); });
    }
}

bool DefaultFlyAwayPieceAttackStrategy::CanFlyAway(const Tile& tile) const
{
    return tile.Visible() && !tile.IsLocked() && !tile.IsLockedDrop() && !tile.IsLockedFlyAway() && !tile.HasCreator() &&
           !tile.Entities().empty() && !HasPreventFlyAwayEntity(tile);
}

bool DefaultFlyAwayPieceAttackStrategy::HasPreventFlyAwayEntity(const Tile& tile) const
{
    return tile.HasEntity(EntityIndex::COLLECT_COLOR_LOCK);
}

// ---- treasures

static bool IsTreasure(const Entity& entity)
{
    return entity.Index() == EntityIndex::TREASURE_PIECE || entity.Index() == EntityIndex::CLIMBING_TREASURE_PIECE;
}

bool DefaultFlyAwayPieceAttackStrategy::HasTreasureMission(const IGameController& controller)
{
    return std::ranges::any_of(controller.Missions(), [](const Ref<Mission>& mission)
    { return mission && mission->MissionEntity() && IsTreasure(*mission->MissionEntity()); });
}

bool DefaultFlyAwayPieceAttackStrategy::HasTreasure(const Tile& tile)
{
    return std::ranges::any_of(tile.Entities(), [](const Entity* e) { return IsTreasure(*e); });
}

TilePriority* DefaultFlyAwayPieceAttackStrategy::FindPriority(std::vector<TilePriority>& tilePriorities, const Tile& tile)
{
    // Null for a tile that was ignored or filtered out. The result points into the vector, so it
    // is good only until the vector grows.
    const auto found = std::ranges::find_if(tilePriorities, [&](const TilePriority& each) { return &each.Tile() == &tile; });
    return found == tilePriorities.end() ? nullptr : &*found;
}

void DefaultFlyAwayPieceAttackStrategy::CalculateTreasurePiecePriority(std::vector<TilePriority>& tilePriorities,
                                                                       IPlayGameController& controller, Ability* ability)
{
    if (!HasTreasureMission(controller)) return;
    for (const TilePriority& each : tilePriorities)
    {
        if (!HasTreasure(each.Tile()) || !each.Tile().CanMove()) continue;
        // Goes down by one for each tile looked at. On a ring with a limit of 3, the tests see 3,
        // 2 and 1; the fourth sees 0 and leaves -1. A find on the last allowed tile leaves 0,
        // which is how the check after the loop tells the two apart.
        int steps = int(controller.Tiles().size()); // gravity may lead round in a ring
        Tile* below = each.Tile().GravityDirectionTiles().First();
        // Passes over tiles that cannot be flown to and over further treasures without a lock, so
        // a stack of treasures leads to the first suitable tile beneath it.
        while (below && steps-- > 0 && !(CanFlyAway(*below) && (!HasTreasure(*below) || below->HasLock())))
            below = below->GravityDirectionTiles().First();
        if (below && steps >= 0) SetMissionPriorityGroupUnderTreasure(FindPriority(tilePriorities, *below));
    }
}

void DefaultFlyAwayPieceAttackStrategy::SetMissionPriorityGroupUnderTreasure(TilePriority* tilePriority)
{
    // A tile that no rule has made a target stays out even under a treasure, which is why the
    // rules must have run before.
    if (tilePriority && tilePriority->PriorityGroup() != FlyAwayPriorityGroup::NOT_TARGET_GROUP)
        tilePriority->SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
}

// ---- the rules

/// The record of an entity, which its kind must have.
template <class T> static const T& RecordOf(const Entity& entity) { return *Ptr<const T>(dynamic_cast<const T*>(entity.GetParameter())); }

void DefaultFlyAwayPieceAttackStrategy::CalculateDefaultEntity(CalculationParam& param)
{
    if (!param.tilePriority.Tile().CanMove()) param.tilePriority.AddPriority(FlyAwayPriority::DEFAULT_PRIORITY);
    param.tilePriority.SetPriorityGroup(param.mission ? FlyAwayPriorityGroup::MISSION_GROUP : FlyAwayPriorityGroup::NORMAL_GROUP);
}

void DefaultFlyAwayPieceAttackStrategy::CalculateTimeBomb(CalculationParam& param)
{
    CalculateDefaultEntity(param);
    // Overrides the group from the default rule. With timeCount 1 and at least one move left the
    // bomb is urgent; with no moves left the default group stays.
    if (RecordOf<TimeBombParameter>(*param.entity).timeCount == 1 && param.controller.GetAllowedMove() >= 1)
        param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::PREVENT_GAMEOVER_GROUP);
}

void DefaultFlyAwayPieceAttackStrategy::CalculateTreasure(CalculationParam& param)
{
    // A treasure that can move gives its own tile nothing; CalculateTreasurePiecePriority may
    // raise a tile below it instead. A stuck one makes its tile a mission target even when
    // param.mission is null.
    if (!param.tilePriority.Tile().CanMove()) param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
}

void DefaultFlyAwayPieceAttackStrategy::CalculateTurnOn(CalculationParam& param)
{
    CalculateDefaultEntity(param);
    // Comes on top of the default bonus, so an entity with durability left on a tile that cannot
    // move gets it twice.
    if (RecordOf<DurabilityAndGroupParameter>(*param.entity).Durability >= 1)
        param.tilePriority.AddPriority(FlyAwayPriority::DEFAULT_PRIORITY);
}

void DefaultFlyAwayPieceAttackStrategy::CalculatePuzzle(CalculationParam& param)
{
    const Entity* goal = param.mission ? param.mission->MissionEntity() : nullptr;
    if (goal && goal->Index() == EntityIndex::PUZZLE && param.tilePriority.Tile().HasEntity(EntityIndex::NORMAL_SHADE))
        param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
}

void DefaultFlyAwayPieceAttackStrategy::CalculatePermanentNormalPieceSpreader(CalculationParam& param)
{
    const Ptr<PermanentNormalPieceSpreader> spreader = param.entity->As<PermanentNormalPieceSpreader>();
    if (!spreader->IsActive(param.controller)) return;
    param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
    // Replaces the number, random start included. A maximum of 3 with 1 left gives 300 * 2 + 500 =
    // 1100, and an undamaged spreader gives 500.
    param.tilePriority.SetPriority(300 * (spreader->DurabilityMax() - spreader->Durability()) + 500);
}

void DefaultFlyAwayPieceAttackStrategy::CalculateRollUp(CalculationParam& param)
{
    CalculateDefaultEntity(param);
    // A distance of 3 from the end takes off 3000, the end itself nothing. A negative distance
    // counts as 0, so it cannot turn into a bonus.
    if (param.mission)
        param.tilePriority.AddPriority(-1000 * std::max(0, PathExtension::GetDistanceFromEnd<RollUp>(&param.tilePriority.Tile())));
}

void DefaultFlyAwayPieceAttackStrategy::CalculateTurnInvinciblePiece(CalculationParam& param)
{
    // While the entity is active the rule does nothing, and the tile keeps what its other entities
    // gave it.
    if (!RecordOf<DurabilityAndActiveParameter>(*param.entity).IsActive) CalculateDefaultEntity(param);
}

void DefaultFlyAwayPieceAttackStrategy::CalculateFillEntityMission(CalculationParam& param)
{
    const Entity* spread = param.mission->MissionEntity();
    if (!spread || spread->Index() != EntityIndex::SPREAD) return;
    const Tile& tile = param.tilePriority.Tile();
    // An ability with spread favours tiles without an obstacle on which the spread can be created.
    // Any other ability, or none, favours obstacles instead: 50000 if the tile also has spread,
    // 20000 if not.
    if (param.ability && param.ability->HasSpread())
    {
        if (spread->CanCreateOnTile(tile) && !tile.HasObstacle()) param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
    }
    else if (tile.HasObstacle()) param.tilePriority.AddPriority(tile.HasSpread() ? 50000 : 20000);
}

}
