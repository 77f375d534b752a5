#pragma once

#include "match3/gimmicks/ShadesAndPanels.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// A marker of the place where something is to be brought.
template <std::derived_from<Parameter> T> class Goal : public EntityWithParameter<T>
{
protected:
    using EntityWithParameter<T>::EntityWithParameter;
};

/// Has to be brought to a treasure goal. Until then nothing harms it.
class Treasure : public EntityWithRect<RectParameter>, public IValidateEntity
{
public:
    bool CanMove() const override { return true; }
    bool CanMoveOnConveyor() const override { return IsOneCell(); }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void Validate(Tile& tile, IPlayGameController& controller) override;

protected:
    Treasure(EntityIndex index, int width, int height) : EntityWithRect(index, Layer::PIECE)
    {
        parameter.width = width;
        parameter.height = height;
    }

    virtual bool IsTreasureArrived(Tile& tile, IPlayGameController& controller) const;

    /// Whether it is to come where pieces stop falling, instead of to a goal.
    virtual bool CanAchievedWhenArrivedEndTiles() const { return false; }
};

/// The one that falls.
class TreasurePiece : public Treasure
{
    ENTITY(TreasurePiece)

public:
    explicit TreasurePiece(int width = 1, int height = 1) : Treasure(EntityIndex::TREASURE_PIECE, width, height) {}
};

class TreasureGoal : public Underlay<Goal<DirectionParameter>>
{
    ENTITY(TreasureGoal)

public:
    explicit TreasureGoal(Gildrake::Direction direction = Gildrake::Direction::DOWN)
        : Underlay(EntityIndex::TREASURE_GOAL, Layer::TREASURE_GOAL)
    {
        parameter.direction = direction;
    }

    Gildrake::Direction Direction() const { return parameter.direction; }
    bool CanDestroy() const override { return false; }
};

}
