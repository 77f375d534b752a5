/*
 * Rates the tiles that lie in the way of a treasure, so that fly-away pieces can be aimed at them.
 * CalculateTreasurePiecePriority follows the ways down from each movable treasure with a stack,
 * and AddNextTile supplies the next tiles. For each entity met, a rule from TreasureCalculations
 * is applied, or the default one where the table has none.
 */
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/spare/DefaultFlyAwayPieceAttackStrategy.h"

using namespace Engine;

namespace Gildrake
{

static int TurnOnDurability(const Entity& entity)
{
    const auto* record = dynamic_cast<const DurabilityAndGroupParameter*>(entity.GetParameter());
    // An entity without this parameter counts as 0, the same as one that is already done.
    return record ? record->Durability : 0;
}

SmartFlyAwayPieceAttackStrategy::SmartFlyAwayPieceAttackStrategy()
{
    using enum EntityIndex;
    TreasureCalculations[TURN_ON_PIECE] = CalculateTurnOnUnderTreasure;
    // These get an empty rule instead of none: without an entry the default rule would put their
    // tile in the mission group, although nothing about them is to be rated.
    for (EntityIndex index : {CHANGE_COLOR_PANEL, CLIMBER_CHANGER, NORMAL_CONVEYOR, CLOCKWISE_CONVEYOR, COUNTER_CLOCKWISE_CONVEYOR,
                              EAT_COLOR_PIECE, EXIT_PORTAL, ENTRANCE_PORTAL, REVERSE_GRAVITY_EXIT_PORTAL, REVERSE_GRAVITY_ENTRANCE_PORTAL,
                              TOP_WALL, RIGHT_WALL, REMOVABLE_ROAD, PERMANENT_ROAD, TREASURE_GOAL})
        TreasureCalculations[index] = [](CalculationParam&, int, std::vector<TilePriority>&) {};
}

void SmartFlyAwayPieceAttackStrategy::CalculateTreasurePiecePriority(std::vector<TilePriority>& tilePriorities,
                                                                     IPlayGameController& controller, Ability* ability)
{
    if (!HasTreasureMission(controller)) return;
    const Missions openMissions = OpenMissions(controller);
    for (size_t i = 0; i < tilePriorities.size(); ++i)
    {
        Tile& treasureTile = tilePriorities[i].Tile();
        if (!HasTreasure(treasureTile) || !treasureTile.CanMove()) continue;

        std::vector<Tile*> stack;
        // Indexed by the tile's Index, which must stay below the number of tiles. It is new for
        // each treasure, so a tile below two treasures is rated for both.
        std::vector<bool> visited(controller.Tiles().size());
        AddNextTile(controller, treasureTile, stack);
        for (int priorityOffset = 0; !stack.empty();)
        {
            Tile& tile = *stack.back();
            stack.pop_back();
            // Two ways can push the same tile before it is popped, and portals could lead in a
            // circle. This test rates it once and ends the loop.
            if (visited[size_t(tile.Index())]) continue;
            visited[size_t(tile.Index())] = true;

            if (TilePriority* priority = FindPriority(tilePriorities, tile))
            {
                // Takes off the random remainder, which could outweigh offsets that differ by 1.
                // If the range were 100, a priority of 1234 would become 1200.
                priority->AddPriority(-(priority->Priority() % FlyAwayPriority::RANDOM_RANGE));
                for (Entity* entity : tile.Entities())
                {
                    const IRect* rect = entity->As<IRect>();
                    // An entity that covers several tiles is rated at its root tile only, not once
                    // for each tile.
                    if (rect && !rect->IsRootTile(tile)) continue;
                    CalculationParam param{*priority, entity, GetRelatedMission(tile, *entity, openMissions), controller, ability};
                    const auto rule = TreasureCalculations.find(entity->Index());
                    if (rule == TreasureCalculations.end()) CalculateDefaultUnderTreasure(priority, priorityOffset);
                    else Guard([&] { rule->second(param, priorityOffset, tilePriorities); });
                }
            }
            // The offsets run 0, -1, -2 in the order of the visits. A tile without a priority
            // entry uses one up, too, and the way goes on through it.
            --priorityOffset;
            AddNextTile(controller, tile, stack);
        }
    }
}

void SmartFlyAwayPieceAttackStrategy::AddNextTile(IPlayGameController& controller, Tile& dropFromTile, std::vector<Tile*>& stack)
{
    const TileRange straight = dropFromTile.GravityDirectionTiles();
    // The link must hold both ways: the next tile counts only if its own way up leads back to this
    // one.
    for (Tile* next : straight)
        if (next->GravityRiseDirectionTiles().Contains(&dropFromTile)) stack.push_back(next);
    // Side drops are considered only where gravity leads to no tile at all, even if the loop above
    // accepted none.
    if (!straight.empty()) return;
    for (Tile* next : dropFromTile.DiagonalAdjacentTiles())
        if (next && CanSideDropFrom(controller, *next, dropFromTile)) stack.push_back(next);
}

/// Whether pieces come to the tile along gravity.
static bool IsFedFromAbove(IPlayGameController& controller, const Tile& tile, std::vector<const Tile*>& asked)
{
    if (tile.HasCreator()) return true;
    // A tile asked before adds nothing new, and stopping here keeps a circle of tiles from
    // recursing without end.
    if (std::ranges::count(asked, &tile)) return false;
    asked.push_back(&tile);
    return std::ranges::any_of(tile.GravityRiseDirectionTiles(), [&](const Tile* above)
    {
        // A tile above helps only if no wall lies between, there is space to pass, and it is
        // itself fed, up to a creator.
        return !WallChecker::HasWall(*above, tile) && RectChecker::HasSpace(controller, *above, tile) &&
               IsFedFromAbove(controller, *above, asked);
    });
}

bool SmartFlyAwayPieceAttackStrategy::CanSideDropFrom(IPlayGameController& controller, Tile& dropToTile, Tile& dropFromTile)
{
    std::vector<const Tile*> asked;
    // A tile that gets pieces from above is not counted as open to a side drop.
    if (!dropToTile.Visible() || !dropFromTile.Visible() || IsFedFromAbove(controller, dropToTile, asked)) return false;
    return std::ranges::any_of(dropToTile.GravityRiseDirectionTilesExceptPortal(), [&](const Tile* above)
    { return above && std::ranges::count(above->DropFromSideDirectionTiles(), &dropFromTile) > 0; });
}

void SmartFlyAwayPieceAttackStrategy::CalculateDefaultUnderTreasure(TilePriority* tilePriority, int priorityOffset)
{
    SetMissionPriorityGroupUnderTreasure(tilePriority);
    if (tilePriority) tilePriority->AddPriority(priorityOffset);
}

void SmartFlyAwayPieceAttackStrategy::CalculateTurnOnUnderTreasure(CalculationParam& param, int priorityOffset,
                                                                   std::vector<TilePriority>& tilePriorities)
{
    // While durability is left, this entity is itself the target, and the others of its group are
    // not looked at.
    if (TurnOnDurability(*param.entity) >= 1)
    {
        param.tilePriority.SetPriorityGroup(FlyAwayPriorityGroup::MISSION_GROUP);
        param.tilePriority.AddPriority(priorityOffset);
        return;
    }

    // This one is done; its group opens when the others are, too.
    const IGroup* group = param.entity->As<IGroup>();
    if (!group) return;
    for (Tile* tile : param.controller.PlayingTiles())
    {
        const Entity* other = tile->GetEntity(EntityIndex::TURN_ON_PIECE);
        const IGroup* otherGroup = other && other != param.entity ? other->As<IGroup>() : nullptr;
        // Finished members are passed over. In a group with durabilities 0, 1 and 2, meeting the
        // first rates the tiles of the other two, both with the same offset.
        if (otherGroup && otherGroup->Group() == group->Group() && TurnOnDurability(*other) >= 1)
            CalculateDefaultUnderTreasure(FindPriority(tilePriorities, *tile), priorityOffset);
    }
}

}
