#pragma once

#include "game/Prelude.h"
#include "game/rules/entities/ICheckEliminated.h"
#include "match3/gimmicks/ShadesAndPanels.h"

namespace Custom
{

/// Sugar, strawberry chocolate or blueberry jam under the pieces. Only special pieces clear the chocolate.
class CustomNormalShade : public NormalShade, public ICheckEliminated
{
    ENTITY(CustomNormalShade)

public:
    enum class Type { Normal, Special, NormalBlue };

    CustomNormalShade(int durability, Type type) : NormalShade(durability, int(type)) {}
    Type EntityType() const { return Type(DisplayType()); }

    /// It is still seen flowing to its tile, and is not joined to those that lie there.
    bool IsAnimating = false;

    HitResult HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    bool IsEliminated(const IPlayGameController& controller) const override;

protected:
    /// Every hit counts, also two in one frame.
    HitResult CheckHit(const IncomingHit& hit) override;
};

}
