/*
 * Plans flights on a board. GetDynamicFlyAwayData draws from a queue of tile numbers that is kept
 * per board between calls, and CreateAttackData turns them into flights. The board is ranked again
 * when the queue no longer leads to a goal or runs short. CustomCalculatePriority refines that
 * ranking by what the landing ability reaches, and random tiles make up for missing flights. The
 * queues belong to no single strategy object, so they last until ResetCachedData or until their
 * board is gone.
 */
#include "engine/core/Random.h"
#include "foundation/logging/Debugger.h"
#include "foundation/utility/CollectionExtension.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/HitAbility.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/MissionKinds.h"
#include "match3/spare/DefaultFlyAwayPieceAttackStrategy.h"

#include <deque>
#include <list>

using namespace Engine;

namespace Gildrake
{

namespace
{

/// The ranked tiles of a board that were not handed out yet, by number. Copies of a board never take from the original.
struct RankedBoard
{
    // Weak, so that a queue does not keep a finished board alive.
    Weak<IPlayGameController> controller;
    std::deque<int> tiles;
};
// A list, because GetDynamicFlyAwayData holds a reference to one queue while it works, and adding
// or erasing other entries leaves that valid.
std::list<RankedBoard> rankedBoards;

// Finds the queue by the controller's address or adds an empty one. The ability is not part of the
// key, so different flyers on a board draw from the same queue.
std::deque<int>& RankedTiles(IPlayGameController& controller)
{
    std::erase_if(rankedBoards, [](const RankedBoard& board) { return !board.controller; });
    const auto known =
        std::ranges::find_if(rankedBoards, [&](const RankedBoard& board) { return board.controller.IfAlive() == &controller; });
    return known != rankedBoards.end() ? known->tiles : rankedBoards.emplace_back(RankedBoard{&controller, {}}).tiles;
}

}

void DynamicFlyAwayAttackStrategy::ResetCachedData() { rankedBoards.clear(); }

std::vector<Ref<FlyAwayAttackData>> DynamicFlyAwayAttackStrategy::GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                                                        const std::vector<Tile*>& ignoreTiles,
                                                                                        DynamicFlyAwayAbility* ability, Tile* startTile)
{
    std::deque<int>& ranked = RankedTiles(controller);
    std::vector<Ref<FlyAwayAttackData>> flights;
    // Needs a queue that is not empty. The number is taken off before the flight is built, so a
    // tile that yields none is used up too and the loop below comes to an end.
    const auto takeFirst = [&]
    {
        Tile* tile = controller.GetTile(ranked.front());
        ranked.pop_front();
        return tile ? Guard([&] { return CreateAttackData(controller, *tile, startTile, ability); }) : nullptr;
    };

    // An old ranking is good for as long as it leads to goals.
    if (!ranked.empty())
    {
        // One flight tests the old ranking: with a target entity it is kept, without one it is
        // dropped together with the rest of the queue.
        if (Ref<FlyAwayAttackData> flight = takeFirst(); flight && flight->TargetEntity()) flights.push_back(std::move(flight));
        else ranked.clear();
    }
    // With searchCount 3 and 5 old numbers, one is taken above, 4 are left, and the loop below
    // takes two more. The next call takes one of the last 2, and as 1 < 3 the board is ranked
    // again.
    if (int(ranked.size()) < searchCount)
    {
        ranked.clear();
        // Asks for as many tiles as are visible, so that the queue also serves later calls.
        const int visible = int(std::ranges::count_if(controller.PlayingTiles(), &Tile::Visible));
        // A QueueCount of 2 for tile 7 and 1 for tile 9 gives 7, 7, 9.
        for (const Tile* tile : GetTargetTilesOrderByPriority(controller, visible, ignoreTiles, ability))
            ranked.insert(ranked.end(), size_t(QueueCount(controller, *tile)), tile->Index());
    }
    while (int(flights.size()) < searchCount && !ranked.empty())
        if (Ref<FlyAwayAttackData> flight = takeFirst()) flights.push_back(std::move(flight));

    AddFlyAwayDataIfNeeded(controller, flights, ability, startTile, searchCount - int(flights.size()));
    return flights;
}

// These flights have no target entity. Tiles may repeat, so 2 tiles are enough for a needCount of
// 5; without any tile the caller gets fewer flights than it asked for.
void DynamicFlyAwayAttackStrategy::AddFlyAwayDataIfNeeded(IPlayGameController& controller,
                                                          std::vector<Ref<FlyAwayAttackData>>& currentDataList,
                                                          DynamicFlyAwayAbility* ability, Tile* startTile, int needCount)
{
    if (needCount < 1) return;
    std::vector<Tile*> tiles;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(tiles),
                         [this](const Tile* tile) { return CanFlyAwayNotStrictly(*tile); });
    if (tiles.empty()) return Q7NPlatform::Diagnostics::Debugger::Warning("A flyer stays away: there is no tile for it");
    for (tiles = Q7NModule::Utility::Shuffle(tiles); needCount > 0; --needCount)
        currentDataList.push_back(New<FlyAwayAttackData>(ability, startTile, tiles[size_t(Random::Range(0, int(tiles.size())))], nullptr));
}

bool DynamicFlyAwayAttackStrategy::CanFlyAway(const Tile& tile) const
{
    return tile.Visible() && !tile.IsLocked() && !tile.IsLockedFlyAway() && !tile.HasCreator() && !tile.Entities().empty() &&
           !HasPreventFlyAwayEntity(tile);
}

// Looser than CanFlyAway: a tile that is locked or has no entities will do.
bool DynamicFlyAwayAttackStrategy::CanFlyAwayNotStrictly(const Tile& tile) const
{
    return tile.Visible() && !tile.IsLockedFlyAway() && !tile.HasCreator() && !HasPreventFlyAwayEntity(tile);
}

void DynamicFlyAwayAttackStrategy::CustomCalculatePriority(std::vector<TilePriority>& tilePriorities, IPlayGameController& controller,
                                                           Ability* ability)
{
    const auto* flying = dynamic_cast<DynamicFlyAwayAbility*>(ability);
    Ability* landing = flying ? flying->LandAbility() : nullptr;
    if (!landing || dynamic_cast<HitOneTileAbility*>(landing)) return;

    // All scores are taken before a priority changes, else a tile's gain would depend on its place
    // in the list.
    std::unordered_map<const Tile*, int> scores;
    for (const TilePriority& each : tilePriorities) scores[&each.Tile()] = GetAdditionalScore(each);
    // A tile of priority 10000 that reaches a mission tile and a normal tile, both of 10000, ends
    // at 10000 + 110000 + 10000 = 130000. It gains nothing from itself or from unranked tiles.
    // Groups are still compared first, so this orders tiles within a group.
    for (TilePriority& each : tilePriorities)
        for (const Tile* reached : Guard([&] { return GetAdditionalHitTiles(controller, each.Tile(), landing); }))
            if (const auto score = scores.find(reached); reached != &each.Tile() && score != scores.end()) each.AddPriority(score->second);
}

int DynamicFlyAwayAttackStrategy::GetAdditionalScore(const TilePriority& tilePriority) const
{
    return tilePriority.Priority() + (tilePriority.PriorityGroup() >= FlyAwayPriorityGroup::MISSION_GROUP ? 100000 : 0);
}

std::vector<Tile*> DynamicFlyAwayAttackStrategy::GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility)
{
    auto* range = dynamic_cast<ICalculableRangeAbility*>(landAbility);
    if (!range) return {};
    std::vector<Tile*> tiles = range->CalculateAffectedTiles(controller, hitTile);
    tiles.push_back(&hitTile);
    return tiles;
}

// The first entity that fits a mission becomes the target. Without one the flight still goes to
// the tile, but its null target makes GetDynamicFlyAwayData give up an old ranking.
Ref<FlyAwayAttackData> DynamicFlyAwayAttackStrategy::CreateAttackData(IPlayGameController& controller, Tile& tile, Tile* startTile,
                                                                      DynamicFlyAwayAbility* ability)
{
    for (Entity* entity : tile.Entities())
        for (const Ref<Mission>& mission : controller.Missions())
            if (mission && Guard([&] { return IsValidTarget(controller, *mission, tile, *entity); }))
                return New<FlyAwayAttackData>(ability, startTile, tile, *entity);
    return New<FlyAwayAttackData>(ability, startTile, tile, nullptr);
}

bool DynamicFlyAwayAttackStrategy::IsValidTarget(IPlayGameController& controller, const Mission& mission, Tile& targetTile,
                                                 Entity& targetEntity)
{
    const Entity* goal = mission.MissionEntity();
    const bool isAboutHits = dynamic_cast<const DestroyEntityMission*>(&mission) || dynamic_cast<const HitEntityMission*>(&mission) ||
                             dynamic_cast<const EliminateEntityMission*>(&mission);
    if (!goal || !isAboutHits) return false;

    // Whatever lies below a treasure is in its way, so here the entity itself does not matter.
    if (goal->Index() == EntityIndex::TREASURE_PIECE || goal->Index() == EntityIndex::CLIMBING_TREASURE_PIECE)
    {
        const Tile* above = targetTile.GravityRiseDirectionTiles().First();
        // The height bounds the walk, so it ends even if the tiles' directions lead in a circle.
        for (int steps = controller.Height(); above && steps > 0; --steps, above = above->GravityRiseDirectionTiles().First())
            if (HasTreasure(*above)) return true;
    }
    if (goal->Index() == EntityIndex::PUZZLE && targetTile.HasEntity(EntityIndex::PUZZLE)) return targetEntity.GetLayer() == Layer::SHADE;
    return targetEntity.IsValidMission(&targetTile, *goal);
}

}
