#pragma once

#include "match3/abilities/RemoveWithSpread.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/EntityRoles.h"
#include "match3/model/ParameterEnums.h"

namespace Gildrake
{

/// A spreading clear that the view shows in a colour: after a merge in that of one of the two pieces.
class ColoredRemoveWithSpread : public RemoveWithSpread, public IColor
{
public:
    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }
    void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) override;

    /// The colours of the merged pieces, and one of them drawn; that throws when they have none.
    static std::vector<ColorIndex> ColorsOf(const MergeCondition& mergeCondition);
    static ColorIndex DrawColor(IPlayGameController& controller, const MergeCondition& mergeCondition);

protected:
    explicit ColoredRemoveWithSpread(ColorIndex color = ColorIndex::NONE) : color(color) {}

private:
    ColorIndex color;
};

/// A row and a column.
class RemoveCrossWithSpreadAbility : public RemoveWithSpread
{
    ABILITY(RemoveCrossWithSpreadAbility)

public:
    static constexpr int DISPLAY_COMBINATION = 0, DISPLAY_BOOSTER = 1;

    RemoveCrossWithSpreadAbility(bool hitCenter, int displayType) : hitCenter(hitCenter), displayType(displayType) {}
    bool HitCenter() const { return hitCenter; }
    int DisplayType() const { return displayType; }
    const std::vector<ColorIndex>& Colors() const { return colors; } // of the merged pieces

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) override;
    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

private:
    bool hitCenter;
    int displayType;
    std::vector<ColorIndex> colors;
};

/// A row or a column.
class RemoveLineWithSpreadAbility : public ColoredRemoveWithSpread, public ICalculableRangeAbility
{
    ABILITY(RemoveLineWithSpreadAbility)

public:
    RemoveLineWithSpreadAbility(LineDirection lineDirection, ColorIndex color, bool includeCenter)
        : ColoredRemoveWithSpread(color), lineDirection(lineDirection), includeCenter(includeCenter)
    {}
    Gildrake::LineDirection LineDirection() const { return lineDirection; }

    void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) override {}
    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;

private:
    std::span<const Direction> Arms() const;

    Gildrake::LineDirection lineDirection;
    bool includeCenter;
};

/// A diamond, or a square with its corners cut.
class RemoveRhombusBombWithSpreadAbility : public ColoredRemoveWithSpread, public ICalculableRangeAbility
{
    ABILITY(RemoveRhombusBombWithSpreadAbility)

public:
    RemoveRhombusBombWithSpreadAbility(ColorIndex color, int explosionRange, bool isRhombus, bool includeCenter)
        : ColoredRemoveWithSpread(color), includeCenter(includeCenter), explosionRange(explosionRange), isRhombus(isRhombus)
    {}
    int ExplosionRange() const { return explosionRange; }
    Gildrake::HitType HitType() const override { return HitType::ABILITY; }

    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;

protected:
    bool includeCenter;
    int explosionRange;
    bool isRhombus;
};

/// The clear of bombs that a combination made. The pieces learn that the combination hit them.
class ConvertedBombAbility : public RemoveRhombusBombWithSpreadAbility
{
    ABILITY(ConvertedBombAbility)

public:
    ConvertedBombAbility(Ref<Ability> convertAbility, ColorIndex color, int explosionRange, bool isRhombus, bool includeCenter)
        : RemoveRhombusBombWithSpreadAbility(color, explosionRange, isRhombus, includeCenter), convertAbility(std::move(convertAbility))
    {}

protected:
    Ability& HittingAbility() override { return convertAbility ? *convertAbility : *this; }

private:
    Ref<Ability> convertAbility;
};

/// Three rows and three columns.
class RemoveWideCrossWithSpreadAbility : public ColoredRemoveWithSpread, public ICalculableRangeAbility
{
    ABILITY(RemoveWideCrossWithSpreadAbility)

public:
    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;
};

/// A straight run from a tile.
class HitDirectionalAbility : public RemoveWithSpread, public ICalculableRangeAbility
{
    ABILITY(HitDirectionalAbility)

public:
    HitDirectionalAbility(Direction direction, bool includeStartPoint) : direction(direction), includeStartPoint(includeStartPoint) {}
    Gildrake::Direction Direction() const { return direction; }
    bool IncludeStartPoint() const { return includeStartPoint; }

    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;

private:
    Gildrake::Direction direction;
    bool includeStartPoint;
};

/// A square that is flooded from its centre outwards: spread fans out behind every tile that has it, and what can only be reached by
/// coming back is left alone.
class RemoveSquareWithSpreadAbility : public Ability, public IColor, public ICalculableRangeAbility
{
    ABILITY(RemoveSquareWithSpreadAbility)

public:
    struct SpreadData
    {
        Tile* tile;
        bool hasSpread; // its hit leaves spread
    };

    explicit RemoveSquareWithSpreadAbility(int explosionRange) : explosionRange(explosionRange) {}
    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }
    virtual Gildrake::HitType HitType() const { return HitType::ABILITY; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) override;
    std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) override;

protected:
    /// The tiles in the order in which the flood first came to them.
    virtual std::vector<SpreadData> GetAffectedTilesData();

    /// One step of the flood, and those that follow from it.
    virtual void GetAffectedTilesDataRecursively(Tile* current, bool hasSpread, std::vector<SpreadData>& data);

    int explosionRange;

private:
    ColorIndex color = ColorIndex::NO_COLOR;
};

}
