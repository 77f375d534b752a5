#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of what missions ask for.

/// Where missions find their goal, whatever else their record holds.
class IGoal
{
public:
    virtual bool& AutoCalculatedGoal() = 0; // the goal is counted on the board at load
    virtual int& GoalCount() = 0;

protected:
    ~IGoal() = default;
};

struct GoalParameter : Parameter, IGoal
{
    PARAMETER(GoalParameter, Parameter, AutoCalculated, Goal)
    bool AutoCalculated = false;
    int Goal = 0;

    bool& AutoCalculatedGoal() override { return AutoCalculated; }
    int& GoalCount() override { return Goal; }
};

struct EntityAndGoalParameter : GoalParameter
{
    PARAMETER(EntityAndGoalParameter, GoalParameter, Entity)
    Ref<Gildrake::Entity> Entity;
};

struct ColorAndGoalParameter : Parameter, IGoal
{
    PARAMETER(ColorAndGoalParameter, Parameter, Color, AutoCalculated, Goal)
    ColorIndex Color;
    bool AutoCalculated = false;
    int Goal = 0;

    bool& AutoCalculatedGoal() override { return AutoCalculated; }
    int& GoalCount() override { return Goal; }
    std::string ToString() const;
};

}
