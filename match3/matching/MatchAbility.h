#pragma once

#include "match3/abilities/Ability.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake
{

/// Carries out a match: hits its tiles, the selected one last, and leaves the special piece there that the shape makes.
class MatchAbility : public Ability
{
    ABILITY(MatchAbility)

public:
    explicit MatchAbility(MatchInteraction& matchInteraction) : matchInteraction(&matchInteraction) {}

    /// Ends with the selected tile; others may still be showing their hits. The targets do not matter.
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }

    const Ref<MatchInteraction> matchInteraction;

protected:
    virtual Task<> CheckMakeEntity(IPlayGameController& controller);

private:
    Task<> HitAsync(Tile& tile, IPlayGameController& controller);
};

}
