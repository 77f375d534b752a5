#pragma once

#include "match3/blockers/Spreader.h"
#include "match3/model/parameters/NestedEntityParameters.h"

namespace Gildrake
{

/// Throws one copy of its entity nearby with each hit, while a mission needs more of them than the board holds.
class MissionEntitySpreader : public Permanent<Obstacle<Hittable<Piece<EntityParameter>>>>
{
    ENTITY(MissionEntitySpreader)

public:
    explicit MissionEntitySpreader(Ref<Entity> entity = {}) : Permanent(EntityIndex::MISSION_ENTITY_SPREADER)
    {
        parameter.entity = std::move(entity);
    }

    bool CanSpreadable(const IGameController& controller) const;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    void Spread(IPlayGameController& controller, Tile& parentTile, Ability* hitAbility);
};

/// Direct hits open it, and after the move it throws onto its neighbours and closes again.
class SpecialHitAdjacentPieceSpreader : public NormalPieceSpreader<SplashedBy::Nothing>, public ICheckEveryAfterPlayStateEntity
{
    ENTITY(SpecialHitAdjacentPieceSpreader)

public:
    explicit SpecialHitAdjacentPieceSpreader(ColorIndex color = ColorIndex::RANDOM)
        : NormalPieceSpreader(EntityIndex::SPECIAL_HIT_ADJACENT_PIECE_SPREADER, color)
    {}

    int DurabilityMax() const override { return 2; }
    virtual int GenerateCount() const { return 4; }
    bool OutlastsHits() const override { return false; } // once open, it takes no more

    bool OnChangeToAfterPlayState(IPlayGameController& controller) final { return DoCheckSpread(controller); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

    /// True when it began to throw.
    virtual bool DoCheckSpread(IPlayGameController& controller);
    virtual Task<> Spread(IPlayGameController& controller);
    Ref<AbstractSpreadPieceAbility> GetSpreadAbility(IPlayGameController& controller, int throwCount, Ref<Entity> createEntity,
                                                     std::vector<Tile*> ignoreTiles) override;
};

/// Throws anywhere with every third hit.
class PermanentNormalPieceSpreader : public NormalPieceSpreader<SplashedBy::MatchAndRainbow>
{
    ENTITY(PermanentNormalPieceSpreader)

public:
    explicit PermanentNormalPieceSpreader(ColorIndex color = ColorIndex::RANDOM)
        : NormalPieceSpreader(EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER, color)
    {}

    int DurabilityMax() const override { return 3; }
    virtual int ThrowCount() const { return 3; }

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override { Refill(); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    virtual void Spread(IPlayGameController& controller, Ability* hitAbility);
    Ref<AbstractSpreadPieceAbility> GetSpreadAbility(IPlayGameController& controller, int throwCount, Ref<Entity> createEntity,
                                                     std::vector<Tile*> ignoreTiles) override;
};

/// Throws what the level's spreader setting says onto the nearest tiles, one for each hit that it took.
class PermanentPieceSpreader : public Spreader<EntityWithRect<RectParameter>>
{
    ENTITY(PermanentPieceSpreader)

public:
    explicit PermanentPieceSpreader(int width = 1, int height = 1) : Spreader(EntityIndex::PERMANENT_PIECE_SPREADER, Layer::PIECE)
    {
        parameter.width = width;
        parameter.height = height;
    }

    virtual int DURABILITY_MAX() const { return 4; }
    int DurabilityMax() const final { return DURABILITY_MAX(); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    Task<> Spread(IPlayGameController& controller, Ptr<Ability> hitAbility);
};

}
