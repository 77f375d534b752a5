/*
 * Data records for pieces that cover a rectangle, all built on AbstractRectParameter and differing
 * in the fields they add. Two do more than hold data. ColorListAndRectParameter turns its colour
 * flags into a list of indices in its serialization hooks, and
 * TurnChangeHitAvailableTypeRectParameter looks up the durability that belongs to a hit type.
 */
#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

// Records of entities that cover a rectangle.

struct RectParameter : AbstractRectParameter
{
    PARAMETER(RectParameter, AbstractRectParameter)
};

struct RectAndActiveParameter : AbstractRectParameter
{
    PARAMETER(RectAndActiveParameter, AbstractRectParameter, IsActive)
    bool IsActive = false;
};

struct ColorAndRectParameter : AbstractRectParameter
{
    PARAMETER(ColorAndRectParameter, AbstractRectParameter, color)
    ColorIndex color;
};

struct DurabilityAndRectParameter : AbstractRectParameter
{
    PARAMETER(DurabilityAndRectParameter, AbstractRectParameter, durability)
    int durability = 0;

    std::string ToString() const;
};

// Derives from DurabilityAndRectParameter, so code that handles that class handles this one too.
// Other records here, such as BossParameter, declare a durability of their own and can't be
// reached that way.
struct ColorAndRectAndDurabilityParameter : DurabilityAndRectParameter
{
    PARAMETER(ColorAndRectAndDurabilityParameter, DurabilityAndRectParameter, color)
    ColorIndex color;
};

struct RechargeableDurabilityAndRectParameter : AbstractRectParameter
{
    PARAMETER(RechargeableDurabilityAndRectParameter, AbstractRectParameter, durability, rechargeCount)
    int durability = 0, rechargeCount = 0;
};

struct BossParameter : AbstractRectParameter
{
    PARAMETER(BossParameter, AbstractRectParameter, color, durability, direction)
    ColorIndex color;
    int durability = 0;
    Direction direction = Direction::DOWN;
};

struct CollectColorLockParameter : AbstractRectParameter
{
    PARAMETER(CollectColorLockParameter, AbstractRectParameter, Color, Durability, Order)
    ColorIndex Color;
    int Durability = 0, Order = 0;
};

struct CollectEntityParameter : AbstractRectParameter
{
    PARAMETER(CollectEntityParameter, AbstractRectParameter, Entity, Durability, Order)
    Ref<Gildrake::Entity> Entity;
    int Durability = 0, Order = 0;
};

struct DirectionClearParameter : AbstractRectParameter
{
    PARAMETER(DirectionClearParameter, AbstractRectParameter, Durability, Color, Direction, Order)
    int Durability = 0;
    ColorIndex Color;
    Direction Direction{};
    int Order = 0;
};

struct ColorListAndRectParameter : AbstractRectParameter
{
    PARAMETER(ColorListAndRectParameter, AbstractRectParameter, colors, colorIndices)
    std::vector<bool> colors; // a flag for each of six colours, as old levels have them
    // Absent means that the flags haven't been converted yet; present but empty means that no
    // colour is chosen. Once it is present, later changes to colors have no effect on it.
    std::optional<std::vector<int>> colorIndices; // the chosen colours

    void OnSerialize() override;
    // Loading needs the same conversion as saving, so a record that came with flags alone has its
    // indices as soon as this hook has run.
    void OnDeserialize() override { OnSerialize(); }
};

// Inherits both hooks, so its colour flags are converted in the same way.
struct ColorListAndRectAndDurabilityParameter : ColorListAndRectParameter
{
    PARAMETER(ColorListAndRectAndDurabilityParameter, ColorListAndRectParameter, durability)
    int durability = 0;
};

struct DurabilityWithHitAvailableType
{
    // A plain value inside another record and not a Parameter, hence the different macro and no
    // entry in the RECORDS list.
    DESCRIBE_RECORD(DurabilityWithHitAvailableType, HitAvailableType, Durability)
    HitAvailableType HitAvailableType{};
    int Durability = 0;
};

struct TurnChangeHitAvailableTypeRectParameter : AbstractRectParameter
{
    PARAMETER(TurnChangeHitAvailableTypeRectParameter, AbstractRectParameter, currentHitAvailableType, durabilityWithType)
    HitAvailableType currentHitAvailableType{};
    // Searched from the front for a type, so of two entries with the same type the second is never
    // found.
    std::vector<DurabilityWithHitAvailableType> durabilityWithType;

    /// The entry of the type in force, or null.
    DurabilityWithHitAvailableType* CurrentDurability()
    {
        // The cast is allowed because this method isn't const, so the entry belongs to an object
        // that may change. The caller can lower the Durability in place, but must not keep the
        // pointer across a change of the vector.
        return const_cast<DurabilityWithHitAvailableType*>(Find(currentHitAvailableType));
    }
    // Answers for the type it is given, not for the one in force; with entries for other types
    // only, the result is 0.
    int GetDurability(HitAvailableType inType) const;

private:
    const DurabilityWithHitAvailableType* Find(HitAvailableType type) const;
};

}
