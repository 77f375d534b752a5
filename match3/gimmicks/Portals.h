/*
 * Defines portals as entrances and exits, one pair of classes for falling pieces and one for
 * reverse gravity. The shared base keeps direction and target index in the parameter and changes
 * them in the editor, while the derived classes supply entity index, defaults and layer. An
 * entrance tells through CheckTarget whether an exit carries its index, and the argument types
 * keep the two kinds from being paired with each other.
 */
#pragma once

#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// One end of a way across the board. An entrance and an exit belong together when their target indices are equal.
class Portal : public Underlay<EntityWithParameter<PortalParameter>>, public IPortal
{
public:
    // Inside the class this method hides the enum of the same name, so the type has to be written
    // as Gildrake::Direction.
    virtual Gildrake::Direction Direction() const { return parameter.direction; } // the side that it faces
    int TargetIndex() const override { return parameter.targetIndex; }

    bool CanDestroy() const override { return false; }
    std::string GetTooltipComment() const override { return "- P + Wheel : Edit Index\n- Q + Wheel : Edit Direction"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;
    void SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount);

protected:
    // The layer can be chosen because reverse gravity portals lie on one of their own, apart from
    // ordinary portals.
    Portal(EntityIndex index, Gildrake::Direction direction, int targetIndex, Layer layer = Layer::PORTAL) : Underlay(index, layer)
    {
        parameter.direction = direction;
        parameter.targetIndex = targetIndex;
    }

private:
    void SetDirection(IEditGameController& controller, Tile& tile, int scrollAmount);
};

/// Pieces that fall into it come out of its exits.
class ExitPortal : public Portal
{
    ENTITY(ExitPortal)

public:
    explicit ExitPortal(Gildrake::Direction direction = Gildrake::Direction::DOWN, int targetIndex = 0)
        : Portal(EntityIndex::EXIT_PORTAL, direction, targetIndex)
    {}
};

class EntrancePortal : public Portal
{
    ENTITY(EntrancePortal)

public:
    explicit EntrancePortal(Gildrake::Direction direction = Gildrake::Direction::DOWN, int targetIndex = 0)
        : Portal(EntityIndex::ENTRANCE_PORTAL, direction, targetIndex)
    {}

    // Direction plays no part: an entrance with index 2 accepts an exit with index 2, whichever
    // side either one faces.
    bool CheckTarget(const ExitPortal& exitPortal) const { return TargetIndex() == exitPortal.TargetIndex(); }
};

/// These carry the growth of the zone of reverse gravity across the board.
class ReverseGravityPortal : public Portal
{
public:
    // Replaces the base version without calling it, so the wheel changes only the index here, not
    // the direction.
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    ReverseGravityPortal(EntityIndex index, Gildrake::Direction direction, int targetIndex)
        : Portal(index, direction, targetIndex, Layer::REVERSE_GRAVITY_PORTAL)
    {}
};

class ReverseGravityExitPortal : public ReverseGravityPortal
{
    ENTITY(ReverseGravityExitPortal)

public:
    explicit ReverseGravityExitPortal(Gildrake::Direction direction = Gildrake::Direction::DOWN, int targetIndex = 0)
        : ReverseGravityPortal(EntityIndex::REVERSE_GRAVITY_EXIT_PORTAL, direction, targetIndex)
    {}
};

class ReverseGravityEntrancePortal : public ReverseGravityPortal
{
    ENTITY(ReverseGravityEntrancePortal)

public:
    explicit ReverseGravityEntrancePortal(Gildrake::Direction direction = Gildrake::Direction::DOWN, int targetIndex = 0)
        : ReverseGravityPortal(EntityIndex::REVERSE_GRAVITY_ENTRANCE_PORTAL, direction, targetIndex)
    {}

    bool CheckTarget(const ReverseGravityExitPortal& exitPortal) const { return TargetIndex() == exitPortal.TargetIndex(); }
};

}
