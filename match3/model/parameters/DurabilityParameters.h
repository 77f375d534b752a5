/*
 * Data records for pieces with a durability, in two families. Those under
 * AbstractDurabilityParameter share its Durability field and its CompareTo, so they can be
 * compared across classes. The others derive straight from Parameter and compare by class alone,
 * even where they have a Durability field of their own.
 */
#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of entities that take several hits.

/// Records with a durability compare by it, whatever their class.
struct AbstractDurabilityParameter : Parameter
{
    PARAMETER(AbstractDurabilityParameter, Parameter, Durability)
    int Durability = 0;

    // Gives the difference of the two durabilities: 3 against 1 gives 2. A record outside this
    // family gives -1, also when it has a field named Durability.
    int CompareTo(const Parameter& other) const override;
};

struct DurabilityParameter : AbstractDurabilityParameter
{
    PARAMETER(DurabilityParameter, AbstractDurabilityParameter)
};

struct CountAndDurabilityParameter : AbstractDurabilityParameter
{
    PARAMETER(CountAndDurabilityParameter, AbstractDurabilityParameter, count)
    int count = 0;
};

struct CoverParameter : AbstractDurabilityParameter
{
    PARAMETER(CoverParameter, AbstractDurabilityParameter, isFixed)
    bool isFixed = false;
};

struct DurabilityOverCountParameter : Parameter
{
    PARAMETER(DurabilityOverCountParameter, Parameter, DurabilityOverCount)
    int DurabilityOverCount = 0;
};

// Not part of the AbstractDurabilityParameter family, so two of these compare as 0 whatever their
// Durability.
struct DurabilityAndActiveParameter : Parameter
{
    PARAMETER(DurabilityAndActiveParameter, Parameter, Durability, IsActive)
    int Durability = 0;
    bool IsActive = false;
};

struct DurabilityAndColorParameter : Parameter
{
    PARAMETER(DurabilityAndColorParameter, Parameter, Durability, Color)
    int Durability = 0;
    ColorIndex Color;
};

struct DurabilityAndGroupParameter : Parameter
{
    PARAMETER(DurabilityAndGroupParameter, Parameter, Durability, Group)
    int Durability = 0, Group = 0;
};

struct DurabilityAndMoveParameter : Parameter
{
    PARAMETER(DurabilityAndMoveParameter, Parameter, Durability, Move)
    int Durability = 0, Move = 0;
};

struct PhaseAndHpAndAttackParameter : Parameter
{
    PARAMETER(PhaseAndHpAndAttackParameter, Parameter, phase, hp, attack)
    int phase = 0;
    // An absent value differs from an empty text, so test for presence before reading either.
    std::optional<std::string> hp, attack;
};

}
