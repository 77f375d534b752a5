#pragma once

#include "match3/abilities/HitAbility.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/ParameterEnums.h"
#include "match3/model/TileSearchUtility.h"

namespace Gildrake
{

// Clears of a fixed shape around the first target. Lines run to the edge of the board or of the camera's window.

enum class FlagLineDirection : int { HORIZONTAL = 1, VERTICAL = 2 };

/// Says which tiles a kind of clear affects, in its class.
#define AFFECTS_TILES \
    std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

/// A row or a column.
class RemoveLineAbility : public HitAbility
{
    ABILITY(RemoveLineAbility)

public:
    RemoveLineAbility(LineDirection lineDirection, bool includeCenter) : lineDirection(lineDirection), includeCenter(includeCenter) {}
    Gildrake::LineDirection LineDirection() const { return lineDirection; }
    Gildrake::HitType HitType() const override { return HitType::LINE; }
    AFFECTS_TILES

private:
    Gildrake::LineDirection lineDirection;
    bool includeCenter;
};

/// A row and a column.
class RemoveCrossAbility : public HitAbility
{
    ABILITY(RemoveCrossAbility)

public:
    explicit RemoveCrossAbility(bool includeCenter) : includeCenter(includeCenter) {}
    Gildrake::HitType HitType() const override { return HitType::LINE; }
    AFFECTS_TILES

private:
    bool includeCenter;
};

/// Three rows and three columns.
class RemoveWideCrossAbility : public HitAbility
{
    ABILITY(RemoveWideCrossAbility)

public:
    Gildrake::HitType HitType() const override { return HitType::LINE; }
    AFFECTS_TILES
};

/// Both diagonals, without their centre. The colour is for the view.
class RemoveDiagonalCrossAbility : public HitAbility, public IColor
{
    ABILITY(RemoveDiagonalCrossAbility)

public:
    explicit RemoveDiagonalCrossAbility(ColorIndex color) : color(color) {}
    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }
    AFFECTS_TILES

private:
    ColorIndex color;
};

/// The same clear, shown in its colour.
class RemoveDiagonalCrossWithColorAbility : public RemoveDiagonalCrossAbility
{
    ABILITY(RemoveDiagonalCrossWithColorAbility)

public:
    using RemoveDiagonalCrossAbility::RemoveDiagonalCrossAbility;
};

/// Both diagonals and, where the flags say so, the row and the column; without the centre.
class RemoveLineAndDiagonalCrossAbility : public RemoveDiagonalCrossAbility
{
    ABILITY(RemoveLineAndDiagonalCrossAbility)

public:
    RemoveLineAndDiagonalCrossAbility(ColorIndex color, FlagLineDirection line) : RemoveDiagonalCrossAbility(color), line(line) {}
    AFFECTS_TILES

private:
    FlagLineDirection line;
};

/// Both diagonals and the lines beside them.
class RemoveWideDiagonalCrossAbility : public RemoveDiagonalCrossAbility
{
    ABILITY(RemoveWideDiagonalCrossAbility)

public:
    using RemoveDiagonalCrossAbility::RemoveDiagonalCrossAbility;
    AFFECTS_TILES
};

/// All eight directions.
class RemoveLineAndCrossAbility : public HitAbility
{
    ABILITY(RemoveLineAndCrossAbility)

public:
    AFFECTS_TILES
};

/// The four neighbours of a single target.
class RemoveShortCrossAbility : public HitAbility
{
    ABILITY(RemoveShortCrossAbility)

public:
    explicit RemoveShortCrossAbility(bool hasFlyAbility) : hasFlyAbility(hasFlyAbility) {}
    bool HasFlyAbility() const { return hasFlyAbility; }
    AFFECTS_TILES

private:
    bool hasFlyAbility; // for the view
};

/// The four neighbours, whatever stands there. The kind is for those who derive from it.
class RemoveSameAdjacentPieceAbility : public HitAbility
{
    ABILITY(RemoveSameAdjacentPieceAbility)

public:
    explicit RemoveSameAdjacentPieceAbility(EntityIndex entityIndex) : entityIndex(entityIndex) {}
    AFFECTS_TILES

protected:
    EntityIndex entityIndex;
};

/// Two steps along each diagonal of a single target.
class RemoveShortDiagonalAbility : public HitAbility
{
    ABILITY(RemoveShortDiagonalAbility)

public:
    AFFECTS_TILES
};

/// A diamond, or a square with its corners cut.
class RemoveRhombusBombAbility : public HitAbility
{
    ABILITY(RemoveRhombusBombAbility)

public:
    RemoveRhombusBombAbility(int explosionRange, bool isRhombus) : explosionRange(explosionRange), isRhombus(isRhombus) {}
    int ExplosionRange() const { return explosionRange; }
    std::string ToString() const override;
    AFFECTS_TILES

protected:
    int explosionRange;
    bool isRhombus;
};

/// A square around the tile on which it fired, also outside the camera's window. It has no range before.
class RemoveAroundAbility : public HitAbility
{
    ABILITY(RemoveAroundAbility)

public:
    RemoveAroundAbility(int explosionRange, TileSearchUtility::FindSquareOption option) : explosionRange(explosionRange), option(option) {}
    AFFECTS_TILES

private:
    int explosionRange;
    TileSearchUtility::FindSquareOption option;
};

/// The surroundings of a rectangle, wherever it is fired.
class RemoveAroundRectAbility : public HitAbility
{
    ABILITY(RemoveAroundRectAbility)

public:
    RemoveAroundRectAbility(int centerX, int centerY, int width, int height, int explosionRange, TileSearchUtility::FindSquareOption option)
        : centerX(centerX), centerY(centerY), width(width), height(height), explosionRange(explosionRange), option(option)
    {}
    AFFECTS_TILES

private:
    int centerX, centerY, width, height, explosionRange;
    TileSearchUtility::FindSquareOption option;
};

/// The tiles around the first target, taking spread along.
class RemoveSquareAbility : public RemoveSquareWithSpreadAbility
{
    ABILITY(RemoveSquareAbility)

public:
    RemoveSquareAbility() : RemoveSquareWithSpreadAbility(1) {}
};

}
