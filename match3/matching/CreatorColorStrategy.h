#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/play/PlayEvents.h"

namespace Gildrake
{

/// The colours of the pieces that refill the board.
class ICreatorColorStrategy : public Object
{
public:
    /// For a piece that leaves the creator on parentTile and falls to dropToTile first.
    virtual ColorIndex CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile) = 0;
};

/// As often as the level wants each.
class SimpleCreatorColorStrategy final : public ICreatorColorStrategy
{
public:
    ColorIndex CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile) override;
};

/// Colours that would match where the piece comes to rest fall more or less often, by the level's cascading rate.
class CascadingCreatorColorStrategy : public ICreatorColorStrategy
{
public:
    /// The way of a falling piece, as far as it may be open; dropToTile first.
    using DropPath = boost::container::static_vector<Tile*, 101>;

    ColorIndex CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile) override;

    static DropPath GetDropDirectionTiles(Tile& dropToTile);
    static bool IsSameColor(ColorIndex colorIndex, const Tile& tile);

protected:
    /// The last word on the weight of a colour.
    virtual int ModifyCalculatedProbability(IPlayGameController& controller, int calculatedProbability, ColorIndex colorIndex,
                                            Tile& parentTile)
    {
        return calculatedProbability;
    }
};

/// Each creator also tends to repeat its last colour: most at the start of a turn, less with every cascade.
class SameCreatorColorStrategy final : public CascadingCreatorColorStrategy, public IPlayGameStartNewTurnEvent, public IPlayGameCascadeEvent
{
public:
    /// A creator that has repeated a colour maxRepeatCount times starts anew.
    SameCreatorColorStrategy(IPlayGameController& controller, int maxRepeatCount, float multiplier, float decreaseRate);

    ColorIndex CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile) override;
    float Multiplier() const { return multiplier; }
    void ResetPreviousColorInfos() { previousColorInfos.clear(); }
    void OnStartNewTurn(IPlayGameController& controller) override;
    void OnCascade(int count) override;

protected:
    int ModifyCalculatedProbability(IPlayGameController& controller, int calculatedProbability, ColorIndex colorIndex,
                                    Tile& parentTile) override;

private:
    struct PreviousColorInfo
    {
        ColorIndex previousColor;
        int repeatCount;
    };

    std::map<int, PreviousColorInfo> previousColorInfos; // by the number of the creator's tile
    float multiplier = 0;
    const int maxRepeatCount;
    const float maxMultiplier, decreaseRate;
};

/// When the player has no move left, the next piece brings one.
class MinimizeShuffleCreatorColorStrategy : public ICreatorColorStrategy
{
public:
    ColorIndex CalculateRandomColor(IPlayGameController& controller, Tile* parentTile, Tile& dropToTile) override;

protected:
    /// A colour that matches on the tile, or does after one swap; NONE without one. It tries them out on a copy.
    virtual ColorIndex CalculateMakeActionColor(IPlayGameController& clonedManager, int dropEndTileIndex);
};

}
