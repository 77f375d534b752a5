#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

/// Leaves a copy of an entity on the first target.
class CreateEntityAbility : public Ability
{
    ABILITY(CreateEntityAbility)

public:
    explicit CreateEntityAbility(Ref<Entity> createdEntity) : createdEntity(std::move(createdEntity)) {}
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    Ref<Entity> createdEntity; // a prototype
};

/// The same, with the tile locked until the view has shown it.
class CreateEntityAbilityWithDelay : public Ability
{
    ABILITY(CreateEntityAbilityWithDelay)

public:
    explicit CreateEntityAbilityWithDelay(Ref<Entity> createdEntity) : createdEntity(std::move(createdEntity)) {}
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    Ref<Entity> createdEntity; // a prototype
};

/// Leaves what the level put into its mystery pieces, drawn by weight.
class MysteryAbility : public Ability
{
    ABILITY(MysteryAbility)

public:
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    // The counts are running totals of the weights, the last of them is all that accumulated.

    static bool CanSpawnMystery(int accumulated, const std::vector<int>& accumulatedCounts)
    {
        return accumulated >= 1 && !accumulatedCounts.empty();
    }
    static int GetRandomIndex(IPlayGameController& controller, int accumulated, const std::vector<int>& accumulatedCounts);
};

/// Gives the player more moves.
class AddMoveAbility : public Ability
{
    ABILITY(AddMoveAbility)

public:
    explicit AddMoveAbility(int move) : move(move) {}
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    int move;
};

}
