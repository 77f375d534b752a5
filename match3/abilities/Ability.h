#pragma once

#include "match3/model/Common.h"

namespace Gildrake
{

/// An effect on some tiles: of a special piece that goes off, of a booster, of a merge.
class Ability : public Object
{
public:
    virtual bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) = 0;
    virtual Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) = 0;
};

}
