#pragma once

#include "game/Prelude.h"
#include "match3/play/MissionKinds.h"

namespace Custom
{

class CustomPermanentRechargeableBlockerPiece;

/// Also counts what spawners and fridges will still let out.
class CustomDestroyEntityMission : public DestroyEntityMission
{
public:
    using DestroyEntityMission::DestroyEntityMission;
    Ref<Mission> Clone() const override { return New<CustomDestroyEntityMission>(*this); }
    int GetAutoCalculatedGoalCount(IGameController& controller) const override;

    /// The small puddings that are still in fridges; 0 for a mission about anything else.
    int GetTreasureCountOnSpreader(const IGameController& controller) const;

protected:
    int GetMissionCountByEntity(const Entity& entity) const override;
};

/// Spawners count with all that they can take, whatever they have taken already.
class CustomEliminateDurabilityEntityMission : public EliminateDurabilityEntityMission
{
public:
    using EliminateDurabilityEntityMission::EliminateDurabilityEntityMission;
    Ref<Mission> Clone() const override { return New<CustomEliminateDurabilityEntityMission>(*this); }

protected:
    int GetHitCount(const Entity& entity) const override;
};

/// A strip counts once, however long it is.
class CustomEliminateEntityMission : public EliminateEntityMission
{
public:
    using EliminateEntityMission::EliminateEntityMission;
    Ref<Mission> Clone() const override { return New<CustomEliminateEntityMission>(*this); }
    int GetGoalCount(const IGameController& controller) const override;
    int GetRollUpUnitCount(const IGameController& controller) const;
};

/// An oven that was charged past its measure counts as five hits.
class CustomHitEntityMission : public HitEntityMission
{
public:
    using HitEntityMission::HitEntityMission;
    Ref<Mission> Clone() const override { return New<CustomHitEntityMission>(*this); }
    MissionResult OnHitEntity(Tile& tile, Entity& entity) override;

protected:
    int GetMissionCountByEntity(const Entity& entity) const override;

private:
    MissionResult IsValidRechargeableMission(CustomPermanentRechargeableBlockerPiece& piece);
};

/// A headline in the editor's list of missions.
class DummyMission : public MissionWithParameter<ZeroParameter>
{
public:
    DummyMission() : MissionWithParameter(MissionIndex::NONE) {}
    Ref<Mission> Clone() const override { return New<DummyMission>(*this); }
    bool IsValid(const Tile* tile, const Entity& entity) const override { return false; }
    MissionResult OnDestroyEntity(Tile& tile, Entity& entity) override { return MissionResult::NONE; }
    int GetRemainCount(const IGameController& controller) const override { return -1; }
    /// It is about no entity: one headline is like another.
    int CompareTo(const Mission* other) const override { return other ? int(Index()) - int(other->Index()) : -1; }
};

}
