/*
 * A coloured piece that can match and that one hit destroys. Its colour lives in its parameter, so
 * SetColor changes at once what it matches and which missions it serves.
 */
#pragma once

#include "match3/blockers/Blocker.h"

namespace Gildrake
{

/// Matches like a normal piece, in another colour each turn.
class ChameleonPiece : public Piece<ColorParameter>, public IColor
{
    ENTITY(ChameleonPiece)

public:
    explicit ChameleonPiece(ColorIndex color = ColorIndex::RANDOM) : Piece(EntityIndex::CHAMELEON_PIECE) { parameter.Color = color; }

    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }

    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        // A mission for normal pieces counts it too, but the mission's colour is checked against
        // the colour it has now.
        const bool isItsKind = missionEntity.Index() == EntityIndex::NORMAL_PIECE || missionEntity.Index() == Index();
        return isItsKind && IsMissionOfColor(missionEntity, Color());
    }
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        // Once it has left READY, further hits report nothing, so it is not destroyed twice.
        return GetMatchState() == MatchState::READY ? HitResult{true, true} : HitResult::NONE;
    }
};

}
