/*
 * Rates how much an entity is worth to a fly-away, and finds the tiles that pieces can fall to
 * from a given one. Of first takes the fixed group of a kind if it has one, and otherwise judges
 * by durability, missions, group mates or neighbours. IsValidTarget answers from the index alone,
 * beginning with the same fixed table, so a kind added to the cases in Of needs an entry there
 * too. TilesBelow is a separate search that follows GetNextTiles from tile to tile.
 */
#include "game/rules/tactics/EntityWorth.h"

#include "game/rules/board/GildrakeCustomExtension.h"
#include "game/rules/entities/KindsToCome.h"
#include "match3/gimmicks/RollUp.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/play/GameState.h"

namespace Custom
{

using Group = FlyawayPriorityGroup;
using enum EntityIndex;

/// The entities that are worth the same wherever they stand.
static std::optional<Group> EntityDefaultGroup(EntityIndex index)
{
    // An empty result does not mean worthless: the kind either depends on its state or is not
    // known here, and the callers go on to their own cases.
    switch (index)
    {
    case COLLECT_COLOR_LOCK: case COLLECT_ENTITY_LOCK: case DIRECTION_CLEAR_BLOCKER_PIECE:
        return Group::NeverTarget;
    case DURABLE_COVER:
        return Group::NormalPiece;
    case MOVABLE_BLOCKER_PIECE: case DESTROY_WITH_SHADE_BLOCKER_PIECE: case LINE_RESISTANCE_PIECE: case DESTROY_WITH_SPREAD_TREASURE_PIECE:
    case FIXED_BLOCKER_PIECE: case FIXED_RESISTANCE_PIECE: case PASSABLE_BLOCKER_LOCK: case SPIN_HIT_PIECE: case SQUARE_EXPLOSION_PIECE:
        return Group::MovableBlocker;
    case CHANGE_COLOR_BLOCKER_PIECE: case COLLECT_COLOR_PIECE: case COLOR_BLOCKER_PIECE: case FILL_COLOR_PIECE:
    case FIXED_COLOR_BLOCKER_PIECE: case ABSORB_PIECE:
        return Group::ColorBlocker;
    case FIXED_SPECIAL_BLOCKER_PIECE: case FIXED_SPECIAL_RECT_BLOCKER_PIECE:
        return Group::SpecialBlocker;
    default:
        return {};
    }
}

static int DurabilityOf(const Entity& entity)
{
    const IDurability* durable = entity.As<IDurability>();
    // Makes an entity without durability look the same as one that is used up. Where the
    // difference matters, the caller has to ask for IDurability as well.
    return durable ? durable->Durability() : 0;
}

FlyawayPriority EntityWorth::ByNeighbours(const Tile& tile)
{
    // A movable piece next door means that a match could be made beside this tile. Without one the
    // entity moves to the SpecialBlocker group, with 10 taken off its priority there. Neighbours
    // without a piece do not help.
    const bool canBeReached =
        std::ranges::any_of(tile.AdjacentTiles(), [](const Tile* next) { return next->Piece() && next->Piece()->CanMove(); });
    return canBeReached ? FlyawayPriority(Group::MovableBlocker) : FlyawayPriority(Group::SpecialBlocker, -10);
}

/// Blockers that go together: the last one of a group is wanted most.
template <class T> static FlyawayPriority WorthInGroup(const T& piece, const IPlayGameController& controller, const Tile& tile)
{
    // Must come before the count: a used-up piece is not counted itself, so a single living mate
    // would otherwise make it look like the last one.
    if (piece.Durability() == 0) return FlyawayPriority(Group::NeverTarget);
    const auto isLeft = [&](const Tile* other)
    {
        const T* mate = other->GetEntity<T>();
        return mate && mate->Durability() >= 1 && mate->Group() == piece.Group();
    };
    // The piece counts itself. Of three in a group with durabilities 1, 0 and 0 the count is 1,
    // and the first becomes the most wanted.
    if (std::ranges::count_if(controller.PlayingTiles(), isLeft) == 1) return FlyawayPriority(Group::MostTarget);
    return EntityWorth::ByNeighbours(tile);
}

/// The nearer the end of the road, the better.
static FlyawayPriority WorthOfRollUp(const CustomRollUp& piece, IPlayGameController& controller, Tile& tile)
{
    Group group = Group::MovableBlocker;
    if (piece.DisplayType() == int(CustomRollUp::EntityType::Churros)) group = Group::SpecialBlocker;
    if (piece.DisplayType() == int(CustomRollUp::EntityType::Regenerate))
        group = piece.Type() == PathType::SINGLE ? Group::MostTarget : Group::SpecialBlocker;
    // The distance is subtracted: 2 tiles from the end gives -2 and 7 tiles gives -7, so the
    // nearer of two in the same group comes out ahead.
    return FlyawayPriority(group).AddPriority(-RollUp::DistanceFromEnd(controller, tile));
}

static Group GroupOfCarousel(const CarouselRectEntity& piece)
{
    const DurabilityWithHitAvailableType* current = Ref<CarouselRectEntity>(const_cast<CarouselRectEntity&>(piece))->parameter.CurrentDurability();
    // Only the current durability counts. When it is missing or used up the carousel is never a
    // target; otherwise the kind of hit it now accepts decides.
    if (!current || current->Durability <= 0) return Group::NeverTarget;
    if (current->HitAvailableType == HitAvailableType::Splash) return Group::MovableBlocker;
    return current->HitAvailableType == HitAvailableType::Normal ? Group::SpecialBlocker : Group::None;
}

/// A treasure that was not dug out yet. All others are never hit: the way below them is cleared.
static bool IsBuriedTreasure(const Entity& entity)
{
    const auto* treasure = entity.As<CustomTreasurePiece>();
    return treasure && treasure->Type() == CustomTreasurePiece::TYPE::R2X2 && treasure->Durability() > 0;
}

std::optional<EntityWorth> EntityWorth::Of(IPlayGameController& controller, Tile& tile, const Entity& entity)
{
    const auto in = [](Group group) { return EntityWorth{FlyawayPriority(group)}; };
    const auto targetIf = [&](bool isTarget) { return in(isTarget ? Group::MovableBlocker : Group::NeverTarget); };
    const auto hasRemainMission = [&] { return GildrakeCustomExtension::HasRemainMission(entity, controller); };
    const int durability = DurabilityOf(entity);

    if (const std::optional<Group> group = EntityDefaultGroup(entity.Index()))
    {
        // A used-up entity gets no rating at all, which differs from NeverTarget. The test for
        // IDurability is needed because kinds without it also show 0 and would lose their fixed
        // group.
        if (entity.As<IDurability>() && durability < 1) return {};
        return in(*group);
    }
    switch (entity.Index())
    {
    case NORMAL_PIECE: return EntityWorth{FlyawayPriority(hasRemainMission() ? Group::NormalPiece : Group::None), true};
    case RAINBOW_PIECE: return EntityWorth{{Group::None, -100}, true};
    case CAPTURE_LOCK:
        // The lock counts as a blocker only while the piece it captures is on the same tile.
        if (tile.HasEntity(CAPTURE_PIECE)) return in(Group::MovableBlocker);
        return EntityWorth{FlyawayPriority(Group::None), true};
    // A shade over a puzzle is worth the same as one that a mission wants, even if no mission asks
    // for it.
    case NORMAL_SHADE: return in(tile.HasEntity(PUZZLE) || hasRemainMission() ? Group::NormalPiece : Group::None);
    // At durability 9 it is still a SpecialBlocker; from 8 downwards it is a MovableBlocker.
    case HIT_ALL_PIECE: return in(durability > 8 ? Group::SpecialBlocker : Group::MovableBlocker);
    case REGENERATE_BLOCKER_PIECE: return in(durability == 1 ? Group::MostTarget : Group::MovableBlocker);
    case MOVABLE_SPECIAL_BLOCKER_PIECE: return in(durability == 1 ? Group::SpecialBlocker : Group::MovableBlocker);
    case TREASURE_PIECE: case CLIMBING_TREASURE_PIECE: return targetIf(IsBuriedTreasure(entity));
    case PERMANENT_NORMAL_PIECE_SPREADER:
        if (!CustomPermanentNormalPieceSpreader::IsActiveSpreader) return in(Group::None);
        return in(durability == 1 ? Group::SpecialBlocker : Group::MovableBlocker);
    default: break;
    }

    if (const auto* piece = entity.As<CustomGroupBlockerPiece>()) return EntityWorth{WorthInGroup(*piece, controller, tile)};
    if (const auto* piece = entity.As<CustomTurnOnPiece>())
    {
        const FlyawayPriority priority = WorthInGroup(*piece, controller, tile);
        const bool isOneOfMany = priority.group == Group::MovableBlocker || priority.group == Group::SpecialBlocker;
        // The Special type lifts only the two middle results. NeverTarget for a used-up piece and
        // MostTarget for the last of its group stay as they are. The lift builds a new priority,
        // so the -10 from ByNeighbours is dropped.
        return isOneOfMany && piece->EntityType() == CustomTurnOnPiece::Type::Special ? in(Group::SpecialBlocker) : EntityWorth{priority};
    }
    if (const auto* piece = entity.As<CustomPermanentBlockerPiece>())
    {
        // Once its mission is met, or in the bonus state, it falls back to None and not to
        // NeverTarget.
        if (controller.GetCurrentStateIndex() == GameStateIndex::BONUS || !hasRemainMission()) return in(Group::None);
        return in(piece->Type() == CustomPermanentBlockerPiece::TYPE::Special ? Group::SpecialBlocker : Group::MovableBlocker);
    }
    if (const auto* piece = entity.As<CustomRollUp>()) return EntityWorth{WorthOfRollUp(*piece, controller, tile)};
    if (const auto* piece = entity.As<CarouselRectEntity>()) return in(GroupOfCarousel(*piece));
    if (const auto* piece = entity.As<CustomMovableTurnInvincibleBlockerPiece>()) return targetIf(!piece->IsInvincible());
    // The same rule as in the rating registered with this spreader's kind, so a change to one
    // belongs in the other as well.
    if (const auto* piece = entity.As<CustomPermanentPieceSpreader>()) return targetIf(piece->IsActive());
    if (const auto* piece = entity.As<CustomPermanentRechargeableBlockerPiece>()) return targetIf(!piece->IsExpired());
    // Matches WorthOfSprinkler, which rates the same entity for rockets; the two have to be kept
    // in step.
    if (const auto* piece = entity.As<CustomSpecialHitAdjacentPieceSpreader>())
        return targetIf(piece->IsActive(controller) && durability != 0);
    return {};
}

bool EntityWorth::IsValidTarget(EntityIndex index)
{
    // Relies on the order of the groups: whatever ranks no higher than None is refused.
    if (const std::optional<Group> group = EntityDefaultGroup(index)) return *group > Group::None;
    switch (index)
    {
    // Being listed says only that the kind can be a target. Of may still rate a particular entity
    // None or NeverTarget, for instance a switched-off spreader. The rainbow piece is rated there
    // but not listed here.
    case NORMAL_PIECE: case CAPTURE_LOCK: case GROUP_BLOCKER_PIECE: case HIT_ALL_PIECE: case MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE:
    case NORMAL_SHADE: case PERMANENT_BLOCKER_PIECE: case PERMANENT_NORMAL_PIECE_SPREADER: case PERMANENT_PIECE_SPREADER:
    case PERMANENT_RECHARGEABLE_BLOCKER_PIECE: case REGENERATE_BLOCKER_PIECE: case ROLL_UP: case TURN_ON_PIECE:
    case MOVABLE_SPECIAL_BLOCKER_PIECE: case TREASURE_PIECE: case CLIMBING_TREASURE_PIECE: case SPECIAL_HIT_ADJACENT_PIECE_SPREADER:
        return true;
    default:
        return false;
    }
}

// ---- where pieces fall

/// Whether pieces can come to a tile straight from above. Tiles that were asked before do not count: they may feed each other in a ring.
static bool CanDropFromGravityRiseDirection(IPlayGameController& controller, const Tile& to, std::set<const Tile*>& asked)
{
    if (to.HasCreator()) return true;
    // The set is shared by the whole search, so a ring of tiles comes to an end. Answering false
    // on a second visit loses nothing: had the first visit found a source, the search would have
    // stopped with true.
    if (!asked.insert(&to).second) return false;
    return std::ranges::any_of(to.GravityRiseDirectionTiles(), [&](const Tile* above)
    {
        // The recursion stands last, so the way up is followed only where neither a wall nor a
        // lack of space blocks this step.
        return !WallChecker::HasWall(to, *above) && RectChecker::HasSpace(controller, *above, to) &&
               CanDropFromGravityRiseDirection(controller, *above, asked);
    });
}

/// Whether pieces slide from one tile down into its diagonal neighbour.
static bool CanSideDropFrom(IPlayGameController& controller, const Tile& to, const Tile& from)
{
    std::set<const Tile*> asked;
    // Pieces slide in sideways only where none can come from above, so a supply from above rules
    // the diagonal out. The set starts empty for each question, as tiles asked for another target
    // must not count here.
    if (!from.Visible() || !to.Visible() || CanDropFromGravityRiseDirection(controller, to, asked)) return false;
    return std::ranges::any_of(to.GravityRiseDirectionTilesExceptPortal(), [&](const Tile* above)
    {
        // Kept in a variable because find and end must work on the same list.
        const NeighbourTiles sources = above->DropFromSideDirectionTiles();
        return std::ranges::find(sources, &from) != sources.end();
    });
}

static NeighbourTiles GetNextTiles(IPlayGameController& controller, const Tile& from)
{
    NeighbourTiles next;
    const TileRange below = from.GravityDirectionTiles();
    // The link has to hold both ways: the tile below must also name this one as a tile it is fed
    // from.
    for (Tile* tile : below) if (tile->GravityRiseDirectionTiles().Contains(&from)) next.push_back(tile);
    // Any tile below, even one that failed the test above, rules out the diagonals. The result may
    // then be empty.
    if (!below.empty()) return next;
    for (Tile* tile : from.DiagonalAdjacentTiles()) if (CanSideDropFrom(controller, *tile, from)) next.push_back(tile);
    return next;
}

std::vector<Tile*> EntityWorth::TilesBelow(IPlayGameController& controller, const Tile& tile)
{
    std::vector<Tile*> below;
    const NeighbourTiles first = GetNextTiles(controller, tile);
    std::vector<Tile*> stack(first.begin(), first.end());
    while (!stack.empty())
    {
        Tile* next = stack.back();
        stack.pop_back();
        // Two paths can push the same tile before it is taken off the stack, so the check belongs
        // here. It also ends rings, since a tile already in the result is not followed again.
        if (std::ranges::find(below, next) != below.end()) continue;
        below.push_back(next);
        for (Tile* further : GetNextTiles(controller, *next)) stack.push_back(further);
    }
    // The tiles are in the order of the search, not sorted by row. The starting tile is missing
    // unless a ring leads back to it.
    return below;
}

}
