/*
 * Declares a rectangular piece that passes hits on to a mission. Hit takes every kind of hit to
 * CheckHit, while SplashHit first filters with CanSplashHitByHitType, so both share one way to the
 * mission. InitializeAfterCreateEntity looks the mission up by the pattern; as long as none is
 * bound, hits are prevented.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// Feeds one of the level's missions: each hit on it counts as a hit on what that mission is about. Nothing destroys it.
class CollectMissionPiece : public EntityWithRect<RectParameter>
{
    ENTITY(CollectMissionPiece)

public:
    /// The pattern tells by its kind and entity which mission is meant.
    explicit CollectMissionPiece(Ref<Gildrake::Mission> missionPattern = {}, int width = 1, int height = 1)
        : EntityWithRect(EntityIndex::COLLECT_MISSION_PIECE, Layer::PIECE), missionPattern(std::move(missionPattern))
    {
        // The base constructor takes just the kind and the layer, so the size goes into the record
        // afterwards.
        parameter.width = width;
        parameter.height = height;
    }

    // Null when no mission was bound or the bound one is gone, so callers have to test it.
    Gildrake::Mission* Mission() const { return mission.IfAlive(); }
    void SetMission(Gildrake::Mission* value) { mission = value; }

    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventSpread() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool OutlastsHits() const override { return true; }

    void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) override;
    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return CheckHit(controller, parentTile, hitAbility);
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return CanSplashHitByHitType(hitType) ? CheckHit(controller, caller, hitAbility) : HitResult::NONE;
    }

protected:
    virtual HitResult CheckHit(IPlayGameController& controller, Tile& parentTile, Ability* hitAbility);

private:
    Ref<Gildrake::Mission> missionPattern;
    // Weak, so the piece does not keep the mission alive, whereas it shares ownership of the
    // pattern.
    Weak<Gildrake::Mission> mission;
};

}
