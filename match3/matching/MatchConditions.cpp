/*
 * Holds the shapes of the game as tests on the lengths of the runs around the selected tile, which
 * is not counted itself: three others in line make four. Each shape also names the tiles that it
 * consumes and may build a special piece. Several shapes can accept the same runs, so the outcome
 * depends on which one is asked first.
 */
#include "match3/matching/MatchConditions.h"

#include "match3/abilities/SpecialPiece.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

using TileList = MatchInteraction::TileList;

static int Upright(const MatchInteraction& data) { return data.Up() + data.Down(); }
static int Across(const MatchInteraction& data) { return data.Left() + data.Right(); }

/// The upright line when it is long enough, otherwise the other.
static TileList GetStraight(const MatchInteraction& data, int length)
{
    // The length is only a threshold, and the second line is left alone even when it is long
    // enough too: Up 3 and Left 3 with length 3 gives just the upright tiles.
    if (Upright(data) >= length) return data.TilesOf({Direction::UP, Direction::DOWN});
    if (Across(data) >= length) return data.TilesOf({Direction::LEFT, Direction::RIGHT});
    return {};
}

// The colour may be NO_COLOR, which GetColor gives for a shape made without hasColor.
template <class T> static Ref<Entity> MakePiece(IPlayGameController& controller, EntityIndex index, ColorIndex color)
{
    const Ref<T> piece = controller.CreateEntity<T>(index);
    piece->SetColor(color);
    return piece;
}

// The target is not part of a mask. With {1, 0}, {-1, 0}, {0, 1} the first two stand on either
// side of it, and swapping the third onto the target completes the three.
static ConditionPattern ThreeInARow()
{
    // Two that already stand in line with the target, and a neighbour of the target from which the third can come.
    static constexpr Coordinate Masks[][3] = {
        {{-2, 0}, {-1, 0}, {0, 1}}, {{-2, 0}, {-1, 0}, {1, 0}}, {{-2, 0}, {-1, 0}, {0, -1}}, {{1, 0}, {2, 0}, {0, 1}},
        {{1, 0}, {2, 0}, {-1, 0}},  {{1, 0}, {2, 0}, {0, -1}},  {{1, 0}, {-1, 0}, {0, 1}},   {{1, 0}, {-1, 0}, {0, -1}},
        {{0, 2}, {0, 1}, {-1, 0}},  {{0, 2}, {0, 1}, {0, -1}},  {{0, 2}, {0, 1}, {1, 0}},    {{0, -1}, {0, -2}, {-1, 0}},
        {{0, -1}, {0, -2}, {0, 1}}, {{0, -1}, {0, -2}, {1, 0}},
    };
    ConditionPattern pattern;
    for (const auto& mask : Masks) pattern.Masks.push_back({{std::begin(mask), std::end(mask)}});
    return pattern;
}

ThreeStraightMatchCondition::ThreeStraightMatchCondition(bool hasColor) : MatchCondition(hasColor, ThreeInARow()) {}

bool ThreeStraightMatchCondition::CanMatch(const MatchInteraction& data) const
{
    return Upright(data) >= CAN_MATCH_COUNT || Across(data) >= CAN_MATCH_COUNT;
}
TileList ThreeStraightMatchCondition::GetMatchedTiles(const MatchInteraction& data) const { return GetStraight(data, CAN_MATCH_COUNT); }

bool FourStraightMatchCondition::CanMatch(const MatchInteraction& data) const { return Upright(data) >= 3 || Across(data) >= 3; }
TileList FourStraightMatchCondition::GetMatchedTiles(const MatchInteraction& data) const { return GetStraight(data, 3); }
Ref<Entity> FourStraightMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    // The qualified name keeps to this class's own test, even if a derived class overrides
    // CanMatch.
    if (!FourStraightMatchCondition::CanMatch(data)) return {};
    const Ref<LinePiece> piece = controller.CreateEntity<LinePiece>(EntityIndex::LINE_PIECE);
    piece->SetColor(GetColor(data, HasColor()));
    // Upright is asked first, as in GetStraight, so the direction belongs to the line that is
    // consumed. Up 1 and Down 2 make 3 and give a HORIZONTAL piece.
    piece->SetLineDirection(Upright(data) >= 3 ? LineDirection::HORIZONTAL : LineDirection::VERTICAL);
    return piece;
}

// Short runs go as well: Up 2, Left 2 and Right 1 give five tiles.
TileList WholeCrossMatchCondition::GetMatchedTiles(const MatchInteraction& data) const
{
    return data.TilesOf({Direction::UP, Direction::DOWN, Direction::LEFT, Direction::RIGHT});
}

// Four others in one line, such as Left 2 and Right 2, make five with the selected tile. The two
// lines are not added together.
bool FiveStraightMatchCondition::CanMatch(const MatchInteraction& data) const { return Upright(data) >= 4 || Across(data) >= 4; }
Ref<Entity> FiveStraightMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    return controller.CreateEntity(EntityIndex::RAINBOW_PIECE);
}

bool CornerMatchCondition::CanMatch(const MatchInteraction& data) const
{
    // Each axis needs two tiles on the same side. Up 2 and Right 2 fit; Up 1, Down 1 and Right 2
    // do not, although the upright sum is 2.
    return (data.Up() >= 2 || data.Down() >= 2) && (data.Left() >= 2 || data.Right() >= 2);
}
Ref<Entity> CornerMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    return MakePiece<BombPiece>(controller, EntityIndex::BOMB_PIECE, GetColor(data, HasColor()));
}

// Here the sums count, so the selected tile may lie in the middle of both lines: a run of 1 on all
// four sides fits, which CornerMatchCondition refuses.
bool CrossMatchCondition::CanMatch(const MatchInteraction& data) const { return Upright(data) >= 2 && Across(data) >= 2; }
Ref<Entity> CrossMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    return MakePiece<CrossPiece>(controller, EntityIndex::CROSS_PIECE, GetColor(data, HasColor()));
}

// The test equals that of CrossMatchCondition, so where both are listed, the earlier one decides
// between a bomb and a cross piece.
bool ThreeDoubleMatchCondition::CanMatch(const MatchInteraction& data) const { return Upright(data) >= 2 && Across(data) >= 2; }
Ref<Entity> ThreeDoubleMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    return MakePiece<BombPiece>(controller, EntityIndex::BOMB_PIECE, GetColor(data, HasColor()));
}

/// Where the diagonal tile lies that closes a square with its two straight neighbours; NONE without one.
static Direction FindSquareCorner(const MatchInteraction& data)
{
    using enum Direction;
    // Up 1, Right 1 and UP_RIGHT 1 close a square of four with the selected tile. When several
    // squares are complete, the first in this order is taken.
    if (data.Up() && data.Right() && data.Run(UP_RIGHT)) return UP_RIGHT;
    if (data.Up() && data.Left() && data.Run(UP_LEFT)) return UP_LEFT;
    if (data.Down() && data.Right() && data.Run(DOWN_RIGHT)) return DOWN_RIGHT;
    if (data.Down() && data.Left() && data.Run(DOWN_LEFT)) return DOWN_LEFT;
    return NONE;
}

bool SquareMatchCondition::CanMatch(const MatchInteraction& data) const { return FindSquareCorner(data) != Direction::NONE; }
TileList SquareMatchCondition::GetMatchedTiles(const MatchInteraction& data) const
{
    const Direction corner = FindSquareCorner(data);
    if (corner == Direction::NONE) return WholeCrossMatchCondition::GetMatchedTiles(data);
    // The straight runs are taken whole, so tiles in line beyond the square go too, but only one
    // diagonal does.
    return data.TilesOf({Direction::UP, Direction::DOWN, Direction::LEFT, Direction::RIGHT, corner});
}
Ref<Entity> SquareMatchCondition::MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const
{
    const Ref<Entity> piece = controller.CreateEntity(EntityIndex::FLY_AWAY_PIECE);
    // The piece is known only as an Entity here, so its colour is set through IColor, which it
    // must provide.
    Ptr<IColor>(piece->As<IColor>())->SetColor(GetColor(data, HasColor()));
    return piece;
}

bool NoColorMatchCondition::CanMatch(const MatchInteraction& data) const
{
    // The runs are not looked at: what counts is a player's move and a piece whose colour value is
    // negative.
    if (!data.byInput || !data.SelectedPiece() || data.SelectedPiece()->GetColor().Value() >= 0) return false;
    const IColor* carrier = data.SelectedPiece()->As<IColor>();
    // A piece without IColor is refused even though it has no colour either; it must carry
    // NO_COLOR explicitly. One attached entity that prevents a single touch is enough to refuse
    // the swap.
    return carrier && carrier->Color() == ColorIndex::NO_COLOR &&
           std::ranges::none_of(data.SelectedEntitiesAttachedToPiece(), [](const Entity* entity) { return entity->PreventSingleTouch(); });
}

}
