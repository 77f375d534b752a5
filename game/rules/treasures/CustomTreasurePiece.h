/*
 * Declares a treasure in two sizes, where only the big one can be closed. Size comes from the
 * display type, and closed or open follows from size and durability together, so no separate flag
 * has to be kept in step. Hits lower the durability, and saving and recovery carry it over.
 */
#pragma once

#include "game/Prelude.h"
#include "game/rules/pieces/ICustomThrowTarget.h"
#include "match3/gimmicks/Treasure.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Custom
{

/// A pudding. The big one stands fast until four hits have freed it.
class CustomTreasurePiece : public TreasurePiece, public ICustomThrowTarget, public IDurability, public ISave, public IRecover
{
    ENTITY(CustomTreasurePiece)

public:
    enum class TYPE { R1X1, R2X2 };
    static constexpr int MaxDurability = 4;

    explicit CustomTreasurePiece(TYPE type = TYPE::R1X1) : TreasurePiece(SideOf(type), SideOf(type)) { SetDisplayType(int(type)); }
    TYPE Type() const { return TYPE(DisplayType()); }
    bool IsBig() const { return Type() == TYPE::R2X2; }
    // Size is asked first because a small one holds a durability of 4 as well and would otherwise
    // count as closed.
    bool IsClosed() const { return IsBig() && durability >= 1; } // it was not dug out yet
    int Durability() const override { return durability; }
    void SetDurability(int value) { durability = value; }

    // Turns true with the hit that brings a big one to 0; a small one can move from the start.
    bool CanMove() const override { return !IsClosed(); }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    std::array<float, 4> GetScoreColor() const override { return {1, 250.f / 255, 223.f / 255, 1}; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override;

    // Null for the small one, in step with OnRecoverPlay, which leaves it alone.
    Parameter* GetRecoveryParameter() override { return IsBig() ? &recoveryParameter : nullptr; }
    void OnSavePlay(IPlayGameController& controller) override { recoveryParameter.Durability = durability; }
    void OnRecoverPlay(IPlayGameController& controller) override;

private:
    static int SideOf(TYPE type) { return type == TYPE::R2X2 ? 2 : 1; }
    void TellTiles(const IGameController& controller) const; // that it can fall now

    int durability = MaxDurability; // no level says it
    DurabilityParameter recoveryParameter;
};

}
