/*
 * Keeps a blocker's absorbed colour, and copies it to the recovery parameter on saving and back on
 * recovery.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Custom
{

/// A cup of slush. It soaks up the colour of a match beside it, and goes with the next of that colour.
class CustomAbsorbPiece : public WithRecovery<ColorParameter, Piece<ZeroParameter>>, public IColor, public ISave, public IRecover
{
    ENTITY(CustomAbsorbPiece)

public:
    // Brings the recovery copy in step with the empty start, so a recovery before any save yields
    // NO_COLOR.
    CustomAbsorbPiece() : WithRecovery(EntityIndex::ABSORB_PIECE) { recoveryParameter.Color = color; }

    ColorIndex Color() const override { return color; }
    void SetColor(ColorIndex value) override { color = value; }
    bool IsAbsorbedColor() const { return color != ColorIndex::NO_COLOR; }

    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }
    // SplashHit asks this first and answers all other hit types with PREVENT.
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override;

    // Drops a colour that was set earlier, so play starts with an empty piece.
    void OnCreateInGame(IPlayGameController& controller, Tile& tile) override { color = ColorIndex::NO_COLOR; }
    void OnSavePlay(IPlayGameController& controller) override { recoveryParameter.Color = color; }
    // Returns to the colour of the last save; one absorbed since then is lost.
    void OnRecoverPlay(IPlayGameController& controller) override { color = recoveryParameter.Color; }

private:
    // NO_COLOR means that nothing is absorbed yet; any other value makes the next direct hit
    // destroy the piece.
    ColorIndex color = ColorIndex::NO_COLOR;
};

}
