#pragma once

#include "match3/model/Entity.h"

namespace Gildrake
{

// Records that hold entities. Those are prototypes: they are copied before they are used.

struct EntityParameter : Parameter
{
    PARAMETER(EntityParameter, Parameter, entity)
    Ref<Entity> entity;
};

struct EntityListParameter : Parameter
{
    PARAMETER(EntityListParameter, Parameter, Entities)
    std::vector<Ref<Entity>> Entities;
};

/// One kind that a creator can make, and whether it does.
struct CreatorSelectionParameter : Parameter
{
    PARAMETER(CreatorSelectionParameter, Parameter, selected, createdEntity)
    bool selected = false;
    Ref<Entity> createdEntity;

    CreatorSelectionParameter() = default;
    CreatorSelectionParameter(Ref<Entity> createdEntity, bool selected) : selected(selected), createdEntity(std::move(createdEntity)) {}
};

struct CreatorParameter : Parameter
{
    PARAMETER(CreatorParameter, Parameter, creatorSelections)
    std::vector<CreatorSelectionParameter> creatorSelections;

    void OnSerialize() override;
    void OnDeserialize() override; // drops selections of kinds that are gone
};

/// A kind that may come out, and its weight.
struct MysteryProbability
{
    DESCRIBE_RECORD(MysteryProbability, entity, probability)
    Ref<Entity> entity;
    int probability = 0;

    MysteryProbability() = default;
    MysteryProbability(Ref<Entity> entity, int probability) : entity(std::move(entity)), probability(probability) {}
};

struct MysteryParameter : Parameter
{
    PARAMETER(MysteryParameter, Parameter, generatableEntities)
    std::vector<MysteryProbability> generatableEntities;
};

}
