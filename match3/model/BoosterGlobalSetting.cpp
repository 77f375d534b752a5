/*
 * Serves a booster out of its parameter: a mission to charge it, an ability that leaves its
 * entities on the board, and a test of whether a collected entity counts towards charging. The
 * mission in the parameter stays a prototype, since callers get a clone of it.
 */
#include "match3/model/BoosterGlobalSetting.h"

#include "match3/abilities/SpreadEntityAbility.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/play/Mission.h"

using namespace Engine;

namespace Gildrake
{

BoosterGlobalSetting::BoosterGlobalSetting(IGameInitializer& initializer, BoosterGlobalSettingIndex index)
    : GlobalSettingWithParameter(GlobalSettingIndex::BOOSTER, initializer)
{
    parameter.index = index;
}

bool BoosterGlobalSetting::IsEqual(const GlobalSetting* other) const
{
    const auto* booster = dynamic_cast<const BoosterGlobalSetting*>(other);
    // The cast gives null for null and for other classes. Mission and entities are not compared,
    // so two boosters with the same index are equal even if those differ.
    return booster && booster->Index() == Index() && booster->parameter.index == parameter.index;
}

Ref<Mission> BoosterGlobalSetting::GetClonedMission() const
{
    return parameter.boosterMission.Get() ? parameter.boosterMission->Clone() : nullptr;
}

Ref<Ability> BoosterGlobalSetting::GetBoosterAbility() const
{
    std::vector<Ref<Ability>> abilities;
    for (const Ref<Entity>& entity : parameter.createBoosters)
        abilities.push_back(New<SpreadPieceRandomAbility>(1, entity, std::vector<Tile*>(), 0.0f));
    // A lone ability is returned bare; the wrapper is made from two up.
    if (abilities.size() < 2) return abilities.empty() ? nullptr : abilities[0];
    return New<MultiAbility>(std::move(abilities));
}

bool BoosterGlobalSetting::IsValidTarget(const Entity& collectedEntity) const
{
    const Entity* target = parameter.boosterMission.Get() ? parameter.boosterMission->MissionEntity() : nullptr;
    if (!target) Log::Warning(fmt::format("Booster {} has no mission that could charge it", parameter.index.Value));
    // The entity is asked with a null tile, so overrides of IsValidMission must cope with one.
    return target && collectedEntity.IsValidMission(nullptr, *target);
}

}
