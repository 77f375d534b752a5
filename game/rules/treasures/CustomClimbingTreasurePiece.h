#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/ClimbingTreasurePiece.h"

namespace Custom
{

/// A balloon. When it has reached its goal, it drops three cookies onto the board.
class CustomClimbingTreasurePiece : public ClimbingTreasurePiece
{
    ENTITY(CustomClimbingTreasurePiece)

public:
    CustomClimbingTreasurePiece(int width, int height) : ClimbingTreasurePiece(width, height) {}

    bool IsArrived = false;

    bool CanMove() const override { return !IsArrived; } // or it would sink from its goal while it throws, and never be collected
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override { IsArrived = false; }
    void OnBeforeDestroy(IPlayGameController& controller) override;

protected:
    bool CanClimb(const Tile& current, const Tile& target) const override { return current.CanMove(); }
    Ref<Ability> CreateRiseAbility() override;
};

}
