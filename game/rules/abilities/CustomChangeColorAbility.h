#pragma once

#include "game/Prelude.h"
#include "match3/abilities/Ability.h"
#include "match3/model/ColorIndex.h"

namespace Custom
{

/// Turns the pieces of chosen tiles into normal ones of a colour. The condition is copied with it, so it knows no board.
class CustomChangeColorAbility : public Ability
{
    ABILITY(CustomChangeColorAbility)

public:
    using Condition = std::function<bool(const Tile&)>;

    CustomChangeColorAbility(ColorIndex colorToChange, Condition findCondition)
        : colorToChange(colorToChange), findCondition(std::move(findCondition))
    {}
    ColorIndex ColorToChange() const { return colorToChange; }

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    virtual std::vector<Tile*> GetAffectedTiles(IPlayGameController& controller) const;
    virtual void Activate(IPlayGameController& controller, Tile& tile);

private:
    ColorIndex colorToChange;
    Condition findCondition;
};

}
