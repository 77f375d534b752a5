/*
 * Chooses the tiles that flyers go to and wraps each choice in flight data. GetDynamicFlyAwayData
 * has three ways: an ability that hits a range gets a fresh ranking that includes the gain of its
 * blast, other flyers draw from a shared queue, and on a cloned board these get random visible
 * tiles instead. The queue belongs to one controller and one number of moves left, and is emptied
 * before use when either differs. Both rankings go through Candidates and Best.
 */
#include "game/rules/board/TargetEntityFlyawayStrategy.h"

#include "engine/core/Random.h"
#include "foundation/utility/EnumerableExtension.h"
#include "foundation/utility/TimeTracker.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/board/ResistanceUtility.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

using Q7NModule::Utility::ANRLoggingTimeTracker;
using Q7NModule::Utility::PickRandom;
using Tiles = std::vector<Tile*>;

static std::vector<CustomTile*> Candidates(const IPlayGameController& controller, const Tiles& ignoreTiles)
{
    std::vector<CustomTile*> candidates;
    for (Tile* each : controller.PlayingTiles())
    {
        auto* tile = CachedCast<CustomTile>(each);
        if (tile && tile->GetFlyawayGroup() > FlyawayPriorityGroup::None && std::ranges::find(ignoreTiles, each) == ignoreTiles.end())
            candidates.push_back(tile);
    }
    return candidates;
}

/// The first tiles by their scores; the order of the board decides between equal ones.
template <class Score> static std::deque<Weak<Tile>> Best(const std::vector<CustomTile*>& candidates, int count, Score&& score)
{
    std::vector<std::pair<int, CustomTile*>> scored;
    // Each score is taken once, before the sort. FindTargets may add a random shift, and asking
    // again while sorting could give one tile two values and break the order.
    for (CustomTile* tile : candidates) scored.emplace_back(std::invoke(score, *tile), tile);
    std::ranges::stable_sort(scored, std::greater(), [](const auto& each) { return each.first; });
    std::deque<Weak<Tile>> best;
    for (const auto& [value, tile] : scored | std::views::take(std::max(0, count))) best.emplace_back(tile);
    return best;
}

void TargetEntityFlyawayStrategy::CacheTiles(IPlayGameController& controller, int count, const Tiles& ignoreTiles)
{
    if (controller.IsCloned()) return; // its tiles are none of the level's
    // A controller that is gone reads as null here, so its tiles are dropped too. For the same
    // controller the new tiles go behind those still waiting.
    if (controllerOnCache.IfAlive() != &controller) ClearCache();
    for (Weak<Tile>& tile : Best(Candidates(controller, ignoreTiles), count, &CustomTile::CurrentFlyawayPriorityValue))
        cachedTargetTiles.push_back(std::move(tile));
    controllerOnCache = &controller;
    moveOnCache = controller.AllowedMove();
}

Tiles TargetEntityFlyawayStrategy::GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility)
{
    auto* range = CachedCast<ICalculableRangeAbility>(landAbility);
    if (!range) return {};
    Tiles tiles = range->CalculateAffectedTiles(controller, hitTile);
    // FindTargets starts from the hit tile's own score, so leaving the tile in would count it
    // twice.
    std::erase(tiles, &hitTile);
    // The loop runs over a copy because the call erases from tiles. The second lookup passes over
    // a piece that an earlier one already shields: the blast does not get there, so it shields
    // nothing in turn.
    for (const Tile* tile : Tiles(tiles))
        if (ResistanceUtility::CanResistOn(*tile) && std::ranges::find(tiles, tile) != tiles.end())
            ResistanceUtility::RemoveResistTilesFromList(tiles, controller, landAbility, hitTile, *tile);
    return tiles;
}

TargetEntityFlyawayStrategy::Queue TargetEntityFlyawayStrategy::FindTargets(IPlayGameController& controller, int searchCount,
                                                                            const Tiles& ignoreTiles, bool hasSpread, Ability& landAbility)
{
    // While something is to be spread, ordinary pieces count only where the flight spreads it or has it already.
    const bool countsAll = hasSpread || !GildrakeCustomExtension::HasSpreadMission(controller);
    const bool isLine = CachedCast<RemoveLineWithSpreadAbility>(&landAbility);
    return Best(Candidates(controller, ignoreTiles), searchCount, [&](CustomTile& target)
    {
        int score = target.CurrentFlyawayPriorityValue();
        for (const Tile* each : GetAdditionalHitTiles(controller, target, &landAbility))
        {
            const auto* tile = CachedCast<const CustomTile>(each);
            // A tile rated below zero adds nothing instead of lowering the score: a target of 30
            // with further hits of 20 and -100 comes to 50.
            if (tile && (countsAll || tile->HasLayer(Layer::SPREAD) || tile->GetFlyawayGroup() > FlyawayPriorityGroup::NormalPiece))
                score += std::max(0, tile->CurrentFlyawayPriorityValue());
        }
        // The shift can swap lines with close scores, so the same board need not give the same
        // targets twice.
        return isLine ? score + Random::Range(-5, 5) : score;
    });
}

static Tile* PickVisible(const IPlayGameController& controller)
{
    Tiles visible;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(visible), &Tile::Visible);
    return PickRandom(visible);
}

std::vector<Ref<FlyAwayAttackData>> TargetEntityFlyawayStrategy::GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                                                       const Tiles& ignoreTiles,
                                                                                       DynamicFlyAwayAbility* ability, Tile* startTile)
{
    ANRLoggingTimeTracker::Scope tracker;
    if (!controller.IsCloned()) tracker = ANRLoggingTimeTracker::Get("CustomFlyawayStrategy.GetDynamicFlyAwayData");
    Ability* landAbility = ability ? ability->LandAbility() : nullptr;
    Queue own;
    // For a clone whose ability has no range, own stays empty. Each flight then falls to
    // PickVisible, and the shared queue is left alone.
    Queue* targets = &own;
    if (CachedCast<ICalculableRangeAbility>(landAbility))
        own = FindTargets(controller, searchCount, ignoreTiles, ability->HasSpread(), *landAbility);
    else if (!controller.IsCloned())
    {
        if (controllerOnCache.IfAlive() != &controller || controller.AllowedMove() != moveOnCache) ClearCache();
        // Ranking at least CachedAtOnce tiles ahead lets calls for one flyer each, within the same
        // move, take the first, second and third tile of one search.
        if (int(cachedTargetTiles.size()) < searchCount) CacheTiles(controller, std::max(searchCount, CachedAtOnce), ignoreTiles);
        targets = &cachedTargetTiles;
    }

    // Fixed before the loop, as taking targets shortens the queue. With A and B for five flights,
    // each goes back to the end, which gives A, B, A, B, A. With enough targets they are used up,
    // and later flyers get the next ones.
    const bool cycles = int(targets->size()) < searchCount;
    std::vector<Ref<FlyAwayAttackData>> flights;
    for (int i = 0; i < searchCount; ++i)
    {
        Tile* target = nullptr;
        if (targets->empty()) target = PickVisible(controller);
        else
        {
            target = targets->front().IfAlive();
            targets->pop_front();
            if (cycles) targets->emplace_back(target);
        }
        const auto* rated = CachedCast<CustomTile>(target);
        flights.push_back(New<FlyAwayAttackData>(ability, startTile, target, rated ? rated->CurrentFlyawayTarget() : nullptr));
    }
    return flights;
}

Tiles TargetEntityFlyawayStrategy::GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount, const Tiles& ignoreTiles,
                                                                 Ability* ability)
{
    Tiles targets;
    // The start tile only goes into the flight data and has no say in the choice. The search is
    // the one for real flights, so it can use up targets of the shared queue.
    Tile* start = PickRandom(controller.PlayingTiles());
    for (const Ref<FlyAwayAttackData>& flight :
         GetDynamicFlyAwayData(controller, searchCount, ignoreTiles, CachedCast<DynamicFlyAwayAbility>(ability), start))
        targets.push_back(flight->TargetTile());
    return targets;
}

}
