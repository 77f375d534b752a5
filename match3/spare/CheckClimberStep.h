#pragma once

#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

// The three phases of the climbers' turn. Each changes the board at once; the tasks are what is still being shown.

class IClimberHandleTopStrategy : public Object
{
public:
    virtual void HandleTopClimbers(IPlayGameController& controller) = 0;
};

class IClimberRiseStrategy : public Object
{
public:
    /// The start tiles are the upper ends of the columns.
    virtual std::vector<Task<>> RiseClimbers(IPlayGameController& controller, const std::vector<Tile*>& startTiles) = 0;
};

class IClimberChangeStrategy : public Object
{
public:
    virtual std::vector<Task<>> ChangeClimbers(IPlayGameController& controller) = 0;
};

/// A climber at the top becomes a normal piece when another one follows it, and else just goes. It counts for nothing.
class ClimberTopRandomNormalStrategy : public IClimberHandleTopStrategy
{
public:
    void HandleTopClimbers(IPlayGameController& controller) override;

private:
    static bool IsEndReachedMoveableClimber(Tile& tile);
    static bool HasAdjacentMovableClimber(const Tile& tile);
    static Ref<Entity> CreateRandomNormalEntity(IPlayGameController& controller);
};

/// Goes down each column and swaps every climber with what the kind finds above it.
class ClimberRiseStrategy : public IClimberRiseStrategy
{
public:
    std::vector<Task<>> RiseClimbers(IPlayGameController& controller, const std::vector<Tile*>& startTiles) override;

protected:
    /// Null for none.
    virtual Tile* GetSwitchableTile(Tile& tile) const = 0;

private:
    void RiseClimber(IPlayGameController& controller, std::vector<Task<>>& tasks, Tile& climberTile) const;
};

/// With a neighbour.
class ClimberRiseImpassableWallStrategy : public ClimberRiseStrategy
{
protected:
    Tile* GetSwitchableTile(Tile& tile) const override;
};

/// Also across cells through which pieces pass.
class ClimberRisePassThroughStrategy : public ClimberRiseStrategy
{
protected:
    Tile* GetSwitchableTile(Tile& tile) const override;
};

/// Makes climbers of the pieces on changers, as many as their spawn setting allows.
class ClimberChangePieceStrategy : public IClimberChangeStrategy
{
public:
    std::vector<Task<>> ChangeClimbers(IPlayGameController& controller) override;

protected:
    virtual bool IsChangablePiece(const Entity& piece) const;

private:
    Task<> Spawn(IPlayGameController& controller, Entity& entity, Tile& tile);
};

/// Deals with the climbers at the top, lets the others rise, and makes new ones.
class CheckClimberStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    /// Without the first, climbers stay at the top. The others have the framework's plain ones for defaults.
    explicit CheckClimberStep(Ref<IClimberHandleTopStrategy> climberHandleTopStrategy = {},
                              Ref<IClimberRiseStrategy> climberRiseStrategy = {}, Ref<IClimberChangeStrategy> climberChangeStrategy = {});

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override;

private:
    Ref<IClimberHandleTopStrategy> climberHandleTopStrategy;
    Ref<IClimberRiseStrategy> climberRiseStrategy;
    Ref<IClimberChangeStrategy> climberChangeStrategy;
};

}
