/*
 * Plain records of whole numbers that start at 0; two of the same class compare as 0 through
 * Parameter::CompareTo, even when their Group or Order differ.
 */
#pragma once

#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of entities that belong together or take turns.

struct GroupParameter : Parameter
{
    PARAMETER(GroupParameter, Parameter, Group)
    int Group = 0;
};

struct OrderParameter : Parameter
{
    PARAMETER(OrderParameter, Parameter, Order)
    int Order = 0;
};

struct GroupAndOrderParameter : Parameter
{
    PARAMETER(GroupAndOrderParameter, Parameter, Group, Order)
    int Group = 0, Order = 0;
};

struct LastYParameter : Parameter
{
    PARAMETER(LastYParameter, Parameter, LastY)
    int LastY = 0;
};

}
