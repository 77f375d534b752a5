/*
 * Gives tiles a priority as targets and names the entity to hit there. RateAll starts a round: it
 * keeps the open goals in an OpenGoals object while the playing tiles rate themselves.
 * GetTilePriority turns away tiles that cannot be hit, takes a short way for plain ones, and
 * otherwise walks the stack of entities, asking the table behind WorthOf what each kind is worth;
 * last it combines this with what the spread would gain. AfterCalculateTilePriorities is a
 * separate step that follows the fall of a treasure and raises the tiles on its way.
 */
#include "game/rules/board/TileFlyawayCalculator.h"

#include "engine/core/GuardEach.h"
#include "game/rules/board/CustomTile.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/play/Mission.h"

#include <boost/container/flat_map.hpp>

namespace Custom
{

namespace
{

using Group = FlyawayPriorityGroup;
using enum EntityIndex;

/// The goals of a level, looked up once for all tiles: while they are rated nothing happens on the board.
class OpenGoals
{
public:
    explicit OpenGoals(const IPlayGameController& controller) : spread(GildrakeCustomExtension::FindSpreadMission(controller))
    {
        for (const Ref<Mission>& mission : controller.Missions())
            if (mission.Get() && mission->MissionEntity() && Guard([&] { return mission->GetRemainCount(controller); }) > 0)
                wanted.push_back(mission->MissionEntity());
        std::ranges::copy_if(wanted, std::back_inserter(wantedPieces),
                             [](const Entity* target) { return target->Index() == NORMAL_PIECE; });
        // Set last, when the lists are complete. From here to the destructor, Need and Spread
        // answer from this object.
        current = this;
    }
    // The destructor clears current, so a copy that ends early would switch the lookup off for the
    // one still in use. For the same reason two of them must not overlap.
    OpenGoals(const OpenGoals&) = delete;
    OpenGoals& operator=(const OpenGoals&) = delete;
    ~OpenGoals() { current = nullptr; }

    // Compares with the lists of the living instance. Without one it goes through the missions and
    // their counts itself, so a single tile can be rated outside a round too.
    static bool Need(const Entity& entity, const IPlayGameController& controller)
    {
        // Nearly every tile has a normal piece, and only goals for these can take it.
        if (!current)
            return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
            {
                const Entity* target = mission.Get() ? mission.Get()->MissionEntity() : nullptr;
                if (!target || (entity.Index() == NORMAL_PIECE && target->Index() != NORMAL_PIECE)) return false;
                return entity.IsValidMission(nullptr, *target) &&
                       (IsLeftToEliminate(*mission, entity) || mission->GetRemainCount(controller) > 0);
            });
        return std::ranges::any_of(entity.Index() == NORMAL_PIECE ? current->wantedPieces : current->wanted,
                                   [&](const Entity* target) { return entity.IsValidMission(nullptr, *target); });
    }
    static const Mission* Spread(const IPlayGameController& controller)
    {
        return current ? current->spread : GildrakeCustomExtension::FindSpreadMission(controller);
    }

private:
    /// Where all of a kind have to go, one that stands here says by itself that some are left. Counting them takes a look at every tile.
    static bool IsLeftToEliminate(const Mission& mission, const Entity& entity)
    {
        if (mission.Index() == MissionIndex::ELIMINATE_ENTITY) return true;
        // False does not mean that the goal is met, only that the entity does not prove it open;
        // Need then asks for the remaining count.
        if (mission.Index() != MissionIndex::ELIMINATE_DURABILITY_ENTITY) return false;
        const IDurability* durable = entity.As<IDurability>();
        return durable && durable->Durability() > 0;
    }

    static inline const OpenGoals* current = nullptr;
    const Mission* spread;
    std::vector<const Entity*> wanted, wantedPieces;
};

/// The pieces, and what the kinds of blockers say of themselves.
const BlockerKind::Worth* WorthOf(EntityIndex index)
{
    // Built on the first call and not changed afterwards, so the returned pointers stay valid, and
    // kinds added later would not show up.
    [[clang::no_destroy]] static const auto worths = []
    {
        boost::container::flat_map<EntityIndex, BlockerKind::Worth> all{
            {NORMAL_PIECE, [](const FlyawayCandidate& piece)
        { return FlyawayRating(FlyawayPriority(piece.IsWanted() ? Group::NormalPiece : Group::None), true); }},
            {RAINBOW_PIECE, [](const FlyawayCandidate&) { return FlyawayRating({Group::None, -100}, true); }}};
        // A kind that still holds the first alternative gets no entry, so WorthOf gives null for
        // it and Rate never meets that alternative. A kind with the index of a piece would replace
        // the row above.
        for (const BlockerKind& kind : BlockerKind::All.Answers())
            if (kind.worthToRockets.index() > 0) all[kind.Index()] = kind.worthToRockets;
        return all;
    }();
    const auto found = worths.find(index);
    return found == worths.end() ? nullptr : &found->second;
}

/// Whether pieces can come to a tile straight from above. Tiles that were asked before do not count: they may feed each other in a ring.
bool CanFillFromRiseDirection(IPlayGameController& controller, const Tile& tile, std::vector<const Tile*>& asked)
{
    if (tile.HasCreator()) return true;
    // False is right even for a tile asked before: had that visit found a way, the whole search
    // would have ended with true. Each new question needs an empty list.
    if (std::ranges::find(asked, &tile) != asked.end()) return false;
    asked.push_back(&tile);
    return std::ranges::any_of(tile.GravityRiseDirectionTiles(), [&](const Tile* above)
    {
        return !WallChecker::HasWall(tile, *above) && RectChecker::HasSpace(controller, *above, tile) &&
               CanFillFromRiseDirection(controller, *above, asked);
    });
}

/// Whether pieces slide from one tile down into its diagonal neighbour.
bool CanDropSideways(IPlayGameController& controller, const Tile& from, const Tile& to)
{
    std::vector<const Tile*> asked;
    // A tile that can be filled from above takes nothing from the side, so that is ruled out
    // first.
    if (!from.Visible() || !to.Visible() || CanFillFromRiseDirection(controller, to, asked)) return false;
    return std::ranges::any_of(to.GravityRiseDirectionTilesExceptPortal(), [&](const Tile* above)
    {
        const NeighbourTiles sources = above->DropFromSideDirectionTiles();
        return std::ranges::find(sources, &from) != sources.end();
    });
}

/// Where a piece goes from a tile.
NeighbourTiles NextTiles(IPlayGameController& controller, const Tile& from)
{
    NeighbourTiles next;
    if (const TileRange below = from.GravityDirectionTiles(); !below.empty())
    {
        // Both tiles have to agree: the lower one must name this one as a tile above it. Where
        // gravity leads to some tile, the diagonal ones are not tried, even if next stays empty.
        for (Tile* tile : below)
            if (tile->GravityRiseDirectionTiles().Contains(&from)) next.push_back(tile);
        return next;
    }
    for (Tile* tile : from.DiagonalAdjacentTiles())
        if (CanDropSideways(controller, from, *tile)) next.push_back(tile);
    return next;
}

}

bool TileFlyawayCalculator::CanFlyAway(const Tile& tile)
{
    return tile.Visible() && !tile.IsLockedFlyAway() && !tile.Entities().empty() && !tile.HasCreator();
}

bool TileFlyawayCalculator::IsValidTarget(EntityIndex index)
{
    const BlockerKind::Worth* worth = WorthOf(index);
    // For a null pointer get_if gives null, so an unknown kind is left to the test of worth. A
    // kind rated by a function counts as valid here, whatever it would say of a certain tile.
    const Group* always = std::get_if<Group>(worth);
    return worth && (!always || *always > Group::None);
}

int FlyawayCandidate::Durability() const
{
    const IDurability* durable = entity.As<IDurability>();
    return durable ? durable->Durability() : 0;
}

bool FlyawayCandidate::IsWanted() const { return OpenGoals::Need(entity, controller); }

std::optional<FlyawayRating> TileFlyawayCalculator::RateByGroup(const FlyawayCandidate& candidate, int (*groupOf)(const Entity&))
{
    if (candidate.Durability() == 0) return Group::NeverTarget;
    const auto isLeft = [&, group = groupOf(candidate.entity)](Tile* tile)
    {
        Entity* other = tile->GetEntity(candidate.entity.Index());
        return other && FlyawayCandidate{*other, *tile, candidate.controller}.Durability() >= 1 && groupOf(*other) == group;
    };
    // A candidate on a playing tile counts itself, so 1 means that it is the last. With
    // durabilities 2, 1 and 0 in a group the count is 2 and there is no rating; once the first is
    // down to 0, the second is alone and gets MostTarget. Without a rating RateStack goes on to
    // the entity below.
    if (std::ranges::count_if(candidate.controller.PlayingTiles(), isLeft) == 1) return Group::MostTarget;
    return {};
}

FlyawayPriority TileFlyawayCalculator::RateByNeighbours(const Tile& tile)
{
    const auto isMovable = [](const Tile* next) { return next->Piece() && next->Piece()->CanMove(); };
    return std::ranges::any_of(tile.AdjacentTiles(), isMovable) ? FlyawayPriority(Group::MovableBlocker)
                                                                : FlyawayPriority(Group::SpecialBlocker, -10);
}

static std::optional<FlyawayRating> Rate(const BlockerKind::Worth* worth, const FlyawayCandidate& candidate)
{
    if (!worth) return {};
    if (const Group* always = std::get_if<Group>(worth)) return *always;
    return GuardOr(FlyawayRating(FlyawayPriority()), [&] { return std::get<2>(*worth)(candidate); });
}

std::optional<FlyawayRating> TileFlyawayCalculator::RateEntity(IPlayGameController& controller, Tile& tile, Entity& entity)
{
    return Rate(WorthOf(entity.Index()), {entity, tile, controller});
}

std::vector<Tile*> TileFlyawayCalculator::TilesBelow(IPlayGameController& controller, const Tile& tile)
{
    std::vector<Tile*> below;
    const NeighbourTiles first = NextTiles(controller, tile);
    std::vector<Tile*> stack(first.begin(), first.end());
    while (!stack.empty())
    {
        Tile* reached = stack.back();
        stack.pop_back();
        // Several tiles above, or a ring, can push the same tile more than once. Expanding it only
        // the first time is what ends the search.
        if (std::ranges::find(below, reached) != below.end()) continue;
        below.push_back(reached);
        for (Tile* next : NextTiles(controller, *reached)) stack.push_back(next);
    }
    return below;
}

/// From the top of the stack down, until an entity decides. One that is worth the same everywhere decides alone.
[[gnu::noinline]] static FlyawayPriority RateStack(IPlayGameController& controller, Tile& tile, Entity*& targetEntity)
{
    FlyawayPriority priority;
    boost::container::static_vector<Entity*, LayerCount> stack(tile.Entities().begin(), tile.Entities().end());
    if (stack.size() > 1) std::ranges::sort(stack, std::greater(), &Entity::GetLayer);
    for (Entity* entity : stack)
    {
        const BlockerKind::Worth* const worth = WorthOf(entity->Index());
        const bool isWorthTheSame = std::get_if<Group>(worth);
        // A fixed worth says nothing about durability, so a spent entity is passed over here and
        // the next one down decides. Kinds with a function can look at it through the candidate.
        if (const IDurability* durable = isWorthTheSame ? entity->As<IDurability>() : nullptr; durable && durable->Durability() < 1)
            continue;
        const auto rating = Rate(worth, {*entity, tile, controller});
        if (!rating) continue;
        if (rating->priority.group > Group::None) targetEntity = entity;
        // A fixed worth replaces what was gathered above it and ends the walk, as it never allows
        // the next one. If it lies under a rainbow piece, which gives None with -100 and lets the
        // walk go on, that -100 is gone.
        if (isWorthTheSame) priority = rating->priority;
        else priority.Combine(rating->priority);
        if (!rating->allowNextCalculate) break;
    }
    return priority;
}

/// The same for a tile with nothing but a normal piece. Most are, and all are rated several times a move.
static FlyawayPriority RatePiece(IPlayGameController& controller, Entity& piece, Entity*& targetEntity)
{
    // Has to agree with the NORMAL_PIECE row in WorthOf, which rates the same piece on tiles that
    // are not plain. Change both together.
    if (!OpenGoals::Need(piece, controller)) return FlyawayPriority(Group::None);
    targetEntity = &piece;
    return FlyawayPriority(Group::NormalPiece);
}

FlyawayPriority TileFlyawayCalculator::GetTilePriority(IPlayGameController& controller, Tile& tile, Entity*& targetEntity)
{
    targetEntity = nullptr;
    // Returning before the spread is looked at keeps it from making a target of a locked or empty
    // tile.
    if (!CanFlyAway(tile)) return FlyawayPriority(Group::NeverTarget);

    FlyawayPriority priority =
        tile.IsPlain() ? RatePiece(controller, *tile.Piece(), targetEntity) : RateStack(controller, tile, targetEntity);

    // Where the spread can still go it is worth a little more; without anything else to hit there, just enough to be a target.
    const Mission* spread = OpenGoals::Spread(controller);
    // targetEntity stays as it is: a tile wanted only for the spread is a target without an entity
    // to hit.
    if (spread && spread->MissionEntity()->CanCreateOnTile(tile))
        priority.Combine({Group::NormalPiece, priority.group > Group::None ? 10 : -100});
    return priority;
}

void TileFlyawayCalculator::RateAll(IPlayGameController& controller)
{
    if (controller.IsCloned()) return;
    // Nothing below names it, yet it has to live as long as the loop, since ratings reach it
    // through the static pointer.
    const OpenGoals goals(controller);
    GuardEach(controller.PlayingTiles(), [&](Tile* tile)
    {
        if (auto* rated = CachedCast<CustomTile>(tile)) rated->Rate(controller);
    });
}

[[gnu::noinline]] static void WantTilesBelow(IPlayGameController& controller, const Tile& treasure)
{
    for (Tile* below : TileFlyawayCalculator::TilesBelow(controller, treasure))
    {
        auto* tile = CachedCast<CustomTile>(below);
        // The mark keeps a tile that lies under two treasures from getting the addition twice.
        if (!tile || tile->CalculatedByTreasure()) continue;
        const bool hasPiece = tile->Piece() && tile->Piece()->Index() != RAINBOW_PIECE;
        if (!hasPiece && !tile->HasEntity(CAPTURE_LOCK)) continue;
        tile->SetCalculatedByTreasure(true);
        // Y grows upwards, so the higher tiles on the way gain more: y = 0 adds 10, y = 5 adds 60.
        tile->ApplyAdditionalFlyawayPriority(10 * (tile->Y() + 1));
    }
}

void TileFlyawayCalculator::AfterCalculateTilePriorities(IPlayGameController& controller, Tile& currentTile)
{
    const Entity* piece = currentTile.Piece();
    if (!piece || (piece->Index() != TREASURE_PIECE && piece->Index() != CLIMBING_TREASURE_PIECE)) return;
    const auto* treasure = piece->As<CustomTreasurePiece>();
    // A treasure of another class has no closed state to ask for and counts as open.
    if (!treasure || !treasure->IsClosed()) WantTilesBelow(controller, currentTile);
}

}
