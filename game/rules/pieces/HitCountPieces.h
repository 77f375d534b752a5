#pragma once

#include "game/Prelude.h"
#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"

namespace Custom
{

/// An obstacle over several tiles that counts the hits on it.
template <HitRules Rules> class HitCountRect : public Durable<EntityWithRect<DurabilityAndRectParameter>, Rules>
{
public:
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanPlacePiece() const override { return false; }

protected:
    HitCountRect(EntityIndex index, int durability, int width, int height)
        : Durable<EntityWithRect<DurabilityAndRectParameter>, Rules>(index, Layer::PIECE)
    {
        this->parameter.durability = durability;
        this->parameter.width = width;
        this->parameter.height = height;
    }
};

/// A cake. Its last hit hits the whole board. The special one has a lid that matches don't open.
class CustomHitAllPiece : public HitCountRect<HitRules{}>
{
    ENTITY(CustomHitAllPiece)

public:
    enum class TYPE { Normal, Special };
    static constexpr int MAX_DURABILITY = 8; // without the lid

    CustomHitAllPiece(int width, int height, TYPE type);
    TYPE Type() const { return TYPE(DisplayType()); }
    bool CanSplashHitByHitType(HitType hitType) const override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// Counts down, and goes without any effect.
class CustomSpinHitPiece : public HitCountRect<HitRules{}>
{
    ENTITY(CustomSpinHitPiece)

public:
    static constexpr int MAX_DURABILITY = 11;

    CustomSpinHitPiece() : HitCountRect(EntityIndex::SPIN_HIT_PIECE, MAX_DURABILITY, 2, 2) {}
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override;
    std::array<float, 4> GetScoreColor() const override { return {1, 243 / 255.f, 189 / 255.f, 1}; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// Hits everything up to two tiles away when it breaks. Neither kind moves.
class CustomSquareExplosionPiece : public Blocker<DurabilityParameter>
{
    ENTITY(CustomSquareExplosionPiece)

public:
    enum class Type { Fixed, Movable };

    CustomSquareExplosionPiece(Type type, int durability);
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override { return WearDown(); }
};

}
