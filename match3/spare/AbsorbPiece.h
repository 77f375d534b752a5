#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Takes on the colour of the hit that breaks it, and leaves a piece of that colour.
class AbsorbPiece : public Blocker<DurabilityParameter, Mobility::Swaps>
{
    ENTITY(AbsorbPiece)

public:
    explicit AbsorbPiece(int durability = 1, EntityIndex absorbedColorEntityIndex = EntityIndex::ABSORBED_COLOR_PIECE)
        : Blocker(EntityIndex::ABSORB_PIECE), absorbedColorEntityIndex(absorbedColorEntityIndex)
    {
        parameter.Durability = durability;
    }

    /// The kind that it leaves.
    EntityIndex AbsorbedColorEntityIndex() const { return absorbedColorEntityIndex; }

    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return missionEntity.Index() == EntityIndex::ABSORBED_COLOR_PIECE || Blocker::IsAchievableMission(tile, missionEntity);
    }

protected:
    bool AcceptsSplash(const IncomingHit& splash) const override { return splash.hitEntity && splash.hitEntity->As<IColor>(); }
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    EntityIndex absorbedColorEntityIndex;
};

/// What an absorb piece leaves: a piece that matches in its colour.
class AbsorbedColorPiece : public ColoredPiece<>
{
    ENTITY(AbsorbedColorPiece)

public:
    explicit AbsorbedColorPiece(ColorIndex color = ColorIndex::RANDOM) : ColoredPiece(EntityIndex::ABSORBED_COLOR_PIECE, color) {}

    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return missionEntity.Index() == Index() && IsMissionOfColor(missionEntity, Color());
    }
};

}
