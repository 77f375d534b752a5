#pragma once

#include "match3/abilities/Ability.h"

namespace Gildrake
{

/// Exchanges what can move on two tiles, without a match.
class SwitchAbility : public Ability
{
    ABILITY(SwitchAbility)

public:
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

    /// Shows one half of the exchange; then the tile is looked at for matches.
    static Task<> MoveBySwitchAsync(IPlayGameController& controller, Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> entities);
};

/// Several abilities that run side by side on the same targets. All must be usable.
class MultiAbility : public Ability
{
    ABILITY(MultiAbility)

public:
    explicit MultiAbility(std::vector<Ref<Ability>> abilities) : abilities(std::move(abilities)) {}

    /// With a copy of each member, and nothing else.
    MultiAbility(const MultiAbility& other);

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    std::vector<Ref<Ability>> abilities;
};

}
