#pragma once

#include "match3/gimmicks/Path.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// One tile of the way that followers take.
class Road : public PathEntity<Underlay<EntityWithParameter<PathParameter>>>
{
public:
    std::string ToString() const override;
    bool CanDestroy() const override { return false; }

    /// A road that is there already stays.
    void Apply(IEditGameController& controller, Tile* tile) override;
    void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) override;

    /// A road that was there before keeps its type: the new tiles lengthen it.
    static void MakeRoad(IGameController& controller, const std::vector<Tile*>& tiles);

protected:
    Road(EntityIndex index, Direction input, Direction output) : PathEntity(index, Layer::ROAD)
    {
        SetPlace({PathType::NONE, input, output});
    }
};

class PermanentRoad : public Road
{
    ENTITY(PermanentRoad)

public:
    explicit PermanentRoad(Direction input = Direction::DOWN, Direction output = Direction::DOWN)
        : Road(EntityIndex::PERMANENT_ROAD, input, output)
    {}

    bool PreventSpread() const override { return true; }
};

/// Goes behind its follower.
class RemovableRoad : public Road
{
    ENTITY(RemovableRoad)

public:
    explicit RemovableRoad(Direction input = Direction::DOWN, Direction output = Direction::DOWN)
        : Road(EntityIndex::REMOVABLE_ROAD, input, output)
    {}
};

}
