#pragma once

#include "match3/gimmicks/Path.h"
#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// One tile of a belt. After each move everything on the belt goes on by one tile.
template <std::derived_from<AbstractPathParameter> T> class Conveyor : public PathEntity<Underlay<EntityWithParameter<T>>, IConveyor>
{
public:
    bool PreventSpread() const override { return true; }
    bool CanDestroy() const override { return false; }
    std::string GetTooltipComment() const override { return "- C + Wheel : Edit Direction\nN + Wheel : Edit Index"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    explicit Conveyor(EntityIndex index) : PathEntity<Underlay<EntityWithParameter<T>>, IConveyor>(index, Layer::CONVEYOR) {}
};

extern template class Conveyor<ConveyorParameter>;
extern template class Conveyor<PathParameter>;

/// Lies along any path. What leaves its end enters the belt that begins with the same target index.
class NormalConveyor : public Conveyor<ConveyorParameter>, public IPath
{
    ENTITY(NormalConveyor)

public:
    explicit NormalConveyor(PathType type = PathType::BEGIN, Direction input = Direction::DOWN, Direction output = Direction::DOWN,
                            int targetIndex = 0)
        : Conveyor(EntityIndex::NORMAL_CONVEYOR)
    {
        SetPlace({type, input, output});
        parameter.targetIndex = targetIndex;
    }

    /// A copy has the same place on the same belt, and nothing else of the original.
    NormalConveyor(const NormalConveyor& other) : NormalConveyor(other.Type(), other.Input(), other.Output(), other.TargetIndex()) {}

    std::string ToString() const override;
    Direction Input() const override { return Conveyor::Input(); }
    Direction Output() const override { return Conveyor::Output(); }
    PathType Type() const override { return Conveyor::Type(); }
    int TargetIndex() const override { return parameter.targetIndex; }
    void SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount) override;

    /// Turns the free end of a belt. When it comes to face another free end, the two belts are one.
    void RotateConveyorDirection(IGameController& controller, Tile& tile, int scrollAmount) override;

    void Apply(IEditGameController& controller, Tile* tile) override;
    void UndoApply(IEditGameController& controller, Tile& tile) override;
    void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) override;
    static void SetConveyorDirection(IGameController& controller, const std::vector<Tile*>& tiles);

private:
    static bool ConcatConveyor(const Tile& headTile, NormalConveyor& headConveyor, NormalConveyor& tailConveyor, const Tile& tailTile);
};

/// A ring of four, which is laid and removed as one.
class CircleConveyor : public Conveyor<PathParameter>
{
public:
    int TargetIndex() const override { return 0; }
    void SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount) override {}
    void RotateConveyorDirection(IGameController& controller, Tile& tile, int scrollAmount) override {}

    void Apply(IEditGameController& controller, Tile* tile) override { SetSpinnerConveyor(controller, *Ptr<Tile>(tile)); }
    void UndoApply(IEditGameController& controller, Tile& tile) override;

protected:
    CircleConveyor(EntityIndex index, const PathPlace& place) : Conveyor(index) { SetPlace(place); }

    /// A copy has the same place in its ring, and nothing else of the original.
    CircleConveyor(const CircleConveyor& other) : CircleConveyor(other.Index(), {other.Type(), other.Input(), other.Output()}) {}

    /// Lays the ring to the right of the tile and above it, unless it would leave the board.
    void SetSpinnerConveyor(IGameController& controller, const Tile& tile) const;

    struct Member
    {
        int column, row; // from the ring's lowest and leftmost tile
        PathPlace place;
    };
    virtual const std::array<Member, 4>& Ring() const = 0;
};

class ClockwiseConveyor : public CircleConveyor
{
    ENTITY(ClockwiseConveyor)

public:
    explicit ClockwiseConveyor(PathType type = PathType::BEGIN, Direction input = Direction::LEFT, Direction output = Direction::DOWN)
        : CircleConveyor(EntityIndex::CLOCKWISE_CONVEYOR, {type, input, output})
    {}

protected:
    const std::array<Member, 4>& Ring() const override;
};

class CounterClockwiseConveyor : public CircleConveyor
{
    ENTITY(CounterClockwiseConveyor)

public:
    explicit CounterClockwiseConveyor(PathType type = PathType::BEGIN, Direction input = Direction::DOWN,
                                      Direction output = Direction::LEFT)
        : CircleConveyor(EntityIndex::COUNTER_CLOCKWISE_CONVEYOR, {type, input, output})
    {}

protected:
    const std::array<Member, 4>& Ring() const override;
};

}
