#pragma once

#include "game/Prelude.h"
#include "match3/abilities/RiseRectEntityAbility.h"

namespace Custom
{

/// Lets the view see whether the entity has really begun to climb.
class CustomRiseRectEntityAbility : public RiseRectEntityAbility
{
    ABILITY(CustomRiseRectEntityAbility)

public:
    using RiseRectEntityAbility::RiseRectEntityAbility;
    virtual bool IsActivated() const { return isActivated; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    Task<> OnMoveAsync(Entity& canMoveEntity, Tile& toTile, IPlayGameController& controller, Tile& fromTile) override;

private:
    bool isActivated = false;
};

}
