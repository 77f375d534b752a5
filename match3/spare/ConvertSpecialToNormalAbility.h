#pragma once

#include "match3/abilities/Ability.h"

namespace Gildrake
{

/// Turns some special pieces anywhere on the board back into coloured ones. None of them goes off or counts.
class ConvertSpecialToNormalAbility : public Ability
{
    ABILITY(ConvertSpecialToNormalAbility)

public:
    ConvertSpecialToNormalAbility(Ref<IAbilityView> abilityView, int targetTileCount) : targetTileCount(targetTileCount)
    {
        SetView(std::move(abilityView));
    }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual void Convert(IPlayGameController& controller, Tile& tile);
    virtual bool CanTarget(const Tile& tile);

private:
    int targetTileCount;
};

}
