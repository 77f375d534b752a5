/*
 * Picks the tiles that flying pieces attack. The first request of a move builds a RatedBoard,
 * which rates the playing tiles and then corrects those ratings where treasures, roll ups or
 * spreading matter; later requests with the same controller and move count share it through the
 * static cache. A flyer without a ranged landing takes goals out of queues filled from the
 * ratings, and each goal handed out leaves its queue. A flyer with a ranged landing bypasses the
 * queues and scores each candidate by what its blast would hit.
 */
#include "game/rules/spare/CustomFlyawayStrategy.h"

#include "engine/core/Random.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/board/TileFlyawayCalculator.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "match3/gimmicks/RollUp.h"

namespace Custom
{

using Group = FlyawayPriorityGroup;
using Tiles = std::vector<Tile*>;

/// The kinds that only the tiles' own rating cares about.
static bool IsPassedOver(EntityIndex kind)
{
    return kind == EntityIndex::RAINBOW_PIECE || kind == EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE;
}

/// The ratings of one board, and the goals that are still to be handed out.
class CustomFlyawayStrategy::RatedBoard
{
public:
    RatedBoard(IPlayGameController& controller, Ability* ability);

    /// Good until the next move, and for no other board.
    bool IsOf(const IPlayGameController& other) const { return isAlive && &controller == &other && other.AllowedMove() == allowedMove; }
    Entity* TargetOn(const Tile& tile) { return ratings[tile.Index()].target.IfAlive(); }
    size_t QueuedCount() const;
    void CacheCandidates(Tiles candidates);
    Tile* PickTargetWithRandomFallback();
    Tiles GetCombinedFlyawayTargets(const Tiles& candidates, int searchCount, Ability& landAbility);

private:
    static constexpr float GroupFallbackPriority = 0.2f; // how often a flyer leaves a class of goals to the next ones

    struct Rating
    {
        FlyawayPriority priority;
        Weak<Entity> target; // which makes the tile a goal
    };

    void RateTile(Tile& tile);
    std::optional<FlyawayRating> RateEntity(Entity& entity, Tile& tile);
    void ClearWayOfTreasures();
    void OrderRollUps();
    void WantSpread();
    std::vector<int> PrioritiesFromTheTop(const Tiles& tiles);
    FlyawayPriority& PriorityOf(const Tile& tile) { return ratings[tile.Index()].priority; }

    IPlayGameController& controller;
    // Checked before the address in IsOf, because a new controller could be created where a
    // destroyed one was.
    Weak<IPlayGameController> isAlive;
    int allowedMove;
    std::map<int, Rating> ratings; // by the tile's number
    // Highest group first. A group is erased as soon as its queue runs empty, so begin() has a
    // tile to give whenever the map is not empty.
    std::map<Group, std::deque<Tile*>, std::greater<>> targets;
    Tiles treasures, rollUps;
};

CustomFlyawayStrategy::RatedBoard::RatedBoard(IPlayGameController& controller, Ability* ability)
    : controller(controller), isAlive(&controller), allowedMove(controller.AllowedMove())
{
    // All tiles must be rated before the steps below, which work on the finished priorities and on
    // the treasures and roll ups collected here.
    for (Tile* tile : controller.PlayingTiles()) RateTile(*tile);
    Guard([&]
    {
        ClearWayOfTreasures();
        OrderRollUps();
        // Comes last, so a tile that has already been lifted out of None on the way of a treasure
        // is not touched again.
        if (ability && ability->HasSpread() && GildrakeCustomExtension::HasSpreadMission(controller)) WantSpread();
    });
}

void CustomFlyawayStrategy::RatedBoard::RateTile(Tile& tile)
{
    Rating& rating = ratings[tile.Index()];
    if (!TileFlyawayCalculator::CanFlyAway(tile))
    {
        rating.priority = FlyawayPriority(Group::NeverTarget);
        return;
    }
    for (const Ref<Entity>& entity : tile.Entities().Sorted())
    {
        const auto worth = RateEntity(*entity, tile);
        if (!worth) continue;
        // A later entity overwrites an earlier one, so the target is the last entity in sorted
        // order that rates above None. The priority, in contrast, combines all entities rated so
        // far.
        if (worth->priority.group > Group::None) rating.target = entity;
        rating.priority.Combine(worth->priority);
        if (!worth->allowNextCalculate) return;
    }
}

/// As the tiles rate themselves, but for what follows from the whole board.
std::optional<FlyawayRating> CustomFlyawayStrategy::RatedBoard::RateEntity(Entity& entity, Tile& tile)
{
    // An empty result sends RateTile on to the next entity, so these kinds neither change the
    // priority nor become the target.
    if (IsPassedOver(entity.Index())) return {};
    auto worth = TileFlyawayCalculator::RateEntity(controller, tile, entity);
    if (!worth) return worth;
    FlyawayPriority& priority = worth->priority;
    switch (entity.Index())
    {
    // Ends the rating of this tile after the lock: entities sorted behind it add nothing.
    case EntityIndex::CAPTURE_LOCK: worth->allowNextCalculate = false; break;
    case EntityIndex::PERMANENT_BLOCKER_PIECE:
    case EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER:
        // None would still let WantSpread turn the tile into a goal; NeverTarget does not.
        if (priority.group == Group::None) priority = FlyawayPriority(Group::NeverTarget);
        break;
    case EntityIndex::TURN_ON_PIECE:
        if (priority.group == Group::SpecialBlocker) priority = TileFlyawayCalculator::RateByNeighbours(tile);
        break;
    case EntityIndex::ROLL_UP:
        // Rebuilt from the group alone, which drops the finer rating. OrderRollUps later decides
        // the order among roll ups.
        priority = FlyawayPriority(priority.group);
        rollUps.push_back(&tile);
        break;
    case EntityIndex::TREASURE_PIECE:
        // A treasure that cannot be a goal itself is remembered, so that ClearWayOfTreasures can
        // raise the tiles below it instead.
        if (priority.group == Group::NeverTarget) treasures.push_back(&tile);
        break;
    case EntityIndex::CLIMBING_TREASURE_PIECE:
        if (GildrakeCustomExtension::IsOnRoot(entity, tile)) treasures.push_back(&tile);
        break;
    default: break;
    }
    return worth;
}

// ---- what no tile tells by itself

std::vector<int> CustomFlyawayStrategy::RatedBoard::PrioritiesFromTheTop(const Tiles& tiles)
{
    // Returns only the values, detached from their tiles. The callers deal the same values out
    // again in a new order, which changes who comes first without inventing new priorities.
    std::vector<int> priorities;
    for (const Tile* tile : tiles) priorities.push_back(PriorityOf(*tile).priority);
    std::ranges::sort(priorities, std::greater());
    return priorities;
}

/// The tiles on the way of a treasure are wanted more, the nearest most.
void CustomFlyawayStrategy::RatedBoard::ClearWayOfTreasures()
{
    std::map<const Tile*, int> distances;
    Tiles below;
    for (const Tile* treasure : treasures)
        for (Tile* tile : TileFlyawayCalculator::TilesBelow(controller, *treasure))
        {
            // PriorityOf would silently add an entry for an unrated tile, so such tiles are left
            // out here.
            if (!ratings.contains(tile->Index())) continue;
            const auto [known, isNew] = distances.try_emplace(tile, 0);
            known->second = std::max(known->second, CustomTileExtension::GetDistance(*tile, *treasure));
            // A tile below several treasures is listed once, or it would be raised a group for
            // each of them.
            if (isNew) below.push_back(tile);
        }

    const std::vector<int> priorities = PrioritiesFromTheTop(below);
    // Nearest first, to match the values sorted from the top. If tiles at distances 1, 2 and 3
    // hold 5, 9 and 7, they end up with 9, 7 and 5.
    std::ranges::stable_sort(below, {}, [&](const Tile* tile) { return distances[tile]; });
    auto next = priorities.begin();
    for (const Tile* tile : below)
    {
        FlyawayPriority& priority = PriorityOf(*tile);
        // Such a tile keeps its own rating and takes no value from the list. There are as many
        // values as tiles, so next cannot run past the end.
        if (priority.group >= Group::SpecialBlocker) continue;
        priority.ApplyGroup(Group(int(priority.group) + 1)).ApplyPriority(*next++);
    }
}

void CustomFlyawayStrategy::RatedBoard::OrderRollUps()
{
    const std::vector<int> priorities = PrioritiesFromTheTop(rollUps);
    // The roll up with the smallest distance from its end gets the highest of the existing values.
    // Equal distances keep the order in which the tiles were rated.
    std::ranges::stable_sort(rollUps, {}, [this](Tile* tile) { return RollUp::DistanceFromEnd(controller, *tile); });
    for (size_t i = 0; i < rollUps.size(); ++i) PriorityOf(*rollUps[i]).ApplyPriority(priorities[i]);
}

/// A flyer that spreads does well wherever that has not been yet.
void CustomFlyawayStrategy::RatedBoard::WantSpread()
{
    for (const Tile* tile : controller.PlayingTiles())
        if (PriorityOf(*tile).group == Group::None && !tile->HasSpread()) PriorityOf(*tile).ApplyGroup(Group::NormalPiece);
}

// ---- goals

size_t CustomFlyawayStrategy::RatedBoard::QueuedCount() const
{
    size_t count = 0;
    for (const auto& [group, tiles] : targets) count += tiles.size();
    return count;
}

void CustomFlyawayStrategy::RatedBoard::CacheCandidates(Tiles candidates)
{
    // The queues are served from the front, so this order is the order of attack within a group.
    // Tiles of equal priority stay in board order.
    std::ranges::stable_sort(candidates, std::greater(), [this](const Tile* tile) { return PriorityOf(*tile); });
    for (Tile* tile : candidates)
    {
        const Group group = PriorityOf(*tile).group;
        if (group <= Group::None) continue;
        targets[group].push_back(tile);

        // Its further hits are worth a little less.
        const Entity* target = TargetOn(*tile);
        const IDurability* durable = target ? target->As<IDurability>() : nullptr;
        const IRect* rect = target ? target->As<IRect>() : nullptr;
        // Of a piece that covers several tiles only the root tile queues further hits; otherwise
        // they would be added once for every tile covered.
        if (!durable || (rect && !rect->IsRootTile(*tile))) continue;
        // The first hit is already queued above. With a durability of 3 the tile stands once in
        // its own group and twice in the group below.
        for (int hit = 1; hit < durable->Durability(); ++hit) targets[Group(int(group) - 1)].push_back(tile);
    }
}

// Takes a tile out of the queues, mostly from the best group. With three groups between
// NormalPiece and MostTarget, the first is chosen in about 80% of the picks, the second in 16% and
// the third in 4%. If the top group is MostTarget, the walk stops at once and that group is served
// without a draw. With nothing queued, a random visible tile is returned and the queues stay as
// they are.
Tile* CustomFlyawayStrategy::RatedBoard::PickTargetWithRandomFallback()
{
    if (targets.empty())
    {
        Tiles visible;
        std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(visible), &Tile::Visible);
        return Q7NModule::Utility::PickRandom(visible);
    }
    auto chosen = targets.begin();
    for (auto group = targets.begin(); group != targets.end(); ++group)
    {
        if (group->first == Group::MostTarget || group->first < Group::NormalPiece) break;
        chosen = group;
        if (Random::Value() > GroupFallbackPriority) break;
    }
    Tile* tile = chosen->second.front();
    chosen->second.pop_front();
    // Without this the next pick could call front() on an empty queue.
    if (chosen->second.empty()) targets.erase(chosen);
    return tile;
}

Tiles CustomFlyawayStrategy::RatedBoard::GetCombinedFlyawayTargets(const Tiles& candidates, int searchCount, Ability& landAbility)
{
    // Hits on tiles that are no candidates, such as ignored ones, earn no points.
    const std::set<const Tile*> known(candidates.begin(), candidates.end());
    std::vector<std::pair<int, Tile*>> scored;
    for (Tile* candidate : candidates)
    {
        // The same start for all candidates, so only the hits decide the order. Three hits on
        // goals below MostTarget add 60.
        int score = FlyawayPriority(Group::NormalPiece).priority;
        for (const Tile* hit : GetAdditionalHitTiles(controller, *candidate, &landAbility))
        {
            const Group group = known.contains(hit) ? PriorityOf(*hit).group : Group::None;
            if (group > Group::None) score += group < Group::MostTarget ? 20 : 10;
        }
        scored.emplace_back(score, candidate);
    }
    std::ranges::stable_sort(scored, std::greater(), &std::pair<int, Tile*>::first);

    Tiles best;
    // views::take must not get a negative count.
    for (const auto& [score, tile] : scored | std::views::take(std::max(0, searchCount))) best.push_back(tile);
    return best;
}

// ---- the strategy

void CustomFlyawayStrategy::ResetCachedData() { cache = nullptr; }

CustomFlyawayStrategy::RatedBoard& CustomFlyawayStrategy::Rate(IPlayGameController& controller, Ability* ability)
{
    // The ability matters only when a board is built; flyers that find a fitting board use it as
    // it was rated.
    if (!cache || !cache->IsOf(controller)) cache = std::make_unique<RatedBoard>(controller, ability);
    return *cache;
}

Tiles CustomFlyawayStrategy::GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility)
{
    auto* range = dynamic_cast<ICalculableRangeAbility*>(landAbility);
    if (!range) return {};
    Tiles tiles = range->CalculateAffectedTiles(controller, hitTile);
    tiles.push_back(&hitTile);
    // Walks over a copy because the call below removes tiles from the list. The search skips a
    // resistance tile that an earlier one has already removed, so it shields nothing itself.
    for (const Tile* tile : Tiles(tiles))
        if (tile != &hitTile && ResistanceUtility::CanResistOn(*tile) && std::ranges::find(tiles, tile) != tiles.end())
            ResistanceUtility::RemoveResistTilesFromList(tiles, controller, landAbility, hitTile, *tile);
    return tiles;
}

Tiles CustomFlyawayStrategy::GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount, const Tiles& ignoreTiles,
                                                           Ability* ability)
{
    RatedBoard& board = Rate(controller, ability);
    Tiles candidates;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(candidates), [&](Tile* tile)
    { return TileFlyawayCalculator::CanFlyAway(*tile) && std::ranges::find(ignoreTiles, tile) == ignoreTiles.end(); });

    const auto* flying = dynamic_cast<DynamicFlyAwayAbility*>(ability);
    Ability* landing = flying ? flying->LandAbility() : nullptr;
    if (dynamic_cast<ICalculableRangeAbility*>(landing)) return board.GetCombinedFlyawayTargets(candidates, searchCount, *landing);

    // Tiles left over from an earlier filling stay in front of the new ones in their group. The
    // cast keeps the comparison signed, so a negative searchCount does not fill the queues.
    if (int(board.QueuedCount()) < searchCount) board.CacheCandidates(std::move(candidates));
    Tiles picked;
    // The same tile can be picked more than once when it needs several hits. The result is shorter
    // than searchCount if a pick yields no tile.
    for (int i = 0; i < searchCount; ++i)
        if (Tile* tile = board.PickTargetWithRandomFallback()) picked.push_back(tile);
    return picked;
}

std::vector<Ref<FlyAwayAttackData>> CustomFlyawayStrategy::GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                                                 const Tiles& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                                                 Tile* startTile)
{
    std::vector<Ref<FlyAwayAttackData>> flights;
    for (Tile* tile : GetTargetTilesOrderByPriority(controller, searchCount, ignoreTiles, ability))
    {
        // The call in the loop head has gone through Rate, so the cache is set. The target is null
        // if the tile had none or if it has died since the rating; then the first valid entity is
        // used, and without one the flight has a tile but no target.
        Entity* target = cache->TargetOn(*tile);
        if (!target)
            for (const Ref<Entity>& entity : tile->Entities().Sorted())
                if (!IsPassedOver(entity->Index()) && TileFlyawayCalculator::IsValidTarget(entity->Index()))
                {
                    target = entity.Get();
                    break;
                }
        flights.push_back(New<FlyAwayAttackData>(ability, startTile, tile, target));
    }
    return flights;
}

}
