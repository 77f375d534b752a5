/*
 * Implements what abilities share: the default test whether they can fire, a name for logs, and
 * the opening step that records the tile and takes up its spread.
 */
#include "match3/abilities/Ability.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Ability::Ability() = default;
Ability::Ability(const Ability& other) = default;
Ability::~Ability() = default;

bool Ability::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // The order keeps an empty list or a null first target from being dereferenced; both give
    // false.
    return !targets.empty() && targets[0] && controller.IsInsideCurrentCamera(*targets[0]);
}

std::string Ability::ToString() const
{
    // The number comes from the object's address, so it tells instances apart within a run but not
    // between runs.
    return fmt::format("[Ability: {}, {}]", ClassName(), std::hash<const Ability*>()(this) % 1000000007);
}

void Ability::SetView(Ref<IAbilityView> value) { view = std::move(value); }
void Ability::SetTileOnActivated(Tile* tile) { tileOnActivated = tile; }

Tile& Ability::FireOnFirst(const std::vector<Tile*>& targets)
{
    Tile& tile = *Ptr<Tile>(targets.at(0));
    SetTileOnActivated(&tile);
    MergeSpread(tile.CanInfectSpread());
    return tile;
}

}
