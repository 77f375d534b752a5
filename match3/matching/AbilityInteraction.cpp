/*
 * Wraps an ability and its chosen tiles as a pooled interaction, which runs the ability when
 * executed.
 */
#include "match3/matching/AbilityInteraction.h"

#include "match3/abilities/Ability.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/Tile.h"

using namespace Engine;

namespace Gildrake
{

Ref<AbilityInteraction> AbilityInteraction::Get(Ref<Ability> ability, std::vector<Tile*> tiles)
{
    Ref<AbilityInteraction> interaction = PoolHelper::Get<AbilityInteraction>();
    interaction->Initialize(std::move(ability), std::move(tiles));
    return interaction;
}

void AbilityInteraction::Initialize(Ref<Ability> ability, std::vector<Tile*> value)
{
    selectedAbility = std::move(ability);
    // The three lists start as equal but separate copies, so replacing one later leaves the others
    // alone.
    tiles = inputTiles = targetTiles = std::move(value);
}

void AbilityInteraction::OnAbandoned()
{
    IInteraction::OnAbandoned();
    // Lets go of the ability, so that an object waiting in the pool does not keep it alive. The
    // tile lists stay until Initialize overwrites them.
    selectedAbility = nullptr;
}

void AbilityInteraction::Execute(IPlayGameController& controller, int combo)
{
    if (EditorLogger::EnableLog()) EditorLogger::Log(fmt::format("ExecuteAbility: {}", ToString()));
    // The task is started and not awaited, so Execute can return before the ability has finished.
    selectedAbility->Run(controller, tiles).Start();
}

std::string AbilityInteraction::ToString() const
{
    std::vector<std::string> names;
    for (const Tile* tile : tiles) names.push_back(tile->ToString());
    return fmt::format("[{}, {}]", *selectedAbility, fmt::join(names, ","));
}

}
