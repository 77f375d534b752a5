#pragma once

#include "game/Prelude.h"
#include "match3/blockers/RectBlockers.h"
#include "match3/blockers/RemovalBlockers.h"

namespace Custom
{

/// A cake. Its last hit hits the whole board. The special one has a lid that matches don't open.
class CustomHitAllPiece : public HitAllPiece
{
    ENTITY(CustomHitAllPiece)

public:
    enum class TYPE { Normal, Special };

    CustomHitAllPiece(int width, int height, TYPE type);
    TYPE Type() const { return TYPE(DisplayType()); }
    bool CanSplashHitByHitType(HitType hitType) const override;
};

/// Counts down, and goes without any effect.
class CustomSpinHitPiece : public SpinHitPiece
{
    ENTITY(CustomSpinHitPiece)

public:
    CustomSpinHitPiece() : SpinHitPiece(11, 11, 2, 2) {}
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override;
    std::array<float, 4> GetScoreColor() const override { return {1, 243 / 255.f, 189 / 255.f, 1}; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// Hits everything up to two tiles away when it breaks. Neither kind moves.
class CustomSquareExplosionPiece : public SquareExplosionPiece
{
    ENTITY(CustomSquareExplosionPiece)

public:
    enum class Type { Fixed, Movable };

    CustomSquareExplosionPiece(Type type, int durability);
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override { return WearDown(); }
};

}
