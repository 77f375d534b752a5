/*
 * Plain data records for pieces that have a colour, a direction or a place on a path. They hold no
 * logic: PARAMETER names the class, its base and the fields it adds, and GetDescription for each
 * of them comes from the RECORDS list in Parameters.cpp. None overrides CompareTo, so two records
 * compare by class alone, through Parameter::CompareTo.
 */
#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of colours, directions and paths.

struct ColorParameter : Parameter
{
    PARAMETER(ColorParameter, Parameter, Color)
    ColorIndex Color;
};

// Two of these compare as 0 even with timeCount 3 and 7, while one against a plain ColorParameter
// gives -1, because the exact class decides and not the base.
struct TimeBombParameter : ColorParameter
{
    PARAMETER(TimeBombParameter, ColorParameter, timeCount)
    int timeCount = 0; // moves until it explodes
};

struct DirectionParameter : Parameter
{
    PARAMETER(DirectionParameter, Parameter, direction)
    Direction direction = Direction::DOWN;
};

struct PortalParameter : DirectionParameter
{
    PARAMETER(PortalParameter, DirectionParameter, targetIndex)
    int targetIndex = 0;
};

struct MultiDirectionParameter : Parameter
{
    PARAMETER(MultiDirectionParameter, Parameter, Directions)
    std::vector<Direction> Directions;
};

struct LineDirectionParameter : Parameter
{
    PARAMETER(LineDirectionParameter, Parameter, LineDirection)
    LineDirection LineDirection{};
};

struct ColorAndLineDirectionParameter : Parameter
{
    PARAMETER(ColorAndLineDirectionParameter, Parameter, Color, LineDirection)
    ColorIndex Color;
    LineDirection LineDirection{};
};

struct AbstractPathParameter : Parameter
{
    PARAMETER(AbstractPathParameter, Parameter, type, input, output)
    PathType type = PathType::BEGIN;
    Direction input = Direction::DOWN, output = Direction::DOWN;
};

// Adds no field, yet the class matters: against a ConveyorParameter with the same type, input and
// output it compares as -1.
struct PathParameter : AbstractPathParameter
{
    PARAMETER(PathParameter, AbstractPathParameter)
};

struct ConveyorParameter : AbstractPathParameter
{
    PARAMETER(ConveyorParameter, AbstractPathParameter, targetIndex)
    int targetIndex = 0;
};

struct DurabilityPathParameter : AbstractPathParameter
{
    PARAMETER(DurabilityPathParameter, AbstractPathParameter, durability)
    int durability = 0;
};

struct RollUpParameter : AbstractPathParameter
{
    PARAMETER(RollUpParameter, AbstractPathParameter, isBegin)
    bool isBegin = false;
};

}
