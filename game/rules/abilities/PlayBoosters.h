#pragma once

#include "game/Prelude.h"
#include "game/rules/abilities/IPlayBoosterHitAbility.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

/// A booster that the player uses on a tile during the level. One object serves for the whole run of the program: it leaves spread
/// behind where the level asks for it, and only there.
template <std::derived_from<Ability> Base> class PlayBooster : public Base, public IPlayBoosterHitAbility
{
public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override
    {
        this->SetHasSpread(GildrakeCustomExtension::HasSpreadMission(controller));
        return targets.empty() ? Task<>::Done() : Use(controller, std::move(targets));
    }

protected:
    using Base::Base;
    virtual Task<> Use(IPlayGameController& controller, std::vector<Tile*> targets) { return Base::Run(controller, std::move(targets)); }
};

/// One tile, even where a lock or a shade is all that there is.
class CustomPlayBoosterHammerAbility : public PlayBooster<HitOneTileAbility>
{
    ABILITY(CustomPlayBoosterHammerAbility)

public:
    explicit CustomPlayBoosterHammerAbility(bool hasSpread) : PlayBooster(hasSpread, Gildrake::HitType::ABILITY) {}
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override;

protected:
    Task<> Use(IPlayGameController& controller, std::vector<Tile*> targets) override;
};

/// The row or the column of a tile.
class CustomPlayBoosterLineAbility : public PlayBooster<RemoveLineAbility>
{
    ABILITY(CustomPlayBoosterLineAbility)

public:
    explicit CustomPlayBoosterLineAbility(Gildrake::LineDirection lineDirection) : PlayBooster(lineDirection, true) {}
};

/// A tile and its surroundings.
class CustomPlayBoosterMiniBombAbility : public PlayBooster<RemoveSquareWithSpreadAbility>
{
    ABILITY(CustomPlayBoosterMiniBombAbility)

public:
    explicit CustomPlayBoosterMiniBombAbility(int explosionRange) : PlayBooster(explosionRange) {}
};

}
