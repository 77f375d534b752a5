#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Direction.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake
{

/// The shot of a direction-clear blocker: destroys everything on the line before it, whatever it takes.
class DirectionClearAbility : public Ability
{
    ABILITY(DirectionClearAbility)

public:
    explicit DirectionClearAbility(Direction clearDirection) : clearDirection(clearDirection) {}
    Direction ClearDirection() const { return clearDirection; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    virtual bool CanClear(const Tile& tile) const;
    virtual HitType HitTypeOf(const IPlayGameController& controller) const { return HitType::ABILITY; }

private:
    Direction clearDirection;
};

}
