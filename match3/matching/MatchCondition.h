#pragma once

#include "match3/model/BoardArea.h"
#include "match3/model/ColorIndex.h"
#include "match3/model/Coordinate.h"

namespace Gildrake
{

class MatchInteraction;
struct ShuffleHistory;

/// Where equal colours around a cell leave the player one swap away from a match.
struct ConditionPattern
{
    struct Mask
    {
        std::vector<Coordinate> Coordinates;
    };
    std::vector<Mask> Masks;
};

/// A shape that a match can have, judged from one tile by the runs around it. The game lists its shapes; the first that fits
/// decides what the match consumes and leaves behind. They hold no state: all boards share them.
class MatchCondition : public Object
{
public:
    using PatternIndices = boost::container::static_vector<int, 15>;

    virtual bool CanMatch(const MatchInteraction& data) const = 0;

    /// Without the selected tile.
    virtual std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const = 0;

    /// The special piece that the match leaves on the selected tile, or null.
    virtual Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const { return {}; }

    /// The shape's weight among possible moves.
    virtual int GetHintPriority() const = 0;

    /// The first of the shape's patterns that fits around a tile, on tiles that the shuffle has filled. It gives their numbers.
    bool CanInjectPattern(IPlayGameController& controller, const std::optional<BoardArea>& boardArea, int targetIndex,
                          const std::vector<ShuffleHistory>& shuffleHistories, PatternIndices& indices) const;

protected:
    explicit MatchCondition(bool hasColor, ConditionPattern pattern = {}) : hasColor(hasColor), pattern(std::move(pattern)) {}

    /// Whether the special piece takes the colour of the match.
    bool HasColor() const { return hasColor; }
    static ColorIndex GetColor(const MatchInteraction& data, bool hasColor);

private:
    bool hasColor;
    ConditionPattern pattern;
};

}
