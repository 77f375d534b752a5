#include "game/rules/board/TileFlyawayCalculator.h"

#include "engine/core/GuardEach.h"
#include "game/rules/blockers/CustomGroupBlockerPiece.h"
#include "game/rules/blockers/CustomMovableTurnInvincibleBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/rules/board/CustomTile.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/pieces/CustomTurnOnPiece.h"
#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"
#include "game/rules/treasures/CustomClimbingTreasurePiece.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/play/GameState.h"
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
        current = this;
    }
    OpenGoals(const OpenGoals&) = delete;
    OpenGoals& operator=(const OpenGoals&) = delete;
    ~OpenGoals() { current = nullptr; }

    static bool Need(const Entity& entity, const IPlayGameController& controller)
    {
        if (!current)
            return std::ranges::any_of(controller.Missions(), [&](const Ref<Mission>& mission)
            {
                const Entity* target = mission.Get() ? mission->MissionEntity() : nullptr;
                if (!target || (entity.Index() == NORMAL_PIECE && target->Index() != NORMAL_PIECE)) return false;
                return entity.IsValidMission(nullptr, *target) &&
                       (IsLeftToEliminate(*mission, entity) || mission->GetRemainCount(controller) > 0);
            });
        // Nearly every tile has a normal piece, and only goals for these can take it.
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
        if (mission.Index() != MissionIndex::ELIMINATE_DURABILITY_ENTITY) return false;
        const IDurability* durable = entity.As<IDurability>();
        return durable && durable->Durability() > 0;
    }

    static inline const OpenGoals* current = nullptr;
    const Mission* spread;
    std::vector<const Entity*> wanted, wantedPieces;
};

struct CalculationParam
{
    const Entity& entity;
    Tile& tile;
    IPlayGameController& controller;

    template <class T> const T* As() const { return entity.As<T>(); }
    int Durability() const
    {
        const IDurability* durable = entity.As<IDurability>();
        return durable ? durable->Durability() : 0;
    }
    bool HasRemainMission() const { return OpenGoals::Need(entity, controller); }
};

using CalculationResult = TileFlyawayCalculator::EntityRating;

/// The entities that are worth the same wherever they stand.
std::optional<Group> EntityDefaultGroup(EntityIndex index)
{
    switch (index)
    {
    case COLLECT_COLOR_LOCK:
    case COLLECT_ENTITY_LOCK:
    case DIRECTION_CLEAR_BLOCKER_PIECE: return Group::NeverTarget;
    case DURABLE_COVER: return Group::NormalPiece;
    case MOVABLE_BLOCKER_PIECE:
    case DESTROY_WITH_SHADE_BLOCKER_PIECE:
    case LINE_RESISTANCE_PIECE:
    case DESTROY_WITH_SPREAD_TREASURE_PIECE:
    case FIXED_BLOCKER_PIECE:
    case FIXED_RESISTANCE_PIECE:
    case PASSABLE_BLOCKER_LOCK:
    case SPIN_HIT_PIECE:
    case SQUARE_EXPLOSION_PIECE: return Group::MovableBlocker;
    case CHANGE_COLOR_BLOCKER_PIECE:
    case COLLECT_COLOR_PIECE:
    case COLOR_BLOCKER_PIECE:
    case FILL_COLOR_PIECE:
    case FIXED_COLOR_BLOCKER_PIECE:
    case ABSORB_PIECE: return Group::ColorBlocker;
    case FIXED_SPECIAL_BLOCKER_PIECE:
    case FIXED_SPECIAL_RECT_BLOCKER_PIECE: return Group::SpecialBlocker;
    default: return {};
    }
}

CalculationResult In(Group group) { return {FlyawayPriority(group)}; }

/// Blockers that only go together: the last one is wanted most, and those that no match can reach more than the others.
template <class T> std::optional<CalculationResult> CalculateOfGroup(const CalculationParam& param, const T& piece)
{
    if (param.Durability() == 0) return In(Group::NeverTarget);
    const auto isLeft = [&](const Tile* tile)
    {
        const T* other = tile->GetEntity<T>();
        return other && other->Durability() >= 1 && other->Group() == piece.Group();
    };
    if (std::ranges::count_if(param.controller.PlayingTiles(), isLeft) == 1) return In(Group::MostTarget);
    return {};
}

CalculationResult CalculateGroupBlockerPiece(const CalculationParam& param)
{
    const auto* piece = param.As<CustomGroupBlockerPiece>();
    if (!piece) return {};
    if (const auto decided = CalculateOfGroup(param, *piece)) return *decided;
    return {TileFlyawayCalculator::RateByNeighbours(param.tile)};
}

CalculationResult CalculateTurnOnPiece(const CalculationParam& param)
{
    const auto* piece = param.As<CustomTurnOnPiece>();
    if (!piece) return {};
    if (const auto decided = CalculateOfGroup(param, *piece)) return *decided;
    if (piece->EntityType() == CustomTurnOnPiece::Type::Special) return In(Group::SpecialBlocker);
    return {TileFlyawayCalculator::RateByNeighbours(param.tile)};
}

CalculationResult CalculatePermanentBlockerPiece(const CalculationParam& param)
{
    const auto* piece = param.As<CustomPermanentBlockerPiece>();
    if (!piece || param.controller.GetCurrentStateIndex() == GameStateIndex::BONUS || !param.HasRemainMission()) return {};
    return In(piece->Type() == CustomPermanentBlockerPiece::TYPE::Special ? Group::SpecialBlocker : Group::MovableBlocker);
}

/// The nearer the end of the road, the better.
CalculationResult CalculateRollUp(const CalculationParam& param)
{
    const auto* piece = param.As<CustomRollUp>();
    if (!piece) return {};
    Group group = Group::MovableBlocker;
    if (piece->DisplayType() == int(CustomRollUp::EntityType::Churros)) group = Group::SpecialBlocker;
    if (piece->DisplayType() == int(CustomRollUp::EntityType::Regenerate))
        group = piece->Type() == PathType::SINGLE ? Group::MostTarget : Group::SpecialBlocker;
    CalculationResult result = In(group);
    result.priority.AddPriority(-RollUp::DistanceFromEnd(param.controller, param.tile));
    return result;
}

/// A treasure that was not dug out yet. All others are never hit: the way below them is cleared.
bool IsBuriedTreasure(const Entity& entity)
{
    const auto* treasure = entity.As<CustomTreasurePiece>();
    return treasure && treasure->Type() == CustomTreasurePiece::TYPE::R2X2 && treasure->Durability() > 0;
}

CalculationResult CalculateTreasure(const CalculationParam& param)
{
    return In(IsBuriedTreasure(param.entity) ? Group::MovableBlocker : Group::NeverTarget);
}

/// The entities whose worth depends on more than their kind.
using Rule = CalculationResult (*)(const CalculationParam& param);
[[clang::no_destroy]] const boost::container::flat_map<EntityIndex, Rule> CustomEntityCalculations{
    {NORMAL_PIECE, [](const CalculationParam& param) -> CalculationResult
{ return {FlyawayPriority(param.HasRemainMission() ? Group::NormalPiece : Group::None), true}; }},
    {RAINBOW_PIECE, [](const CalculationParam&) -> CalculationResult { return {{Group::None, -100}, true}; }},
    {CAPTURE_LOCK,
     [](const CalculationParam& param) -> CalculationResult
{
    const bool hasCaptured = param.tile.HasEntity(CAPTURE_PIECE);
    return {FlyawayPriority(hasCaptured ? Group::MovableBlocker : Group::None), !hasCaptured};
}},
    {NORMAL_SHADE, [](const CalculationParam& param)
{ return In(param.tile.HasEntity(PUZZLE) || param.HasRemainMission() ? Group::NormalPiece : Group::None); }},
    {HIT_ALL_PIECE,
     [](const CalculationParam& param) { return In(param.Durability() > 8 ? Group::SpecialBlocker : Group::MovableBlocker); }},
    {REGENERATE_BLOCKER_PIECE,
     [](const CalculationParam& param) { return In(param.Durability() == 1 ? Group::MostTarget : Group::MovableBlocker); }},
    {MOVABLE_SPECIAL_BLOCKER_PIECE,
     [](const CalculationParam& param) { return In(param.Durability() == 1 ? Group::SpecialBlocker : Group::MovableBlocker); }},
    {TREASURE_PIECE, CalculateTreasure},
    {CLIMBING_TREASURE_PIECE, CalculateTreasure},
    {GROUP_BLOCKER_PIECE, CalculateGroupBlockerPiece},
    {TURN_ON_PIECE, CalculateTurnOnPiece},
    {PERMANENT_BLOCKER_PIECE, CalculatePermanentBlockerPiece},
    {ROLL_UP, CalculateRollUp},
    {MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE,
     [](const CalculationParam& param)
{
    const auto* piece = param.As<CustomMovableTurnInvincibleBlockerPiece>();
    return piece ? In(piece->IsInvincible() ? Group::NeverTarget : Group::MovableBlocker) : CalculationResult();
}},
    {PERMANENT_NORMAL_PIECE_SPREADER,
     [](const CalculationParam& param)
{
    const auto* piece = param.As<CustomPermanentNormalPieceSpreader>();
    if (!piece || !piece->IsActiveSpreader()) return CalculationResult();
    return In(param.Durability() == 1 ? Group::SpecialBlocker : Group::MovableBlocker);
}},
    {PERMANENT_PIECE_SPREADER,
     [](const CalculationParam& param)
{
    const auto* piece = param.As<CustomPermanentPieceSpreader>();
    return piece ? In(piece->IsActive() ? Group::MovableBlocker : Group::NeverTarget) : CalculationResult();
}},
    {PERMANENT_RECHARGEABLE_BLOCKER_PIECE,
     [](const CalculationParam& param)
{
    const auto* piece = param.As<CustomPermanentRechargeableBlockerPiece>();
    return piece ? In(piece->IsExpired() ? Group::NeverTarget : Group::MovableBlocker) : CalculationResult();
}},
    {SPECIAL_HIT_ADJACENT_PIECE_SPREADER,
     [](const CalculationParam& param)
{
    const auto* piece = param.As<CustomSpecialHitAdjacentPieceSpreader>();
    if (!piece) return CalculationResult();
    return In(piece->IsActive(param.controller) && param.Durability() != 0 ? Group::MovableBlocker : Group::NeverTarget);
}},
};

/// The kinds that say it themselves.
const auto& DescribedKinds()
{
    [[clang::no_destroy]] static const auto kinds = []
    {
        boost::container::flat_map<EntityIndex, decltype(BlockerKind::WorthToRockets)> worths;
        for (const BlockerKind& kind : BlockerKind::All.Answers())
            if (kind.WorthToRockets) worths[kind.palette.at(0)->Index()] = kind.WorthToRockets;
        return worths;
    }();
    return kinds;
}

/// Whether pieces can come to a tile straight from above. Tiles that were asked before do not count: they may feed each other in a ring.
bool CanFillFromRiseDirection(IPlayGameController& controller, const Tile& tile, std::vector<const Tile*>& asked)
{
    if (tile.HasCreator()) return true;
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
    const std::optional<Group> group = EntityDefaultGroup(index);
    return group ? *group > Group::None : CustomEntityCalculations.contains(index) || DescribedKinds().contains(index);
}

FlyawayPriority TileFlyawayCalculator::RateByNeighbours(const Tile& tile)
{
    const auto isMovable = [](const Tile* next) { return next->Piece() && next->Piece()->CanMove(); };
    return std::ranges::any_of(tile.AdjacentTiles(), isMovable) ? FlyawayPriority(Group::MovableBlocker)
                                                                : FlyawayPriority(Group::SpecialBlocker, -10);
}

std::optional<CalculationResult> TileFlyawayCalculator::RateEntity(IPlayGameController& controller, Tile& tile, Entity& entity)
{
    const CalculationParam param{entity, tile, controller};
    if (const std::optional<Group> group = EntityDefaultGroup(entity.Index())) return In(*group);
    const auto rule = CustomEntityCalculations.find(entity.Index());
    if (rule != CustomEntityCalculations.end()) return GuardOr(CalculationResult{FlyawayPriority()}, [&] { return rule->second(param); });
    const auto kind = DescribedKinds().find(entity.Index());
    if (kind == DescribedKinds().end()) return {};
    return GuardOr(CalculationResult{FlyawayPriority()}, [&] { return In(kind->second(entity)); });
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
        const bool isWorthTheSame = EntityDefaultGroup(entity->Index()).has_value();
        if (const IDurability* durable = isWorthTheSame ? entity->As<IDurability>() : nullptr; durable && durable->Durability() < 1)
            continue;
        const auto rating = TileFlyawayCalculator::RateEntity(controller, tile, *entity);
        if (!rating) continue;
        if (rating->priority.group > Group::None) targetEntity = entity;
        if (isWorthTheSame) priority = rating->priority;
        else priority.Combine(rating->priority);
        if (!rating->allowNextCalculate) break;
    }
    return priority;
}

/// The same for a tile with nothing but a normal piece. Most are, and all are rated several times a move.
static FlyawayPriority RatePiece(IPlayGameController& controller, Entity& piece, Entity*& targetEntity)
{
    if (!OpenGoals::Need(piece, controller)) return FlyawayPriority(Group::None);
    targetEntity = &piece;
    return FlyawayPriority(Group::NormalPiece);
}

FlyawayPriority TileFlyawayCalculator::GetTilePriority(IPlayGameController& controller, Tile& tile, Entity*& targetEntity)
{
    targetEntity = nullptr;
    if (!CanFlyAway(tile)) return FlyawayPriority(Group::NeverTarget);

    FlyawayPriority priority =
        tile.IsPlain() ? RatePiece(controller, *tile.Piece(), targetEntity) : RateStack(controller, tile, targetEntity);

    // Where the spread can still go it is worth a little more; without anything else to hit there, just enough to be a target.
    const Mission* spread = OpenGoals::Spread(controller);
    if (spread && spread->MissionEntity()->CanCreateOnTile(tile))
        priority.Combine({Group::NormalPiece, priority.group > Group::None ? 10 : -100});
    return priority;
}

void TileFlyawayCalculator::RateAll(IPlayGameController& controller)
{
    if (controller.IsCloned()) return;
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
        if (!tile || tile->CalculatedByTreasure()) continue;
        const bool hasPiece = tile->Piece() && tile->Piece()->Index() != RAINBOW_PIECE;
        if (!hasPiece && !tile->HasEntity(CAPTURE_LOCK)) continue;
        tile->SetCalculatedByTreasure(true);
        tile->ApplyAdditionalFlyawayPriority(10 * (tile->Y() + 1));
    }
}

void TileFlyawayCalculator::AfterCalculateTilePriorities(IPlayGameController& controller, Tile& currentTile)
{
    const Entity* piece = currentTile.Piece();
    if (!piece || (piece->Index() != TREASURE_PIECE && piece->Index() != CLIMBING_TREASURE_PIECE)) return;
    if (!IsBuriedTreasure(*piece)) WantTilesBelow(controller, currentTile);
}

}
