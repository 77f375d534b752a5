#pragma once

namespace Custom
{

/// Marks the abilities of the boosters that the player uses on a tile: they get through what nothing else does.
class IPlayBoosterHitAbility
{
protected:
    ~IPlayBoosterHitAbility() = default;
};

}
