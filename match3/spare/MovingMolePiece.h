/*
 * Two kinds of hit end with the same result here, and one flag tells them apart. A direct hit
 * raises isValidMission before it reports, a splash from a match leaves it as it was, and
 * IsValidMission then counts the piece only when the flag is up. The flag is set afresh when a
 * level is loaded, and raised when the piece is placed in the editor.
 */
#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"
#include "match3/model/IEditGameController.h"

namespace Gildrake
{

/// A hit catches it. A match beside it only scares it away, and it comes up again elsewhere.
class MovingMolePiece : public Piece<ZeroParameter>
{
    ENTITY(MovingMolePiece)

public:
    MovingMolePiece() : Piece(EntityIndex::MOVING_MOLE_PIECE) {}

    bool isValidMission = false; // it counts if it is destroyed now

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventShuffle() const override { return true; }
    bool PreventGrow() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return hitType == HitType::MATCH; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        // This test comes before the flag is raised, so a hit that is refused cannot make the
        // piece count.
        if (GetMatchState() != MatchState::READY) return HitResult::NONE;
        isValidMission = true;
        return {true, true};
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return CanSplashHitByHitType(hitType) ? HitResult{true, true} : HitResult::NONE;
    }

    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return isValidMission && Piece::IsValidMission(tile, missionEntity);
    }
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        // Leaves the flag out, so a mole that nobody has caught yet still shows as one the mission
        // could get.
        return Piece::IsValidMission(tile, missionEntity);
    }

    /// In the editor every mole counts.
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override
    {
        Piece::OnCreateAfterLoad(controller, tile);
        // The cast gives null for a controller that is not an editor's, so in play the flag starts
        // false.
        isValidMission = dynamic_cast<IEditGameController*>(&controller) != nullptr;
    }
    void Apply(IEditGameController& controller, Tile* tile) override
    {
        isValidMission = true;
        Piece::Apply(controller, tile);
    }
};

}
