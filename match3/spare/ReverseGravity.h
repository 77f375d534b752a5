#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/ColoredPiece.h"

namespace Gildrake
{

/// Turns gravity round on its tile.
class ReverseGravityPanel : public EntityWithParameter<ZeroParameter>
{
    ENTITY(ReverseGravityPanel)

public:
    enum class STATE { InSide, Surface };

    ReverseGravityPanel() : EntityWithParameter(EntityIndex::REVERSE_GRAVITY_PANEL, Layer::PANEL) {}

    STATE State = STATE::InSide; // for the view

    bool CanMove() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }
};

/// Matches like a normal piece, and makes the zone of reverse gravity grow when it is hit.
class ReverseGravityFillPiece : public ColoredPiece<>
{
    ENTITY(ReverseGravityFillPiece)

public:
    explicit ReverseGravityFillPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredPiece(EntityIndex::REVERSE_GRAVITY_FILL_PIECE, color)
    {}

    bool CanShuffle() const override { return true; }
    bool CanGrow() const override { return true; }
    bool CanPropagate() const override { return true; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
};

/// Adds as many layers to the zone as the level says.
class FillReverseGravityAbility : public Ability
{
    ABILITY(FillReverseGravityAbility)

public:
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    static void FillReverseGravity(IPlayGameController& controller);
    static std::vector<Tile*> GetTilesToFill(IPlayGameController& controller);
    static void SpreadPerpendicular(Tile& tile, IPlayGameController& controller);
};

}
