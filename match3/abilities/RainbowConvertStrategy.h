#pragma once

#include "engine/core/Generator.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/Declarations.h"

namespace Gildrake
{

/// A tile that a rainbow takes in. Its piece is converted, or only set off.
struct RainbowTarget
{
    Tile* tile;
    bool convert = false;
};

/// What a rainbow that was merged with a special piece does to the board. It keeps nothing between two questions.
class IRainbowConvertStrategy : public Object
{
public:
    virtual bool HasConvertTargetEntity(const Tile& tile) const = 0;

    /// The tiles of a colour whose pieces are converted, and those that are hit instead. None for what is no real colour.
    virtual std::vector<Tile*> GetAffectedTilesForConvert(const IPlayGameController& controller, ColorIndex color) const = 0;
    virtual std::vector<Tile*> GetAffectedTilesForHit(const IPlayGameController& controller, ColorIndex color) const = 0;

    /// The colour for a special piece that has none itself.
    virtual ColorIndex PickColor(IPlayGameController& controller, const std::vector<ColorIndex>& excludeColors = {}) const = 0;

    /// Searches the board again and again until a pass finds nothing, so whoever asks claims each tile as it comes. Beside the
    /// pieces to convert, it finds those of convertPiece's kind. The first tile throws for what is no real colour.
    virtual Engine::Generator<RainbowTarget> EnumerateAffectedTiles(IPlayGameController& controller, Entity& convertPiece,
                                                                    ColorIndex searchColor) const = 0;
};

/// Normal pieces and chameleons are converted. The colour is drawn as for new pieces.
class DefaultRainbowConvertStrategy : public IRainbowConvertStrategy
{
public:
    bool HasConvertTargetEntity(const Tile& tile) const override;
    std::vector<Tile*> GetAffectedTilesForConvert(const IPlayGameController& controller, ColorIndex color) const override;
    std::vector<Tile*> GetAffectedTilesForHit(const IPlayGameController& controller, ColorIndex color) const override;
    ColorIndex PickColor(IPlayGameController& controller, const std::vector<ColorIndex>& excludeColors) const override;
    virtual bool CanAffectTile(const Tile& tile, ColorIndex searchColor) const;
    Engine::Generator<RainbowTarget> EnumerateAffectedTiles(IPlayGameController& controller, Entity& convertPiece,
                                                            ColorIndex searchColor) const override;
};

/// Picks the colour that most pieces have; of several, the one that comes first on the board.
class PickMostColorRainbowConvertStrategy : public DefaultRainbowConvertStrategy
{
public:
    ColorIndex PickColor(IPlayGameController& controller, const std::vector<ColorIndex>& excludeColors) const override;
};

}
