/*
 * Three parts of one mechanic: a fixed entity on the panel layer, a coloured piece, and an ability
 * that works on the board. The piece keeps its colour in its parameter, and its Hit just answers
 * whether it may be taken; the work that goes with its removal hangs on OnBeforeDestroy. The
 * ability's steps are static and take the controller, so they hold no state between runs.
 */
#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/EntityWithParameter.h"

namespace Gildrake
{

/// Turns gravity round on its tile.
class ReverseGravityPanel : public EntityWithParameter<ZeroParameter>
{
    ENTITY(ReverseGravityPanel)

public:
    enum class STATE { InSide, Surface };

    ReverseGravityPanel() : EntityWithParameter(EntityIndex::REVERSE_GRAVITY_PANEL, Layer::PANEL) {}

    // Starts as InSide, and neither CanMove nor PreventSendSplashHit depends on it.
    STATE State = STATE::InSide;                         // for the view

    bool CanMove() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }
};

/// Matches like a normal piece, and makes the zone of reverse gravity grow when it goes.
class ReverseGravityFillPiece : public Piece<ColorParameter>, public IColor
{
    ENTITY(ReverseGravityFillPiece)

public:
    // The colour is stored as given. With the default, Color() answers RANDOM until SetColor puts
    // a real colour in its place.
    explicit ReverseGravityFillPiece(ColorIndex color = ColorIndex::RANDOM) : Piece(EntityIndex::REVERSE_GRAVITY_FILL_PIECE) { parameter.Color = color; }

    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
    ColorIndex GetColor() const override { return Color(); }

    bool CanMatch() const override { return true; }
    bool PreventSendSplashHit() const override { return false; }
    bool CanShuffle() const override { return true; }
    bool CanGrow() const override { return true; }
    bool CanPropagate() const override { return true; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        // Changes nothing itself. A piece that has left READY answers NONE, so a further hit on it
        // counts for nothing.
        return GetMatchState() == MatchState::READY ? HitResult{true, true} : HitResult::NONE;
    }
    void OnBeforeDestroy(IPlayGameController& controller) override;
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
